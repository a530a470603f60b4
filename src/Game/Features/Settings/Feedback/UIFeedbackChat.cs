using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Something in the feedback's chat has another size now.</summary>
public sealed class FeedbackChatLayoutRebuildEvent : TamberGameEvent;

/// <summary>A chat whose questions and answers are written already. Under each answer stands the way to a person.</summary>
public sealed class UIFeedbackChat : Component
{
    [Field] private SceneObject RootRectTransform = null!;

    /// <summary>Scrolls.</summary>
    [Field] private SceneObject QuestionRoot = null!;

    [Field] private UIQuestionGroup QuestionGroupTemplate = null!;

    /// <summary>Stays the last.</summary>
    [Field] private UIQuestionSelectGroup QuestionSelect = null!;

    [Field] private float MoveToBottomDuration = 0.4f;
    [Field] private float SendMessageDelay = 2;

    private readonly List<UIQuestionGroup> ShowingQuestion = [];
    private Action? SendMessageAction;

    public void InitFeedbackChat(Action sendMessageAction)
    {
        SendMessageAction = sendMessageAction;
        QuestionGroupTemplate.Object.SetActive(false);
        RefreshFeedbackChat();
    }

    /// <summary>As if nothing had been said.</summary>
    public void RefreshFeedbackChat()
    {
        ShowingQuestion.ForEach(static question => question.Object.Destroy());
        ShowingQuestion.Clear();
        QuestionRoot.Box.AnchoredPosition = QuestionRoot.Box.AnchoredPosition with { Y = 0 };
        QuestionSelect.InitQuestionSelect();
    }

    public void OnQuestionButton(int questionID)
    {
        var question = QuestionGroupTemplate.Instantiate(QuestionRoot);
        question.Object.SetActive(true);
        ShowingQuestion.Add(question);
        QuestionSelect.Object.SetAsLastSibling();
        question.InitQuestionGroup(questionID, SendMessageDelay, () => SendMessageAction?.Invoke());
    }

    protected override void OnEnable() => this.Listen<FeedbackChatLayoutRebuildEvent>(ShowNewest);

    private void ShowNewest(FeedbackChatLayoutRebuildEvent _)
    {
        Layout.RebuildNow(QuestionRoot);
        Tweens.KillTarget(QuestionRoot);
        QuestionRoot.Box.AnchorYTo(Math.Max(0, QuestionRoot.Box.Height - RootRectTransform.Box.Height), MoveToBottomDuration);
    }
}

/// <summary>A part of the chat, which tells when it has grown.</summary>
public abstract class UIFeedbackChatPart : Component
{
    private const float LayoutDelay = 0.1f;

    public void UpdateLayout() => Tweens.Call(LayoutDelay, () =>
    {
        Layout.RebuildNow(Object);
        TamberEventManager.Raise(new FeedbackChatLayoutRebuildEvent());
    }).OwnedBy(this);
}

/// <summary>What the player can ask.</summary>
public sealed class UIQuestionSelectGroup : UIFeedbackChatPart
{
    public void InitQuestionSelect() => UpdateLayout();
}

/// <summary>A question of the player's with its answer.</summary>
public sealed class UIQuestionGroup : UIFeedbackChatPart
{
    [Field] private UITextLocalization AskText = null!, AnswerText = null!;

    /// <summary>Who gets what the player writes: a server inside the game keeps it to itself.</summary>
    [Field] private UITextLocalization ReaderText = null!;

    [Field] private Label UserNameText = null!;
    [Field] private UIUserAvatar UserAvatar = null!;
    [Field] private SceneObject SendMessageEntrance = null!;
    [Field] private Button SendMessageButton = null!;

    /// <param name="sendMessageDelay">Seconds until the way to a person appears.</param>
    public void InitQuestionGroup(int questionID, float sendMessageDelay, Action callback)
    {
        SendMessageEntrance.SetActive(false);
        UserNameText.Text = RichText.Escape(PlayerDataManager.Instance.UserName);
        UserAvatar.InitAvatar();
        AskText.text = $"FEEDBACK_FIXEDPROBLEM_ASK_{questionID}";
        AnswerText.text = $"FEEDBACK_FIXEDPROBLEM_ANSWER_{questionID}";
        ReaderText.text = GameServerAddress.IsShared ? "FEEDBACK_PERSON" : "FEEDBACK_PRACTICE";
        SendMessageButton.Clicked.RemoveAllListeners();
        SendMessageButton.Clicked.AddListener(callback);
        UpdateLayout();
        Tweens.Call(sendMessageDelay, () =>
        {
            SendMessageEntrance.SetActive(true);
            UpdateLayout();
        }).OwnedBy(this);
    }
}
