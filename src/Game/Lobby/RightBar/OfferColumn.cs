using System.Numerics;
using Quorvel.CoreUtil;

namespace Quorvel.UI;

/// <summary>
/// The column of offers at the lobby's edge. It stays as short as the covers beside it, so that the headings of the page are free: where more
/// is offered, its last place has a button for the others. They come out over the page, and fold up with the next tap beside them.
/// </summary>
public sealed class OfferColumn : Component
{
    private const float UnfoldSeconds = 0.22f;

    /// <summary>Shows as much of the column as has come out.</summary>
    [Field] private UIRect Window = null!;

    [Field] private VerticalLayout Offers = null!;

    /// <summary>The button for the others, on the lowest place.</summary>
    [Field] private SceneObject More = null!;

    [Field] private UITextLocalization MoreCount = null!;

    /// <summary>Lies over the page while all offers are out.</summary>
    [Field] private SceneObject Beside = null!;

    private int count = -1, places;
    private bool isOpen;
    private Tween? unfolding;

    /// <summary>On a wide screen less of the page shows, and all of it is larger.</summary>
    private static int MostPlaces => ScreenUtil.HWRatio < ScreenUtil.StdHWRatio ? 2 : 3;

    /// <summary>Where the window begins above the lowest place, and its height.</summary>
    private Vector2 Span
    {
        get => new(Window.OffsetMin.Y, Window.Height);
        set => (Window.OffsetMin, Window.OffsetMax) = (Window.OffsetMin with { Y = value.X }, Window.OffsetMax with { Y = value.X + value.Y });
    }

    public void Open()
    {
        isOpen = true;
        Arrange();
    }

    public void Fold()
    {
        isOpen = false;
        Arrange();
    }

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

    private void Arrange()
    {
        var isFolded = count > places && !isOpen;
        More.SetActive(isFolded);
        Beside.SetActive(isOpen);
        Layout.RebuildNow(Offers.Object);
        unfolding?.Kill();
        if (isFolded)
        {
            var (place, besideMore) = (More.Box.Height + Offers.Spacing, places - 1);
            MoreCount.text = $"+{count - besideMore}";
            Span = new Vector2(place, place * besideMore - Offers.Spacing);
        }
        else if (isOpen)
            unfolding = Tween.Vector(() => Span, span => Span = span, new Vector2(0, Offers.Object.Box.Height), UnfoldSeconds).Ease(Ease.OutCubic).OwnedBy(this);
        else
            Span = new Vector2(0, Offers.Object.Box.Height);
    }
}
