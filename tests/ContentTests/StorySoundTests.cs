using Fablet.Engine;
using Quorvel;
using Quorvel.Assets;
using Quorvel.Aurivox;
using Quorvel.UserData;

namespace Fablet.Content.Tests;

/// <summary>What the reader hears, from the scores of a small story to the samples.</summary>
public sealed class StorySoundTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly string folder = Directory.CreateTempSubdirectory("fablet-story-sound-").FullName;
    private readonly (string Persistent, string Packaged) usual = (Storage.PersistentFolder, Storage.PackagedFolder);
    private readonly Ear ear = new();

    public StorySoundTests()
    {
        Write("Sound/music/calm.score", "title Calm\ntempo 120\nbeats 4\nloop\npart pad pad\nsection All\n  chords | C | C |\n  pad | * |\n  dynamics | f | f |\nform All\n");
        Write("Sound/story/knock.score", "title Knock\npart wood wood\nat 0 wood A3 f\n");
        Write("Sound/story/rain.score", "title Rain\ntempo 120\nbeats 4\nloop\npart pad pad\nsection All\n  chords | C | C |\n  pad | * |\n  dynamics | f | f |\nform All\n");
        Write("Stories/StoryConfig/T001.config.json", "{}");
        Write("Stories/StoryScripts/Raw/T001/T001.1.fablet", "*Start\n  *PlayMusic calm\n  Anna: Listen.\n  *PlaySound knock\n*Finish\n");
        Write("Audio/T001/Calm.xml", """<node name="Calm"><AudioSource sound="music/calm"/><PlayableDirector/><BGMControl playableDirector="#Calm" audioSource="#Calm"/></node>""");
        Write("Audio/T001/Knock.xml", """<node name="Knock"><Animator/><AudioSource sound="story/knock"/><PlayableDirector/><SFXControl playableDirector="#Knock" audioSource="#Knock"/></node>""");
        Write("Sound/Banks.json", """
            {
              "Init": {},
              "Common_CTRL": { "switches": { "Bgm": "Music", "SFX": "Effects" } },
              "T001_Scene_BGM": { "chapters": { "T001_1": ["music/calm"] } },
              "T001_SFX": { "effects": { "T001_*": "story/*" } }
            }
            """);
        Assert.Empty(new ContentBuilder(Path.Combine(folder, "content"), folder).Build(TextWriter.Null));
        (Storage.PersistentFolder, Storage.PackagedFolder) = (Path.Combine(folder, "player"), Path.Combine(folder, "packaged"));
        ResourcesAsset.UsePackaged();
        SoundEngine.Use(ear, decodesAlone: false);
    }

    private static AurivoxAudioManager Audio => AurivoxAudioManager.Instance;

    public void Dispose()
    {
        (Storage.PersistentFolder, Storage.PackagedFolder) = usual;
        SimpleSingletons.DestroyAll();
        host.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>Who adds a chapter has to list its tunes, too.</summary>
    [Fact]
    public void AChapterWithoutTunesOfItsOwnIsToldNotSilent()
    {
        Write("Stories/StoryScripts/Raw/T001/T001.2.fablet", "*Start\n*PlayMusic calm\nAnna: Listen.\n*Finish\n");
        Assert.Equal(["content/Stories/StoryScripts/Raw/T001/T001.2.fablet:2:12: No bank in Sound/Banks.json has calm for T001_2."],
            new ContentBuilder(Path.Combine(folder, "content"), folder).Build(TextWriter.Null));
    }

    [Fact]
    public void MusicFollowsTheStoryTheSettingsAndTheWindow()
    {
        Audio.InstallPackaged();
        Audio.Init();
        Audio.LoadBaseAssets();
        Audio.LoadStoryBanks("T001", 1);
        Assert.Equal(["Common_CTRL", "Init", "T001_SFX", "T001_Scene_BGM"], SoundEngine.LoadedBanks.Order(StringComparer.Ordinal));

        // A reopened chapter chooses its tune before it is heard.
        Audio.ChangeStoryBGMState("T001", 1, "calm");
        Assert.False(ear.Hears());
        Audio.PostStoryBGMPlay("T001", 1);
        Assert.True(ear.Hears());

        GameLoop.SetFocus(false);
        Assert.False(ear.Hears());
        // What a new scene does, whether the player looks on or not.
        Audio.RefreshGlobalAudioControl();
        Assert.False(ear.Hears());
        GameLoop.SetFocus(true);
        Assert.True(ear.Hears());

        UserDataManager.Instance.SwitchMusic();
        Audio.RefreshBGMControl();
        GameLoop.SetFocus(false);
        GameLoop.SetFocus(true);
        Assert.False(ear.Hears());
        Audio.PostStorySFXPlay("T001", "knock");
        Assert.True(ear.HearsAtOnce());
        Assert.False(ear.Hears());
        Audio.PostStorySFXPlay("T001", "T001_knock");
        Assert.True(ear.HearsAtOnce());

        UserDataManager.Instance.SwitchMusic();
        Audio.RefreshBGMControl();
        Assert.True(ear.Hears());
        Audio.PostStoryBGMStop("T001", 1);
        Assert.False(ear.Hears());
    }

    /// <summary>It still rains, but nobody knocks again.</summary>
    [Theory]
    [InlineData(true, "*PlaySound rain", "*PlaySound knock", "*StopSound knock")]
    [InlineData(false, "*PlaySound rain", "*PlaySound knock", "*StopSound rain")]
    public void WhoComesBackHearsWhatGoesOn(bool isHeard, params string[] lines)
    {
        Audio.InstallPackaged();
        Audio.Init();
        Audio.LoadBaseAssets();
        Audio.LoadStoryBanks("T001", 1);
        (StoryDirector.Instance.StoryCode, StoryDirector.Instance.ChapterIndex) = ("T001", 1);
        var left = new FastCompleteResourceCache();
        foreach (var line in ((LineGroup)ANTLRManager.GetParsedRoot($"*Start\n{string.Join('\n', lines)}\n*Finish\n").LineChildren[0]).LineChildren)
            line.LeaveOnScreen(left);
        left.StartPrepareResource(null, static (_, show) => show());
        Assert.Equal(isHeard, ear.HearsAtOnce());
        Assert.Equal(isHeard, ear.Hears());

        // A tester jumps to another scene.
        Audio.StopSounds();
        Assert.False(ear.Hears());
    }

    [Fact]
    public void ASoundControlHasAVolumeOfItsOwnAndLeavesWhenItHasPlayed()
    {
        Audio.InstallPackaged();
        Audio.Init();
        Audio.LoadBaseAssets();
        Audio.LoadStoryBanks("T001", 1);
        var settings = UserDataManager.Instance;
        var music = ResourcesWrapper.LoadStoryBGM("T001", "Calm")!.Instantiate();
        music.Play();
        Assert.True(Hears());
        foreach (var (silence, sound) in new (Action, Action)[]
            {
                (() => music.Volume = -0.2f, () => music.Volume = 1.5f),
                (() => music.Mute = true, () => music.Mute = false),
                (music.Pause, music.Resume),
                (() => Switch(), () => Switch()),
            })
        {
            silence();
            Assert.False(Hears());
            sound();
            Assert.True(Hears());
        }
        Assert.Equal(1, music.Volume);
        music.FadeOut(0.5f, 1, autoKill: true);
        host.Run(0.5f);
        Assert.InRange(music.Volume, 0.5f, 0.99f);
        host.Run(1);
        Assert.False(music.Alive());
        Assert.False(Hears());

        var ends = 0;
        var knock = ResourcesWrapper.LoadStorySFX("T001", "Knock")!.Instantiate();
        knock.Play(() =>
        {
            ends++;
            knock.Stop();
        }, WrapMode.None);
        host.Step();
        Assert.True(knock.Alive() && ear.HearsAtOnce());
        host.Run(10);
        Assert.Equal((1, false), (ends, knock.Alive()));

        bool Hears()
        {
            host.Step();
            return ear.Hears();
        }

        // A setting is heeded from the next change on.
        void Switch()
        {
            settings.SwitchMusic();
            music.Volume = 1;
        }
    }

    [Fact]
    public void WithoutAListOfItsSoundsTheGameIsSilent()
    {
        Write("../packaged/Audio/LocalSoundBanks/AurivoxAssetManifest.json", """{ "events": null, "banks": [] }""");
        Audio.InstallPackaged();
        Audio.Init();
        Audio.LoadBaseAssets();
        Assert.Empty(SoundEngine.LoadedBanks);
    }

    private void Write(string path, string text)
    {
        var file = Path.Combine(folder, "content", path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
    }

    private sealed class Ear : ISoundDevice
    {
        private const float Silence = 0.0005f;
        private RenderSound render = static samples => samples.Clear();

        public void Start(RenderSound render) => this.render = render;

        public void SetPaused(bool paused) { }

        public void Dispose() { }

        /// <summary>Whether anything sounds when fades and echoes have had their time.</summary>
        public bool Hears()
        {
            Listen(4);
            return Listen(2) > Silence;
        }

        public bool HearsAtOnce() => Listen(0.5f) > Silence;

        private float Listen(float seconds)
        {
            // No device asks for more at a time.
            var samples = new float[SoundEngine.Rate / 10];
            var sum = 0f;
            for (var left = (int)(seconds * 20); left > 0; left--)
            {
                render(samples);
                sum += samples.Average(MathF.Abs);
            }
            return sum / seconds / 20;
        }
    }
}
