using Quorvel;
using Quorvel.Config;
using Quorvel.Config.Remote;
using Quorvel.History;
using Quorvel.UserData;
using Server.Models.Data;
using Server.Models.Response;

namespace Fablet.GameTests;

/// <summary>What a story remembers of its reader, from chapter to chapter and over restarts.</summary>
public sealed class StoryProgressTests : IDisposable
{
    private const string Code = "D001";
    private readonly GameWorld world = new();
    private readonly PlayerDataManager player = PlayerDataManager.Instance;
    private readonly PlayerStoryDataManager story = StoryDirector.Instance.SDM;

    public StoryProgressTests()
    {
        GameConfigManager.Instance.InitializeBaseInfo(new RpServerBaseInfoModel
        {
            Stories = [new() { Code = Code, Stacking = true, Pairing = EPairing.FF, LatestScriptVersion = 4, Chapters = [new() { ID = 1 }, new() { ID = 2 }, new() { ID = 3 }] }],
        });
        player.Init(new PlayerModel());
        story.InitCurStoryChapter(Code, 1);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void ARestartedChapterKeepsWhatWasPaidAndAddsNothingTwice()
    {
        story.SetOption("door", "B");
        story.AddAttribute("Anna", "kiss", 2);
        story.SaveLastPositionTag("door");
        story.IncrExecuteLineCount();

        story.RestartChapter(Code, 1, isSave: false);
        story.InitCurStoryChapter(Code, 1);
        story.AddAttribute("Anna", "kiss", 2);

        Assert.True(player.IsNewChapter(Code, 1));
        Assert.Equal((2, "", "", true), (story.GetIntimacy("Anna"), story.CurChapterLastPositionTag, story.GetOption("door"), story.IsOptionsChosenBefore("door", "B")));
        Assert.Equal((1, 1, 4), (story.CurChapterReadTimes, story.CurChapter!.ResetTimes, story.CurScriptVersion));
    }

    [Fact]
    public void ThePartAfterBeginsWithWhatThisOneLeftAndChangesNothingOfIt()
    {
        GameConfigManager.Instance.InitializeBaseInfo(new RpServerBaseInfoModel
        {
            Stories =
            [
                new() { Code = Code, Stacking = true, Series = new() { Id = "sea", Order = 1 }, Chapters = [new() { ID = 1 }, new() { ID = 2 }, new() { ID = 3 }] },
                new() { Code = "D002", Stacking = true, Series = new() { Id = "sea", Order = 2, CompletePrevious = true, DataInherit = true }, Chapters = [new() { ID = 1 }] },
            ],
        });
        story.SetOption("door", "A");
        story.InitCurStoryChapter(Code, 2);
        story.SetOption("door", "B");

        story.InitCurStoryChapter("D002", 1);
        story.TryCheckInheritData();
        Assert.Equal("B", story.GetOption("door"));
        story.SetOption("door", "C");
        story.TryCheckInheritData();
        Assert.Equal("C", story.GetOption("door"));
        story.InitCurStoryChapter(Code, 2);
        Assert.Equal("B", story.GetOption("door"));
    }

    [Fact]
    public void AttributesAddUpOverTheChaptersUpToTheOpenOne()
    {
        story.SetAttribute("points", 2);
        story.SetAttribute("brave", true);
        story.SetAttribute("word", "oak");
        story.InitCurStoryChapter(Code, 2);
        story.AddAttribute("points", "a", 3);
        story.AddAttribute("points", "b", 5);
        story.AddAttribute("points", "b", 5);
        story.SetAttribute("brave", false);
        story.SetAttribute("word", "elm");

        Assert.Equal(("10", "False", "elm"), (Value("points"), Value("brave"), Value("word")));
        story.InitCurrentChapterAttributes(Code, 1);
        Assert.Equal(("2", "True", "oak"), (Value("points"), Value("brave"), Value("word")));
        Assert.False(story.TryGetAttributeValue("unknown", out _));
    }

    [Fact]
    public void OldTotalsBecomeWhatEachChapterAddedOnce()
    {
        foreach (var (chapter, total) in new[] { (1, 2), (2, 5), (3, 9) })
        {
            story.InitCurStoryChapter(Code, chapter);
            story.SetAttribute("points", total);
        }
        player.SyncAllStoryAttribute();
        player.SyncAllStoryAttribute();
        Assert.Equal([2, 3, 4], Enumerable.Range(1, 3).Select(chapter => player.GetChapterData(Code, chapter)!.Attributes["points"].LongVal));
    }

    [Fact]
    public void LooksGoOnIntoTheNextChapterWithoutTheHeldItem()
    {
        story.SaveClosetData("Anna", "B", "bun", "coat", "sword", ["ear_gold"]);
        story.SaveClosetData("Anna", "B", "bob", "coat", "sword", ["ear_gold"]);
        story.InitCurStoryChapter(Code, 2);

        Assert.True(story.TryGetCurClosetData("Anna", out var look));
        Assert.Equal(("B", "bob", "coat", null, "ear_gold"), (look.CurRace, look.CurHair, look.CurOutfit, look.CurAttach, look.CurAccessories.Single()));
        Assert.True(story.HasHair("bun", "Anna"));
        Assert.False(story.HasOutfit("", "Anna"));
        Assert.False(story.TryGetCharacterRace("Tom", out var race));
        Assert.Equal("A", race);
    }

    [Fact]
    public void TheLastChoiceAtATagIsFoundInTheNearestChapterThatHasOne()
    {
        _ = HistoryManager.Instance;
        Choose("A");
        Choose("B");
        story.InitCurStoryChapter(Code, 2);
        Choose("C");
        Assert.Equal("C", player.FindNearChoiceOptionRecursively(Code, 3, "door")?.ChoiceLetter);

        story.RestartChapter(Code, 2, isSave: false);
        Assert.Equal("B", player.FindNearChoiceOptionRecursively(Code, 2, "door")?.ChoiceLetter);
        Assert.Equal("B", player.GetHistoryChoiceOption(-3, player.GetChapterData(Code, 1), "door")?.ChoiceLetter);
        Assert.Null(player.GetHistoryChoiceOptions(-3, player.GetChapterData(Code, 1), "door"));

        void Choose(string letter) => TamberEventManager.Raise(new HistoryOptionDataEvent(new LineOption { ChoiceLetter = letter }, "door"));
    }

    [Theory]
    [InlineData("Ada", "Byron", "Ada Byron", "Ada", "Byron")]
    [InlineData("Ada", null, "Ada", "Ada", "Ada")]
    [InlineData("", "Byron", "Byron", "Byron", "Byron")]
    [InlineData(null, null, "MC", "MC", "MC")] // never asked
    public void APartOfANameThatWasLeftEmptyIsTheWholeName(string? first, string? last, string whole, string firstShown, string lastShown)
    {
        if (first is not null)
            story.SetFirstNameCustom("MC", first);
        if (last is not null)
            story.SetLastNameCustom("MC", last);
        Assert.Equal((whole, firstShown, lastShown), (story.GetCustomName("MC"), story.GetFirstName("MC"), story.GetLastName("MC")));
    }

    [Fact]
    public void AnItemTellsWhatIsNewOfIt()
    {
        var lamp = new StoryConfigItem { _id = "lamp", _maxProgress = 3 };
        ResourcesAsset.Source = (_, _) => new StoryConfig { _StoryItems = [lamp] };
        player.InitStoryItem(Code);

        Assert.Equal([(3, 1), (3, 0), (1, 2), (0, 0)], new[] { 5, 3, 1, 0 }.Select(progress =>
        {
            story.AddOrSetStoryItem(lamp, progress);
            var item = player.GetStoryItem(Code, "lamp")!;
            return (item.ItemProgress, item.ItemNew);
        }));
        Assert.Equal(["lamp"], story.CurChapter!.AcquiredItems);
    }

    [Fact]
    public void WhoHasReadAllThatIsOutRestartsTheLastChapter()
    {
        for (var chapter = 1; chapter <= 3; chapter++)
        {
            story.InitCurStoryChapter(Code, chapter);
            story.IncrExecuteLineCount();
            story.IncrCurChapterIndex();
            player.FinishChapter(Code, chapter);
            player.FinishChapter(Code, chapter);
        }
        Assert.True(player.IsFinishedStory(Code));
        Assert.True(player.HasCompletedStory(Code));
        Assert.Equal((3, EPairing.FF), (player.TotalCompleteChapterCountAllStoryBriefs(), player.Pairing));
        Assert.True(player.CanRestartChapter(Code, 4));

        story.RestartChapter(Code, 4, isSave: false);
        Assert.Equal((3, true, false), (story.CurChapterIndex, player.IsNewChapter(Code, 3), player.IsNewChapter(Code, 2)));

        player.RestartStory(Code);
        Assert.Equal((1, true, false), (story.CurChapterIndex, player.IsNewChapter(Code, 2), player.CanRestartBook(Code)));
    }

    private string? Value(string key) => story.TryGetAttributeValue(key, out var value) ? value.ToString() : null;
}
