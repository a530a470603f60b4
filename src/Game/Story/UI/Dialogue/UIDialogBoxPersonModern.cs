using System.Numerics;

/// <summary>What somebody says or thinks.</summary>
public sealed class UIDialogBoxPersonModern : UIDialogBoxModern
{
    [Field] private Label textTitle = null!;

    /// <summary>Holds the name. In a choice the narrator may ask, who has none.</summary>
    [Field] private SceneObject nameplate = null!;

    /// <summary>The look of the box for thoughts, and the one for speech.</summary>
    [Field] private SceneObject thinkBubbles = null!, talkArrow = null!;

    private bool? isOnRight;

    public override void Init(LineDialogue line, bool isRefresh)
    {
        // Before the text is cut into pages: slanted letters take another width.
        var isThought = line.TalkingMode == CommandConstants.THINK;
        dialogText.SetItalics(isThought);
        thinkBubbles.SetActive(isThought);
        talkArrow.SetActive(!isThought);
        nameplate.SetActive(!line.IsNarrator);
        textTitle.Text = SpeakerName.Of(line);
        if (isOnRight ??= nameplate.Get<LayoutGroup>()!.Align == Alignment.Right)
            PlaceName(line.IsMC);
        base.Init(line, isRefresh);
        Layout.RebuildNow(Object.Box);
    }

    /// <summary>While readers speak, whom they speak to may stay in the picture: that isn't who the name means.</summary>
    private void PlaceName(bool isReader)
    {
        nameplate.Get<LayoutGroup>()!.Align = isReader ? Alignment.Left : Alignment.Right;
        // The ribbon's end points to the middle on both sides.
        textTitle.Object.LocalScale = textTitle.Object.Parent!.LocalScale = new Vector2(isReader ? -1 : 1, 1);
    }
}
