using Fablet.Engine;

namespace Fablet.Content;

/// <summary>
/// Which banks there are and what is in them, as "Sound/Banks.json" says. Unless that file says otherwise, a story has the tunes that its
/// chapters play, and every sound.
/// </summary>
internal sealed class SoundPlan
{
    public const string LogicalPath = "Sound/Banks";

    private readonly Faults faults;
    private readonly Dictionary<uint, string> names = [];
    private readonly List<Draft> drafts = [];

    /// <param name="scores">Such as "music/harbour".</param>
    /// <param name="chapters">Scripts by chapter, such as "S001_1".</param>
    public SoundPlan(SourceFile source, IReadOnlyCollection<string> scores, IReadOnlyDictionary<string, SourceFile> chapters, Faults faults)
    {
        (Source, Scores, this.faults) = (source, scores, faults);
        var read = new BankPlans();
        var found = new List<string>();
        using (var json = RecordImporter.Parse([.. "{\"Banks\":"u8, .. source.Bytes, .. "}"u8]))
            RecordReader.Fill(read, json.RootElement, source.Shown, null, found);
        faults.AddRange(found);
        foreach (var code in chapters.Keys.Select(static chapter => chapter.Split('_')[0]).Distinct())
        {
            read.Banks.TryAdd($"{code}_Scene_BGM", new BankPlan { Chapters = { [$"{code}_*"] = ["music/*"] } });
            read.Banks.TryAdd($"{code}_SFX", new BankPlan { Effects = { [$"{code}_*"] = "story/*" } });
        }
        foreach (var (name, plan) in read.Banks)
            drafts.Add(Arrange(name, plan, chapters));
    }

    public SourceFile Source { get; }

    /// <summary>All there are, by path below "Sound/".</summary>
    public IReadOnlyCollection<string> Scores { get; }

    /// <summary>Names of events, states and their groups by the numbers that stand for them.</summary>
    public IReadOnlyDictionary<uint, string> Names => names;

    /// <summary>Scores that these banks have.</summary>
    public IEnumerable<string> WantedBy(Func<string, bool> isWanted) =>
        drafts.Where(draft => isWanted(draft.Name)).SelectMany(static draft => draft.Sounds.Keys).Distinct();

    /// <param name="recordings">By path, like the scores.</param>
    public IReadOnlyList<SoundBank> ToBanks(IReadOnlyDictionary<string, byte[]> recordings)
    {
        return [.. drafts.Select(draft => new SoundBank(draft.Name, [.. SoundsOf(draft)], draft.Musics, draft.Events))];

        IEnumerable<BankSound> SoundsOf(Draft draft) => draft.Sounds.Where(sound => recordings.ContainsKey(sound.Key))
            .Select(sound => new BankSound(SoundBank.IdOf(sound.Key), sound.Value, recordings[sound.Key]));
    }

    private Draft Arrange(string name, BankPlan plan, IReadOnlyDictionary<string, SourceFile> chapters)
    {
        var draft = new Draft(name, [], [], []);
        foreach (var (bus, sounds) in ((SoundBus, Dictionary<string, string>)[])[(SoundBus.Music, plan.Music), (SoundBus.Effects, plan.Effects)])
            foreach (var (sound, path) in sounds.SelectMany(pair => Expand(pair.Key, pair.Value)))
            {
                draft.Sounds[path] = bus;
                AddPlayAndStop(sound, SoundBank.IdOf(path));
            }
        foreach (var (bus, switched) in plan.Switches)
        {
            draft.Events.Add(new BankEvent(IdOf($"Mute_{bus}"), SoundAction.Mute, (uint)switched));
            draft.Events.Add(new BankEvent(IdOf($"Unmute_{bus}"), SoundAction.Unmute, (uint)switched));
        }
        foreach (var (chapter, tunes) in plan.Chapters.SelectMany(pair => ChaptersOf(pair.Key).Select(chapter => (chapter, pair.Value))))
        {
            var played = chapters.TryGetValue(chapter, out var script) ? TunesOf(script).ToHashSet() : [];
            var all = tunes.SelectMany(tune => Expand("", tune)).Select(static tune => tune.Path);
            var paths = all.Where(path => played.Contains(NameOf(path))).Distinct().ToList();
            foreach (var path in paths)
                draft.Sounds[path] = SoundBus.Music;
            var music = new BankMusic(SoundBank.IdOf($"{chapter}_BGM"), IdOf(chapter), paths.ToDictionary(path => IdOf(NameOf(path)), SoundBank.IdOf));
            draft.Musics.Add(music);
            AddPlayAndStop($"{chapter}_BGM", music.Id);
        }
        return draft;

        // "S001_*" are all chapters of the story.
        IEnumerable<string> ChaptersOf(string name) =>
            name.EndsWith('*') ? chapters.Keys.Where(chapter => chapter.StartsWith(name[..^1], StringComparison.Ordinal)).Order(StringComparer.Ordinal) : [name];

        void AddPlayAndStop(string sound, uint target)
        {
            draft.Events.Add(new BankEvent(IdOf($"{sound}_Play"), SoundAction.Play, target));
            draft.Events.Add(new BankEvent(IdOf($"{sound}_Stop"), SoundAction.Stop, target));
        }
    }

    /// <summary>"S001_*" and "story/*" stand for all sounds of the folder.</summary>
    private IEnumerable<(string Name, string Path)> Expand(string name, string path)
    {
        if (path.EndsWith('*'))
            return Scores.Where(score => score.StartsWith(path[..^1])).Order(StringComparer.Ordinal)
                .Select(score => (name.Replace("*", score[(path.Length - 1)..]), score));
        if (!Scores.Contains(path))
            faults.Add(Source, Source.LineOf($"\"{path}\""), $"there is no score Sound/{path}.score.");
        return [(name, path)];
    }

    private uint IdOf(string name)
    {
        var id = SoundBank.IdOf(name);
        if (!names.TryAdd(id, name) && !names[id].Equals(name, StringComparison.OrdinalIgnoreCase))
            faults.Add(Source, 1, $"\"{name}\" and \"{names[id]}\" have the same number: one of them wants another name.");
        return id;
    }

    private static string NameOf(string path) => path[(path.LastIndexOf('/') + 1)..];

    private static IEnumerable<string> TunesOf(SourceFile script) =>
        script.Chapter.Statements.Where(static statement => statement is { Command: "*PlayMusic", Words.Count: > 0 }).Select(static statement => statement.Words[0].Text);

    private sealed record Draft(string Name, Dictionary<string, SoundBus> Sounds, List<BankMusic> Musics, List<BankEvent> Events);

    private sealed class BankPlans
    {
        [Field] public Dictionary<string, BankPlan> Banks = [];
    }

    /// <summary>A bank as its author writes it.</summary>
    private sealed class BankPlan
    {
        /// <summary>Scores by the name that the game plays.</summary>
        [Field("music")] public Dictionary<string, string> Music = [];

        [Field("effects")] public Dictionary<string, string> Effects = [];

        /// <summary>Buses by the name in "Mute_…".</summary>
        [Field("switches")] public Dictionary<string, SoundBus> Switches = [];

        /// <summary>Where the tunes of a chapter are; those that its script plays come into the bank.</summary>
        [Field("chapters")] public Dictionary<string, List<string>> Chapters = [];
    }
}
