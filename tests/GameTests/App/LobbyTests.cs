using Fablet.Engine;
using Quorvel;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;

namespace Fablet.GameTests;

/// <summary>The lobby as players come into it, with the stories that came with the game.</summary>
public sealed class LobbyTests
{
    [Fact]
    public void ItsPagesChangeWithATap()
    {
        using var game = Open();
        var places = Scenes.FindAll<UINavigationItem>();
        foreach (var page in (int[])[1, 2, 3, 0])
        {
            Tap(game, places[page].Object);
            Assert.Equal(page, UILobbyScene.CurrentPageIndex);
            Save(game, $"page{page}");
        }
        Assert.Empty(game.World.Faults);
    }

    [Fact]
    public void ACoverLeadsToThePageAndThePageIntoTheStory()
    {
        using var game = Open();
        var cell = Scenes.FindAll<UIBookCell>().First(static cell => cell.storyCode == "S001");
        Tap(game, cell.Object);
        Save(game, "launcher");
        var page = Scenes.FindFirst<UIPopStoryLauncher>()!;
        Tap(game, page.Object.FindDeep("Close")!);
        Assert.Null(Scenes.FindFirst<UIPopStoryLauncher>());
        Tap(game, cell.Object);
        var tickets = PlayerDataManager.Instance.GetItemCount(Item.Ticket);
        Tap(game, Scenes.FindFirst<UIPopStoryLauncher>()!.Object.FindDeep("Play")!);
        game.ReadUntil(static () => BaseOrvaneScene.CurrentSceneType == ESceneType.Story && !OrvaneSceneDirector.Instance.SceneIsLoading);
        Assert.Equal(tickets, PlayerDataManager.Instance.GetItemCount(Item.Ticket));
        Assert.Equal("S001", StoryDirector.Instance.StoryCode);
        Assert.Empty(game.World.Faults);
    }

    [Fact]
    public void AStorysPageTurnsToTheOtherPartsOfItsSeriesAndToAnotherLanguage()
    {
        using var game = Open();
        PlayerDataManager.Instance.AddVisitedStory("S001");
        PosterFly.Jump("S005", EnterStorySource.page_discover, null);
        game.World.Host.Run(1.5f);
        var page = Scenes.FindFirst<UIPopStoryLauncher>()!;
        Tap(game, page.Object.FindDeep("Parts")!);
        Save(game, "series");
        Tap(game, page.Object.GetAllInChildren<UICircleCell>().First(static part => part.CurData!.Index == 3).Object);
        Save(game, "series_next");
        Assert.Equal("The Mapmaker’s Lie", page.Object.FindDeep("Title")!.Get<Label>()!.Text);

        Tap(game, page.Object.FindDeep("Language")!);
        Save(game, "story_language");
        var languages = Scenes.FindFirst<UIPopStoryChangeLanguage>()!;
        Tap(game, languages.Object.FindDeep("Fr")!);
        Tap(game, languages.Object.FindDeep("Ok")!);
        Tap(game, Scenes.FindFirst<UIPopLanguageTip>()!.Object.FindDeep("Ok")!);
        game.ReadUntil(static () => BaseOrvaneScene.CurrentSceneType == ESceneType.Lobby && !OrvaneSceneDirector.Instance.SceneIsLoading && Scenes.FindFirst<UIPopStoryLauncher>() is not null);
        game.World.Host.Run(1.5f);
        Save(game, "story_french");
        Assert.Equal("Le Mensonge du cartographe", Scenes.FindFirst<UIPopStoryLauncher>()!.Object.FindDeep("Title")!.Get<Label>()!.Text);
        Assert.Empty(game.World.Faults);
    }

    [Fact]
    public void EveryRowOfTheCatalogueShowsItsStories()
    {
        using var game = Open();
        var rows = Scenes.FindFirst<UIPageDiscoverView>()!.Object.FindDeep("Rows")!;
        for (var i = 0; i < 4; i++)
        {
            Save(game, $"rows{i}");
            rows.Box.AnchoredPosition += new System.Numerics.Vector2(0, 1300);
            game.World.Host.Run(0.5f);
        }
        Assert.NotNull(rows.GetInChildren<UITopCharts>());
        Assert.NotNull(rows.GetInChildren<UIWeeklyBookList>());
        Tap(game, Scenes.FindFirst<UITapBar>()!.Object.FindDeep("Second")!);
        Save(game, "library");
        Assert.NotNull(Scenes.FindFirst<UICategoryBookCell>());
        Assert.Empty(game.World.Faults);
    }

    [Fact]
    public void TheGameStartsAnewInTheLanguageThatThePlayerChose()
    {
        using var game = Open();
        Tap(game, Scenes.FindAll<UINavigationItem>()[3].Object);
        Tap(game, Scenes.FindFirst<UIPageMeView>()!.Object.FindDeep("Settings")!);
        Save(game, "settings");
        Tap(game, Scenes.FindFirst<UISubviewSettings>()!.Object.FindDeep("Back")!);
        Tap(game, Scenes.FindFirst<UIPageMeView>()!.Object.FindDeep("Language")!);
        Tap(game, Scenes.FindFirst<UIPopSystemChangeLanguage>()!.Object.FindDeep("Fr")!);
        Tap(game, Scenes.FindFirst<UIPopSystemChangeLanguage>()!.Object.FindDeep("Ok")!);
        Tap(game, Scenes.FindFirst<UIPopLanguageTip>()!.Object.FindDeep("Ok")!);
        game.ReadUntil(static () => BaseOrvaneScene.CurrentSceneType == ESceneType.Lobby && !OrvaneSceneDirector.Instance.SceneIsLoading && Scenes.FindFirst<UIPageMeView>() is not null);
        game.World.Host.Run(1);
        WindowManager.Instance!.DestroyAllWindow();
        game.World.Host.Run(0.2f);
        Tap(game, Scenes.FindAll<UINavigationItem>()[3].Object);
        Save(game, "me_french");
        Tap(game, Scenes.FindFirst<UIPageMeView>()!.Object.FindDeep("Settings")!);
        Save(game, "settings_french");
        Assert.Equal("Réglages", Scenes.FindFirst<UISubviewSettings>()!.Object.FindDeep("Title")!.Get<Label>()!.Text);
        Assert.Empty(game.World.Faults);
    }

    [Fact]
    public void ANewPlayerPicksATasteAndReads()
    {
        using var game = Open(asNewPlayer: true);
        Save(game, "taste");
        Tap(game, Scenes.FindFirst<UIChooseTypeCell>()!.Object);
        Tap(game, Scenes.FindFirst<UIPopRecommendedChooseV2>()!.Object.FindDeep("Continue")!);
        Save(game, "recommended");
        Tap(game, Scenes.FindFirst<UIRecommendedReadingCell>()!.Object);
        game.ReadUntil(static () => BaseOrvaneScene.CurrentSceneType == ESceneType.Story && !OrvaneSceneDirector.Instance.SceneIsLoading);
        Assert.Empty(game.World.Faults);
    }

    [Theory]
    [InlineData("lanterne", "S001")]
    [InlineData("  DERNIÈRE  ", "S001")]
    [InlineData("zzz", null)]
    [InlineData("🦊\"<b>", null)]
    public void SearchKnowsEveryLanguage(string query, string? first)
    {
        using var game = Open();
        Assert.Equal(first, SearchBookManager.Instance.SearchBook(query).FirstOrDefault());
        Assert.Empty(SearchBookManager.Instance.SearchBook(new string('x', 200)));
    }

    [Theory]
    [InlineData(-5, "-5")]
    [InlineData(9_999, "9999")]
    [InlineData(10_000, "10k")]
    [InlineData(999_999, "999k")]
    [InlineData(1_000_000, "1m")]
    public void LargeBalancesAreShort(int count, string shown) => Assert.Equal(shown, UIStatusItem.GetStatusFormattedString(count));

    private static GameRun Open(bool asNewPlayer = false)
    {
        var game = new GameRun(720, 1280);
        game.Reader.Enabled = false;
        game.ReadUntil(static () => Scenes.FindFirst<UILobbyScene>() is not null && !OrvaneSceneDirector.Instance.SceneIsLoading);
        game.World.Host.Run(1);
        if (!asNewPlayer)
            WindowManager.Instance!.DestroyAllWindow();
        game.World.Host.Run(0.2f);
        return game;
    }

    private static void Tap(GameRun game, SceneObject target)
    {
        game.World.Host.Tap(target.Box.ToScreen(target.Box.Area.Center));
        game.World.Host.Run(1.5f);
    }

    private static void Save(GameRun game, string name) => game.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "lobby", name + ".png"));
}
