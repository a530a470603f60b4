namespace Fablet.Content;

/// <summary>After a call within a chat the story goes on in the room.</summary>
internal sealed class LostScreens : IChapterCheck
{
    /// <summary>Told when somebody speaks before the next screen.</summary>
    private ScriptFault? lost;

    public IEnumerable<ScriptFault> Check(Statement statement)
    {
        if (lost is { } doubt && statement.Command == Statement.Speech)
            yield return doubt;
        if (statement.Command == Statement.Speech || Chapter.Screens.Contains(statement.Command))
            lost = null;
        if (statement.In(statement.Ends) is { } ended && Chapter.Screens.Contains(ended.Command))
            lost = ended.In(Chapter.Screens) is not { } around ? null
                : statement.Start.Doubt($"\"{around.Command}\" of line {around.Start.Line} ends here, too: what follows is read in the room. Begin it again below.");
    }
}
