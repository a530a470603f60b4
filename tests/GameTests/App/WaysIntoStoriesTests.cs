using Fablet.Engine;
using Quorvel;
using Quorvel.Config.Remote;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;

namespace Fablet.GameTests;

/// <summary>What a reader meets between a cover and a chapter.</summary>
public sealed class WaysIntoStoriesTests
{
    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static int Tickets => Player.GetItemCount(Item.Ticket);

    [Theory]
    [InlineData(LineFault.None)]
    [InlineData(LineFault.Cut)]
    public void TheSecondChapterTakesOneTicketAlsoWhenTheAnswerIsLost(LineFault fault)
    {
        using var lobby = new LobbyRun(prepare: ReadTheFirstChapter);
        var (tickets, server) = (Tickets, GameServerAddress.Current!);
        OpenPage("S001", lobby);
        using (var line = new BadLine(server, fault))
        {
            GameServerAddress.Current = line.Address;
            lobby.Tap<UIPopStoryLauncher>("Play");
            lobby.WaitForStory();
            GameServerAddress.Current = server;
        }
        Assert.Equal((2, tickets - 1), (StoryDirector.Instance.ChapterIndex, Tickets));

        // The server's own count, and the chapter that is paid now.
        lobby.Game.Restart(Path.Combine(lobby.Game.World.Folder, "new"));
        lobby.Game.Reader.Enabled = false;
        lobby.Enter();
        Assert.Equal(tickets - 1, Tickets);
        OpenPage("S001", lobby);
        lobby.Tap<UIPopStoryLauncher>("Play");
        lobby.WaitForStory();
        Assert.Equal(tickets - 1, Tickets);
    }

    /// <param name="ends">The program does, after the server has taken the ticket.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoseAnswerNeverCameTapsPlayAgainForTheSameTicket(bool ends)
    {
        using var lobby = new LobbyRun(prepare: ReadTheFirstChapter);
        var tickets = Tickets;
        OpenPage("S001", lobby);
        using (TestServer.LoseReplies(lobby.Game.Server))
        {
            lobby.Tap<UIPopStoryLauncher>("Play");
            lobby.Game.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonWarningMin>() is not null);
            lobby.Run(1);
        }
        Assert.Single(Scenes.FindAll<UIPopCommonWarningMin>());
        if (ends)
        {
            lobby.Game.Restart();
            lobby.Game.Reader.Enabled = false;
            lobby.Enter();
            Assert.Equal(tickets - 1, Tickets);
            OpenPage("S001", lobby);
        }
        else
            lobby.Tap<UIPopCommonWarningMin>("SingleOk");
        lobby.Tap<UIPopStoryLauncher>("Play");
        lobby.WaitForStory();
        Assert.Equal((2, tickets - 1), (StoryDirector.Instance.ChapterIndex, Tickets));
    }

    /// <summary>It wants a ticket that nobody has asked for yet. Whoever is in its middle all the same reads on.</summary>
    [Fact]
    public void TheNextChapterDoesNotOpenByItself()
    {
        using var game = new GameRun();
        game.ReadUntil(static () => Player.GetStoryBrief("S001")?.CurChapterIndex == 2);
        // Whenever the game ends: what is saved now says that the chapter is finished.
        Assert.Equal([1], Player.GetStoryBrief("S001")!.CompletedChapterList!);
        game.Restart();
        game.Reader.Enabled = false;
        game.ReadUntil(static () => GameRun.IsInLobby || BaseOrvaneScene.CurrentSceneType == ESceneType.Story);
        Assert.True(GameRun.IsInLobby);

        Player.SetChapterLine(Player.GetStoryBrief("S001")!, 2, 8);
        Assert.True(UILoadingScene.CouldReadStory("S001"));
    }

    [Fact]
    public void WhoHasReadAllOfALargeCoversStoryIsAskedWhetherToBeginItAgain()
    {
        using var lobby = new LobbyRun(prepare: ReadTheFirstChapter);
        Player.SetCurChapterIndex(Player.GetStoryBrief("S001")!, GameConfigManager.Instance.GetStoryAvailableChapterLength("S001") + 1);
        var cover = Scenes.FindAll<UIStoryCarouselCell>().Find(static cell => cell.Object.Name == "S001")!;
        cover.Init("S001");
        Assert.Equal("Read again", cover.Object.FindDeep("Go")!.GetInChildren<Label>()!.Text);
        lobby.Tap(cover.Object.FindDeep("Go")!);
        Assert.NotNull(Scenes.FindFirst<UIPopRestart>());
        lobby.Tap<UIPopRestart>("Story");
        lobby.Tap<UIPopCommonWarningMin>("DoubleOk");
        lobby.Tap<UIPopStoryLauncher>("Close");
        Assert.Equal("Go on reading", cover.Object.FindDeep("Go")!.GetInChildren<Label>()!.Text);
    }

    [Fact]
    public void WithoutATicketTheOfferOpensAndClosingItLeavesPlayReady()
    {
        using var lobby = new LobbyRun(prepare: ReadTheFirstChapter);
        Player.CostTicket(Tickets, true, null, null, ItemUseSource.use_main_chapter);
        lobby.Run(1);
        // Past the story's page, which hides the balances when it comes.
        Player.ClearAllDayPassCard();
        PosterFly.GoOn("S001", EnterStorySource.page_bookvault, null);
        lobby.Run(1.5f);
        lobby.Save("tickets");
        Assert.Equal(1, Scenes.FindAll<UIStatusItem>().Single(static item => item.Object.ActiveInHierarchy).Object.Get<CanvasGroup>()!.Alpha);
        lobby.Tap<UIPopNotEnoughTicket>("Close");
        lobby.Save("tickets_closed");
        Assert.Null(Scenes.FindFirst<UIPopNotEnoughTicket>());
        lobby.Tap<UIPopStoryLauncher>("Play");
        Assert.Equal(ESceneType.Lobby, BaseOrvaneScene.CurrentSceneType);
        Warn();
        Assert.NotNull(Scenes.FindFirst<UITopBar>()!.Get<Canvas>());
        // On to the store, where the balances lead from one shelf to the other.
        lobby.Tap<UIPopNotEnoughTicket>("Store");
        lobby.Save("tickets_store");
        lobby.Tap<UITopBar>("Coins");
        Assert.NotNull(Scenes.FindFirst<UIPopCoinExchange>());
        Warn();
        lobby.Tap<UITopBar>("Diamonds");
        Assert.Null(Scenes.FindFirst<UIPopCoinExchange>());
        Assert.True(Scenes.FindFirst<UIPopStore>()!.Object.FindDeep("DiamondsOn")!.ActiveSelf);
        // They come back with the store.
        lobby.Tap<UIPopStore>("Vip");
        lobby.Tap<UISubviewVIPIntroduction>("Back");
        Assert.All(Scenes.FindAll<UIStatusItem>(), static item => Assert.Equal(1, item.Object.Get<CanvasGroup>()!.Alpha));
        Assert.Empty(lobby.Faults);

        // As after an advert that failed. The balances lie above what is below it.
        void Warn()
        {
            UIPopCommonWarningMin.AboutNetwork()!.Open();
            lobby.Run(1);
            lobby.Tap<UIPopCommonWarningMin>("SingleOk");
        }
    }

    [Fact]
    public void TheOfferGoesWhenATicketHasComeByItself()
    {
        using var lobby = new LobbyRun(change: static settings => settings["Players"]!["Tickets"] = 0);
        WindowManager.Instance!.LoadPanel<UIPopNotEnoughTicket>(nameof(UIPopNotEnoughTicket))!.Open();
        lobby.Run(3);
        Assert.NotNull(Scenes.FindFirst<UIPopNotEnoughTicket>());
        lobby.Game.World.Device.Elapsed += Player.GetNextRecoveryLeftTime() * 1000;
        lobby.Game.ReadUntil(static () => Scenes.FindFirst<UIPopNotEnoughTicket>() is null);
        Assert.Equal(1, Tickets);
    }

    [Fact]
    public void AChapterBeginsAnewAfterAQuestionAndWithoutTheLooksThatItGave()
    {
        using var lobby = new LobbyRun(prepare: static game =>
        {
            game.Reader.Enabled = true;
            game.Reader.Story = "S007";
            game.ReadUntil(static () => Looks() > 0);
            Leave(game);
        });
        var lines = Player.GetStoryBrief("S007")!.ChapterLineCounts![1];
        OpenPage("S007", lobby);
        lobby.Tap<UIPopStoryLauncher>("Restart");
        lobby.Save("restart");
        // In the first chapter both ways would lead to the same line, one of them for a ticket.
        Assert.False(Scenes.FindFirst<UIPopRestart>()!.Object.FindDeep("Chapter")!.ActiveSelf);
        lobby.Tap<UIPopRestart>("Story");
        lobby.Save("restart_question");
        lobby.Tap<UIPopCommonWarningMin>("Cancel");
        Assert.Equal(lines, Player.GetStoryBrief("S007")!.ChapterLineCounts![1]);
        lobby.Tap<UIPopRestart>("Story");
        lobby.Tap<UIPopCommonWarningMin>("DoubleOk");
        Assert.Equal(0, Player.GetStoryBrief("S007")!.ChapterLineCounts!.GetValueOrDefault(1));
        lobby.Save("restarted");
        lobby.Tap<UIPopStoryLauncher>("Play");
        lobby.WaitForStory();
        Assert.Equal(0, Looks());
        Assert.Empty(lobby.Faults);

        static int Looks() => Player.GetStoryDetail("S007")?.Chapters.GetValueOrDefault(1)?.CurClosets.Count ?? 0;
    }

    /// <summary>On top of the lobby, and in the library.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void OneTapLeadsToTheLineWhereTheReaderStands(int page)
    {
        var line = 0;
        using var lobby = new LobbyRun(prepare: game =>
        {
            game.Reader.Enabled = true;
            game.Reader.Story = "S008";
            game.ReadUntil(() => game.Pages.Count > 5);
            line = Player.GetStoryBrief("S008")!.ChapterLineCounts![1];
            Leave(game);
        });
        lobby.Tap(Scenes.FindAll<UINavigationItem>()[page].Object, 0.5f);
        lobby.Save($"go_on_{page}");
        lobby.Tap(Scenes.FindFirst<UILobbyScene>()!.Object.GetAllInChildren<Button>().First(static button => button.Name == "Go").Object, 0.1f);
        lobby.WaitForStory();
        Assert.Equal(("S008", line), (StoryDirector.Instance.StoryCode, Player.GetStoryBrief("S008")!.ChapterLineCounts![1]));
        Assert.Empty(lobby.Faults);
    }

    [Fact]
    public void WhoHasReadAStoryToItsEndIsAskedWhereToBeginAgain()
    {
        using var lobby = new LobbyRun(prepare: static game =>
        {
            game.Reader.Enabled = true;
            game.Reader.Story = "S002";
            game.ReadUntil(static () => Player.HasCompletedStory("S002"));
            game.Reader.Enabled = false;
            game.World.Host.Run(1);
            Leave(game);
        });
        lobby.Tap(Scenes.FindAll<UINavigationItem>()[1].Object);
        lobby.Tap<UIPageBookvaultView>("Go");
        lobby.Save("read_again");
        lobby.Tap<UIPopRestart>("Chapter");
        lobby.Tap<UIPopCommonWarningMin>("DoubleOk");
        lobby.Tap<UIPopStoryLauncher>("Play");
        lobby.WaitForStory();
        Assert.Equal(("S002", 2), (StoryDirector.Instance.StoryCode, StoryDirector.Instance.ChapterIndex));
    }

    /// <summary>Escape at any moment of a view's way in leads back to a lobby that works.</summary>
    [Theory]
    [InlineData("page")]
    [InlineData("restart")]
    [InlineData("language")]
    [InlineData("day pass")]
    [InlineData("tickets")]
    [InlineData("search")]
    [InlineData("list")]
    public void EscapeLeadsBackFromEverywhere(string place)
    {
        using var lobby = new LobbyRun();
        foreach (var moment in (float[])[0, 0.05f, 0.15f, 0.3f, 1])
        {
            switch (place)
            {
                case "search":
                    lobby.Tap<UIPageDiscoverView>("Search", moment);
                    break;
                case "list":
                    lobby.Tap<UIBookList>("More", moment);
                    break;
                case "page":
                    lobby.Tap(Scenes.FindFirst<UIBookCell>()!.Object, moment);
                    break;
                default:
                    OpenPage("S001", lobby);
                    if (place == "tickets")
                    {
                        var offer = WindowManager.Instance!.LoadPanel<UIPopNotEnoughTicket>(nameof(UIPopNotEnoughTicket))!;
                        offer.ShowTicket();
                        offer.Open();
                        lobby.Run(moment);
                    }
                    else
                        lobby.Tap<UIPopStoryLauncher>(place switch { "restart" => "Restart", "language" => "Language", _ => "DayPass" }, moment);
                    break;
            }
            for (var presses = 0; presses < 6 && (WindowManager.Instance!.OpeningWindow is not null || presses == 0); presses++)
            {
                lobby.Game.World.Host.Press(Key.Escape);
                lobby.Run(1);
            }
            Assert.Null(Scenes.FindFirst<UIPopStoryLauncher>());
            Assert.Null(WindowManager.Instance!.OpeningWindow);
            lobby.Tap(Scenes.FindAll<UINavigationItem>()[1].Object, 0.5f);
            Assert.Equal(UILobbyScene.CategroyPageIndex, UILobbyScene.CurrentPageIndex);
            lobby.Tap(Scenes.FindAll<UINavigationItem>()[0].Object, 0.5f);
        }
        lobby.Save("back_from_" + place.Replace(' ', '_'));
        Assert.Empty(lobby.Faults);
    }

    private static void OpenPage(string story, LobbyRun lobby)
    {
        // Now and then the lobby gives a day pass away.
        Player.ClearAllDayPassCard();
        PosterFly.Jump(story, EnterStorySource.page_discover, null);
        lobby.Run(1.5f);
    }

    private static void ReadTheFirstChapter(GameRun game)
    {
        game.Reader.Enabled = true;
        game.ReadToTheEnd();
        game.Reader.Enabled = false;
        game.World.Host.Run(0.5f);
        Leave(game);
    }

    /// <summary>The next start leads into the lobby.</summary>
    private static void Leave(GameRun game)
    {
        UserDataManager.Instance.SetLastPosition("Lobby");
        game.Restart();
        game.Reader.Enabled = false;
    }
}
