using Fablet.Engine;
using Quorvel.Scene;
using Quorvel.UI;

namespace Fablet.GameTests;

/// <summary>Somebody taps whatever there is and presses Escape, also while things still move. Afterwards there must be a way back, every time.</summary>
public sealed class ImpatientPlayerTests
{
    private const int Rounds = 40, TapsPerRound = 12;

    private readonly List<string> done = [];

    [Theory]
    [InlineData(3)]
    [InlineData(114)]
    public void TheLobbyCanAlwaysBeUsed(int seed)
    {
        var random = new Random(seed);
        using var lobby = new LobbyRun();
        for (var round = 0; round < Rounds; round++)
        {
            done.Clear();
            for (var i = 0; i < TapsPerRound; i++)
                DoSomething(random, lobby);
            GoBack(lobby);
            foreach (var page in (int[])[UILobbyScene.CategroyPageIndex, UILobbyScene.DiscoverPageIndex])
            {
                lobby.Tap(Scenes.FindAll<UINavigationItem>()[page].Object, 0.3f);
                Check(UILobbyScene.CurrentPageIndex == page, "The lobby doesn't answer", lobby);
            }
            Check(!lobby.Faults.Any(), string.Join('\n', lobby.Faults), lobby);
        }
    }

    [Fact]
    public void TwoQuickTapsOpenOneView()
    {
        using var lobby = new LobbyRun(540, 960);
        var (windows, pages) = (WindowManager.Instance!, SubviewManager.Instance!);
        for (var page = 0; page < 4; page++)
        {
            lobby.Tap(Scenes.FindAll<UINavigationItem>()[page].Object, 1);
            var buttons = Scenes.FindAll<Button>().Where(static button => button.Get<UINavigationItem>() is null && LiesBare(button));
            foreach (var button in buttons.DistinctBy(static button => (button.Object.Parent, button.Name)).ToArray())
            {
                if (!button.Alive() || !LiesBare(button))
                    continue;
                var (name, place) = ($"{button.Object.Parent?.Name}/{button.Name}", button.Object.Box.ToScreen(button.Object.Box.Area.Center));
                lobby.Game.World.Host.Tap(place);
                lobby.Run(0.05f);
                lobby.Game.World.Host.Tap(place);
                lobby.Run(1);
                var views = windows.GetParent()!.Children.Concat(pages.GetParent()!.Children).Select(static view => view.Name).ToList();
                Assert.True(views.Distinct().Count() == views.Count, $"{name} opened {string.Join(", ", views)}");
                windows.DestroyAllWindow();
                pages.DestroyAllWindow();
                lobby.Run(0.3f);
            }
        }
        Assert.Empty(lobby.Faults);

        static bool LiesBare(Button button)
        {
            var top = PointerRouter.HitTest(button.Object.Box.ToScreen(button.Object.Box.Area.Center));
            return button.CanInteract && IsOnScreen(button) && PointerRouter.FindHandler<IPointerClick>(top) == button.Object;
        }
    }

    [Theory]
    [InlineData("S006", 1)]
    [InlineData("S007", 0)]
    public void AStoryCanAlwaysBeLeft(string story, int seed)
    {
        var random = new Random(seed);
        using var lobby = new LobbyRun();
        for (var round = 0; round < Rounds / 5; round++)
        {
            done.Clear();
            PosterFly.Jump(story, EnterStorySource.page_discover, null);
            lobby.Run(1.5f);
            lobby.Tap<UIPopStoryLauncher>("Play");
            lobby.WaitForStory();
            for (var i = 0; i < 3 * TapsPerRound && IsReading; i++)
                if (random.Next(2) == 0)
                    DoSomething(random, lobby);
                else
                {
                    // Reads on.
                    lobby.Game.World.Host.Tap(new(Screen.Width / 2, Screen.Height / 2));
                    lobby.Run(random.NextSingle());
                }
            for (var tries = 0; tries < 20 && IsReading; tries++)
            {
                lobby.Run(1);
                if (WindowManager.Instance!.OpeningWindow is not null)
                    lobby.Game.World.Host.Press(Key.Escape);
                else if (Scenes.FindFirst<UIStoryHUDMenu>() is { } menu)
                    lobby.Tap(menu.Object.FindDeep("Back")!);
            }
            Check(!IsReading, "The story can't be left", lobby);
            Check(!lobby.Faults.Any(), string.Join('\n', lobby.Faults), lobby);
            lobby.Enter();
        }
    }

    private static bool IsReading => BaseOrvaneScene.CurrentSceneType == ESceneType.Story && !OrvaneSceneDirector.Instance.SceneIsLoading;

    private void DoSomething(Random random, LobbyRun lobby)
    {
        var wait = random.NextSingle() * random.NextSingle();
        var buttons = UIChiefDirector.Instance!.Object.GetAllInChildren<Button>().FindAll(static button => button is { Interactable: true, ActiveAndEnabled: true } && IsOnScreen(button));
        var covers = buttons.FindAll(static button => button.Get<UIBookCell>() is not null);
        // Half of the taps go to stories: most ways begin there.
        var choice = covers.Count > 0 && random.Next(2) == 0 ? covers : buttons;
        if (choice.Count == 0 || random.Next(5) == 0)
        {
            done.Add($"Escape {wait:0.00}");
            lobby.Game.World.Host.Press(Key.Escape);
            lobby.Run(wait);
            return;
        }
        var button = choice[random.Next(choice.Count)].Object;
        done.Add($"{button.Parent?.Name}/{button.Name} {wait:0.00}");
        lobby.Tap(button, wait);
    }

    private void GoBack(LobbyRun lobby)
    {
        for (var tries = 0; tries < 12; tries++)
        {
            lobby.Run(1.2f);
            if (BaseOrvaneScene.CurrentSceneType == ESceneType.Story || OrvaneSceneDirector.Instance.SceneIsLoading)
            {
                lobby.Game.ReadUntil(static () => !OrvaneSceneDirector.Instance.SceneIsLoading);
                if (BaseOrvaneScene.CurrentSceneType == ESceneType.Story)
                    OrvaneSceneDirector.Instance.ForceSwitchTo(ESceneType.Lobby);
                lobby.Enter();
            }
            if (WindowManager.Instance!.OpeningWindow is null && Scenes.FindFirst<OfferColumn>()?.Object.FindDeep("Beside") is not { ActiveInHierarchy: true })
                return;
            lobby.Game.World.Host.Press(Key.Escape);
        }
        Check(false, $"{WindowManager.Instance!.OpeningWindow?.Name} stays", lobby);
    }

    private void Check(bool isGood, string fault, LobbyRun lobby)
    {
        if (!isGood)
            lobby.Save("impatient");
        Assert.True(isGood, $"{fault} after {string.Join(", ", done)}");
    }

    private static bool IsOnScreen(Button button)
    {
        var place = button.Object.Box.ToScreen(button.Object.Box.Area.Center);
        return place is { X: > 0, Y: > 0 } && place.X < Screen.Width && place.Y < Screen.Height;
    }
}
