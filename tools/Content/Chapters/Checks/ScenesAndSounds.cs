namespace Fablet.Content;

/// <summary>Places, tunes and sounds that there aren't.</summary>
/// <param name="chapter">Its name: "S001.1".</param>
internal sealed class ScenesAndSounds(StoryFiles files, string chapter, SoundPlan? plan) : IChapterCheck
{
    private readonly HashSet<string> sounds = plan?.Names.Values.ToHashSet() ?? [];

    public IEnumerable<ScriptFault> Check(Statement statement)
    {
        if (statement.Words is not [var name, ..])
            yield break;
        if (statement.Command == "*Scene" && !files.Has($"Scenes/{files.Code}/{name.Text}"))
            yield return name.Fault($"There is no scene Scenes/{files.Code}/{name.Text}.xml.");
        // In the banks each chapter has its own list of tunes, by the chapter's name: S001_1.
        if (statement.Command == "*PlayMusic" && chapter.Replace('.', '_') is var list && !(sounds.Contains(name.Text) && sounds.Contains(list + "_BGM_Play")))
            yield return NoSound(name, "music/", list);
        if (statement.Command is "*PlaySound" or "*StopSound" && !sounds.Contains($"{files.Code}_{name.Text}_Play"))
            yield return NoSound(name, "story/", files.Code);
    }

    private ScriptFault NoSound(Word name, string folder, string owner) => name.Fault(
        plan?.Scores.Contains(folder + name.Text) == true ? $"No bank in Sound/Banks.json has {name.Text} for {owner}." : $"There is no Sound/{folder}{name.Text}.score.");
}
