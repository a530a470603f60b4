using Fablet.Engine;
using Quorvel;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>What a reader gathers in a story, and where it lies.</summary>
public sealed class ThingsTests : IDisposable
{
    private const string Story = "S006";
    private readonly ReadingScreen screen = new(story: Story);

    public void Dispose() => screen.Dispose();

    [Fact]
    public void TheStoryWaitsUntilTheInventoryIsClosed()
    {
        screen.Read("*AddInventoryItem red_glove 1 #glove", "*AddInventoryItem pocket_watch 2 #watch", "*OpenInventory pocket_watch", "Narrator: Done.");
        var view = Wait<UIInventoryViewModern>();
        screen.Run(0.4f);
        Assert.Equal(["A watch", "As good as new. Nobody has ever wound it. On the back there is nothing."], Told());
        Assert.Equal("2/11", view.Object.FindDeep("Progress")!.Get<Label>()!.Text);
        Assert.Equal((0, 1), (Item("pocket_watch").ItemNew, Item("red_glove").ItemNew));
        Save("inventory");

        var cells = view.Object.GetAllInChildren<UIInventoryItem>();
        screen.Tap(cells.First(cell => cell.ItemId == "red_glove").Object);
        screen.Run(0.1f);
        Assert.Equal(("A red glove", 0), (Told()[0], Item("red_glove").ItemNew));
        screen.Tap(cells.First(cell => cell.ItemId == "blank_ticket").Object);
        screen.Run(0.1f);
        Assert.Equal("Your ticket", Told()[0]);

        // The story's menu comes back beside the way out, not over it.
        var menu = screen.Shown<UIStoryHUDMenuModern>()!;
        var pencil = menu.Object.FindDeep("Feedback")!.Find("Button")!;
        menu.MenuClick();
        screen.Run(0.4f);
        Assert.False(pencil.ActiveSelf);
        var close = view.Object.FindDeep("Close")!;
        screen.Tap(close);
        screen.Tap(close);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), screen.Text);
        Assert.Null(screen.Shown<UIInventoryViewModern>());
        screen.Run(0.4f);
        Assert.Equal((StoryHUDMenuState.ShowTitle, true), (menu.MenuState, pencil.ActiveSelf));

        string[] Told() => [.. new[] { "Name", "Description" }.Select(name => view.Object.FindDeep("Detail")!.FindDeep(name)!.Get<Label>()!.Text)];
    }

    /// <summary>The clue that the story waits for is looked at first; another one doesn't count.</summary>
    [Fact]
    public void TheBoardClosesWhenItsClueHasBeenLookedAt()
    {
        screen.Read("*AddIdeaBoardItem name_tag #tag", "*AddIdeaBoardItem suitcase #suitcase", "*OpenIdeaBoard (UnlockWhen suitcase_PlayEnd)", "Narrator: Done.");
        var board = Wait<UIIdeaBoardBase>();
        screen.Run(0.4f);
        Assert.False(board.CloseBtn.Object.ActiveSelf);
        LookAt("name_tag");
        screen.Tap(board.CloseBtn.Object);
        screen.Run(0.5f);
        Assert.True(board.Alive(), "It closes before its clue was looked at.");
        Save("board");
        LookAt("suitcase");
        Assert.Equal((2, 2), (Item("suitcase").ItemProgress, Item("name_tag").ItemProgress));
        screen.Tap(board.CloseBtn.Object);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), screen.Text);

        void LookAt(string id)
        {
            screen.Tap(board.Object.FindDeep(id)!);
            screen.Run(1.2f);
            Assert.True(board.CloseBtn.Object.ActiveSelf);
        }
    }

    /// <summary>The halves of the photograph have been put together in the inventory.</summary>
    [Fact]
    public void TheBoardShowsWhatHasBecomeOfAClue()
    {
        screen.Read("*AddIdeaBoardItem numbered_key #key", "*AddInventoryItem torn_photograph 3 #photograph", "*OpenIdeaBoard", "Narrator: Done.");
        var board = Wait<UIIdeaBoardBase>().Object;
        screen.Run(0.4f);
        Save("board_whole");
        Assert.Equal(["The key with the 7", "Both pieces"], new[] { "numbered_key", "torn_photograph" }.Select(id => board.FindDeep(id)!.FindDeep("Name")!.Get<Label>()!.Text));
        Assert.EndsWith("whole_photograph", board.FindDeep("torn_photograph")!.FindDeep("Picture")!.Get<Image>()!.Sprite!.Name);
    }

    [Theory]
    [InlineData("suitcase")]
    [InlineData("wooden_fox")]
    [InlineData("nothing")]
    public void ABoardWhoseClueCannotBeLookedAtLetsTheReaderGo(string clue)
    {
        screen.Read($"*OpenIdeaBoard (UnlockWhen {clue}_PlayEnd)", "Narrator: Done.");
        var board = Wait<UIIdeaBoardBase>();
        screen.Run(0.4f);
        screen.Tap(board.CloseBtn.Object);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), screen.Text);
    }

    [Theory]
    [InlineData("*OpenInventory", "Thing")]
    [InlineData("*OpenIdeaBoard", "suitcase")]
    public void ArrowKeysLeadToThings(string opens, string first)
    {
        screen.Read("*AddIdeaBoardItem suitcase #suitcase", opens, "Narrator: Done.");
        Assert.True(screen.World.Host.RunUntil(static () => UIBesideTitle.ShowsThings));
        screen.Run(1);
        screen.World.Host.Press(Key.Right);
        Assert.Equal(first, Focus.Current?.Name);
    }

    /// <summary>However soon: a tap may still be meant for the page before, this key isn't.</summary>
    [Theory]
    [InlineData("*OpenInventory")]
    [InlineData("*OpenIdeaBoard")]
    public void EscapeClosesThingsThatHaveJustCome(string opens)
    {
        _ = AndroidApplication.Instance;
        screen.Read("*AddInventoryItem red_glove 1 #glove", opens, "Narrator: Done.");
        Assert.True(screen.World.Host.RunUntil(static () => UIBesideTitle.ShowsThings));
        screen.Run(0.1f);
        screen.World.Host.Press(Key.Escape);
        screen.World.Host.Press(Key.Escape);
        Assert.Null(GameLoop.ExitCode);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), screen.Text);
    }

    /// <summary>The line behind them was still being written when they opened.</summary>
    [Fact]
    public void WhoLooksAtTheirThingsIsInvitedToReadOnOnlyAfterwards()
    {
        screen.Read("*AddInventoryItem red_glove 1 #glove", "Narrator: Snow lies on the platform, on the benches, on the clock and on everybody who waits.");
        screen.Run(0.6f);
        screen.Tap(Scenes.FindFirst<UIInventoryMenu>()!.Object);
        screen.Run(13);
        var invitation = screen.Shown<UIHandTap>()!.Object.Find("Root")!;
        Assert.False(invitation.ActiveSelf);
        screen.Tap(screen.Shown<UIInventoryViewModern>()!.Object.FindDeep("Close")!);
        screen.Run(11);
        Assert.True(invitation.ActiveSelf);
    }

    [Fact]
    public void WhoLookedAtTheirThingsBeforeChoosingIsNotAskedToReadOn()
    {
        screen.Read("*AddInventoryItem red_glove 1 #glove", "*StartChoice", "Ilse: Which way?", "#Choice_S006_way", "A. Left", "B. Right", "A", "Narrator: Went left.", "B", "Narrator: Went right.", "*EndChoice");
        screen.Run(2.5f);
        screen.Tap(Scenes.FindFirst<UIInventoryMenu>()!.Object);
        screen.Run(1.5f);
        screen.Tap(screen.Shown<UIInventoryViewModern>()!.Object.FindDeep("Close")!);
        screen.Run(12);
        Assert.False(screen.Shown<UIHandTap>()!.Object.Find("Root")!.ActiveSelf);
    }

    [Fact]
    public void AutoPlayTurnsNoPageBehindTheReadersThings()
    {
        screen.Read("*AddInventoryItem red_glove 1 #glove", "*AutoPlay On", "Narrator: One.", "Narrator: Two.", "*AutoPlay Off");
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "One."), screen.Text);
        Scenes.FindFirst<UIInventoryMenu>()!.OnClick();
        screen.Run(20);
        Assert.Equal("One.", screen.Text);
        screen.Tap(screen.Shown<UIInventoryViewModern>()!.Object.FindDeep("Close")!);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Two."), screen.Text);
    }

    [Fact]
    public void AButtonComesWithTheFirstItemOfItsKind()
    {
        screen.Read("Narrator: One.", "*AddInventoryItem red_glove 1 #glove", "*AddInventoryItem wooden_fox 1 #fox", "Narrator: Two.", "*AddIdeaBoardItem suitcase #suitcase", "Narrator: Three.");
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "One."), screen.Text);
        Assert.Empty(Buttons());
        GoOnTo("Two.");
        Assert.IsType<UIInventoryMenu>(Assert.Single(Buttons()));
        GoOnTo("Three.");
        Assert.Equal(2, Buttons().Count);

        // Whoever stops reading sees the buttons again, and is invited to tap.
        screen.Run(11);
        Save("menu");
        var invitation = screen.Shown<UIHandTap>()!.Object;
        Assert.True(invitation.Find("Root")!.ActiveSelf);
        Assert.All(Buttons(), button => Assert.False(button.Object.Box.AreaIn(invitation.Box).Overlaps(invitation.FindDeep("Flame")!.Box.AreaIn(invitation.Box))));
        Assert.All(Buttons(), button => Assert.False(button.Object.Box.AreaIn(invitation.Box).Overlaps(invitation.FindDeep("Text")!.Box.AreaIn(invitation.Box))));

        screen.Tap(Buttons()[1].Object);
        var board = Wait<UIIdeaBoardBase>();
        screen.Run(0.4f);
        screen.Tap(board.CloseBtn.Object);
        screen.Run(0.5f);
        TamberEventManager.Raise(new ShowBottomMenuEvent());
        screen.Run(0.4f);
        screen.Tap(Buttons()[0].Object);
        var things = Wait<UIInventoryViewModern>();
        screen.Run(0.4f);
        screen.Tap(things.Object.FindDeep("Close")!);
        screen.Run(0.5f);
        Assert.False(things.Alive());
        Assert.Equal("Three.", screen.Text);

        List<UIBottomMenuBase> Buttons() => Scenes.FindAll<UIBottomMenuBase>();

        void GoOnTo(string text)
        {
            screen.Run(0.5f);
            screen.Tap();
            Assert.True(screen.World.Host.RunUntil(() => screen.Text == text), screen.Text);
            screen.Run(0.4f);
        }
    }

    /// <summary>First the button, then what is new: the story goes on with the one, and with the inventory's end after the other.</summary>
    [Fact]
    public void TheTutorialLeadsIntoTheInventory()
    {
        screen.Read("*AddInventoryItem red_glove 1 #glove", "Narrator: One.", "Narrator: Two.", "Narrator: Three.");
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "One."), screen.Text);
        Explain(CommandConstants.OPEN_INVENTORY_TUTORIALSTEP1);
        Save("tutorial");
        screen.Tap(Scenes.FindFirst<UIInventoryMenu>()!.Object);
        var things = Wait<UIInventoryViewModern>();
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Two."), screen.Text);

        Explain(CommandConstants.OPEN_INVENTORY_TUTORIALSTEP2);
        Save("tutorial2");
        screen.Tap(things.GetTutorialInventoryItem()!);
        screen.Run(0.5f);
        Assert.Equal((true, 0), (things.Alive(), Item("red_glove").ItemNew));
        Assert.NotEqual("Three.", screen.Text);
        screen.Tap(things.Object.FindDeep("Close")!);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Three."), screen.Text);

        void Explain(string step)
        {
            StoryDisplayManager.Instance.UIManager.OpenInventoryTutorial("What you find is kept here.", step);
            screen.Run(3);
            screen.Tap(Scenes.FindFirst<UIInventoryTutorial>()!.Object.FindDeep("Dialog")!);
            screen.Run(1);
        }
    }

    private static StoryItem Item(string id) => PlayerDataManager.Instance.GetStoryItem(Story, id)!;

    private T Wait<T>() where T : Component
    {
        Assert.True(screen.World.Host.RunUntil(() => screen.Shown<T>() is { Object.ActiveInHierarchy: true }), $"{typeof(T).Name} doesn't come. {string.Join('\n', screen.World.Faults)}");
        return screen.Shown<T>()!;
    }

    private void Save(string name) => screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "things", $"{name}.png"));
}
