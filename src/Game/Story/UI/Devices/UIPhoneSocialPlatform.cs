using Quorvel;

/// <summary>An unpaid picture has come into the feed, or is paid now.</summary>
public sealed class ChangeSocialPlatformPaymentPointEvent(int point) : TamberGameEvent
{
    public readonly int Point = point;
}

public sealed class PhoneSocialPlatformFullScreenShowImageEvent(SceneObject image) : TamberGameEvent
{
    public readonly SceneObject Image = image;
}

/// <summary>One feed of posts.</summary>
public sealed class UIPhoneSocialPlatform : UIPhoneScreen
{
    [Field] private UIPhoneSocialPlatformInteractableArea interactableArea = null!;
    [Field] private UIPhoneSocialPlatformFullScreenBlack fullScreenBlack = null!;

    private string socialPlatformID = "";

    protected override UIPhoneInteractableArea Area => interactableArea;

    protected override string ConversationID => socialPlatformID;

    /// <summary>Begins with what a silent replay passed of the feed with this id, and forgets it.</summary>
    public void InitContent(LineGroupSocialPlatform group, string key)
    {
        foreach (var line in WriteLetterManager.Instance.GetCacheSocialPlatform(key))
            if (line is LineAddTweet tweet)
                DisplayTweet(tweet, isInstant: true);
            else if (line is LineAddComment comment)
                DisplayComment(comment, isInstant: true);
        WriteLetterManager.Instance.ClearCacheSocialPlatform(key);
    }

    public Tween Open(LineGroupSocialPlatform group, bool isInstant)
    {
        Show();
        socialPlatformID = group.SocialPlatformID;
        interactableArea.Init();
        fullScreenBlack.Init(this);
        ScreenCatcher?.ToggleActive(false);
        return new Sequence().AppendInterval(isInstant ? 0 : IN_TIME);
    }

    /// <param name="isInstant">It was read before the chapter was left.</param>
    public void DisplayTweet(LineAddTweet line, bool isInstant)
    {
        interactableArea.DisplayTweet(line, isInstant);
        BeginMessage(isInstant);
    }

    /// <param name="isInstant">It was read before the chapter was left.</param>
    public void DisplayComment(LineAddComment line, bool isInstant)
    {
        interactableArea.DisplayComment(line, isInstant);
        BeginMessage(isInstant);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen<ChangeSocialPlatformPaymentPointEvent>(OnChangePaymentPoint);
        this.Listen<PhoneSocialPlatformFullScreenShowImageEvent>(OnFullScreenShowImage);
    }

    private void OnChangePaymentPoint(ChangeSocialPlatformPaymentPointEvent change) => ChangePaymentPoint(change.Point);

    private void OnFullScreenShowImage(PhoneSocialPlatformFullScreenShowImageEvent shown)
    {
        Pause();
        fullScreenBlack.ShowImage(shown.Image);
    }
}
