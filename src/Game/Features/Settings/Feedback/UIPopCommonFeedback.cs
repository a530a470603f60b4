namespace Quorvel.UI;

/// <summary>A letter has gone out: its form may close.</summary>
public sealed class FeedbackPopCloseEvent : TamberGameEvent;

/// <summary>Where players get help: answers to common questions, and a way to write to the makers.</summary>
public sealed class UIPopCommonFeedback : UIOrvaneAnimView
{
    [Field] private UIFeedbackGroup FeedbackGroup = null!;
    [Field] private UIHelpGroup HelpGroup = null!;

    /// <summary>Marks on the two tabs.</summary>
    [Field] private SceneObject FeedbackCheak = null!, HelpCheak = null!;

    /// <summary>This view is open: the start of the game waits meanwhile.</summary>
    public static bool IsOpening { get; private set; }

    protected override void OnEnable() => this.Listen<FeedbackPopCloseEvent>(OnSent);

    // Also when a change of scene takes it away.
    protected override void OnDestroy()
    {
        base.OnDestroy();
        IsOpening = false;
    }

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true);

    public override void Show()
    {
        base.Show();
        OnFeedbackBtn();
        IsOpening = true;
    }

    public override void Close()
    {
        base.Close();
        IsOpening = false;
    }

    public void OnFeedbackBtn()
    {
        ShowTab(isHelp: false);
        FeedbackGroup.ShowFeedbackChat();
    }

    public void OnHelpBtn()
    {
        ShowTab(isHelp: true);
        HelpGroup.InitHelpQuestions();
    }

    private void ShowTab(bool isHelp)
    {
        FeedbackCheak.SetActive(!isHelp);
        FeedbackGroup.Object.SetActive(!isHelp);
        HelpCheak.SetActive(isHelp);
        HelpGroup.Object.SetActive(isHelp);
    }

    private void OnSent(FeedbackPopCloseEvent _) => Close();
}
