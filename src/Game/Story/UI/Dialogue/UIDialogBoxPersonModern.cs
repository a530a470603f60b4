/// <summary>What somebody says or thinks.</summary>
public sealed class UIDialogBoxPersonModern : UIDialogBoxModern
{
    [Field] private Label textTitle = null!;

    /// <summary>Holds the name. In a choice the narrator may ask, who has none.</summary>
    [Field] private SceneObject nameplate = null!;

    /// <summary>The look of the box for thoughts, and the one for speech.</summary>
    [Field] private SceneObject thinkBubbles = null!, talkArrow = null!;

    public override void Init(LineDialogue line, bool isRefresh)
    {
        // Before the text is cut into pages: slanted letters take another width.
        var isThought = line.TalkingMode == CommandConstants.THINK;
        dialogText.SetItalics(isThought);
        thinkBubbles.SetActive(isThought);
        talkArrow.SetActive(!isThought);
        nameplate.SetActive(!line.IsNarrator);
        ShowName(textTitle, line);
        base.Init(line, isRefresh);
        Layout.RebuildNow(Object.Box);
    }
}
