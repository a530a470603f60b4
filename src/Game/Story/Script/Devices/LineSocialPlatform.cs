/// <summary>"*AddSocialPlatform anna_feed" to "*RemoveSocialPlatform": a feed with posts and comments.</summary>
public sealed class LineSocialPlatform() : LineStartEnd(CommandConstants.ADD_SOCIAL_PLATFORM, CommandConstants.REMOVE_SOCIAL_PLATFORM)
{
    private string platformID = "";

    public override LineType Type => LineType.SocialPlatform;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lsocial_platformContext)node;
        command = statement.social_platform().GetText();
        platformID = statement.social_platform_id()?.GetText() ?? "";
    }

    public override LineGroup CreateLineGroup() => new LineGroupSocialPlatform(this) { SocialPlatformID = platformID };

    public override string ToString() => IsStart() && platformID != "" ? $"*{command} {platformID}" : "*" + command;

    public override string ToString(string keyID) => ToString();
}
