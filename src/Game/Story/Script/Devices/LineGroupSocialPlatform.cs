/// <summary>"*AddSocialPlatform" to "*RemoveSocialPlatform": a feed with posts and comments.</summary>
public sealed class LineGroupSocialPlatform(LineComponent? parent = null) : LineGroupPresentation(parent)
{
    public override LineType Type => LineType.GroupSocialPlatform;

    /// <summary>Feeds of one id show what was posted before.</summary>
    public string SocialPlatformID { get; set; } = "";

    public override void PrepareResource() => DisplayManager.InstantDisplaySocialPlatform(this);

    /// <summary>A later feed with this id shows its posts again.</summary>
    public override void CloseOnScreen(FastCompleteResourceCache screen) =>
        screen.Close(this).ForEach(line => WriteLetterManager.Instance.AddCacheSocialPlatform(SocialPlatformID, line));

    protected override void Open(Action onOpen) => DisplayManager.DisplaySocialPlatform(this, onOpen);
}
