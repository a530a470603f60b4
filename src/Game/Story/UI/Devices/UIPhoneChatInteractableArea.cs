using Quorvel;
using Quorvel.UI;

/// <summary>Messages and pictures: the reader's character on the right, all others on the left.</summary>
public sealed class UIPhoneChatInteractableArea : UIPhoneInteractableArea
{
    /// <summary>Lines of text in one bubble.</summary>
    private const int MAX_LINE_COUNT = 6;

    [Field] private UIPhoneChatMessage leftMessage = null!, rightMessage = null!;
    [Field] private UIPhoneChatImage leftImage = null!, rightImage = null!;

    private LineDialogue lineDialogue = null!;
    private List<string> dialogStringList = [];

    /// <returns>How many bubbles the message takes. One that is shown again has all of them at once.</returns>
    public int DisplayDialogue(LineDialogue line, string displayName, bool isInstant)
    {
        lineDialogue = line;
        var text = StoryUtility.TextOf(line.RawDialogue);
        var bubble = Add(line.IsMC ? rightMessage : leftMessage);
        // The width decides where the text is cut.
        bubble.InitMessage(line, text, displayName);
        MoveToBottomOfPage();
        dialogStringList = StoryTextSplit.CalculateDialogString(text, MAX_LINE_COUNT, bubble.TextLocalization.TargetText!);
        bubble.InitMessage(line, dialogStringList[0], displayName);
        OnAdded(line.IsMC, isInstant);
        if (isInstant)
            for (var i = 1; i < dialogStringList.Count; i++)
                AddPart(i, displayName, isInstant: true);
        return dialogStringList.Count;
    }

    public void DisplayPartialDialogue(int dialogIndex, string displayName) => AddPart(dialogIndex, displayName, isInstant: false);

    public void DisplayChatImage(LineSendImage line, string displayName, bool isInstant)
    {
        Add(line.IsMC ? rightImage : leftImage).InitImage(line, displayName);
        OnAdded(line.IsMC, isInstant);
    }

    private void AddPart(int index, string displayName, bool isInstant)
    {
        Add(lineDialogue.IsMC ? rightMessage : leftMessage).InitMessage(lineDialogue, dialogStringList[index], displayName);
        OnAdded(lineDialogue.IsMC, isInstant);
    }
}

public sealed class UIPhoneChatMessage : Component
{
    [Field] private UITextLocalization displayName = null!, textLocalization = null!;

    public UITextLocalization TextLocalization => textLocalization;

    /// <param name="unknownName">The other one's name in a chat that hides who it is; else empty.</param>
    public void InitMessage(LineDialogue line, string dialog, string unknownName)
    {
        ShowSender(displayName, line.IsMC, SpeakerName.Of(line), unknownName);
        textLocalization.ShowWords(dialog);
    }

    internal static void ShowSender(UITextLocalization label, bool isMC, string name, string unknownName) =>
        label.ShowWords(unknownName != "" && !isMC ? StoryUtility.TextOf(unknownName) : name);
}

public sealed class UIPhoneChatImage : UIPhonePicture
{
    [Field] private UITextLocalization displayName = null!;

    private LineSendImage line = null!;

    public void InitImage(LineSendImage image, string unknownName)
    {
        line = image;
        UIPhoneChatMessage.ShowSender(displayName, line.IsMC, SpeakerName.Of(line), unknownName);
        InitPicture(new PhonePicture(line.FileName, line.SendImageType, line.CostAmount, line.CostType, line.Mode ?? "", line.Tag ?? "",
            line.VideoType, line.VideoName, line.VideoName2));
    }

    protected override void ChangePaymentPoint(int change) => TamberEventManager.Raise(new ChangeChatPaymentPointEvent(change));

    protected override void ShowFullScreen(SceneObject image) => TamberEventManager.Raise(new PhoneChatFullScreenShowImageEvent(image));

    protected override void TrackPayment() => StoryUtility.TrackEventStoryChoice(line, payamount);
}
