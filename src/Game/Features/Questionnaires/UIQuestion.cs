namespace Quorvel.UI;

/// <summary>The question above an answer, and how far the player is.</summary>
public sealed class UIQuestion : Component
{
    [Field] public UITextLocalization QuestionText = null!;
    [Field] public Label? ProgressText;

    /// <summary>How a question wants to be answered.</summary>
    [Field] public UITextLocalization? TypeLabelText;

    [Field] private UIRect? RectTrans;
    [Field] private UIRect? FrameRect;

    public void ForceRebuild()
    {
        foreach (var rect in (UIRect?[])[FrameRect, RectTrans])
            if (rect is not null)
                Layout.RebuildNow(rect);
    }
}
