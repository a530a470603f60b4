using Quorvel.FeedbackSystem;

namespace Quorvel.UI;

/// <summary>First a chat with common problems, then the form.</summary>
public sealed class UIFeedbackGroup : Component
{
    private const string NotSent = "FEEDBACK_SEND_ERROR";

    [Field] private UIFeedbackChat UIFeedbackChat = null!;
    [Field] private UISendMessage UISendMessage = null!;

    /// <summary>Length of a letter in UTF-16 units.</summary>
    [Field] private int CountMin = 15, CountMax = 300;

    /// <summary>Base64 by place, empty where there is none.</summary>
    private List<string> AttachImages = [];

    private bool isPicking;

    public void InitFeedbackGroup() => ShowFeedbackChat();

    public void ShowFeedbackChat()
    {
        UISendMessage.Object.SetActive(false);
        UIFeedbackChat.Object.SetActive(true);
        UIFeedbackChat.InitFeedbackChat(OnEnterSendMessageButton);
    }

    public void ShowSendMessage()
    {
        UIFeedbackChat.Object.SetActive(false);
        UISendMessage.Object.SetActive(true);
        AttachImages = [.. UISendMessage.Images.Select(static _ => "")];
        UISendMessage.InitSendMessage();
    }

    public void OnEnterSendMessageButton() => ShowSendMessage();

    public void OnBackFeedbackChatButton() => ShowFeedbackChat();

    /// <param name="index">From 1.</param>
    public void OnUploadImageButton(int index)
    {
        if (index < 1 || index > AttachImages.Count)
        {
            LogUtil.Error($"Feedback image index is out of range: {index}");
            return;
        }
        if (isPicking)
            return;
        isPicking = true;
        FeedbackManager.Instance.PickImage(path =>
        {
            isPicking = false;
            if (!this.Alive())
                return;
            if (string.IsNullOrEmpty(path))
            {
                LogUtil.Debug("Image path is null");
                return;
            }
            LogUtil.Debug("Feedback image selected.");
            if (FeedbackManager.Instance.UploadImage(path) is not { Length: > 0 } picture || FeedbackManager.Instance.LoadSprit(picture) is not { } sprite)
            {
                LogUtil.Warning("Feedback image is invalid, unsupported, or too large.");
                UITipCache.Instance.AddTipsDict("FEEDBACK_PICTURE_ERROR");
                return;
            }
            AttachImages[index - 1] = picture;
            UISendMessage.Images[index - 1].Sprite = sprite;
            UISendMessage.Images[index - 1].Color = Color.White;
        });
    }

    public bool IsContentCountLegal(string content) => content.Length >= CountMin && content.Length <= CountMax;

    public void OnSubmitButton()
    {
        // The picture that is being chosen is to come along.
        if (isPicking)
            return;
        var (email, message) = (UISendMessage.EmailInputField.Text, UISendMessage.MessageInputField.Text);
        var isEmail = RegexUtil.MatchEmail(email);
        if (!isEmail || !IsContentCountLegal(message))
        {
            var fault = isEmail ? "FEEDBACK_CONTENTLENGTH_ERROR" : "FEEDBACK_EMAIL_ERROR";
            UIPopCommonWarningMin.CreateView(fault, "SETTINGS_FEEDBACK", "BTN_CONFIRM", "", bSingleButton: true)?.Open();
            return;
        }
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        FeedbackManager.Instance.SendFeedback(message, email, AttachImages.FindAll(static picture => picture.Length > 0),
            static () =>
            {
                TamberEventManager.Raise(FullScreenLock.UnlockEvent);
                FeedbackManager.Instance.Draft = ("", "");
                TamberEventManager.Raise(new FeedbackPopCloseEvent());
                UITipCache.Instance.TakeBack(NotSent);
                UITipCache.Instance.AddTipsDict(GameServerAddress.IsShared ? "FEEDBACK_SENT" : "FEEDBACK_KEPT");
            },
            static () =>
            {
                TamberEventManager.Raise(FullScreenLock.UnlockEvent);
                UITipCache.Instance.AddTipsDict(NotSent);
            });
    }
}

/// <summary>The form.</summary>
public sealed class UISendMessage : Component
{
    [Field] public TextInput EmailInputField = null!;
    [Field] public TextInput MessageInputField = null!;
    [Field] private Label MessageCount = null!;
    [Field] private int CountMax = 300;

    /// <summary>One for each picture that can come along.</summary>
    [Field] public List<Image> Images = [];

    public void InitSendMessage()
    {
        (EmailInputField.Text, MessageInputField.Text) = FeedbackManager.Instance.Draft;
        OnMessageChange();
        foreach (var image in Images)
            image.Color = image.Color with { A = 0 };
        (EmailInputField.Text.Length == 0 ? EmailInputField : MessageInputField).Activate();
    }

    protected override void OnCreate()
    {
        MessageInputField.Changed.AddListener(_ => OnMessageChange());
        EmailInputField.Changed.AddListener(_ => KeepDraft());
        MessageInputField.Changed.AddListener(_ => KeepDraft());
    }

    public void OnMessageChange() => MessageCount.Text = $"{MessageInputField.Text.Length}/{CountMax}";

    private void KeepDraft() => FeedbackManager.Instance.Draft = (EmailInputField.Text, MessageInputField.Text);
}
