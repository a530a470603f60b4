using Quorvel;

/// <summary>A feed of posts. Nobody speaks in it; what is told all the same comes in a box.</summary>
public sealed class StoryUIContextSocialPlatform : StoryUIContextPhoneScreen
{
    private UIPhoneSocialPlatform? phoneSocialPlatform;

    protected override string ReportName => "SocialPlatform";

    protected override UIPhoneScreen? Telephone => phoneSocialPlatform;

    public override void DisplayDialogue(LineDialogue ld)
    {
        LogUtil.Error("[SocialPlatform] Dialog not used in SocialPlatform!");
        base.DisplayDialogue(ld);
    }

    /// <summary>The line ends at the next tap.</summary>
    public void DisplayComment(LineAddComment line)
    {
        if (phoneSocialPlatform is null)
            line.EndExecute();
        else
            phoneSocialPlatform.DisplayComment(line, isInstant: false);
    }

    public void InstantDisplayComment(LineAddComment line) => phoneSocialPlatform?.DisplayComment(line, isInstant: true);

    /// <summary>The line ends at the next tap.</summary>
    public void DisplayTweet(LineAddTweet line)
    {
        if (phoneSocialPlatform is null)
            line.EndExecute();
        else
            phoneSocialPlatform.DisplayTweet(line, isInstant: false);
    }

    public void InstantDisplayTweet(LineAddTweet line) => phoneSocialPlatform?.DisplayTweet(line, isInstant: true);

    protected override Tween Open(LineComponent line, bool isInstant)
    {
        phoneSocialPlatform = line is LineGroupSocialPlatform group ? UIManager.GetPhoneSocialPlatform(group) : null;
        return phoneSocialPlatform?.Open((LineGroupSocialPlatform)line, isInstant) ?? new Sequence();
    }
}
