using System.Diagnostics;
using System.Numerics;
using System.Text.Json.Nodes;
using Fablet.Engine;
using Quorvel;
using Quorvel.Purchasing;
using Quorvel.Scene;
using Quorvel.UserData;

namespace Fablet.GameTests.App;

/// <summary>
/// Players who press whatever there is to press, what was pressed least first, and come back on other days. FABLET_WALK has a longer walk, such
/// as "300 2": for so many seconds, with this seed. Then pictures of all views and a list of the buttons lie beside the test program, and
/// of the views that never opened. Even seeds are French, and live where adverts must ask first; half of
/// all find that every story is over, buy nothing, and spend the tickets that they are given.
/// </summary>
public sealed class ButtonWalkTests
{
    public static TheoryData<int, int> Walks => Wish is { } wish ? new((wish[0], wish[1])) : new((6, 1), (6, 2));

    private static int[]? Wish => Environment.GetEnvironmentVariable("FABLET_WALK")?.Split(' ').Select(int.Parse).ToArray();

    [Theory]
    [MemberData(nameof(Walks))]
    public void NoButtonLeadsToAFault(int seconds, int seed)
    {
        var (isFrench, isPoor) = (seed % 2 == 0, seed % 4 > 1);
        var clock = new DeviceClock(DateTimeOffset.UtcNow);
        try
        {
            using var game = new GameRun(360, 640, change: isPoor ? EndStories : null, clock: clock);
            Prepare(game);
            var walk = new Walk(game, seed, Prepare, Wish is null ? null : Path.Combine(AppContext.BaseDirectory, "walk"));
            for (var time = Stopwatch.StartNew(); time.Elapsed.TotalSeconds < seconds;)
                walk.GoOn();
            walk.SaveReport();
            Assert.Empty(walk.Faults);
        }
        finally
        {
            DeviceAdverts.Supply = AdvertSupply.None;
            DeviceStore.Sign = null;
        }

        void Prepare(GameRun game)
        {
            game.Reader.Enabled = false;
            clock.Device = game.World.Device;
            DeviceStore.Sign = isPoor ? null : game.Server.SignPurchase;
            (DeviceAdverts.Supply, DeviceAdverts.ConsentApplies) = (AdvertSupply.House, isFrench);
            if (isFrench)
                (game.World.Device.DeviceLanguage, game.World.Device.DeviceCountry) = ("fr-FR", "FR");
        }
    }

    private static void EndStories(JsonNode settings)
    {
        foreach (var story in settings["Stories"]!.AsArray())
            story!["PlannedChapters"] = story["Chapters"]!.AsArray().Count;
    }

    /// <param name="prepare">Done whenever the game starts.</param>
    /// <param name="folder">For pictures and the report; null without them.</param>
    private sealed class Walk(GameRun game, int seed, Action<GameRun> prepare, string? folder)
    {
        /// <summary>The last one is longer than most stay away.</summary>
        private static readonly int[] DaysBetween = [1, 1, 2, 7, 20];

        private static readonly HashSet<string> Templates = FindTemplates();

        private readonly Random random = new(seed);
        private readonly Dictionary<string, int> pressed = [];
        private readonly HashSet<string> seen = [], met = [];
        private int logged;
        private string last = "";

        /// <summary>Each with what led to it.</summary>
        public List<string> Faults { get; } = [];

        public void GoOn()
        {
            Look();
            if (!OrvaneSceneDirector.Instance.SceneIsLoading && BaseOrvaneScene.CurrentSceneType is ESceneType.Lobby or ESceneType.Story)
            {
                if (BaseOrvaneScene.CurrentSceneType == ESceneType.Story && random.Next(8) == 0)
                    ReadToTheEnd();
                if (random.Next(80) == 0)
                    ComeBack();
            }
            Act();
            for (var i = 0; i < 12; i++)
            {
                game.World.Host.Step(0.08f);
                game.World.Device.Elapsed += 80;
                // The server answers in real time.
                Thread.Sleep(1);
            }
            Faults.AddRange(game.World.Lines.Skip(logged).Where(static line => line.Level >= LogLevel.Error).Select(line => $"{last}: {line.Text}\n{line.Stack}"));
            logged = game.World.Lines.Count;
        }

        public void SaveReport()
        {
            if (folder is null)
                return;
            File.WriteAllLines(Path.Combine(folder, $"log{seed}.txt"), game.World.Lines.Select(static line => line.Text));
            File.WriteAllLines(Path.Combine(folder, $"report{seed}.txt"), [$"{seen.Count} views", .. seen.Order(), "Never opened", .. Templates.Except(seen).Order(), $"{pressed.Count} buttons", .. pressed.Keys.Order(), "Never pressed", .. met.Except(pressed.Keys).Order(), .. Faults]);
        }

        private void Look()
        {
            foreach (var view in Scenes.FindAll<Component>().Select(static component => component.Object).Where(view => Templates.Contains(view.Name) && !seen.Contains(view.Name) && IsOpen(view)).Distinct())
            {
                seen.Add(view.Name);
                if (folder is null)
                    continue;
                game.World.Host.Run(0.6f);
                game.World.Host.SavePicture(Path.Combine(folder, $"{view.Name}_{seed}.png"));
            }
        }

        private void Act()
        {
            var host = game.World.Host;
            var (button, name) = Buttons().Select(static button => (button, NameOf(button))).OrderBy(pair => pressed.GetValueOrDefault(pair.Item2)).FirstOrDefault();
            var isKnown = button is null || pressed.GetValueOrDefault(name) > 1;
            var place = new Vector2(random.Next(Screen.Width), random.Next(Screen.Height));
            var hidden = isKnown ? TowardsHidden() : null;
            switch (!isKnown ? 4 : hidden is not null && random.Next(2) == 0 ? 1 : random.Next(5))
            {
                case 0:
                    last = "Escape";
                    host.Press(Key.Escape);
                    break;
                case 1:
                    last = "a drag";
                    var (from, way) = hidden ?? (place, new Vector2(0, random.Next(-400, 400)));
                    host.Drag(from, from + way);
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
                    host.Tap(MiddleOf(button));
                    break;
            }
        }

        /// <summary>The lobby's pages stand there even when something hides them.</summary>
        private static bool IsOpen(SceneObject view) =>
            view.ActiveInHierarchy && (view.Get<UIBaseAnimationView>() is not null || IsWithin(PointerRouter.HitTest(new(Screen.Width / 2f, Screen.Height / 2f)), view));

        private static bool IsWithin(SceneObject? part, SceneObject whole)
        {
            while (part is not null && part != whole)
                part = part.Parent;
            return part is not null;
        }

        private static HashSet<string> FindTemplates()
        {
            var interfaces = Path.Combine(GameRun.Content, "../../../content/UI/Basic");
            return [.. new[] { "PopWindow", "Views" }.SelectMany(folder => Directory.EnumerateFiles(Path.Combine(interfaces, folder))).Select(static file => Path.GetFileNameWithoutExtension(file))];
        }

        private void ComeBack()
        {
            last = "another day";
            game.World.Device.Elapsed += (long)TimeSpan.FromDays(DaysBetween[random.Next(DaysBetween.Length)]).TotalMilliseconds;
            game.Restart();
            prepare(game);
        }

        private void ReadToTheEnd()
        {
            last = "reading";
            if (DeviceStore.Sign is null && PlayerDataManager.Instance.Ticket is > 0 and var tickets)
                PlayerDataManager.Instance.CostTicket(tickets, true, null, null, ItemUseSource.use_main_chapter);
            game.Reader.Enabled = true;
            for (var i = 0; i < 6000 && BaseOrvaneScene.CurrentSceneType == ESceneType.Story && !StoryDirector.Instance.IsEnding(); i++)
            {
                game.World.Host.Step(0.05f);
                if (i % 20 == 0)
                    Look();
            }
            game.Reader.Enabled = false;
        }

        /// <summary>What a tap would reach now.</summary>
        private IEnumerable<SceneObject> Buttons()
        {
            var buttons = Scenes.FindAll<Selectable>().Where(static widget => widget.CanInteract && widget is IPointerClick).Select(static widget => widget.Object)
                .Concat(Scenes.FindAll<TapArea>().Select(static area => area.Object)).ToList();
            met.UnionWith(buttons.Select(NameOf));
            return buttons.Where(IsOnTop);
        }

        /// <summary>Where to drag a list to see a button in it that was never pressed.</summary>
        private (Vector2 From, Vector2 Way)? TowardsHidden()
        {
            var lists = Scenes.FindAll<ScrollView>().Where(static list => IsWithin(PointerRouter.HitTest(MiddleOf(list.Object)), list.Object)).ToList();
            var hidden = lists.SelectMany(list => list.Object.GetAllInChildren<Selectable>().Where(widget => widget.CanInteract && widget is IPointerClick
                && !pressed.ContainsKey(NameOf(widget.Object)) && !IsOnTop(widget.Object)).Select(widget => (List: list.Object, Button: widget.Object))).ToList();
            if (hidden.Count == 0)
                return null;
            var (list, button) = hidden[random.Next(hidden.Count)];
            return (MiddleOf(list), Vector2.Clamp(MiddleOf(list) - MiddleOf(button), new Vector2(-250), new Vector2(250)));
        }

        private static Vector2 MiddleOf(SceneObject part) => part.Box.ToScreen(part.Box.Area.Center);

        private static bool IsOnTop(SceneObject button)
        {
            var center = MiddleOf(button);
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
