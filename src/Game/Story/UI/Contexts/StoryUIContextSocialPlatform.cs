/// <summary>A feed of posts. Has no view yet: its dialogue shows as in plain reading.</summary>
public sealed class StoryUIContextSocialPlatform : StoryUIContextDialogue
{
    /// <summary>The line ends at the next tap.</summary>
    public void DisplayComment(LineAddComment line) => line.EndExecute();

    public void InstantDisplayComment(LineAddComment line) { }

    /// <summary>The line ends at the next tap.</summary>
    public void DisplayTweet(LineAddTweet line) => line.EndExecute();

    public void InstantDisplayTweet(LineAddTweet line) { }
}
