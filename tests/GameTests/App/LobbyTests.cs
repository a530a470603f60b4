using System.Text.Json.Nodes;
using Fablet.Engine;
using Quorvel;
using Quorvel.Activities;
using Quorvel.Config;
using Quorvel.Config.Remote;
using Quorvel.Loading;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class LobbyTests
{
    [Fact]
    public void ARowsWholeListHasItsTitleAndItsDays()
    {
        using var lobby = new LobbyRun(change: AddRows);
        lobby.Tap<UIWeeklyBookList>("More");
        lobby.Save("week_list");
        var list = Scenes.FindFirst<UISubviewDetailList>()!.Object;
        Assert.Equal("New this week", list.FindDeep("Heading")!.Get<Label>()!.Text);
        Assert.Equal(GameRun.Today.DayOfWeek.ToString(), list.FindDeep("Day")!.Get<Label>()!.Text);
        Assert.Empty(lobby.Faults);
    }

    [Fact]
    public void ItsPagesChangeWithATap()
    {
        using var lobby = new LobbyRun();
        var places = Scenes.FindAll<UINavigationItem>();
        foreach (var page in (int[])[1, 2, 3, 0])
        {
            lobby.Tap(places[page].Object);
            Assert.Equal(page, UILobbyScene.CurrentPageIndex);
            lobby.Save($"page{page}");
        }
        Assert.Empty(lobby.Faults);
    }

    [Fact]
    public void ACategoryLeadsToItsStoriesAndItsTab()
    {
        using var lobby = new LobbyRun();
        Scenes.FindAll<UICategoryCell>()[^1].OnCellClicked();
        lobby.Run(0.5f);
        lobby.Save("category");
        var tabs = Scenes.FindAll<UICategoryTabCell>();
        Assert.Equal(1, UIStoryImpressionReporter.GetVisibleRatio(tabs[^1].Object.Box), 0.01f);

        // One that the edge cuts comes into sight with a tap.
        tabs[0].Object.GetInParents<ScrollView>()!.HorizontalPosition = 0.5f;
        lobby.Run(0.1f);
        var cut = tabs.Find(static tab => UIStoryImpressionReporter.GetVisibleRatio(tab.Object.Box) is > 0.55f and < 0.99f)!;
        lobby.Tap(cut.Object, 0.5f);
        Assert.Equal(1, UIStoryImpressionReporter.GetVisibleRatio(cut.Object.Box), 0.01f);
    }

    /// <summary>A story comes to where the category was, and the exchange of coins lies below the way out of a story's page.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheSecondHalfOfADoubleTapOpensNothing(bool closesPage)
    {
        using var lobby = new LobbyRun();
        Scenes.FindFirst<UIPageDiscoverView>()!.Object.FindDeep("Discover")!.Get<ScrollView>()!.VerticalPosition = 0;
        if (closesPage)
            PosterFly.Jump("S001", EnterStorySource.page_discover, null);
        lobby.Run(1.5f);
        OnlyTheThirdTapOpens(lobby, closesPage ? Scenes.FindFirst<UIPopStoryLauncher>()!.Object.FindDeep("Close")! : Scenes.FindFirst<UICategoryCell>()!.Object,
            static () => (WindowManager.Instance!.Popup ?? SubviewManager.Instance!.Popup) is not null);
    }

    [Fact]
    public void OnlyWhatWasOnTheScreenCountsAsSeen()
    {
        using var lobby = new LobbyRun();
        DiscoverSessionManager.ResumeStoryImpressionForNewPlayerRecommendation();
        lobby.Tap<UITapBar>("Second");
        var tiles = Scenes.FindAll<UIStoryImpressionReporter>().Where(static tile => tile.Object.ActiveInHierarchy).ToList();
        Assert.Contains(tiles, static tile => !tile.IsVisibleEnoughCached());
        Assert.All(tiles, static tile => Assert.Equal(tile.IsVisibleEnoughCached(), tile.AnalyticsContext.SessionId.Length > 0));
    }

    [Fact]
    public void ACoverLeadsToThePageAndThePageIntoTheStory()
    {
        using var lobby = new LobbyRun();
        var cell = Scenes.FindAll<UIBookCell>().First(static cell => cell.storyCode == "S001");
        lobby.Tap(cell.Object);
        lobby.Save("launcher");
        var page = Scenes.FindFirst<UIPopStoryLauncher>()!;
        lobby.Tap(page.Object.FindDeep("Close")!);
        Assert.Null(Scenes.FindFirst<UIPopStoryLauncher>());
        lobby.Tap(cell.Object);
        var tickets = PlayerDataManager.Instance.GetItemCount(Item.Ticket);
        lobby.Tap<UIPopStoryLauncher>("Play");
        lobby.WaitForStory();
        Assert.Equal(tickets, PlayerDataManager.Instance.GetItemCount(Item.Ticket));
        Assert.Equal("S001", StoryDirector.Instance.StoryCode);
        Assert.Empty(lobby.Faults);
    }

    [Fact]
    public void ArrowKeysLeadFromPartToPartOfASeries()
    {
        using var lobby = new LobbyRun();
        PosterFly.Jump("S005", EnterStorySource.page_discover, null);
        lobby.Run(1.5f);
        var page = Scenes.FindFirst<UIPopStoryLauncher>()!.Object;
        Focus.Set(page.FindDeep("Parts")!.Get<Button>(), showsRing: true);
        // On to the next part, and back by way of the one before.
        foreach (var (keys, title) in new[] { (new[] { Key.Enter, Key.Down, Key.Enter }, "The Mapmaker’s Lie"), ([Key.Tab, Key.Tab, Key.Tab, Key.Tab, Key.Enter, Key.Up, Key.Enter], "Nine Doors Below") })
        {
            foreach (var key in keys)
            {
                lobby.Game.World.Host.Press(key);
                lobby.Run(0.8f);
            }
            Assert.Equal(title, page.FindDeep("Title")!.Get<Label>()!.Text);
        }
    }

    [Fact]
    public void AStorysPageTurnsToTheOtherPartsOfItsSeriesAndToAnotherLanguage()
    {
        using var lobby = new LobbyRun();
        PlayerDataManager.Instance.AddVisitedStory("S001");
        PlayerDataManager.Instance.UpdateDirtyFlag();
        PosterFly.Jump("S005", EnterStorySource.page_discover, null);
        lobby.Run(1.5f);
        var page = Scenes.FindFirst<UIPopStoryLauncher>()!;
        lobby.Tap(page.Object.FindDeep("Parts")!);
        lobby.Save("series");
        lobby.Tap(page.Object.GetAllInChildren<UICircleCell>().First(static part => part.CurData!.Index == 3).Object);
        lobby.Save("series_next");
        Assert.Equal("The Mapmaker’s Lie", page.Object.FindDeep("Title")!.Get<Label>()!.Text);

        lobby.Tap(page.Object.FindDeep("Language")!);
        lobby.Save("story_language");
        var languages = Scenes.FindFirst<UIPopStoryChangeLanguage>()!;
        lobby.Tap(languages.Object.FindDeep("Fr")!);
        lobby.Tap(languages.Object.FindDeep("Ok")!);
        lobby.Tap<UIPopLanguageTip>("Ok");
        lobby.Game.ReadUntil(static () => BaseOrvaneScene.CurrentSceneType == ESceneType.Lobby && !OrvaneSceneDirector.Instance.SceneIsLoading && Scenes.FindFirst<UIPopStoryLauncher>() is not null);
        lobby.Run(1.5f);
        lobby.Save("story_french");
        Assert.Equal("Le Mensonge du cartographe", Scenes.FindFirst<UIPopStoryLauncher>()!.Object.FindDeep("Title")!.Get<Label>()!.Text);
        Assert.Empty(lobby.Faults);
    }

    [Fact]
    public void WhoTurnsBackToAPartAtOnceHearsItsMusicAgain()
    {
        using var lobby = new LobbyRun();
        PosterFly.Jump("S005", EnterStorySource.page_discover, null);
        WaitForMusic();
        var page = Scenes.FindFirst<UIPopStoryLauncher>()!;
        page.JumpView("S002");
        page.JumpView("S005");
        WaitForMusic();

        // Who leaves while the music of a part is on its way is back with the lobby's.
        var ear = new Ear();
        SoundEngine.Use(ear, decodesAlone: false);
        page.JumpView("S002");
        lobby.Run(0.3f);
        page.Close();
        lobby.Run(1);
        Assert.True(ear.HearsAnything());

        void WaitForMusic() => lobby.Game.World.WaitUntil(static () => SoundEngine.LoadedBanks.Contains("S005_Theme_BGM"));
    }

    [Fact]
    public void AStorysPageFitsAWindowThatChanges()
    {
        using var lobby = new LobbyRun();
        PosterFly.Jump("S002", EnterStorySource.page_discover, null);
        lobby.Run(0.1f);
        // Until the poster has come.
        var blurred = Scenes.FindFirst<UIPosterAdapt>()!.Object;
        Screen.Resize(720, 1600);
        lobby.Run(0.05f);
        lobby.Save("launcher_blurred");
        CheckHeight(blurred);
        lobby.Game.ReadUntil(() => !blurred.Alive());
        var view = Scenes.FindFirst<StorySheet>()!.Object.FindDeep("Bottom")!;
        foreach (var (width, height) in new[] { (790, 1280), (720, 1600) })
        {
            Screen.Resize(width, height);
            lobby.Run(0.5f);
            lobby.Save($"launcher_{height}");
            Assert.Equal(view.Box.Area.Y, view.FindDeep("Sheet")!.Box.AreaIn(view.Box).Y, 1f);
            CheckHeight(Scenes.FindFirst<UIPosterAdapt>()!.Object);
        }

        static void CheckHeight(SceneObject picture)
        {
            var screen = UIChiefDirector.Instance!.overlay.CanvasTrans.Box;
            Assert.True(picture.Box.AreaIn(screen).Height > screen.Height);
        }
    }

    [Fact]
    public void AWarningTakesTapsOnlyWhileItShows()
    {
        using var lobby = new LobbyRun();
        foreach (var isForAdults in (bool[])[false, true])
        {
            GameConfigManager.Instance.GetStoryData("S001")!.AdultContent = isForAdults;
            PosterFly.Jump("S001", EnterStorySource.page_discover, null);
            lobby.Run(1.5f);
            var button = Scenes.FindFirst<UIWarningPlane>()!.Object.FindDeep("Seen")!;
            Assert.Equal(isForAdults, Focus.IsReachable(button.Get<Button>()!));
            lobby.Tap(button);
            Assert.False(Focus.IsReachable(button.Get<Button>()!));
            lobby.Tap<UIPopStoryLauncher>("Close");
        }

        // It doesn't stay for the next part, which is for everybody.
        foreach (var seconds in (float[])[0.2f, 1.5f])
        {
            PosterFly.Jump("S001", EnterStorySource.page_discover, null);
            lobby.Run(seconds);
            Scenes.FindFirst<UIPopStoryLauncher>()!.JumpView("S002");
            lobby.Run(1.5f);
            Assert.False(Focus.IsReachable(Scenes.FindFirst<UIWarningPlane>()!.Object.FindDeep("Seen")!.Get<Button>()!));
            lobby.Tap<UIPopStoryLauncher>("Close");
        }
    }

    /// <summary>Who has read a story to its end stands one chapter behind it.</summary>
    [Fact]
    public void NobodyIsInTheChapterAfterTheLast()
    {
        using var lobby = new LobbyRun();
        var player = PlayerDataManager.Instance;
        player.AddVisitedStory("S005");
        player.InitStory("S005");
        player.SetCurChapterIndex(player.GetStoryBrief("S005")!, 3);
        // Withdrawn since: the card goes back to the story before.
        player.AddVisitedStory("S777");
        lobby.Tap(Scenes.FindAll<UINavigationItem>()[1].Object);
        var page = Scenes.FindFirst<UIPageBookvaultView>()!;
        page.RefreshResumeBook();
        Assert.Equal("Chapter 2 of 2", page.Object.FindDeep("Chapter")!.Get<Label>()!.Text);

        // Nor does its free day lead to a page without a story.
        Assert.True(player.AddFreeDayPassCard("S777"));
        Assert.False(player.HasFreeDayPassCard());
    }

    [Fact]
    public void AStorysStepsMarkTheChapterWhereItsReaderIs()
    {
        using var lobby = new LobbyRun();
        PlayerDataManager.Instance.AddVisitedStory("S005");
        PlayerDataManager.Instance.InitStory("S005");
        lobby.Tap(Scenes.FindAll<UINavigationItem>()[3].Object);
        var page = Scenes.FindFirst<UIPageMeView>()!;
        page.InitView();
        lobby.Save("only_story");
        Assert.Equal((2, 0.25f), StepsOf(page.Object.FindDeep("Place")!));
        Assert.Equal((2, 0.25f), StepsOf(page.Object.GetInChildren<UIBookCellProgress>()!.Object));
        PosterFly.Jump("S005", EnterStorySource.page_me, null);
        lobby.Run(1.5f);
        var story = Scenes.FindFirst<UIPopStoryLauncher>()!;
        Assert.Equal((2, 0.25f), StepsOf(story.Object));

        // The next chapter takes a ticket, and says so. Whoever has read all has no present chapter.
        Assert.False(IsTicketShown());
        ReadUpTo(2);
        Assert.Equal((2, 0.75f), StepsOf(story.Object));
        Assert.True(IsTicketShown());
        // A day pass comes, and runs out, while the reader looks.
        PlayerDataManager.Instance.AddDayPassCard("S005");
        lobby.Run(1);
        Assert.False(IsTicketShown());
        PlayerDataManager.Instance.ClearAllDayPassCard();
        lobby.Run(1);
        Assert.True(IsTicketShown());
        ReadUpTo(3);
        Assert.Equal((2, null), StepsOf(story.Object));
        Assert.False(IsTicketShown());

        bool IsTicketShown() => story.Object.FindDeep("TicketPrice")!.Find("Price")!.ActiveSelf;

        void ReadUpTo(int chapter)
        {
            PlayerDataManager.Instance.SetCurChapterIndex(PlayerDataManager.Instance.GetStoryBrief("S005")!, chapter);
            story.RefreshViewInfo();
        }

        static (int Steps, float? Mark) StepsOf(SceneObject view)
        {
            var steps = view.GetInChildren<ChapterSteps>()!.Object;
            var mark = steps.FindDeep("Mark")!;
            return (steps.Children.Count(child => child != mark && child.ActiveSelf), mark.ActiveSelf ? mark.Box.AnchorMin.X : null);
        }
    }

    /// <summary>Too high, the balances cut its head.</summary>
    [Fact]
    public void TheMePageStandsAtItsTop()
    {
        using var lobby = new LobbyRun();
        lobby.Tap(Scenes.FindAll<UINavigationItem>()[3].Object);
        Assert.Equal(0, Scenes.FindFirst<UIPageMeView>()!.Object.FindDeep("Things")!.Box.AnchoredPosition.Y, 0.5f);
        lobby.Save("me_top");
    }

    [Fact]
    public void EveryRowOfTheCatalogueShowsItsStories()
    {
        using var lobby = new LobbyRun(change: AddRows);
        var rows = Scenes.FindFirst<UIPageDiscoverView>()!.Object.FindDeep("Rows")!;
        for (var i = 0; i < 4; i++)
        {
            lobby.Save($"rows{i}");
            rows.Box.AnchoredPosition += new System.Numerics.Vector2(0, 1300);
            lobby.Run(0.5f);
        }
        Assert.NotNull(rows.GetInChildren<UITopCharts>());
        Assert.NotNull(rows.GetInChildren<UIWeeklyBookList>());
        lobby.Tap<UITapBar>("Second");
        lobby.Save("library");
        Assert.NotNull(Scenes.FindFirst<UICategoryBookCell>());
        Assert.Empty(lobby.Faults);
    }

    /// <summary>Perhaps to go on at another device.</summary>
    [Fact]
    public void WhoTurnsAwayFromTheWindowLeavesNothingBehind()
    {
        using var lobby = new LobbyRun();
        var (player, queue) = (PlayerDataManager.Instance, UserDataManager.Instance);
        player.SetStatus(UserStatus.SearchGameTutorial, 1);
        player.SaveLocal();
        Assert.NotEmpty(queue.GetToUploadDataManifest(player.UserId));
        GameLoop.SetFocus(false);
        lobby.Game.World.WaitUntil(() => queue.GetToUploadDataManifest(player.UserId).Count + queue.GetUploadingDataManifest(player.UserId).Count == 0);
        GameLoop.SetFocus(true);
    }

    /// <summary>What the player likes and has opened, as far as it is still there.</summary>
    [Fact]
    public void TheListsHoldWhatTheyCount()
    {
        using var lobby = new LobbyRun();
        PlayerDataManager.Instance.AddVisitedStory("S777");
        lobby.Tap(Scenes.FindAll<UINavigationItem>()[1].Object);
        var page = Scenes.FindFirst<UIPageBookvaultView>()!;
        page.ToggleSort(1);
        lobby.Run(0.2f);
        lobby.Save("opened_gone");
        Assert.DoesNotContain(page.Object.GetAllInChildren<Label>(), static label => label.ActiveAndEnabled && label.Text == "Opened 1");

        // What the player's choice hides isn't gone.
        GameConfigManager.Instance.GetStoryData("S003")!.AdultContent = true;
        UserDataManager.Instance.SwitchAdultContent();
        PlayerDataManager.Instance.AddVisitedStory("S003");
        page.RefreshResumeBook();
        page.ToggleSort(1);
        lobby.Run(0.2f);
        lobby.Save("opened_hidden");
        Assert.Contains(page.Object.GetAllInChildren<Label>(), static label => label.ActiveAndEnabled && label.Text == "Opened 1");
        Assert.Equal((true, 0), (page.Object.FindDeep("Resume")!.ActiveInHierarchy, page.Object.GetAllInChildren<UIBookCell>().Count(static cell => cell.Object.ActiveInHierarchy)));

        page.ToggleSort(0);
        foreach (var count in (int[])[1, 0])
        {
            PosterFly.Jump("S001", EnterStorySource.page_bookvault, null);
            lobby.Run(1.5f);
            lobby.Tap<UIPopStoryLauncher>("Like");
            lobby.Tap<UIPopStoryLauncher>("Close");
            Assert.Equal(count, page.Object.GetAllInChildren<UIBookCell>().Count(static cell => cell.Object.ActiveInHierarchy));
        }
    }

    /// <summary>The stories that it finds come to where it was.</summary>
    [Fact]
    public void AWordTappedTwiceOpensNoStory()
    {
        using var lobby = new LobbyRun();
        lobby.Tap<UITapBar>("Second");
        lobby.Tap<UIPageDiscoverView>("Search");
        OnlyTheThirdTapOpens(lobby, Scenes.FindFirst<UIKeyWordCell>()!.Object, static () => Scenes.FindFirst<UIPopStoryLauncher>() is not null);
    }

    [Fact]
    public void ALongWordThatWasLookedForEndsInTheWindow()
    {
        using var lobby = new LobbyRun();
        UserDataManager.Instance.AddSearchHistory("lamp");
        UserDataManager.Instance.AddSearchHistory("the story in which somebody loses a lamp and finds the sea");
        lobby.Tap<UITapBar>("Second");
        lobby.Tap<UIPageDiscoverView>("Search");
        lobby.Save("search_long");
        var window = UIChiefDirector.Instance!.overlay.CanvasTrans.Box;
        foreach (var word in Scenes.FindAll<UIKeyWordCell>())
            Assert.InRange(word.Object.Box.AreaIn(window).Width, 1, window.Width - 79);
    }

    [Fact]
    public void AHeartCountsAtOnceInTheListBelow()
    {
        using var lobby = new LobbyRun();
        lobby.Tap<UITapBar>("Second");
        var cell = Scenes.FindFirst<UICategoryBookCell>()!.Object;
        var before = Likes();
        lobby.Tap(cell);
        // As by those who tap everything twice.
        lobby.Tap<UIPopStoryLauncher>("Like", 0.2f);
        lobby.Tap<UIPopStoryLauncher>("Like");
        Assert.Equal((before + 1, true), (Likes(), IsFavourite()));
        lobby.Tap<UIPopStoryLauncher>("Like");
        Assert.Equal((before, false), (Likes(), IsFavourite()));

        bool IsFavourite() => Scenes.FindFirst<UIPageDiscoverView>()!.Object.FindDeep("Favourites")!.GetAllInChildren<UIBookCell>(includeInactive: true)
            .Exists(favourite => favourite.Object.ActiveSelf && favourite.storyCode == cell.Name);

        int Likes() => int.Parse(cell.FindDeep("Likes")!.Get<Label>()!.Text);
    }

    /// <summary>The list comes from the server at the next start.</summary>
    [Fact]
    public void FavouritesKeepTheirOrder()
    {
        using var lobby = new LobbyRun();
        foreach (var story in (string[])["S002", "S001", "S003"])
        {
            PosterFly.Jump(story, EnterStorySource.page_discover, null);
            lobby.Run(1.5f);
            lobby.Tap<UIPopStoryLauncher>("Like");
            lobby.Tap<UIPopStoryLauncher>("Close");
        }
        List<string>? kept = null;
        RequestManager.Instance.GetTopicsWithReaction(ECommentReaction.Like, reply => kept = reply.Topics, null);
        lobby.Game.World.WaitUntil(() => kept is not null);
        Assert.Equal(PlayerCommentsManager.Instance.MyFavoriteTopic, kept!);
    }

    [Fact]
    public void AStoryBegunAgainOnItsPageIsSoOnThePagesBelow()
    {
        using var lobby = new LobbyRun();
        var player = PlayerDataManager.Instance;
        player.AddVisitedStory("S005");
        player.InitStory("S005");
        player.SetCurChapterIndex(player.GetStoryBrief("S005")!, 2);
        AssertShown("Chapter 2 of 2");
        player.RestartStory("S005");
        AssertShown("Chapter 1 of 2");

        void AssertShown(string chapter)
        {
            PosterFly.Jump("S005", EnterStorySource.page_discover, null);
            lobby.Run(1.5f);
            lobby.Tap<UIPopStoryLauncher>("Close");
            foreach (var page in (Component[])[Scenes.FindFirst<UIPageBookvaultView>()!, Scenes.FindFirst<UIPageMeView>()!])
                Assert.Equal(chapter, page.Object.FindDeep("Chapter")!.Get<Label>()!.Text);
        }
    }

    [Fact]
    public void ATapAtTheEdgeOpensTheQuestionsOnce()
    {
        using var lobby = new LobbyRun();
        lobby.Tap<OfferColumn>("More", 0.5f);
        lobby.Tap(Scenes.FindFirst<UIQuestionnaireBtnLobby>()!.Object);
        lobby.Tap<UIPopCommonQuestionnaire>("Close");
        Assert.Null(Scenes.FindFirst<UIPopCommonQuestionnaire>());
    }

    [Fact]
    public void TheStoreLeadsToTheVipCard()
    {
        using var lobby = new LobbyRun();
        UIPopStore.OpenAt(Item.Diamond);
        lobby.Run(1);
        lobby.Tap<UIPopStore>("Vip");
        lobby.Tap<UISubviewVIPIntroduction>("Back");
        Assert.Null(Scenes.FindFirst<UISubviewVIPIntroduction>());
    }

    /// <summary>Those that have no place at the edge come out with a tap.</summary>
    [Fact]
    public void ManyOffersLeaveThePageItsButtons()
    {
        using var lobby = new LobbyRun(900, 1450);
        MonetizationUtility.MSystem = new TestAdverts(isSeen: true);
        TamberEventManager.Raise(new WatchAdRefreshEvent());
        var bank = DataEntityManager.Instance.ActivityPiggyBank[0];
        (bank.StartTime, bank.EndTime) = ("20200101000000", "20400101000000");
        ActivitiesManager.Instance.CheckPiggyBankState(isPop: false);
        lobby.Run(0.1f);
        lobby.Save("offers");
        lobby.Tap(Scenes.FindFirst<UIBookList>()!.Object.FindDeep("Arrow")!);
        lobby.Tap<UISubviewDetailList>("Back");
        lobby.Tap<UILobbyRightBar>("More");
        lobby.Save("offers_open");
        lobby.Game.World.Host.Press(Key.Escape);
        lobby.Run(0.5f);
        Assert.Null(Scenes.FindFirst<UIPopCommonTip>());
        lobby.Tap<UILobbyRightBar>("More");
        lobby.Tap(Scenes.FindFirst<UIPiggyBankBtn>()!.Object);
        Assert.NotNull(Scenes.FindFirst<UIPopPiggyBank>());
        Assert.Empty(lobby.Faults);
    }

    [Fact]
    public void ASeriesOpensItsPartsTheNewestFirst()
    {
        using var lobby = new LobbyRun();
        lobby.Tap<UITapBar>("Second");
        var tag = Scenes.FindAll<UICategoryTabCell>().First(static tab => tab.Object.GetAllInChildren<Label>().Exists(static label => label.Text == "Series")).Object;
        tag.Parent!.Box.AnchoredPosition -= new System.Numerics.Vector2(Math.Max(0, tag.Box.AnchoredPosition.X - 500), 0);
        lobby.Run(0.2f);
        lobby.Tap(tag);
        lobby.Save("series_tag");
        lobby.Tap(Scenes.FindFirst<UICategorySeriesBookCell>()!.Object);
        lobby.Save("series");
        var list = Scenes.FindFirst<UISubviewSeriesList>()!.Object;
        Assert.Equal(["S008", "S004", "S005", "S002"], list.GetAllInChildren<UISeriesBookCell>().Select(static cell => cell.storyCode));
        Assert.Empty(lobby.Faults);
    }

    [Fact]
    public void RowsCarouselAndTastesFollowTheCatalogue()
    {
        var (rows, carousel, tastes) = Order(static _ => { });
        var turned = Order(static lobby =>
        {
            Turn(lobby["Rows"]!.AsArray());
            Turn(lobby["Carousel"]!.AsArray());
            // Named twice, it still has one page.
            lobby["Carousel"]!.AsArray().Add(lobby["Carousel"]![0]!.DeepClone());
            lobby["Newcomers"] = new JsonObject(lobby["Newcomers"]!.AsObject().Reverse().Select(static group => KeyValuePair.Create(group.Key, group.Value?.DeepClone())));
        });
        Assert.InRange(rows.Count, 6, 12);
        Assert.Equal(Enumerable.Reverse(rows), turned.Rows);
        Assert.Equal(Enumerable.Reverse(carousel), turned.Carousel);
        Assert.Equal(Enumerable.Reverse(tastes), turned.Tastes);

        static void Turn(JsonArray list)
        {
            var entries = list.Reverse().ToArray();
            list.Clear();
            foreach (var entry in entries)
                list.Add(entry);
        }

        static (List<string> Rows, List<string> Carousel, List<string> Tastes) Order(Action<JsonNode> change)
        {
            using var lobby = new LobbyRun(change: settings => change(settings["Lobby"]!));
            var rows = Scenes.FindFirst<UIPageDiscoverView>()!.Object.FindDeep("Rows")!.Children.Where(static row => row.ActiveSelf && row.Get<UIStoryCarousel>() is null)
                .Select(static row => row.FindDeep("Title")?.Get<Label>()?.Text);
            // The first stands once more behind the last.
            var pages = Scenes.FindFirst<UIStoryCarousel>()!.Object.GetAllInChildren<UIStoryCarouselCell>().Select(static page => page.Object.Name).Distinct().ToList();
            Assert.Equal(pages.Count, Scenes.FindFirst<UIStoryCarousel>()!.Count);
            UIPopRecommendedChooseV2.TryOpen("");
            lobby.Run(0.5f);
            return ([.. rows.OfType<string>()], [.. pages], [.. Scenes.FindAll<UIChooseTypeCell>().Select(static taste => taste.Type)]);
        }
    }

    [Fact]
    public void AListThatIsHiddenWhileItFillsStaysHidden()
    {
        using var lobby = new LobbyRun(change: static settings => Fill(settings, 30));
        lobby.Tap<UITapBar>("Second");
        Scenes.FindFirst<UIPageDiscoverView>()!.OnTab("mystery");
        var list = Scenes.FindFirst<UICategoryBookGroup>()!;
        Assert.NotNull(list.Object.GetInChildren<UICategoryBookCell>());
        list.HideAll();
        lobby.Run(0.2f);
        Assert.Null(list.Object.GetInChildren<UICategoryBookCell>());
    }

    [Fact]
    public void ACoverThatIsNotHereComesWhenItsHostIsBack()
    {
        // What new players choose from is fetched at the start.
        using var lobby = new LobbyRun(without: ["_$cards$normal$s008"], change: static settings => settings["Lobby"]!["Newcomers"]!.AsObject().Clear(), prepare: static game =>
        {
            game.ReadUntil(static () => GameLoading.Instance.Status == ELoadingStatus.End);
            game.HasContentHost = false;
        });
        TamberEventManager.Raise(new SwitchToLibraryEvent());
        TamberEventManager.Raise(new CategorySwitchToTagEvent("family"));
        lobby.Run(1);
        var cell = Scenes.FindAll<UICategoryBookCell>().First(static cell => cell.storyCode == "S008");
        lobby.Save("cover_lost");
        Assert.False(cell.ImageLoader.IsLoaded);
        lobby.Game.HasContentHost = true;
        lobby.Game.World.WaitUntil(() => cell.ImageLoader.IsLoaded);
        lobby.Run(0.5f);
        lobby.Save("cover_back");
    }

    [Theory]
    [InlineData("small", 720, 1280, 0)]
    [InlineData("small_many", 720, 1280, 300)]
    [InlineData("small_empty", 720, 1280, -1)]
    [InlineData("tall", 1080, 2400, 0)]
    [InlineData("tall_many", 1080, 2400, 300)]
    [InlineData("tall_empty", 1080, 2400, -1)]
    [InlineData("wide", 900, 1450, 0)]
    public void EveryPageFitsTheWindowAndTheLibrary(string name, int width, int height, int more)
    {
        using var lobby = new LobbyRun(width, height, change: settings => Fill(settings, more));
        var places = Scenes.FindAll<UINavigationItem>();
        lobby.Save(name + "_discover");
        var rows = Scenes.FindFirst<UIPageDiscoverView>()!.Object.FindDeep("Rows")!;
        rows.Box.AnchoredPosition += new System.Numerics.Vector2(0, 2600);
        lobby.Run(0.5f);
        lobby.Save(name + "_rows");
        if (Scenes.FindFirst<UIBookList>() is { } row)
        {
            row.ShowMoreView();
            lobby.Run(1);
            lobby.Save(name + "_list");
            lobby.Game.World.Host.Press(Key.Escape);
            lobby.Run(1);
        }
        lobby.Tap<UITapBar>("Second");
        lobby.Save(name + "_library");
        lobby.Tap<UIPageDiscoverView>("Search");
        lobby.Save(name + "_search");
        foreach (var word in (string[])["lanterne", "mystery", "zzz"])
        {
            // Whoever opens the search can type at once.
            lobby.Game.World.Host.Press(Key.A, control: true);
            lobby.Game.World.Host.Type(word);
            lobby.Run(0.5f);
            lobby.Save($"{name}_search_{word}");
        }
        Assert.Equal("zzz", Scenes.FindFirst<TextInput>()!.Text);
        // Out of the field, and out of the search.
        lobby.Game.World.Host.Press(Key.Escape);
        lobby.Game.World.Host.Press(Key.Escape);
        lobby.Run(1);
        for (var page = 1; page < 4; page++)
        {
            lobby.Tap(places[page].Object);
            lobby.Save($"{name}_page{page}");
        }
        // The stories that a test makes up have no names.
        Assert.DoesNotContain(lobby.Faults, static fault => !fault.Contains("_T"));
    }

    /// <summary>Those that the lobby doesn't always have.</summary>
    /// <summary>The second one is that of a double tap.</summary>
    private static void OnlyTheThirdTapOpens(LobbyRun lobby, SceneObject target, Func<bool> isOpen)
    {
        var place = target.Box.ToScreen(target.Box.Area.Center);
        foreach (var (seconds, opens) in new[] { (0.3f, false), (1, false), (1.5f, true) })
        {
            lobby.Game.World.Host.Tap(place);
            lobby.Run(seconds);
            Assert.Equal(opens, isOpen());
        }
    }

    private static void AddRows(JsonNode settings)
    {
        settings["Lobby"]!["Rows"]!.AsArray().Insert(0, JsonNode.Parse("""{ "Kind": "Weekly" }"""));
        settings["Lobby"]!["Rows"]!.AsArray().Insert(1, JsonNode.Parse("""{ "Kind": "TopCharts" }"""));
        settings["Lobby"]!["Weekly"]!["S001"] = GameRun.Today.ToString("yyyy-MM-dd");
    }

    /// <param name="more">-1: takes all away.</param>
    private static void Fill(JsonNode settings, int more)
    {
        var stories = settings["Stories"]!.AsArray();
        if (more < 0)
        {
            stories.Clear();
            settings["Lobby"]!["Lists"]!.AsObject().Clear();
            settings["Lobby"]!["Newcomers"]!.AsObject().Clear();
            settings["Lobby"]!["Carousel"]!.AsArray().Clear();
            settings["Lobby"]!["Weekly"]!.AsObject().Clear();
        }
        for (var i = 0; i < more; i++)
        {
            stories.Add(JsonNode.Parse($$"""{ "Code": "T{{i}}", "Tags": ["mystery"], "PlannedChapters": 3, "Chapters": [{ "Languages": ["En"], "Versions": [0] }] }"""));
            settings["Lobby"]!["Lists"]!["mystery"]!.AsArray().Add($"T{i}");
        }
    }

    [Fact]
    public void TheGameStartsAnewInTheLanguageThatThePlayerChose()
    {
        using var lobby = new LobbyRun();
        lobby.Tap(Scenes.FindAll<UINavigationItem>()[3].Object);
        lobby.Tap<UIPageMeView>("Settings");
        lobby.Save("settings");
        lobby.Tap<UISubviewSettings>("Back");
        lobby.Tap<UIPageMeView>("Language");
        lobby.Tap<UIPopSystemChangeLanguage>("Fr");
        lobby.Tap<UIPopSystemChangeLanguage>("Ok");
        lobby.Tap<UIPopLanguageTip>("Ok");
        // Nobody has to close the game first.
        Assert.Contains(lobby.Game.World.Notifications.Scheduled.Values, static reminder => reminder.Title == "L’heure d’un chapitre");
        lobby.Game.ReadUntil(static () => BaseOrvaneScene.CurrentSceneType == ESceneType.Lobby && !OrvaneSceneDirector.Instance.SceneIsLoading && Scenes.FindFirst<UIPageMeView>() is not null);
        lobby.Run(1);
        WindowManager.Instance!.DestroyAllWindow();
        lobby.Run(0.2f);
        lobby.Tap(Scenes.FindAll<UINavigationItem>()[3].Object);
        lobby.Save("me_french");
        lobby.Tap<UIPageMeView>("Settings");
        lobby.Save("settings_french");
        Assert.Equal("Réglages", Scenes.FindFirst<UISubviewSettings>()!.Object.FindDeep("Title")!.Get<Label>()!.Text);
        Assert.Empty(lobby.Faults);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ANewPlayerPicksATasteAndReads(bool byKeys)
    {
        using var lobby = new LobbyRun(asNewPlayer: true);
        lobby.Save("taste");
        Pick(Scenes.FindFirst<UIChooseTypeCell>()!.Object);
        Pick(Scenes.FindFirst<UIPopRecommendedChooseV2>()!.Object.FindDeep("Continue")!);
        lobby.Save("recommended");
        Pick(Scenes.FindFirst<UIRecommendedReadingCell>()!.Object);
        lobby.WaitForStory();
        Assert.Empty(lobby.Faults);

        void Pick(SceneObject target)
        {
            if (!byKeys)
            {
                lobby.Tap(target);
                return;
            }
            for (var presses = 0; presses < 9 && Focus.Current?.Object != target; presses++)
                lobby.Game.World.Host.Press(Key.Down);
            lobby.Game.World.Host.Press(Key.Enter);
            lobby.Run(1.5f);
        }
    }

    [Fact]
    public void ANewPlayerMayTurnBackAndLookAroundFirst()
    {
        using var lobby = new LobbyRun(asNewPlayer: true);
        foreach (var way in (string[])["Back", "Close"])
        {
            Assert.DoesNotContain(Scenes.FindAll<UIChooseTypeCell>(), static taste => taste.State);
            lobby.Tap(Scenes.FindFirst<UIChooseTypeCell>()!.Object);
            lobby.Tap<UIPopRecommendedChooseV2>("Continue");
            lobby.Tap<UIPopRecommendedReading>(way);
        }
        // Gifts come now.
        for (var i = 0; i < 8 && WindowManager.Instance!.OpeningWindow is not null; i++)
        {
            lobby.Game.World.Host.Press(Key.Escape);
            lobby.Run(1);
        }
        lobby.Tap(Scenes.FindAll<UINavigationItem>()[1].Object);
        Assert.Equal(UILobbyScene.CategroyPageIndex, UILobbyScene.CurrentPageIndex);
        Assert.Empty(lobby.Faults);
    }

    [Fact]
    public void OnThePlainSheetTheWayOnComesWithTheTaste()
    {
        using var lobby = new LobbyRun();
        WindowManager.Instance!.LoadPanel<UIPopRecommendedChoose>(nameof(UIPopRecommendedChoose))!.Open();
        lobby.Run(1);
        lobby.Save("taste_sheet");
        lobby.Tap<UIPopRecommendedChoose>("Continue");
        Assert.Null(Scenes.FindFirst<UIPopRecommendedReading>());
        lobby.Tap(Scenes.FindFirst<UIChooseTypeCell>()!.Object);
        lobby.Save("taste_sheet_chosen");
        lobby.Tap<UIPopRecommendedChoose>("Continue");
        Assert.NotNull(Scenes.FindFirst<UIPopRecommendedReading>());
        Assert.Empty(lobby.Faults);
    }

    [Fact]
    public void BelowTheStoreAndTheTasksAListKeepsItsWayBackInSight()
    {
        using var lobby = new LobbyRun();
        lobby.Tap(Scenes.FindFirst<UIBookList>()!.Object.FindDeep("More")!);
        lobby.Tap(Scenes.FindFirst<UIStatusItem>()!.Object);
        Assert.NotNull(Scenes.FindFirst<UIPopStore>());
        CheckWayBack();
        // The exchange of coins leads to them.
        WindowManager.Instance!.LoadPage<UISubviewTaskView>()!.Open();
        lobby.Run(1);
        CheckWayBack();
        lobby.Tap(Scenes.FindFirst<UIStatusItem>()!.Object);
        UITipCache.Instance.AddTipsDict("TIP_IAP_PURCHASE_USER_CANCELED");
        lobby.Run(0.3f);
        CheckWayBack();
        Assert.NotNull(Scenes.FindFirst<UIPopCommonTip>());

        void CheckWayBack()
        {
            lobby.Game.World.Host.Press(Key.Escape);
            lobby.Run(1.5f);
            Assert.NotNull(WindowManager.Instance!.Popup?.Get<UISubviewDetailList>());
            Assert.Equal(0, Scenes.FindFirst<UITopBar>()!.Object.FindDeep("Logo")!.Get<CanvasGroup>()!.Alpha);
        }
    }

    [Fact]
    public void WhoLeavesAStoryAndItsListQuicklyFindsTheLogoAgain()
    {
        using var lobby = new LobbyRun();
        lobby.Tap(Scenes.FindFirst<UIBookList>()!.Object.FindDeep("More")!);
        lobby.Tap(Scenes.FindFirst<UISubviewDetailList>()!.Object.GetInChildren<UIBookCell>()!.Object);
        lobby.Tap<UIPopStoryLauncher>("Close", 0.1f);
        lobby.Game.World.Host.Press(Key.Escape);
        lobby.Run(1.5f);
        Assert.Null(WindowManager.Instance!.OpeningWindow);
        Assert.Equal(1, Scenes.FindFirst<UITopBar>()!.Object.FindDeep("Logo")!.Get<CanvasGroup>()!.Alpha);
    }

    [Theory]
    [InlineData("lanterne", "S001")]
    [InlineData("  DERNIÈRE  ", "S001")]
    [InlineData("l'hiver", "S007")]
    [InlineData("L’hiver", "S007")]
    [InlineData("hiver", "S007")]
    [InlineData("d'Hiver", "S007")]
    [InlineData("lhiver", "S007")]
    [InlineData("mapmakers", "S004")]
    [InlineData("The Mapmakers lie", "S004")]
    [InlineData("'", null)]
    [InlineData("zzz", null)]
    [InlineData("🦊\"<b>", null)]
    public void SearchKnowsEveryLanguage(string query, string? first)
    {
        using var lobby = new LobbyRun();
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

    [Fact]
    public void TheClockOfTheNextTicketGoesOnWhenItsCounterComesBack()
    {
        using var screen = new LobbyScreen();
        var bar = ResourcesAssetHelper.LoadGameObject("UI/Basic/Prefab/TopBar", UIChiefDirector.Instance!.overlay.SafeRoot)!;
        screen.Run(0.1f);
        TamberEventManager.Raise(new DisactiveStateTypeEvent(Item.Ticket));
        TamberEventManager.Raise(new ActiveStateTypeEvent(Item.Ticket));
        var before = Clock();
        screen.World.Device.Elapsed += 2000;
        screen.Run(1.1f);
        Assert.NotEqual(before, Clock());

        string Clock() => bar.FindDeep("Time")!.Get<Label>()!.Text;
    }

    private sealed class Ear : ISoundDevice
    {
        private RenderSound render = null!;

        public void Start(RenderSound render) => this.render = render;

        public void SetPaused(bool paused) { }

        public void Dispose() { }

        public bool HearsAnything()
        {
            var samples = new float[4 * SoundEngine.Rate];
            foreach (var piece in samples.Chunk(2048))
            {
                render(piece);
                if (piece.Any(static sample => Math.Abs(sample) > 0.001f))
                    return true;
            }
            return false;
        }
    }
}
