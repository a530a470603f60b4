using Quorvel;

/// <summary>An unpaid picture has come into the chat, or is paid now.</summary>
public sealed class ChangeChatPaymentPointEvent(int point) : TamberGameEvent
{
    public readonly int Point = point;
}

public sealed class PhoneChatFullScreenShowImageEvent(SceneObject image) : TamberGameEvent
{
    public readonly SceneObject Image = image;
}

/// <summary>One conversation on the telephone.</summary>
public sealed class UIPhoneChat : UIPhoneScreen
{
    [Field] private UIPhoneChatTopArea topArea = null!, unknownArea = null!;
    [Field] private UIPhoneChatInteractableArea interactableArea = null!;
    [Field] private UIPhoneChatFullScreenBlack fullScreenBlack = null!;

    /// <summary>Over the telephone while something is told or thought.</summary>
    [Field] private CanvasGroup TopMask = null!;

    [Field] private float MaskOutTime = 0.25f;

    private string chatID = "", displayName = "";
    private ChatShowType curShowType = ChatShowType.Display;
    private int dialogCount, curDialogCount;
    private Tween? veil;

    /// <summary>Whom the reader's character writes with.</summary>
    public string CallerName { get; private set; } = "";

    protected override UIPhoneInteractableArea Area => interactableArea;

    protected override string ConversationID => chatID;

    /// <summary>Begins with what a silent replay passed of the chat with this id, and forgets it.</summary>
    public void InitDialogue(LineGroupChat group, string key)
    {
        CallerName = group.ChatTarget;
        DisplayChangeChatType(group.ShowType, group.DisplayName, group.Avatar, isForce: true);
        foreach (var line in WriteLetterManager.Instance.GetCacheChat(key))
            if (line is LineDialogue dialogue)
                DisplayDialogue(dialogue, isInstant: true);
            else if (line is LineSendImage image)
                DisplayChatImage(image, isInstant: true);
        WriteLetterManager.Instance.ClearCacheChat(key);
    }

    public Tween Open(LineGroupChat group, bool isInstant)
    {
        Show();
        (chatID, CallerName) = (group.ChatID, group.ChatTarget);
        interactableArea.Init();
        fullScreenBlack.Init(this);
        TopMask.Object.SetActive(false);
        DisplayChangeChatType(group.ShowType, group.DisplayName, group.Avatar, isForce: true);
        return new Sequence().AppendInterval(isInstant ? 0 : IN_TIME);
    }

    /// <param name="isInstant">It was read before the chapter was left.</param>
    public void DisplayDialogue(LineDialogue line, bool isInstant)
    {
        dialogCount = interactableArea.DisplayDialogue(line, displayName, isInstant);
        curDialogCount = 0;
        BeginMessage(isInstant);
    }

    /// <param name="isInstant">It was seen before the chapter was left.</param>
    public void DisplayChatImage(LineSendImage line, bool isInstant)
    {
        interactableArea.DisplayChatImage(line, displayName, isInstant);
        dialogCount = curDialogCount = 1;
        BeginMessage(isInstant);
    }

    public override void DisplayChoice(LineGroupChoice group)
    {
        HideMask();
        base.DisplayChoice(group);
    }

    /// <summary>Nothing happens when the other one shows this way already.</summary>
    public void ChangeChatType(ChatShowType showType, string name, string avatarName) =>
        DisplayChangeChatType(showType, name, avatarName, isForce: false);

    /// <summary>A long message comes in several bubbles, each with a tap.</summary>
    public override void OnClick()
    {
        if (curDialogCount + 1 >= dialogCount)
        {
            base.OnClick();
            return;
        }
        TamberEventManager.Raise(new ClickScreenEvent());
        DisplayNextDialog();
        WaitForTap(OnClick);
    }

    public void DisplayNextDialog() => interactableArea.DisplayPartialDialogue(++curDialogCount, displayName);

    public void ShowMask()
    {
        TopMask.Object.SetActive(true);
        FadeMask(1);
    }

    public void HideMask()
    {
        if (TopMask.Object.ActiveSelf)
            FadeMask(0).OnComplete(() => TopMask.Object.SetActive(false));
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        TopMask.Alpha = 0;
        this.Listen<ChangeChatPaymentPointEvent>(OnChangePaymentPoint);
        this.Listen<PhoneChatFullScreenShowImageEvent>(OnFullScreenShowImage);
    }

    /// <summary>In place of the fade before: a reader may tap quicker.</summary>
    private Tween FadeMask(float alpha)
    {
        veil?.Kill();
        RecordTween(veil = TopMask.FadeTo(alpha, MaskOutTime));
        return veil;
    }

    private void OnChangePaymentPoint(ChangeChatPaymentPointEvent change) => ChangePaymentPoint(change.Point);

    private void OnFullScreenShowImage(PhoneChatFullScreenShowImageEvent shown)
    {
        Pause();
        fullScreenBlack.ShowImage(shown.Image);
    }

    private void DisplayChangeChatType(ChatShowType showType, string name, string avatarName, bool isForce)
    {
        if (!isForce && showType == curShowType)
            return;
        curShowType = showType;
        if (name == "" && showType == ChatShowType.Unknown)
            name = StoryUtility.UnknownName;
        topArea.Object.SetActive(showType != ChatShowType.Unknown);
        unknownArea.Object.SetActive(showType == ChatShowType.Unknown);
        displayName = showType == ChatShowType.Display ? "" : name;
        switch (showType)
        {
            case ChatShowType.Unknown:
                unknownArea.SetDisplayName(name);
                break;
            case ChatShowType.Custom:
                topArea.InitCustom(avatarName, CallerName);
                if (name != "")
                    topArea.SetDisplayNameId(name);
                break;
            default:
                topArea.Init(CallerName);
                break;
        }
    }
}
