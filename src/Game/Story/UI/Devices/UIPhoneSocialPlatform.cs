/// <summary>One feed of posts.</summary>
public abstract class UIPhoneSocialPlatform : StoryAnimBase
{
    /// <summary>Begins with what a silent replay passed of the feed with this id, and forgets it.</summary>
    public abstract void InitContent(LineGroupSocialPlatform group, string socialPlatformID);
}
