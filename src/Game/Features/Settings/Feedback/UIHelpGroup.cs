namespace Quorvel.UI;

/// <summary>An answer has been unfolded or folded.</summary>
public sealed class HelpGroupLayoutRebuildEvent : TamberGameEvent;

/// <summary>Common questions. A tap unfolds the answer.</summary>
public sealed class UIHelpGroup : Component
{
    [Field] private SceneObject QuestionRoot = null!;
    [Field] private UIHelpQuestionGroup QuestionGroupTemplate = null!;
    [Field] private int HelpQuestionCount;

    /// <summary>What a folded answer still shows of itself.</summary>
    [Field] private float HideHeight;

    private readonly List<UIHelpQuestionGroup> ShowingQuestion = [];

    public void InitHelpGroup() => InitHelpQuestions();

    public void InitHelpQuestions()
    {
        QuestionGroupTemplate.Object.SetActive(false);
        for (var number = 1; number <= HelpQuestionCount; number++)
        {
            if (ShowingQuestion.Count < number)
                ShowingQuestion.Add(QuestionGroupTemplate.Instantiate(QuestionRoot));
            ShowingQuestion[number - 1].InitHelpQuestion(number, HideHeight);
        }
    }

    protected override void OnEnable() => this.Listen<HelpGroupLayoutRebuildEvent>(Rebuild);

    private void Rebuild(HelpGroupLayoutRebuildEvent _) => Layout.RebuildNow(QuestionRoot);
}

public enum HelpQuestionState { Hide, Open }

public sealed class UIHelpQuestionGroup : Component
{
    [Field] private UITextLocalization QuestionText = null!, AnswerText = null!;
    [Field] private LayoutElement answerSize = null!;
    [Field] private SceneObject? Arrow;

    private float hideHeight;

    public HelpQuestionState State { get; private set; }

    public void InitHelpQuestion(int questionID, float hideHeight)
    {
        this.hideHeight = hideHeight;
        Object.SetActive(true);
        QuestionText.text = $"FEEDBACK_HELP_ASK_{questionID}";
        AnswerText.text = $"FEEDBACK_HELP_ANSWER_{questionID}";
        HideQuestion();
    }

    public void OpenQuestion() => Fold(HelpQuestionState.Open);

    public void HideQuestion() => Fold(HelpQuestionState.Hide);

    public void OnOpenButton() => Fold(State == HelpQuestionState.Hide ? HelpQuestionState.Open : HelpQuestionState.Hide);

    public void UpdateLayout() => TamberEventManager.Raise(new HelpGroupLayoutRebuildEvent());

    private void Fold(HelpQuestionState state)
    {
        State = state;
        if (Arrow is not null)
            Arrow.LocalAngle = state == HelpQuestionState.Open ? 90 : -90;
        answerSize.PreferredHeight = state == HelpQuestionState.Open ? -1 : hideHeight;
        UpdateLayout();
    }
}
