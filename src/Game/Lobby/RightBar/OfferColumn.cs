using System.Numerics;
using Quorvel.CoreUtil;

namespace Quorvel.UI;

/// <summary>
/// The column of offers at the lobby's edge. It stays as short as the covers beside it, so that the headings of the page are free: where more
/// is offered, its last place has a button for the others. They come out over the page, and fold up with the next tap beside them.
/// </summary>
public sealed class OfferColumn : Component
{
    private const float FoldSeconds = 0.22f;

    /// <summary>Shows as much of the column as has come out.</summary>
    [Field] private UIRect Window = null!;

    [Field] private VerticalLayout Offers = null!;

    /// <summary>The button for the others, on the lowest place.</summary>
    [Field] private SceneObject More = null!;

    [Field] private UITextLocalization MoreCount = null!;

    /// <summary>Lies over the page while all offers are out.</summary>
    [Field] private CanvasGroup Beside = null!;

    private int count = -1, places;
    private bool isOpen;
    private Tween? folding;

    /// <summary>On a wide screen less of the page shows, and all of it is larger.</summary>
    private static int MostPlaces => 1;

    /// <summary>Where the window begins above the lowest place, and its height.</summary>
    private Vector2 Span
    {
        get => new(Window.OffsetMin.Y, Window.Height);
        set => (Window.OffsetMin, Window.OffsetMax) = (Window.OffsetMin with { Y = value.X }, Window.OffsetMax with { Y = value.X + value.Y });
    }

    private Vector2 Folded
    {
        get
        {
            var place = More.Box.Height + Offers.Spacing;
            return new Vector2(place, place * (places - 1) - Offers.Spacing);
        }
    }

    private Vector2 Unfolded => new(0, Offers.Object.Box.Height);

    public void Open() => Move(opens: true);

    public void Fold() => Move(opens: false);

    /// <summary>It comes back folded.</summary>
    protected override void OnDisable() => (isOpen, count) = (false, -1);

    /// <summary>Each offer decides itself whether it shows.</summary>
    protected override void OnUpdate()
    {
        var (offers, shown) = (Offers.Object.Children, 0);
        for (var i = 0; i < offers.Count; i++)
            shown += offers[i].ActiveSelf ? 1 : 0;
        if (shown == count && places == MostPlaces)
            return;
        (count, places) = (shown, MostPlaces);
        isOpen &= count > places;
        Arrange();
    }

    private void Move(bool opens)
    {
        isOpen = opens;
        More.SetActive(false);
        Beside.Object.SetActive(true);
        folding?.Kill();
        folding = new Sequence()
            .Append(Tween.Vector(() => Span, span => Span = span, opens ? Unfolded : Folded, FoldSeconds).Ease(Ease.OutCubic))
            .Join(Beside.FadeTo(opens ? 1 : 0, FoldSeconds))
            .OnComplete(Arrange).OwnedBy(this);
    }

    private void Arrange()
    {
        folding?.Kill();
        var isFolded = count > places && !isOpen;
        More.SetActive(isFolded);
        Beside.Object.SetActive(isOpen);
        Beside.Alpha = isOpen ? 1 : 0;
        Layout.RebuildNow(Offers.Object);
        MoreCount.text = $"+{count - places + 1}";
        Span = isFolded ? Folded : Unfolded;
    }
}
