using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>A chat whose questions and answers are written already. Under each answer stands the way to a person.</summary>
public sealed class UIFeedbackChat : Component
{
    [Field] private SceneObject RootRectTransform = null!;

    /// <summary>Scrolls.</summary>
    [Field] private SceneObject QuestionRoot = null!;

    [Field] private UIQuestionGroup QuestionGroupTemplate = null!;

    /// <summary>Stays the last.</summary>
    [Field] private SceneObject QuestionSelect = null!;

    [Field] private float MoveToBottomDuration = 0.4f;
    [Field] private float SendMessageDelay = 2;

    private readonly List<UIQuestionGroup> ShowingQuestion = [];
    private Action? SendMessageAction;

    public void InitFeedbackChat(Action sendMessageAction)
    {
        SendMessageAction = sendMessageAction;
        QuestionGroupTemplate.Object.SetActive(false);
        ShowingQuestion.ForEach(static question => question.Object.Destroy());
        ShowingQuestion.Clear();
        QuestionRoot.Box.AnchoredPosition = QuestionRoot.Box.AnchoredPosition with { Y = 0 };
    }

    public void OnQuestionButton(int questionID)
    {
        var question = QuestionGroupTemplate.Instantiate(QuestionRoot);
        question.Object.SetActive(true);
        ShowingQuestion.Add(question);
        QuestionSelect.SetAsLastSibling();
        question.InitQuestionGroup(questionID, SendMessageDelay, () => SendMessageAction?.Invoke(), ShowNewest);
        ShowNewest();
    }

    private void ShowNewest()
    {
        if (!this.Alive())
            return;
        Layout.RebuildNow(QuestionRoot);
        Tweens.KillTarget(QuestionRoot);
        QuestionRoot.Box.AnchorYTo(Math.Max(0, QuestionRoot.Box.Height - RootRectTransform.Box.Height), MoveToBottomDuration);
    }
}

/// <summary>A question of the player's with its answer.</summary>
public sealed class UIQuestionGroup : Component
{
    [Field] private UITextLocalization AskText = null!, AnswerText = null!;
    [Field] private Label UserNameText = null!;
    [Field] private SceneObject SendMessageEntrance = null!;
    [Field] private Button SendMessageButton = null!;

    /// <param name="grown">The way to a person has appeared.</param>
    public void InitQuestionGroup(int questionID, float sendMessageDelay, Action callback, Action grown)
    {
        SendMessageEntrance.SetActive(false);
        UserNameText.Text = RichText.Escape(PlayerDataManager.Instance.UserName);
        AskText.text = $"FEEDBACK_FIXEDPROBLEM_ASK_{questionID}";
        AnswerText.text = $"FEEDBACK_FIXEDPROBLEM_ANSWER_{questionID}";
        SendMessageButton.Clicked.RemoveAllListeners();
        SendMessageButton.Clicked.AddListener(callback);
        Tweens.Call(sendMessageDelay, () =>
        {
            SendMessageEntrance.SetActive(true);
            grown();
        }).OwnedBy(this);
    }
}
