/// <summary>
/// Reports SocialPlatform, while its namesake block reports GroupSocialPlatform.
/// </summary>
public sealed class LineSocialPlatform : Line
{
    public override LineType Type => LineType.SocialPlatform;
}
