using Quorvel.UI;

/// <summary>The question below the things, and the button that takes the selected one.</summary>
public sealed class UIItemChoiceBottom : StoryAnimBase
{
    [Field] private UIItemChoiceConfirmBtn button = null!;
    [Field] private UITextLocalization promptText = null!;

    private LineGroupChoice _lgChoice = null!;
    private Action<LineOption>? _onClickButton;

    /// <param name="onClickButton">Gets the option that was taken, when it is recorded.</param>
    public void Init(LineGroupChoice lgc, Action<LineOption> onClickButton)
    {
        (_lgChoice, _onClickButton) = (lgc, onClickButton);
        button.Object.SetActive(false);
        promptText.ShowWords(StoryUtility.TextOf(lgc.PromptLine?.GetDialogue() ?? ""));
    }

    public void ChangeToChoice(LineOption option) => button.Refresh(option, _lgChoice.Tag, () => OnClickButton(option));

    private void OnClickButton(LineOption option)
    {
        StoryDirector.Instance.SDM.UpdateTasks(option, _lgChoice.Tag, button.Object);
        _lgChoice.Pick(_lgChoice.Options.IndexOf(option));
        _onClickButton?.Invoke(option);
    }
}
