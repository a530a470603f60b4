using Quorvel;

/// <summary>The prompt in a dialogue box, the options below it.</summary>
public sealed class UIMainChoiceModern : UIDefaultMainChoice
{
    [Field] private UIDialogBoxModern dialogBox = null!;
    [Field] private SceneObject Root = null!;

    public override void Init(LineGroupChoice lgc)
    {
        base.Init(lgc);
        Root.Name = "Root_" + lgc.Tag;
        FitButtons();
        dialogBox.IsOpenScreenBtn = false;
        dialogBox.Init(lgc.PromptLine!, isRefresh: true);
        dialogBox.SetOnCompleteCallback(ShowOptions);
        dialogBox.SetLockScreenWhenTypingText(true);
        dialogBox.Open();
        Layout.RebuildNow(Root);
    }

    private void ShowOptions() => DODelay(GlobalSettings.Current.delayPlayChoiceAnimation, () =>
    {
        Object.SetActive(true);
        PlayButtonShowAnimation();
    });

    /// <summary>Each option's place is as high as its text, before the button comes.</summary>
    private void FitButtons()
    {
        Layout.RebuildNow(Root);
        for (var i = 0; i < ButtonCount; i++)
            buttonContainers[i].Get<LayoutElement>()!.PreferredHeight = buttons[i].MeasureHeight();
    }
}
