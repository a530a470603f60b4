using System.Diagnostics;
using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.Purchasing;
using Quorvel.Scene;

namespace Fablet.GameTests.App;

/// <summary>
/// A player who presses whatever there is to press, what was pressed least first. FABLET_WALK has more of it, such as "300 2 14": for so
/// many seconds, with this seed, so many days from now. Then pictures of all views and a list of the buttons lie beside the test program.
/// </summary>
public sealed class ButtonWalkTests
{
    [Fact]
    public void NoButtonLeadsToAFault()
    {
        var wish = Environment.GetEnvironmentVariable("FABLET_WALK");
        var (seconds, seed, days) = (wish ?? "12 1 0").Split(' ').Select(int.Parse).ToArray() is [var first, var second, var third] ? (first, second, third) : default;
        DeviceAdverts.Supply = AdvertSupply.House;
        try
        {
            using var lobby = new LobbyRun(360, 640, prepare: static game => DeviceStore.Sign = game.Server.SignPurchase, clock: new Later(days));
            var walk = new Walk(lobby.Game, seed, wish is null ? null : Path.Combine(AppContext.BaseDirectory, "walk"));
            for (var clock = Stopwatch.StartNew(); clock.Elapsed.TotalSeconds < seconds;)
                walk.GoOn();
            walk.SaveReport();
            Assert.Empty(walk.Faults);
        }
        finally
        {
            DeviceAdverts.Supply = AdvertSupply.None;
            DeviceStore.Sign = null;
        }
    }

    private sealed class Later(int days) : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => base.GetUtcNow().AddDays(days);
    }

    /// <param name="folder">For pictures and the report; null without them.</param>
    private sealed class Walk(GameRun game, int seed, string? folder)
    {
        private readonly Random random = new(seed);
        private readonly Dictionary<string, int> pressed = [];
        private readonly HashSet<string> seen = [];
        private int logged;
        private string last = "";

        /// <summary>Each with what led to it.</summary>
        public List<string> Faults { get; } = [];

        public void GoOn()
        {
            foreach (var view in Scenes.FindAll<UIBaseAnimationView>())
                if (view.Object.ActiveInHierarchy && seen.Add(view.Object.Name) && folder is not null)
                {
                    game.World.Host.Run(0.6f);
                    game.World.Host.SavePicture(Path.Combine(folder, view.Object.Name + ".png"));
                }
            if (BaseOrvaneScene.CurrentSceneType == ESceneType.Story && !OrvaneSceneDirector.Instance.SceneIsLoading && random.Next(40) == 0)
                ReadToTheEnd();
            Act();
            for (var i = 0; i < 20; i++)
            {
                game.World.Host.Step(0.05f);
                // The server answers in real time.
                Thread.Sleep(1);
            }
            Faults.AddRange(game.World.Lines.Skip(logged).Where(static line => line.Level >= LogLevel.Error).Select(line => $"{last}: {line.Text}\n{line.Stack}"));
            logged = game.World.Lines.Count;
        }

        public void SaveReport()
        {
            if (folder is not null)
                File.WriteAllLines(Path.Combine(folder, $"report{seed}.txt"), [$"{seen.Count} views", .. seen.Order(), $"{pressed.Count} buttons", .. pressed.Keys.Order(), .. Faults]);
        }

        private void Act()
        {
            var host = game.World.Host;
            var (button, name) = Buttons().Select(static button => (button, NameOf(button))).OrderBy(pair => pressed.GetValueOrDefault(pair.Item2)).FirstOrDefault();
            var isKnown = button is null || pressed.GetValueOrDefault(name) > 1;
            var place = new Vector2(random.Next(Screen.Width), random.Next(Screen.Height));
            switch (isKnown ? random.Next(5) : 4)
            {
                case 0:
                    last = "Escape";
                    host.Press(Key.Escape);
                    break;
                case 1:
                    last = "a drag";
                    host.Drag(place, place + new Vector2(0, random.Next(-400, 400)));
                    break;
                case 2:
                    last = $"a tap at {place}";
                    host.Tap(place);
                    break;
                case 3 when Focus.TextPlace is not null:
                    last = "typing";
                    host.Type("LANTERN");
                    break;
                default:
                    if (button is null)
                        break;
                    last = name;
                    pressed[name] = pressed.GetValueOrDefault(name) + 1;
                    host.Tap(button.Box.ToScreen(button.Box.Area.Center));
                    break;
            }
        }

        private void ReadToTheEnd()
        {
            last = "reading";
            game.Reader.Enabled = true;
            for (var i = 0; i < 6000 && BaseOrvaneScene.CurrentSceneType == ESceneType.Story && !StoryDirector.Instance.IsEnding(); i++)
                game.World.Host.Step(0.05f);
            game.Reader.Enabled = false;
        }

        /// <summary>What a tap would reach now.</summary>
        private static IEnumerable<SceneObject> Buttons() =>
            Scenes.FindAll<Selectable>().Where(static widget => widget.CanInteract && widget is IPointerClick).Select(static widget => widget.Object)
                .Concat(Scenes.FindAll<TapArea>().Select(static area => area.Object)).Where(IsOnTop);

        private static bool IsOnTop(SceneObject button)
        {
            var center = button.Box.ToScreen(button.Box.Area.Center);
            return center is { X: > 0, Y: > 0 } && center.X < Screen.Width && center.Y < Screen.Height
                && PointerRouter.FindHandler<IPointerClick>(PointerRouter.HitTest(center)) == button;
        }

        /// <summary>Cells of one list have one name.</summary>
        private static string NameOf(SceneObject button)
        {
            var names = new List<string>();
            for (var at = button; at is not null && names.Count < 4; at = at.Parent)
                names.Insert(0, at.Name);
            return string.Join('/', names);
        }
    }
}
