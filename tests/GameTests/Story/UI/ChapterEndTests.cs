using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.Config.Remote;
using Quorvel.Purchasing;
using Quorvel.UserData;
using Server.Models.Data;
using Server.Models.Response;

namespace Fablet.GameTests;

/// <summary>What the views at a chapter's end tell of the reading.</summary>
public sealed class ChapterEndTests
{
    [Theory]
    [InlineData(ChapterCompleteView.UIExploreView, 3, 1920)]
    [InlineData(ChapterCompleteView.UIExploreView, 8, 1920)]
    [InlineData(ChapterCompleteView.UIPrestigeView, 3, 2400)]
    [InlineData(ChapterCompleteView.UIIntimacyView, 3, 1920)]
    public void TheReaderSeesWhatHasChanged(ChapterCompleteView kind, int attributes, int height)
    {
        using var screen = new ReadingScreen(height: height, story: "S007");
        var usual = screen.Director.StoryConfig!;
        screen.Director.StoryConfig = new StoryConfig
        {
            _completeViews = [kind],
            _SpecialAttributes = [.. Enumerable.Range(0, attributes).Select(i => new SpecialAttribute { _attributeName = "Courage" + i, _icon = "red_glove", MaxValue = 8 })],
            _ChapterConfigs = [new ChapterConfig { _ChapterIndex = 1, _ChapterData =
            [
                .. usual.GetChapterConfig(1)!._ChapterData,
                new ChapterConfig.CharacterData { _name = "Aslak", _maxValue = 10 },
                new ChapterConfig.CharacterData { _name = "Fame", _maxValue = 10, type = AttributeType.Popularity },
            ] }],
        };
        string[] gains = [.. Enumerable.Range(0, attributes).Select(i => $"*AddAttribute Courage{i} {i % 5 + 3} #c{i}")];
        screen.Read([.. gains, "*AddAttribute Aslak 7 #a", "*AddAttribute Fox 4 #f", "*AddAttribute Fame 6 #p", "Narrator: That’s all."]);
        screen.Run(3);
        screen.Tap();
        screen.Run(5);
        screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "questions", $"end {kind} {attributes}.png"));
        Assert.Empty(screen.World.Faults);
        var bars = UIStoryScene.UIInteractable!.GetAllInChildren<UIIntimacyProgress>();
        Assert.Equal(["Aslak", "Fox", "Companion"], bars.Select(static bar => bar.Name));
        Assert.Equal([7, 4, 0], bars.Select(static bar => bar.Object.GetInChildren<Slider>()!.Value));

        screen.Tap(UIStoryScene.UIInteractable!.FindDeep("Comments")!);
        screen.Run(1);
        Assert.True(Scenes.FindFirst<Quorvel.UI.UISubviewComment>()?.Object.ActiveInHierarchy);
    }

    /// <summary>A chapter with a next one has a single view; what the reader has become comes when the story ends.</summary>
    [Fact]
    public void OnlyTheStorysEndTakesAnotherTap()
    {
        using var screen = new ReadingScreen(story: "S007");
        Assert.Single(screen.Director.StoryConfig!.GetCompleteViews(1));
        screen.Director.ChapterIndex = 3;
        screen.Director.SDM.InitCurStoryChapter("S007", 3);
        screen.Read("Narrator: That’s all.");
        screen.Run(3);
        screen.Tap();
        screen.Run(3);
        screen.Tap(screen.Shown<UIItemGainViewModern>()!.Object.FindDeep("Hint")!);
        screen.Run(2);
        Assert.NotNull(screen.Shown<UIExploreViewModern>());
    }

    /// <summary>On the keyboard, or where the page's two buttons will be.</summary>
    /// <param name="x">Of the taps; 0: keys.</param>
    [Theory]
    [InlineData(Key.Enter, 0, 0.2f)]
    [InlineData(Key.Enter, 0, 0.33f)]
    [InlineData(Key.Enter, 0, 0.5f)]
    [InlineData(Key.Escape, 0, 0.3f)]
    [InlineData(Key.None, 800, 0.25f)]
    [InlineData(Key.None, 800, 0.45f)]
    [InlineData(Key.None, 280, 0.4f)]
    public void WhoTurnsPagesQuicklySeesTheEnd(Key key, int x, float rhythm)
    {
        using var screen = new ReadingScreen();
        GameConfigManager.Instance.GetStoryData("S001")!.TotalChapterCount = 2;
        _ = AndroidApplication.Instance;
        PlayerDataManager.Instance.AddTicket(3, 0, true, null, null);
        screen.Read([.. Enumerable.Range(1, 10).Select(static i => $"Narrator: Line {i}.")]);
        UIItemGainViewModern? page = null;
        // Taps go on long after the first second.
        for (var (presses, more) = (0, 20); presses < 150 && more > 0 && (key != Key.Escape || page is not { LeadsOn: true }); presses++)
        {
            // The key that leads back only begins on the page.
            if (key == Key.Escape && page is null)
                screen.Tap();
            else
                TurnPage();
            screen.Run(rhythm);
            page = screen.Shown<UIItemGainViewModern>();
            if (page is not null)
                more--;
        }
        Assert.Equal((3, null), (PlayerDataManager.Instance.Ticket, GameLoop.ExitCode));
        screen.Run(1.2f);
        Assert.True(page is { LeadsOn: true }, screen.Text);
        if (key == Key.Enter)
            return;
        // By now it is meant, and once is enough.
        for (var presses = 0; presses < 3; presses++)
            TurnPage();
        Assert.True(screen.World.Host.RunUntil(() => !page.Alive() || !page.Object.ActiveInHierarchy, 2));
        Assert.Equal((x == 800 ? 2 : 3, null), (PlayerDataManager.Instance.Ticket, GameLoop.ExitCode));

        void TurnPage()
        {
            if (x == 0)
                screen.World.Host.Press(key);
            else
                screen.World.Host.Tap(new(x, 170));
        }
    }

    /// <summary>Neither by way of the stories that are recommended then, nor by way of the lobby.</summary>
    /// <param name="similar">Two are too few to recommend.</param>
    [Theory]
    [InlineData(2, false)]
    [InlineData(3, true)]
    public void WhoTurnsPagesQuicklyBeginsNoOtherStory(int similar, bool hasSimilar)
    {
        using var screen = new ReadingScreen();
        EndStory(screen, similar);
        for (var presses = 0; presses < 25; presses++)
        {
            screen.World.Host.Press(Key.Enter);
            screen.Run(0.4f);
        }
        Assert.Equal(hasSimilar, Scenes.FindFirst<Quorvel.UI.UIPopSimilarStories>() is { Object.ActiveInHierarchy: true });
        Assert.Null(Scenes.FindFirst<Quorvel.UI.UIPopStoryLauncher>());
        if (hasSimilar)
            return;
        Assert.NotNull(screen.Shown<UIItemGainViewModern>());
        screen.World.Host.Press(Key.Tab);
        Assert.Equal("Home", Focus.Current?.Name);
    }

    /// <summary>Two chapters of another story count, and this one if it is new.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnAdvertIsOfferedAfterEachThirdChapterThatIsNew(bool wasRead)
    {
        using var screen = new ReadingScreen();
        var player = PlayerDataManager.Instance;
        player.InitStory("S002");
        player.FinishChapter("S002", 1);
        player.FinishChapter("S002", 2);
        if (wasRead)
            player.FinishChapter("S001", 1);
        screen.Read("Narrator: That’s all.");
        screen.Run(3);
        screen.Tap();
        screen.Run(3);
        screen.Tap(screen.Shown<UIItemGainViewModern>()!.Object.FindDeep("Home")!);
        Assert.Equal(!wasRead, screen.World.Host.RunUntil(static () => Scenes.FindFirst<Quorvel.UI.UIPopWatchADReward>() is not null, 1));
    }

    /// <param name="supply">An advert that can't be shown leaves a notice, which the reader sees first.</param>
    [Theory]
    [InlineData(AdvertSupply.House, "GoOn")]
    [InlineData(AdvertSupply.Broken, "Claim")]
    public void WhatToReadNextComesAfterTheAdvert(AdvertSupply supply, string answer)
    {
        using var screen = new ReadingScreen();
        StartAdverts(supply);
        ReadToTheAdvert(screen);
        Assert.Null(Scenes.FindFirst<Quorvel.UI.UIPopSimilarStories>());
        screen.Tap(Scenes.FindFirst<Quorvel.UI.UIPopWatchADReward>()!.Object.FindDeep(answer)!);
        screen.Run(2);
        if (supply == AdvertSupply.Broken)
        {
            Assert.Null(Scenes.FindFirst<Quorvel.UI.UIPopSimilarStories>());
            WindowManager.Instance!.TryGoBack();
        }
        Assert.True(screen.World.Host.RunUntil(static () => Scenes.FindFirst<Quorvel.UI.UIPopSimilarStories>() is not null, 2));
    }

    [Fact]
    public void TheReaderGoesOnWhenTheAdvertsDiamondsHaveArrived()
    {
        using var screen = new ReadingScreen();
        MonetizationUtility.MSystem = new TestAdverts(isSeen: true);
        ReadToTheAdvert(screen);
        screen.Tap(Scenes.FindFirst<Quorvel.UI.UIPopWatchADReward>()!.Object.FindDeep("Claim")!);
        screen.Run(1.5f);
        Scenes.FindFirst<Quorvel.UI.UIPopCommonReward>()!.Close();
        screen.Run(0.7f);
        Assert.Null(Scenes.FindFirst<Quorvel.UI.UIPopSimilarStories>());
        Assert.True(screen.World.Host.RunUntil(static () => Scenes.FindFirst<Quorvel.UI.UIPopSimilarStories>() is not null, 2));
    }

    /// <summary>Which one it shows is left to chance.</summary>
    [Fact]
    public void TheAdvertShowsNoneOfTheStoriesThatComeAfterIt()
    {
        using var screen = new ReadingScreen();
        EndStory(screen, similar: 3);
        screen.Run(3);
        screen.Tap();
        screen.Run(3);
        for (var i = 0; i < 10; i++)
        {
            Assert.True(UIPopHouseAdvert.Show(isRewarded: false, static () => { }, static _ => { }));
            var advert = Scenes.FindFirst<UIPopHouseAdvert>()!;
            Assert.Equal("Nine Doors Below", advert.Object.FindDeep("Name")!.Get<Label>()!.Text);
            advert.Object.Destroy();
            screen.Run(0.1f);
        }
    }

    [Fact]
    public void FameAddsUpOverTheChapters()
    {
        using var screen = new ReadingScreen(story: "S007");
        var director = screen.Director;
        director.SDM.SetAttribute("Fame", 6);
        director.ChapterIndex = 2;
        director.SDM.InitCurStoryChapter("S007", 2);
        director.StoryConfig = new StoryConfig
        {
            _completeViews = [ChapterCompleteView.UIPrestigeView],
            _ChapterConfigs = [new ChapterConfig { _ChapterIndex = 2, _ChapterData = [new ChapterConfig.CharacterData { _name = "Fame", _maxValue = 10, type = AttributeType.Popularity }] }],
        };
        screen.Read("*AddAttribute Fame 2 #p", "Narrator: That’s all.");
        screen.Run(3);
        screen.Tap();
        Assert.True(screen.World.Host.RunUntil(() => Fame is not null), string.Join('\n', screen.World.Faults));
        Assert.Equal(6, Fame!.Value);
        screen.Run(6);
        Assert.Equal(8, Fame!.Value);
    }

    /// <summary>The way there is the offer of tickets: nothing else has a price then.</summary>
    [Fact]
    public void TheStoreShowsTheReadersDiamonds()
    {
        using var screen = new ReadingScreen();
        var balance = Scenes.FindFirst<UIStoryTopBar>()!;
        Quorvel.UI.UIPopStore.OpenAt(Item.Ticket);
        screen.Run(1);
        Assert.True(balance.ShowsDiamonds);
        screen.Tap(Scenes.FindFirst<Quorvel.UI.UIPopStore>()!.Object.FindDeep("Close")!);
        screen.Run(1);
        Assert.False(balance.ShowsDiamonds);
    }

    /// <summary>Whatever becomes of the advert, the chapter ends.</summary>
    [Theory]
    [InlineData(AdvertSupply.None)]
    [InlineData(AdvertSupply.Empty)]
    [InlineData(AdvertSupply.Broken)]
    [InlineData(AdvertSupply.Silent)]
    [InlineData(AdvertSupply.House)]
    public void AnAdvertNeverHoldsTheEndBack(AdvertSupply supply)
    {
        using var screen = new ReadingScreen();
        EndBefore(screen, supply);
        if (Scenes.FindFirst<UIPopHouseAdvert>() is { } advert)
        {
            Assert.False(screen.Director.IsEnding());
            screen.Tap(advert.Object.FindDeep("Close")!);
        }
        Assert.True(screen.World.Host.RunUntil(screen.Director.IsEnding));
    }

    [Fact]
    public void AnAdvertThatComesTooLateEndsNoOtherChapter()
    {
        using var screen = new ReadingScreen();
        EndBefore(screen, AdvertSupply.Silent);
        screen.Read("Narrator: Something else.");
        screen.Run(12);
        Assert.False(screen.Director.IsEnding());
    }

    /// <summary>Reads the last line of a story.</summary>
    /// <param name="similar">How many like it are left to read.</param>
    private static void EndStory(ReadingScreen screen, int similar)
    {
        string[] others = [.. new[] { "S002", "S003", "S004" }.Take(similar)];
        GameConfigManager.Instance.InitializeBaseInfo(new RpServerBaseInfoModel
        {
            Stories = [.. others.Prepend("S001").Append("S005").Select(code => new StoryInfoModel { Code = code, Stacking = true, Recommend = 1, Chapters = [new ChapterInfo { ID = 1 }], SimilarStories = [.. others] })],
        });
        screen.Read("Narrator: That’s all.");
    }

    /// <summary>Reads to where the advert stands.</summary>
    private static void EndBefore(ReadingScreen screen, AdvertSupply supply)
    {
        StartAdverts(supply);
        PlacementConfig.Current!.GetPlacementById(EPlacement.FinishChapter, out _)!.Enabled = true;
        screen.Read("Narrator: That’s all.");
        screen.Run(3);
        screen.Tap();
        screen.Run(1);
    }

    private static void ReadToTheAdvert(ReadingScreen screen)
    {
        foreach (var story in (string[])["S006", "S007"])
        {
            PlayerDataManager.Instance.InitStory(story);
            PlayerDataManager.Instance.FinishChapter(story, 1);
        }
        EndStory(screen, similar: 3);
        screen.Run(3);
        screen.Tap();
        screen.Run(3);
        screen.Tap();
        screen.Run(1);
    }

    private static void StartAdverts(AdvertSupply supply)
    {
        DeviceAdverts.Supply = supply;
        ResourcesAssetHelper.LoadGameObject("SDK/SDKInitialization");
        MaxSDKInit.Instance!.InitSDK();
    }

    private static Slider? Fame => UIStoryScene.UIInteractable!.GetInChildren<UIPrestigeGroup>()?.Object.GetInChildren<Slider>();
}
