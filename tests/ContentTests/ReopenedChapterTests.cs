using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.Analytics;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;
using SkiaSharp;

namespace Fablet.Content.Tests;

/// <summary>Chapters as readers see them who leave and come back.</summary>
public sealed class ReopenedChapterTests : IDisposable
{
    private const string Story = "S001";

    /// <summary>Above it the menu comes and goes, below it breathes the flame that invites to tap.</summary>
    private const int StageTop = 45, StageBottom = 350;

    /// <summary>Cameras that go near, turn and come back: each step starts where the one before has ended.</summary>
    private const string Shots = """
        *Start
        *Scene lantern_room
        Theo: Near the edge of the picture.
        *CameraZoom 1.5 0.5 (0.3, 0.6)
        Theo: Near.
        *ModelZoom Close
        Theo: Close.
        Anna{Position Left}: Close, too.
        *ModelZoom Full
        Anna{Position Left}: Far.
        Theo: As before.
        *Finish
        """;

    /// <summary>Looks that scripts give and take, and one that the reader chose.</summary>
    private const string Looks = """
        *Start
        *Scene harbour_dusk
        Anna: It will rain.
        *ChangeAppearance Anna (Outfit raincoat|Emotion sad)
        Anna: It rains.
        *StartShowAppearance Anna (Outfit home|Title Ten years ago)
        *EndShowAppearance
        Anna: That was long ago.
        *StartLookChoice Anna
        *StartOutfitChoice
        #Choice_S001_coat
        A. Indoors (File home)
        B. Outdoors (File raincoat)
        *EndOutfitChoice
        *EndLookChoice
        Anna: Better.
        *ChangeDefaultEmotion Anna (smile)
        *ChangeBody Theo Anna
        Theo: Who am I?
        *ChangeAppearance Anna (TagName Choice_S001_coat|Face W)
        Anna: Good question.
        *Finish
        """;

    /// <summary>Whoever speaks from the other side turns around, also with another one's body, unless they were away meanwhile.</summary>
    private const string Turns = """
        *Start
        *StartInsertGroup
        *StartInsertOption rain
        Anna{Position Left}: It rains.
        *EndInsertOption
        *EndInsertGroup
        *Scene harbour_dusk
        Anna{Position Left}: From the left.
        *ChangeDefaultEmotion Theo (sad)
        *ChangeBody Theo Anna
        Theo: Who am I?
        *OpenInsertOption rain
        Theo: So it does.
        *If (Courage > 1)
        #If_S001_turn
        Narrator: You dare.
        *Else
        Anna{Position Left}: And back.
        *Endif
        *StartWriteLetter
        *WriteLetter: Dear Theo,
        *EndWriteLetter
        Anna{Position Left}: That will do.
        *DestoryWriteLetter
        Anna: Or will it?
        *StartShowAppearance Anna (Outfit raincoat|Title In the rain)
        Anna{Position Left}: It rained.
        *EndShowAppearance
        Anna: Now it doesn’t.
        *Finish
        """;

    private readonly string previousFolder = Storage.PersistentFolder;
    private readonly HeadlessHost host = new(270, 480);

    public ReopenedChapterTests()
    {
        Storage.PersistentFolder = Directory.CreateTempSubdirectory("fablet-test-").FullName;
        Assert.True(ResourcesAsset.UseServed(ProjectFolder.ServedContent), "There is no built content: scripts/content build");
        // However fast texts are typed for players.
        TextEffectsSettings.Current.TypeWriterSpeed = 45;
        UIChiefDirector.Load();
        PlayerDataManager.Instance.Init(new PlayerModel());
        PlayerDataManager.Instance.InitStory(Story);
    }

    private static StoryDirector Director => StoryDirector.Instance;

    public void Dispose()
    {
        ResourcesAsset.Reset();
        host.Dispose();
        ServiceJournal.Flush();
        Directory.Delete(Storage.PersistentFolder, recursive: true);
        Storage.PersistentFolder = previousFolder;
    }

    /// <param name="script">Null: the first chapter itself.</param>
    /// <param name="pace">The reader leaves at each line of so many.</param>
    [Theory]
    [InlineData(null, 5)]
    [InlineData(Shots, 1)]
    [InlineData(Looks, 1)]
    [InlineData(Turns, 1)]
    public void TheStageIsAsItWasLeft(string? script, int pace)
    {
        Open(script);
        for (var stop = 1; !Director.IsEnding(); stop++)
        {
            if (stop % pace == 0)
            {
                var (line, left) = (Director.ScriptInterpreter.CurLineComp!, Stage());
                Open(script);
                Assert.Equal(line.TextLineCount, Director.ScriptInterpreter.CurLineComp!.TextLineCount);
                Assert.True(left.SequenceEqual(Stage()), $"Line {line.TextLineCount} looks otherwise when the chapter is opened there.");
            }
            TapOn();
        }
    }

    private void Open(string? script)
    {
        StoryScene.StoryParent?.Root.Destroy();
        UIStoryScene.UIDialogue?.Parent!.Destroy();
        host.Step();
        ResourcesAsset.Load<SceneObject>("Scenes/StoryScene")!.Instantiate();
        UIChiefDirector.Instance!.LoadStoryScene();
        Director.SwitchChapter(Story);
        Director.SDM.InitCurStoryChapter(Story, Director.ChapterIndex);
        if (script is null)
            Director.InitStory();
        else
            Director.RunChapter(script);
        StoryScene.SceneCamera!.Object.SetActive(true);
        Wait();
    }

    /// <summary>A choice takes its first option.</summary>
    private void TapOn()
    {
        host.Tap(UIStoryScene.UIDialogue!.GetInChildren<UIChoiceBtn>()?.Object.Box.ToScreen(Vector2.Zero) ?? new Vector2(135, 240));
        Wait();
    }

    private void Wait()
    {
        for (var i = 0; i < 30; i++)
            host.Step(0.1f);
    }

    private byte[] Stage()
    {
        // Fires, waves and lamps are where they are.
        foreach (var living in StoryScene.SceneParent!.GetAllInChildren<Animator>())
            living.Clips = null;
        host.Step();
        using SKBitmap picture = host.Picture();
        return picture.Bytes[(picture.RowBytes * StageTop)..(picture.RowBytes * StageBottom)];
    }
}
