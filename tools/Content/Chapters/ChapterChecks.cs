namespace Fablet.Content;

/// <summary>Knows mistakes of one kind, which the game would pass over without a word.</summary>
internal interface IChapterCheck
{
    /// <summary>Gets all statements of a chapter, in their order.</summary>
    IEnumerable<ScriptFault> Check(Statement statement);
}

internal static class ChapterChecks
{
    /// <param name="read">The chapters that readers of this one know, with itself.</param>
    public static IEnumerable<ScriptFault> Run(SourceFile script, StoryFiles files, IReadOnlyList<Chapter> read, ReaderValues values, SoundPlan? sounds)
    {
        var figures = new Figures(files, script.Chapter, values);
        // Of what is wrong in one line, the first is told first.
        IChapterCheck[] checks =
        [
            new Parameters(), new NamedFiles(files), new Views(files), new StoryThings(files), new Searches(files), new ScenesAndSounds(files, script.Name, sounds),
            new Callers(files, figures), new People(figures), new Looks(figures, read), new Values(values, figures), new Tags(files, script.Chapter),
            new Names(files, figures, values, read), new Texts(files), new Pages(), new LostLines(), new LostScreens(),
        ];
        return from statement in script.Chapter.Statements from check in checks from finding in check.Check(statement) select finding;
    }
}
