/*
 * Plays small sound banks through the engine and measures what comes out. The constructor writes
 * two banks to a temporary folder: "Music" with two long looping tones, chosen by the state
 * S001_1, and "Effects" with a short knock and the events that mute and unmute the music. Tests
 * connect an Ear with SoundEngine.Use, load banks, post events and then call Listen, which pulls
 * samples from the engine and so moves its time on. IsOpen tells from a file lock whether a bank
 * is still being read.
 */
using Fablet.Engine;
using Fablet.Synth.Files;
using Fablet.Synth.Mixing;
using Fablet.Synth.Signal;

namespace Fablet.EngineTests.Sound;

public sealed class SoundEngineTests : IDisposable
{
    private static readonly byte[] Knock = Tone("knock", 880, 0.3, isLoop: false);

    // Titles as long as a real piece of music: these stay in the bank's file.
    private static readonly byte[] Low = Tone(new('l', 200_000), 220, 1, isLoop: true), High = Tone(new('h', 200_000), 440, 1, isLoop: true);

    private readonly HeadlessHost host = new();
    private readonly Ear ear = new();
    private readonly string folder = Directory.CreateTempSubdirectory("fablet-sound-").FullName;

    public SoundEngineTests()
    {
        // The music belongs to the state group S001_1: the state "low" leads to the recording
        // "low", and "high" to "high". Chapter_Play names this music, not a recording, so the
        // state decides what sounds.
        var music = new BankMusic(Id("Chapter"), Id("S001_1"), new Dictionary<uint, uint> { [Id("low")] = Id("low"), [Id("high")] = Id("high") });
        Save(new SoundBank("Music", [new(Id("low"), SoundBus.Music, Low), new(Id("high"), SoundBus.Music, High)], [music],
            [new(Id("Chapter_Play"), SoundAction.Play, Id("Chapter")), new(Id("Chapter_Stop"), SoundAction.Stop, Id("Chapter"))]));
        // Mute and unmute carry the number of a bus as their target, where the play events carry
        // the id of a sound or a piece of music.
        Save(new SoundBank("Effects", [new(Id("knock"), SoundBus.Effects, Knock)], [],
            [new(Id("Knock_Play"), SoundAction.Play, Id("knock")), new(Id("Mute_Bgm"), SoundAction.Mute, (uint)SoundBus.Music),
                new(Id("Unmute_Bgm"), SoundAction.Unmute, (uint)SoundBus.Music)]));
        SoundEngine.AddFolder(folder);
    }

    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void AStateChoosesTheTune()
    {
        SoundEngine.Use(ear, decodesAlone: false);
        Assert.True(SoundEngine.LoadBank("Music", out var bank));
        Assert.True(SoundEngine.LoadBank("Effects", out _));

        SoundEngine.Post(Id("Chapter_Play"));
        // No state is set yet, so the music has been started but has no tune to play.
        Assert.Equal(0, ear.Listen(1).Loudness);
        SoundEngine.SetState("S001_1", "low");
        // The sound of these two seconds is thrown away, so that the change of tune does not count
        // in the measurement that follows.
        ear.Listen(2);
        // Many times as long as the recording: it goes round without a gap.
        Assert.Equal((true, 220), (ear.Listen(8).Quietest > 0.05f, ear.Pitch));
        SoundEngine.SetState("S001_1", "high");
        ear.Listen(2);
        Assert.Equal((true, 440), (ear.Listen(8).Quietest > 0.05f, ear.Pitch));

        SoundEngine.Post(Id("Mute_Bgm"));
        ear.Listen(0.5f);
        Assert.Equal(0, ear.Listen(1).Loudness);
        // The knock runs on the effects bus and must be heard while the music bus is muted.
        SoundEngine.Post(Id("Knock_Play"));
        Assert.True(ear.Listen(0.5f).Loudness > 0.001f);
        SoundEngine.Post(Id("Unmute_Bgm"));
        ear.Listen(1);
        Assert.True(ear.Listen(1).Loudness > 0.01f);

        // Unloading the bank must also end the music that plays from it, without a stop event.
        Assert.True(SoundEngine.UnloadBank(bank));
        ear.Listen(2);
        Assert.Equal(0, ear.Listen(1).Loudness);
    }

    [Fact]
    public void ABankIsOpenOnlyWhileItsMusicPlays()
    {
        var warnings = new List<string>();
        void Note(LogLine line) => warnings.Add(line.Text);
        SoundEngine.Use(ear, decodesAlone: false);
        SoundEngine.LoadBank("Music", out _);
        SoundEngine.LoadBank("Effects", out _);
        SoundEngine.SetState("S001_1", "low");
        Assert.False(IsOpen("Music"));

        // Three ways to end the music: stopping everything, the stop event, and connecting the
        // device anew. The bank's file must be let go after each, and the next round must be able
        // to open it again.
        foreach (var end in new Action[] { SoundEngine.StopAll, () => SoundEngine.Post(Id("Chapter_Stop")), () => SoundEngine.Use(ear, decodesAlone: false) })
        {
            SoundEngine.Post(Id("Chapter_Play"));
            Assert.True(ear.Listen(2).Loudness > 0.01f);
            Assert.True(IsOpen("Music"));
            end();
            ear.Listen(2);
            Assert.False(IsOpen("Music"));
        }
        SoundEngine.StopAll();

        SoundEngine.Post(Id("Chapter_Play"));
        ear.Listen(2);
        // The tune that already plays must go on without the file's name in the folder. Only the
        // change to "high" needs to open the file again; it ends in silence and a single warning
        // that names the bank.
        File.Delete(Path.Combine(folder, "Music.bnk"));
        Assert.True(ear.Listen(8).Quietest > 0.05f);
        // The listener is attached just for the change of tune, so that Assert.Single counts no
        // earlier lines of the log.
        Log.Written += Note;
        SoundEngine.SetState("S001_1", "high");
        ear.Listen(2);
        Assert.Equal(0, ear.Listen(1).Loudness);
        Log.Written -= Note;
        Assert.Contains("Music.bnk", Assert.Single(warnings));
        SoundEngine.Post(Id("Knock_Play"));
        Assert.True(ear.Listen(0.5f).Loudness > 0.001f);
    }

    [Fact]
    public void WhatIsMissingIsSilent()
    {
        // Without their last nine bytes both banks end too early, and LoadBank must answer false
        // instead of throwing.
        foreach (var name in new[] { "Effects", "Music" })
            File.WriteAllBytes(Path.Combine(folder, $"Damaged{name}.bnk"), File.ReadAllBytes(Path.Combine(folder, name + ".bnk"))[..^9]);
        // No text has such a length.
        File.WriteAllBytes(Path.Combine(folder, "Nameless.bnk"), [.. "FSB1"u8, 0xff, 0xff, 0xff, 0xff, 0xff]);
        // The same calls run without a device and then with one, because neither case may throw on
        // missing banks, unknown events or the id 0.
        foreach (var device in new[] { null, ear })
        {
            SoundEngine.Use(device, decodesAlone: false);
            Assert.False(SoundEngine.LoadBank("Nowhere", out _));
            Assert.False(SoundEngine.LoadBank("Nameless", out _));
            Assert.False(SoundEngine.LoadBank("DamagedEffects", out _));
            Assert.False(SoundEngine.LoadBank("DamagedMusic", out _));
            SoundEngine.LoadBank("Effects", out _);
            foreach (var name in new[] { "Knock_Play", "Chapter_Play", "Nothing" })
                SoundEngine.Post(Id(name));
            SoundEngine.Post(0);
            SoundEngine.SetState("S001_1", "low");
            SoundEngine.StopAll();
        }
        ear.Listen(1);
        Assert.Equal(0, ear.Listen(1).Loudness);
    }

    [Fact]
    public void TwoThatBeginTogetherAreNoLouderThanOne()
    {
        SoundEngine.Use(ear, decodesAlone: false);
        SoundEngine.LoadBank("Effects", out _);
        SoundEngine.Post(Id("Knock_Play"));
        // One second outlasts the knock of 0.3 s, so the first has ended before the next two begin
        // together.
        var one = ear.Listen(1).Loudness;
        SoundEngine.Post(Id("Knock_Play"));
        SoundEngine.Post(Id("Knock_Play"));
        Assert.Equal(one, ear.Listen(1).Loudness, 0.0001f);
    }

    [Fact]
    public void NothingWaitsForADeviceWithoutSound()
    {
        // This is set before Use, so the engine meets a device without sound from the start.
        ear.HasSound = false;
        SoundEngine.Use(ear, decodesAlone: false);
        SoundEngine.LoadBank("Effects", out _);
        SoundEngine.Post(Id("Knock_Play"));
        Assert.Equal(0, ear.Listen(0.5f).Loudness);
    }

    private static uint Id(string name) => SoundBank.IdOf(name);

    /// <summary>Nobody gets a file for himself while another reads it.</summary>
    private bool IsOpen(string bank)
    {
        try
        {
            using var file = new FileStream(Path.Combine(folder, bank + ".bnk"), FileMode.Open, FileAccess.Read, FileShare.None);
            return false;
        }
        catch (IOException)
        {
            // A missing file also ends here, since FileNotFoundException is an IOException. Ask
            // only about banks that are still in the folder.
            return true;
        }
    }

    private static byte[] Tone(string title, double pitch, double seconds, bool isLoop)
    {
        var tape = new Tape((int)(seconds * Tape.Rate), isLoop);
        // The first side carries the sine that Ear.Pitch is counted from. The second stays at 0.1,
        // so a playing tone has a steady level whatever its pitch.
        for (var i = 0; i < tape.Length; i++)
            tape.Samples[i] = new((float)Math.Sin(i * pitch * Math.Tau / Tape.Rate) * 0.1f, 0.1f);
        using var stream = new MemoryStream();
        OggFile.Write(stream, new Recording(title, tape, isLoop, 0, []));
        return stream.ToArray();
    }

    private void Save(SoundBank bank) => File.WriteAllBytes(Path.Combine(folder, bank.Name + ".bnk"), bank.ToBytes());

    /// <summary>A device that hands the sound to the test.</summary>
    private sealed class Ear : ISoundDevice
    {
        /// <summary>
        /// Until the engine calls Start, the device renders silence, so Listen also works on an ear
        /// that was never connected.
        /// </summary>
        private RenderSound render = static samples => samples.Clear();

        public bool HasSound { get; set; } = true;

        /// <summary>Of the left side in the last piece, in hertz.</summary>
        public double Pitch { get; private set; }

        public void Start(RenderSound render) => this.render = render;

        public void SetPaused(bool paused) { }

        public void Dispose() { }

        /// <summary>The average of the whole piece and that of its quietest tenth of a second.</summary>
        public (float Loudness, float Quietest) Listen(float seconds)
        {
            var sums = new List<float>();
            // One piece is 441 pairs of left and right. A hundred pieces make a second, which
            // gives 44,100 pairs per second.
            var samples = new float[882];
            var last = 0f;
            var crossings = 0;
            // Less than 0.01 s gives no piece at all, and the averages below would throw on the
            // empty list.
            for (var left = (int)(seconds * 100); left > 0; left--)
            {
                render(samples);
                sums.Add(samples.Average(MathF.Abs));
                for (var i = 0; i < samples.Length; i += 2)
                {
                    // The product is negative only if the sign changed since the last left sample.
                    // That sample is kept from piece to piece, so changes at the seams count too.
                    if (samples[i] * last < 0)
                        crossings++;
                    last = samples[i];
                }
            }
            // A wave crosses zero twice in each period: 3520 crossings in 8 s are 1760 periods, or
            // 220 Hz.
            Pitch = Math.Round(crossings / 2 / seconds);
            return (sums.Average(), sums.Chunk(10).Min(static tenth => tenth.Average()));
        }
    }
}
