using Fablet.Engine;
using Quorvel.Scene;
using Quorvel.UserData;

namespace Fablet.GameTests;

/// <summary>Writers open a chapter by its name, again and again.</summary>
public sealed class ChapterTrialTests : IDisposable
{
    public void Dispose() => (StoryScene.TestStoryCode, StoryScene.TestStoryChapter, StoryScene.TestScriptVersion, StoryScene.TestScript) = ("", 1, null, null);

    [Fact]
    public void EachTimeTheyComeAsAReaderWould()
    {
        using var game = Open("S007", 2);
        var courage = new List<long>();
        for (var i = 0; i < 2; i++)
        {
            game.ReadUntil(() => game.Pages.Count > 0);
            // Both are chosen in the chapter before.
            Assert.Equal(("owl", "Saga"), (StoryUtility.GetStringAttribute("Pet"), StoryDirector.Instance.SDM.GetFirstName("Fox")));
            // The library must lead them back here.
            Assert.Equal(["S007"], PlayerDataManager.Instance.VisitedStories);
            courage.Add(StoryUtility.GetLongAttribute("Courage"));
            StoryDirector.Instance.SDM.SetAttribute("Courage", 90);
            // The chapter's diamonds come once.
            Assert.Equal(i > 0, StoryDirector.Instance.SDM.IsCompleteChapter(2));
            StoryDirector.Instance.SDM.CompleteChapter(2);
            game.Restart();
            game.Pages.Clear();
        }
        Assert.Equal(courage[0], courage[1]);
        Assert.Empty(game.World.Faults);
    }

    /// <summary>With letters to write, rooms to search and all that.</summary>
    [Theory]
    [InlineData("S003")]
    [InlineData("S006")]
    public void TheChapterBeforeHasBeenReadToItsEnd(string story)
    {
        using var game = Open(story, 2);
        game.ReadUntil(() => game.Pages.Count > 0);
        Assert.Empty(game.World.Faults);
    }

    /// <summary>It stands where the chapter's own would, until another chapter is read.</summary>
    [Fact]
    public void ADraftIsReadFromItsFile()
    {
        StoryScene.TestScript = "*Start\n// Not yet\nNarrator: \u201cA draft\u201d, says ${FirstName_Fox}.\n*Finish\n";
        using var game = Open("S007", 2);
        game.ReadUntil(static () => Scenes.FindFirst<UIDialogText>() is { State: DialogTextState.PostTyping });
        Assert.Equal("\u201cA draft\u201d, says Saga.", Scenes.FindFirst<UIDialogText>()!.TmpText.Text);
        StoryDirector.Instance.ChapterIndex = 1;
        StoryDirector.Instance.InitStory();
        Assert.False(StoryDirector.Instance.ScriptInterpreter.CurLineComp is LineDialogue { RawDialogue: var text } && text.Contains("draft"));
        Assert.Empty(game.World.Faults);
    }

    [Fact]
    public void TheReaderPicksGendersAndReadsAboutThings()
    {
        StoryScene.TestScript = """
            *Start
            *StartGenderChoice Leo
            #Choice_gender
            Narrator: Whose steps are they?
            A. A woman’s
            B. A man’s
            *EndGenderChoice
            *StartChoice (Item suitcase)
            Narrator: Whose is it?
            #Choice_case
            A. Look at it
            B. Leave it
            A
            *ItemDisplay Description
            B
            *EndChoice
            Narrator: Done.
            *Finish

            """;
        using var game = Open("S006", 1);
        game.Reader.Letters = "BA";
        game.ReadUntil(() => game.Pages is [.., "Done."]);
        Assert.Equal("M", StoryDirector.Instance.SDM.GenderChoices["Leo"].Gender);
        Assert.Equal(["B", "A", "Next", "Done."], game.Pages);
    }

    [Theory]
    [InlineData("S001", 9, null, "There is no chapter S001.9: the last one is S001.4.")]
    [InlineData("S777", 1, null, "There is no story S777.")]
    [InlineData("S001", 1, 4, "There is no version 4 of S001.1.")]
    public void AnUnknownChapterIsNoOther(string story, int chapter, int? version, string told)
    {
        StoryScene.TestScriptVersion = version;
        using var game = Open(story, chapter);
        game.ReadUntil(static () => GameLoop.ExitCode is not null);
        Assert.Contains(told, game.World.Faults);
    }

    private static GameRun Open(string story, int chapter)
    {
        (StoryScene.TestStoryCode, StoryScene.TestStoryChapter) = (story, chapter);
        return new GameRun();
    }
}
