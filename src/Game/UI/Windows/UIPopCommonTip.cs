/*
 * Shows one text in an overlapping view and closes it after a delay. Show starts the Live routine,
 * which fits the frame, waits and calls Close; PostClose then informs UITipCache.
 */
using System.Collections;

namespace Quorvel.UI;

/// <summary>A short message that goes by itself.</summary>
public sealed class UIPopCommonTip : UIOrvaneAnimView
{
    [Field] private UITextLocalization text = null!;

    /// <summary>The frame that follows the text's size.</summary>
    [Field] private SceneObject? frame;

    [Field] private float Delay = 0.5f;

    public override bool IsPassing => true;

    public void SetText(string content, bool asItIs)
    {
        // Set before the text, so the flag already holds when the content is assigned.
        text.AsItIs = asItIs;
        text.text = content;
    }

    /// <param name="delay">Seconds until it goes.</param>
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
        if (frame.Alive())
            Layout.RebuildNow(frame);
        // Delay is read only here, so SetDelay still counts until one frame after Show.
        yield return Wait.Seconds(Delay);
        Close();
    }
}
