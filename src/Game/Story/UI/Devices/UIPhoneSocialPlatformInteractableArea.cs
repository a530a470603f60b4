using Quorvel;
using Quorvel.UI;

/// <summary>Posts, and comments below them.</summary>
public sealed class UIPhoneSocialPlatformInteractableArea : UIPhoneInteractableArea
{
    [Field] private UIPhoneSocialPlatformComment MCComment = null!, Comment = null!;
    [Field] private UIPhoneSocialPlatformTweet Tweet = null!;

    public void DisplayTweet(LineAddTweet line, bool isInstant)
    {
        Add(Tweet).InitTweet(line);
        OnAdded(line.IsMC, isInstant);
    }

    public void DisplayComment(LineAddComment line, bool isInstant)
    {
        Add(line.IsMC ? MCComment : Comment).InitComment(line);
        OnAdded(line.IsMC, isInstant);
    }
}

public sealed class UIPhoneSocialPlatformTweet : UIPhonePicture
{
    [Field] private UITextLocalization displayName = null!, textLocalization = null!, commentNumText = null!, likeNumText = null!;
    [Field] private Image avatar = null!;

    /// <summary>Only posts with a picture have it.</summary>
    [Field] private SceneObject ImageGroup = null!;

    private LineAddTweet line = null!;

    public void InitTweet(LineAddTweet tweet)
    {
        line = tweet;
        UIPhoneSocialPlatformComment.ShowEntry(line, avatar, displayName, textLocalization, commentNumText, likeNumText);
        ImageGroup.SetActive(line._fileName != "");
        if (line._fileName != "")
            InitPicture(new PhonePicture(line._fileName, line._sendImageType, line._costAmount, line._costType, line._mode, line._tag,
                line._imageType, line._imageName, line._imageName2));
    }

    protected override void ChangePaymentPoint(int change) => TamberEventManager.Raise(new ChangeSocialPlatformPaymentPointEvent(change));

    protected override void ShowFullScreen(SceneObject image) => TamberEventManager.Raise(new PhoneSocialPlatformFullScreenShowImageEvent(image));

    protected override void TrackPayment() => StoryUtility.TrackEventStoryChoice(line, payamount);
}

public sealed class UIPhoneSocialPlatformComment : Component
{
    [Field] private UITextLocalization displayName = null!, textLocalization = null!, commentNumText = null!, likeNumText = null!;
    [Field] private Image avatar = null!;

    public void InitComment(LineAddComment line) => ShowEntry(line, avatar, displayName, textLocalization, commentNumText, likeNumText);

    internal static void ShowEntry(FeedLine line, Image avatar, UITextLocalization name, UITextLocalization text, UITextLocalization comments, UITextLocalization likes)
    {
        var code = StoryDirector.Instance.StoryCode;
        UIPhoneUserArea.SetAvatar(avatar, line._avatar == "" ? CharacterTools.GetAvatarImage(line._characterName)
            : ResourcesAsset.Load<Sprite>(ResourcesRoute.ChatAvatarSprite(code,
                CharacterTools.GetAvatarCustomName(line._avatar, line._characterName, line._avatarType))));
        name.ShowWords(line._displayName == "" ? SpeakerName.Of(line._characterName)
            : ANTLRUtility.ReplaceDisplayName(StoryUtility.GetStoryDialog(line.DisplayNameText)) ?? "");
        text.ShowWords(StoryUtility.TextOf(line.MessageText));
        ShowCount(comments, line._comment);
        ShowCount(likes, line._like);
    }

    /// <summary>What nobody has counted doesn't show.</summary>
    private static void ShowCount(UITextLocalization label, string count) => label.ShowInBox(CountText.OfScript(count));
}
