/*
 * Turns scores into Ogg recordings, and the bank plan with those recordings into sound banks. Play
 * handles one score; MakeBanks expects its results by path and records nothing itself. For each
 * bank it gathers the wanted sounds with their buses, the events that start, stop or mute them,
 * and the music of chapters. Names become numbers through Id, which shares one table across all
 * banks to notice when two names collide.
 */
using Fablet.Engine;
using Fablet.Synth.Files;
using Fablet.Synth.Mixing;
using Fablet.Synth.Scores;

namespace Fablet.Content;

/// <summary>Plays scores and puts them into the banks that "Sound/Banks.json" names.</summary>
internal static class SoundImporter
{
    public const string BanksPath = "Sound/Banks";

    /// <summary>
    /// Holds the id of the built module that has Studio, so the text changes when a different build
    /// of the synthesizer is used.
    /// </summary>
    public static string Version { get; } = $"sound 1 {typeof(Studio).Module.ModuleVersionId}";

    /// <exception cref="ScoreException">With all mistakes of the score, one a line.</exception>
    public static byte[] Play(SourceFile score)
    {
        using var stream = new MemoryStream();
        OggFile.Write(stream, Studio.Record(ScoreReader.Read(score.Text, score.Shown)));
        return stream.ToArray();
    }

    /// <param name="sounds">By path below "Sound/", such as "music/harbour".</param>
    /// <param name="names">Gets the names behind the numbers of events and states.</param>
    public static IReadOnlyList<SoundBank> MakeBanks(SourceFile plan, IReadOnlyDictionary<string, byte[]> sounds, IDictionary<uint, string> names, Faults faults)
    {
        var read = new BankPlans();
        var found = new List<string>();
        // The plan is a bare object of banks by name. Wrapping it as the value of "Banks" lets
        // RecordReader fill it like any record with fields.
        using (var json = RecordImporter.Parse([.. "{\"Banks\":"u8, .. plan.Bytes, .. "}"u8]))
            RecordReader.Fill(read, json.RootElement, plan.Shown, null, found);
        faults.AddRange(found);

        var banks = new List<SoundBank>();
        foreach (var (name, bank) in read.Banks)
        {
            // Keyed by path, so a sound that has several names is stored once. The last bus wins:
            // effects come after music, and the tunes of chapters after both.
            var wanted = new Dictionary<string, SoundBus>();
            var events = new List<BankEvent>();
            var musics = new List<BankMusic>();
            foreach (var (bus, scores) in ((SoundBus, Dictionary<string, string>)[])[(SoundBus.Music, bank.Music), (SoundBus.Effects, bank.Effects)])
                foreach (var (sound, path) in scores.SelectMany(pair => Expand(pair.Key, pair.Value)))
                {
                    wanted[path] = bus;
                    // Events carry the number of the path and not of the name, so two names can
                    // play the same sound.
                    AddPlayAndStop(sound, SoundBank.IdOf(path));
                }
            // The key is only the name in the event; the value decides which bus is muted, and its
            // number is the event's target.
            foreach (var (bus, switched) in bank.Switches)
            {
                events.Add(new BankEvent(Id($"Mute_{bus}"), SoundAction.Mute, (uint)switched));
                events.Add(new BankEvent(Id($"Unmute_{bus}"), SoundAction.Unmute, (uint)switched));
            }
            foreach (var (chapter, tunes) in bank.Chapters)
            {
                // Made a list because it is walked twice below; otherwise Expand would run again
                // and tell a missing score twice.
                var paths = tunes.SelectMany(tune => Expand("", tune)).Select(static tune => tune.Path).ToList();
                foreach (var path in paths)
                    wanted[path] = SoundBus.Music;
                // Each tune is a state named by the last part of its path: "music/harbour" becomes
                // the state "harbour", which leads to the number of the whole path. These last
                // parts have to differ within a chapter, since ToDictionary throws on a repeated
                // key.
                var music = new BankMusic(SoundBank.IdOf($"{chapter}_BGM"), Id(chapter),
                    paths.ToDictionary(path => Id(path[(path.LastIndexOf('/') + 1)..]), SoundBank.IdOf));
                musics.Add(music);
                AddPlayAndStop($"{chapter}_BGM", music.Id);
            }
            // A path without a recording was already told by Expand. It is left out here, though
            // its events stay in the bank.
            banks.Add(new SoundBank(name, [.. wanted.Where(sound => sounds.ContainsKey(sound.Key)).Select(sound => new BankSound(SoundBank.IdOf(sound.Key), sound.Value, sounds[sound.Key]))],
                musics, events));

            void AddPlayAndStop(string sound, uint target)
            {
                events.Add(new BankEvent(Id($"{sound}_Play"), SoundAction.Play, target));
                events.Add(new BankEvent(Id($"{sound}_Stop"), SoundAction.Stop, target));
            }
        }
        return banks;

        // "S001_*" and "story/*" stand for all sounds of the folder.
        IEnumerable<(string Name, string Path)> Expand(string name, string path)
        {
            // Without a star the pair is returned even if the score is missing, so the rest of the
            // plan is still checked.
            if (!path.EndsWith('*'))
            {
                if (!sounds.ContainsKey(path))
                    faults.Add(plan, plan.LineOf($"\"{path}\""), $"there is no score Sound/{path}.score.");
                return [(name, path)];
            }
            var start = path[..^1];
            return sounds.Keys.Where(sound => sound.StartsWith(start)).Order(StringComparer.Ordinal).Select(sound => (name.Replace("*", sound[start.Length..]), sound));
        }

        uint Id(string name)
        {
            // The same name may come again, also in another case, and keeps its first spelling.
            // Only a different name with the same number is a fault, and the number is returned
            // all the same.
            var id = SoundBank.IdOf(name);
            if (!names.TryAdd(id, name) && !names[id].Equals(name, StringComparison.OrdinalIgnoreCase))
                faults.Add(plan, 1, $"\"{name}\" and \"{names[id]}\" have the same number: one of them wants another name.");
            return id;
        }
    }

    private sealed class BankPlans
    {
        /// <summary>
        /// Has to be called like the key that MakeBanks wraps around the plan.
        /// </summary>
        [Field] public Dictionary<string, BankPlan> Banks = [];
    }

    /// <summary>A bank as its author writes it.</summary>
    private sealed class BankPlan
    {
        /// <summary>Scores by the name that the game plays.</summary>
        [Field("music")] public Dictionary<string, string> Music = [];

        /// <summary>
        /// Written like the music, with a path or a folder and star as the value, but played on the
        /// effects bus. Like the other sections it starts empty, and an empty one adds nothing to
        /// the bank.
        /// </summary>
        [Field("effects")] public Dictionary<string, string> Effects = [];

        /// <summary>Buses by the name in "Mute_…".</summary>
        [Field("switches")] public Dictionary<string, SoundBus> Switches = [];

        /// <summary>Tunes that the music of a chapter can change between.</summary>
        [Field("chapters")] public Dictionary<string, List<string>> Chapters = [];
    }
}
