/// <summary>What the reader's character could write. The options stand on the letter.</summary>
public sealed class UILetterChoiceModern : UIDefaultMainChoice
{
    /// <summary>What the character thinks about it.</summary>
    [Field] private UIDialogText Prompt = null!;

    public override void Init(LineGroupChoice lgc)
    {
        base.Init(lgc);
        Prompt.InstantDisplayText(StoryUtility.TextOf(lgc.PromptLine?.GetDialogue() ?? ""));
        FitButtons(Object);
        PlayButtonShowAnimation();
    }
}
