namespace Quorvel.UI;

/// <summary>A tag is as wide as its words, up to a limit.</summary>
public sealed class UICalendarTagSize : Component
{
    private const float MaxWidth = 195, SecondsUntilItStands = 0.2f;

    [Field] private SizeFitter Fitter = null!;

    protected override void OnStart()
    {
        Fitter.Enabled = true;
        Layout.RebuildNow(Object);
        Tweens.Call(SecondsUntilItStands, () =>
        {
            if (Object.Box.Width <= MaxWidth)
                return;
            Fitter.Enabled = false;
            Object.Box.Width = MaxWidth;
        }).OwnedBy(this);
    }
}
