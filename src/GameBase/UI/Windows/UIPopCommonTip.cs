using System.Collections;

namespace Quorvel.UI;

/// <summary>A short message that goes by itself.</summary>
public sealed class UIPopCommonTip : UIOrvaneAnimView
{
    private const float SecondsPerLetter = 0.05f;

    [Field] private UITextLocalization Text = null!;

    /// <summary>The frame that follows the text's size.</summary>
    [Field] private SceneObject? Frame;

    [Field] private float Delay = 0.5f;

    public override bool IsPassing => true;

    public void SetText(string text, bool asItIs)
    {
        Text.AsItIs = asItIs;
        Text.text = text;
    }

    /// <param name="delay">Seconds until it goes, if it can be read in them.</param>
    public void SetDelay(float delay) => Delay = delay;

    public override void Open() => OpenWith(Manager, overlap: true, pauses: PopType == PopType.Subview);

    public override void Show()
    {
        base.Show();
        StartRoutine(Live());
    }

    public override void PostClose()
    {
        base.PostClose();
        UITipCache.Instance.CloseTip();
    }

    private IEnumerator Live()
    {
        yield return Wait.NextFrame;
        if (Frame.Alive())
            Layout.RebuildNow(Frame);
        yield return Wait.Seconds(Math.Max(Delay, SecondsPerLetter * Text.TargetText!.Text.Length));
        Close();
    }
}
