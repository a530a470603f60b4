using Quorvel.CoreUtil;

namespace Quorvel.UI;

/// <summary>
/// The column of offers at the lobby's edge. The page belongs to its stories: of several offers only a gift shows, with their number. They
/// come out over the page, and fold up with the next tap beside them.
/// </summary>
public sealed class OfferColumn : Component
{
    private const float FoldSeconds = 0.22f;

    /// <summary>Shows as much of the column as has come out.</summary>
    [Field] private UIRect Window = null!;

    [Field] private VerticalLayout Offers = null!;

    /// <summary>The gift that they come out of.</summary>
    [Field] private SceneObject More = null!;

    [Field] private UITextLocalization MoreCount = null!;

    /// <summary>Lies over the page while all offers are out.</summary>
    [Field] private CanvasGroup Beside = null!;

    private int count = -1;
    private bool isOpen;
    private Tween? folding;

    private float Unfolded => Offers.Object.Box.Height;

    public void Open() => Move(opens: true);

    public void Fold() => Move(opens: false);

    /// <summary>The column comes back folded.</summary>
    protected override void OnDisable() => (isOpen, count) = (false, -1);

    /// <summary>Each offer decides itself whether it shows.</summary>
    protected override void OnUpdate()
    {
        var (offers, shown) = (Offers.Object.Children, 0);
        for (var i = 0; i < offers.Count; i++)
            shown += offers[i].ActiveSelf ? 1 : 0;
        if (shown == count)
            return;
        count = shown;
        isOpen &= count > 1;
        Arrange();
    }

    private void Move(bool opens)
    {
        isOpen = opens;
        More.SetActive(false);
        Beside.Object.SetActive(true);
        folding?.Kill();
        folding = new Sequence()
            .Append(Tween.Float(() => Window.Height, SetHeight, opens ? Unfolded : 0, FoldSeconds).Ease(Ease.OutCubic))
            .Join(Beside.FadeTo(opens ? 1 : 0, FoldSeconds))
            .OnComplete(Arrange).OwnedBy(this);
    }

    private void Arrange()
    {
        folding?.Kill();
        var isFolded = count > 1 && !isOpen;
        More.SetActive(isFolded);
        Beside.Object.SetActive(isOpen);
        Beside.Alpha = isOpen ? 1 : 0;
        Layout.RebuildNow(Offers.Object);
        MoreCount.text = $"{count}";
        SetHeight(isFolded ? 0 : Unfolded);
    }

    private void SetHeight(float height) => Window.OffsetMax = Window.OffsetMax with { Y = Window.OffsetMin.Y + height };
}
