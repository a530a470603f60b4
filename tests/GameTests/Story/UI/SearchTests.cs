using System.Numerics;
using System.Text;
using Fablet.Engine;
using Quorvel.Config;
using Quorvel.MiniGame;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;
using SkiaSharp;

namespace Fablet.GameTests;

/// <summary>A search in the real room of a story. The pictures lie next to the tests in "search".</summary>
public sealed class SearchTests : IDisposable
{
    private const string Search =
        """
        *Start
        *Scene (Position Middle|Time 0) night_compartment_spilled
        Amadi{Position Left}: My card!
        *StartPlayMiniGame SearchGame_2 SearchNightCompartment
        #Game_test
        Narrator: Twelve things.
        Ilse: The whistle is mine.
        *StartLoopDialog things
        MC{DisplayMode Invisible}: Four of them won’t leave me alone.
        #Loop_test
        A. Wind the watch
        B. Read the number on the key
        C. Turn the photograph over
        D. Hold the card against the lamp
        A
        Narrator: It runs.
        B
        Narrator: Seven.
        C
        Narrator: A man in a hat.
        D
        Narrator: One word.
        *EndLoopDialog things
        *EndPlayMiniGame
        Narrator: After the search.
        *Finish

        """;

    private GameRun game = null!;

    public void Dispose() => game?.Dispose();

    [Fact]
    public void ThingsAreFoundTalkedAboutAndLookedAt()
    {
        Begin(540, 960);
        Until(() => MiniGameMain.RootUI?.GetInChildren<SearchGameTutorial>() is not null);
        Run(2.5f);
        Save("tutorial 1");
        Tap("Dialog");
        Run(1.2f);
        Save("tutorial 2");
        Assert.Null(Found("index_card"));
        Find("pocket_watch");
        Run(0.45f);
        Save("flying");
        Until(() => MiniGameMain.RootUI!.FindDeep("Dialog")!.ActiveInHierarchy);
        Run(2);
        Save("tutorial 3");
        Tap("Dialog");
        Run(0.2f);
        Assert.True(PlayerDataManager.Instance.IsSearchGameTutorialOver());
        Run(12.6f);
        Save("hint");
        FindAll();
        Run(1.8f);
        Save("complete");
        Read("Twelve things.");
        Assert.Null(Room);
        Read("The whistle is mine.");
        Look(2, "Seven.");
        Look(4, "One word.");
        Look(3, "A man in a hat.");
        Read("After the search.");
        Assert.False(Cards.Alive());
    }

    [Fact]
    public void WhoReadsByKeyTakesWhatIsShown()
    {
        Begin(270, 480);
        Until(() => MiniGameMain.RootUI?.GetInChildren<SearchGameTutorial>() is not null);
        for (var presses = 0; presses < 12 && !PlayerDataManager.Instance.IsSearchGameTutorialOver(); presses++)
        {
            Run(1);
            game.World.Host.Press(Key.Enter);
        }
        Assert.NotNull(Found("pocket_watch"));
        Run(1);
        game.World.Host.Press(Key.Enter);
        Assert.Null(Found("index_card"));
        Run(12);
        game.World.Host.Press(Key.Enter);
        Assert.NotNull(Found("index_card"));
    }

    [Fact]
    public void ArrowKeysLeadFromACardToTheButtonBelow()
    {
        Begin(270, 480);
        PlayerDataManager.Instance.SetSearchGameTutorial(1);
        Until(() => Room is not null);
        Run(1);
        FindAll();
        Read("Twelve things.");
        Read("The whistle is mine.");
        Until(() => Cards is not null);
        Run(1);
        foreach (var key in (Key[])[Key.Right, Key.Right, Key.Enter, Key.Down, Key.Down, Key.Enter])
        {
            game.World.Host.Press(key);
            Run(0.6f);
        }
        Read("Seven.");
    }

    /// <summary>Whoever leaves comes back to the same step, and reads nothing of it twice.</summary>
    [Fact]
    public void AReaderWhoLeavesComesBackToTheSameStep()
    {
        Begin(270, 480);
        PlayerDataManager.Instance.SetSearchGameTutorial(1);
        Until(() => Room is not null);
        Run(1);
        Find("pocket_watch");
        Return();
        Until(() => Room is not null);
        Run(1);
        FindAll();
        Return();
        Read("Twelve things.");
        Return();
        Read("The whistle is mine.");
        Look(2, "Seven.");
        Return();
        Until(() => Cards is not null);
        Run(1);
        Assert.False(Cards!.FindDeep("Card2")!.ActiveInHierarchy);
        Look(3, "A man in a hat.");
        Look(4, "One word.");
        Read("After the search.");
    }

    [Fact]
    public void PeopleAlsoTalkWhereNothingIsLookedAtClosely()
    {
        var loop = Search.IndexOf("*StartLoopDialog");
        Begin(270, 480, Search.Remove(loop, Search.IndexOf("*EndPlayMiniGame") - loop));
        PlayerDataManager.Instance.SetSearchGameTutorial(1);
        Until(() => Room is not null);
        Run(1);
        FindAll();
        Read("Twelve things.");
        Return();
        Read("The whistle is mine.");
        Read("After the search.");
    }

    /// <summary>In a window of any shape each thing lies on the screen, and none of them under the list, which has room for five.</summary>
    /// <param name="before">The window's height when the search begins.</param>
    [Theory]
    [InlineData(440, 440)]
    [InlineData(600, 600)]
    [InlineData(600, 440)]
    [InlineData(440, 600)]
    public void EveryThingCanBeTapped(int before, int height)
    {
        Begin(270, before);
        PlayerDataManager.Instance.SetSearchGameTutorial(1);
        Until(() => Room is not null);
        Run(1);
        Screen.Resize(270, height);
        Run(1);
        Save($"{before} {height}");
        var last = MiniGameMain.RootUI!.GetInChildren<GridLayout>()!.Object.Children[^1].Box;
        Assert.InRange(last.ToScreen(last.Area.Max).X, 240, 270);
        FindAll();
    }

    /// <summary>Nothing of the place behind the search lies over them.</summary>
    [Fact]
    public void EveryThingCanBeSeen()
    {
        Begin(270, 480);
        PlayerDataManager.Instance.SetSearchGameTutorial(1);
        Until(() => Room is not null);
        Run(1);
        var unseen = Room!.Object.GetAllInChildren<SearchItemBlack>().Select(static thing => thing.Object).Where(thing =>
        {
            var pixel = StoryScene.SceneCamera!.WorldToScreen(new Vector2(thing.Position.X, thing.Position.Y));
            var shown = Colour(pixel);
            thing.SetActive(false);
            var gone = Colour(pixel);
            thing.SetActive(true);
            return shown == gone;
        });
        Assert.Empty(unseen.Select(static thing => thing.Name));

        SKColor Colour(Vector2 pixel)
        {
            using var picture = game.World.Host.Picture();
            return picture.GetPixel((int)pixel.X, picture.Height - 1 - (int)pixel.Y);
        }
    }

    [Fact]
    public void TheReaderCanComeCloserButNeverLooksPastTheRoom()
    {
        Begin(270, 480);
        PlayerDataManager.Instance.SetSearchGameTutorial(1);
        Until(() => Room is not null);
        var move = Room!.Object.Add<UISearchGameMove>();
        move.Init();
        Run(1);
        var camera = StoryScene.SceneCamera!;
        var (whole, size) = (camera.View, camera.Size);
        var middle = new Vector2(135, 300);
        Input.Add(new InputEvent(InputKind.Wheel, middle, Wheel: 2));
        Run(0.1f);
        Assert.Equal(size - 1.2f, camera.Size, 0.001f);
        Input.Add(new InputEvent(InputKind.Wheel, middle, Wheel: 50));
        Run(0.1f);
        Assert.Equal(size / 2, camera.Size, 0.001f);

        var before = camera.View;
        Drag(-20);
        Assert.Equal(before.X + 0.8f, camera.View.X, 0.01f);
        for (var i = 0; i < 10; i++)
            Drag(-120);
        Assert.Equal(whole.Right, camera.View.Right, 0.01f);
        Save("closer");
        Input.Add(new InputEvent(InputKind.Wheel, middle, Wheel: -50));
        Run(0.1f);
        Assert.Equal(0, Vector2.Distance(whole.Min, camera.View.Min) + Vector2.Distance(whole.Max, camera.View.Max), 0.001f);

        void Drag(float way)
        {
            foreach (var (kind, x) in new[] { (InputKind.PointerDown, 0), (InputKind.PointerMove, way), (InputKind.PointerUp, way) })
            {
                Input.Add(new InputEvent(kind, middle + new Vector2(x, 0)));
                game.World.Host.Step();
                move.ScaleChange();
            }
        }
    }

    [Fact]
    public void TheEndOfASearchCanBeTold()
    {
        Begin(540, 960);
        var ends = 0;
        var view = WindowManager.Instance!.LoadPanel<UIPopSearchGameSuccess>(nameof(UIPopSearchGameSuccess))!;
        view._OnClose = () => ends++;
        view.Open();
        Run(1);
        Save("success");
        TapOn(view.Object.FindDeep("Ok")!);
        Run(1);
        Assert.Equal((1, false), (ends, view.Alive()));
    }

    private void FindAll()
    {
        while (Room?.GetNextItem() is { } next)
        {
            Find(next.Name);
            // What the list doesn't show yet can't be found.
            Until(() => Room?.GetNextItem() is not null || Room?.GetActiveItem() is null);
        }
    }

    private void Look(int card, string text)
    {
        Until(() => Cards is not null);
        Run(1);
        Save($"cards {card}");
        TapOn(Cards!.FindDeep($"Card{card}")!);
        Run(0.4f);
        Save($"card {card}");
        // A second one in the same breath doesn't count.
        foreach (var part in (string[])["Begin", "Card1", "Begin"])
            TapOn(Cards!.FindDeep(part)!);
        Read(text);
    }

    /// <summary>The story is closed and opened again.</summary>
    private void Return()
    {
        Run(0.5f);
        // The first tap brings the menu, unless it shows already.
        for (var taps = 0; taps < 2 && BaseOrvaneScene.CurrentScene is StoryScene; taps++)
        {
            TapOn(UIChiefDirector.Instance!.Object.GetAllInChildren<UIStoryHUDMenuModern>()[^1].Object.FindDeep("Back")!);
            Run(0.5f);
        }
        Until(static () => BaseOrvaneScene.CurrentScene is LobbyScene && !OrvaneSceneDirector.Instance.SceneIsLoading);
        Run(1);
        Assert.Null(Room);
        ((LobbyScene)BaseOrvaneScene.CurrentScene!).DirectEnterStory("S006");
        Until(IsReading);
    }

    private void Begin(int width, int height, string script = Search)
    {
        game = new GameRun(width, height);
        game.Reader.Story = "S006";
        game.ReadUntil(IsReading);
        game.Reader.Object.SetActive(false);
        var (content, chapter) = (ResourcesAsset.Source!, new TextAsset(Encoding.UTF8.GetBytes(script)));
        ResourcesAsset.Source = (type, path) => path == ResourcesRoute.StoryMinScript("S006", 1, 0) ? chapter : content(type, path);
        StoryDirector.Instance.RunChapter(script);
        Until(() => StoryDisplayManager.Instance.UIManager.ScreenBtn is { IsWaiting: true });
        Run(2);
        game.World.Host.Tap(new Vector2(width / 2f, height * 0.7f));
    }

    private static bool IsReading() => BaseOrvaneScene.CurrentSceneType == ESceneType.Story && !OrvaneSceneDirector.Instance.SceneIsLoading;

    private void Run(float seconds) => game.World.Host.Run(seconds);

    private void Until(Func<bool> condition) => Assert.True(game.World.Host.RunUntil(condition), string.Join('\n', game.World.Faults));

    private static SearchGameTrigger? Room => Scenes.FindFirst<SearchGameTrigger>();

    private static SceneObject? Cards => UIStoryScene.UIInteractable?.GetInChildren<UISearchGameAnalytics>()?.Object;

    /// <summary>Waits for these words and goes on.</summary>
    private void Read(string text)
    {
        Until(() => UIStoryScene.UIDialogue?.GetInChildren<UIDialogText>() is { State: DialogTextState.PostTyping } shown && shown.TmpText.Text == text);
        Run(0.5f);
        game.World.Host.Tap(new Vector2(Screen.Width / 2f, Screen.Height * 0.7f));
    }

    private void Tap(string name) => TapOn(MiniGameMain.RootUI!.FindDeep(name)!);

    private void TapOn(SceneObject target) => game.World.Host.Tap(target.Box.ToScreen(target.Box.Area.Center));

    private static SearchItemBlack? Found(string name) => Scenes.FindFirst<SearchGameTrigger>()!.Object.FindDeep(name) is { ActiveSelf: false } thing ? thing.Get<SearchItemBlack>() : null;

    private void Find(string name)
    {
        var thing = Scenes.FindFirst<SearchGameTrigger>()!.Object.FindDeep(name)!;
        game.World.Host.Tap(StoryScene.SceneCamera!.WorldToScreen(new Vector2(thing.Position.X, thing.Position.Y)));
        Assert.NotNull(Found(name));
    }

    private void Save(string name) => game.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "search", $"{name}.png"));
}
