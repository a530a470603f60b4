using System.Diagnostics;
using System.Numerics;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Fablet.Engine;
using Quorvel;
using Quorvel.Analytics;
using Quorvel.Config.Remote;
using Quorvel.Login;
using Quorvel.Purchasing;
using Quorvel.Questionnaire;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;
using Server.Models.Request;

namespace Fablet.GameTests;

/// <summary>
/// Players who press whatever there is to press and look for ways to what they never pressed. FABLET_WALK has a longer walk, such as "300 2":
/// for so many seconds, with this seed; "300 2 596 960" does so in the widest window. Then "walk" beside the test program has pictures of all
/// views and of what each button led to, the log, and the names of views that never opened and of buttons that were never pressed. Even seeds
/// are French; 1, 2, 5, 6 and so on live where adverts must ask first; 2, 3, 6, 7 and so on find that every story is over and buy nothing;
/// from 100 on they have the testers' tools.
/// </summary>
public sealed class ButtonWalkTests
{
    /// <summary>What players meet now and then besides what they press. Each holds until another day.</summary>
    private static readonly Situation[] Situations =
    [
        new("a friend's invitation", static _ => AppLink.Open($"https://{OrvaneDeeplinkReceiver.InvitationHost}/?c=A123456780"), nameof(UIPopInviteCode), "/UIEventEnterInvitationCode"),
        new("nothing left to spend", static _ =>
        {
            Player.CostTicket(Player.Ticket, true, null, null, ItemUseSource.use_main_chapter);
            Player.SpendDecentHat(Player.Diamond, true, null, null, ItemUseSource.use_main_chapter);
            if (BegunStory is { } story)
                AppLink.Open("mkt.halcyra://book/?v=" + story);
        }, nameof(UIPopNotEnoughTicket), "UIPopStoryLauncher/Foot/Play"),
        new("a full purse", static _ =>
        {
            foreach (var item in (Item[])[Item.Ticket, Item.Diamond, Item.Coin])
                Player.AddItemCount(item, 2000, true, null, null, ItemSource.res_cheat);
        }),
        new("people write, the player among them", static game =>
        {
            RequestManager.Instance.CommentOnTopic(null, "S001", "I did!", false, false, null, null);
            foreach (var story in (string[])["S001", "S003", "S007"])
                TestServer.Ask(new SimplePlayerModel { UserId = 901 }, new RqCommentOnTopicModel { Topic = story, Comment = "Who else heard the bell?" }, game.Server);
        }, "UIPopCommonWarning_Careful", "Top/Delete"),
        new("a story's questions are answered", static _ =>
        {
            foreach (var story in GameConfigManager.Instance.GetAllStoryCodes())
                Player.SetQuestionnaireBonuses(QuestionnaireUtil.GetStoryPrizeQuestionnaireName(story), QuestionnaireBonusesState.Awarded);
            if (BegunStory is { } begun)
                (BaseOrvaneScene.CurrentScene as LobbyScene)?.DirectEnterStory(begun);
        }, nameof(UIPopCommonSuggest), "Questions/Button"),
        new("somebody else signs in", static game =>
        {
            Preferences.SetText("SignIn_Google", $"guest {game.World.Device.Elapsed}");
            LoginManager.RecordedLoginType = ELoginType.Google;
            OrvaneSceneDirector.Instance.SwitchTo(ESceneType.Loading, withLoadingView: false);
        }),
        new("the store's receipts are refused", static _ => DeviceStore.Sign = static _ => Task.FromResult("of somebody else")),
        new("another device has the account", static _ => RequestManager.Instance.GetRequestModel().CommonData!.Token = "of yesterday", nameof(UIPopSessionFailedWarning), IsTrouble: true),
        new("the line is bad", static game => TestServer.LoseReplies(game.Server), IsTrouble: true),
    ];

    /// <summary>Nothing in the game leads to these views, so they open by themselves.</summary>
    private static readonly Action[] Unled =
    [
        Popup(nameof(UIPopLoginReward)), Popup(nameof(UIPopPuzzleReward)), Popup(nameof(UIPopRecommendedChoose)), Popup(nameof(UIPopSearchGameSuccess)),
        Popup(nameof(UIPopAccountDeletionConfirm)), Popup(nameof(UIPopAccountDeletionConfirmStep2)), Popup(nameof(UIPopDeleteTips)), Page<UISubviewService>(), Page<UISubviewPolicy>(),
        static () => UIFlyReward.FlyItem(new SceneObject("coin", WindowManager.Instance!.GetParent()), Item.Coin, null),
    ];

    /// <summary>The same in stories.</summary>
    private static readonly Action UnledInStories = static () => StoryDisplayManager.Instance.UIManager.DisplayTopMessage("SUGGEST_QUESTION", "Fullname", "Maren");

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <summary>Its first chapter is read. Null: that holds for none.</summary>
    private static string? BegunStory => GameConfigManager.Instance.GetAllStoryCodes().Find(static story => Player.GetStoryBrief(story)?.CurChapterIndex == 2);

    public static TheoryData<int, int> Walks => Wish is { } wish ? new((wish[0], wish[1])) : new((6, 1), (6, 2));

    private static int[]? Wish => Environment.GetEnvironmentVariable("FABLET_WALK")?.Split(' ').Select(int.Parse).ToArray();

    [Theory]
    [MemberData(nameof(Walks))]
    public void NoButtonLeadsToAFault(int seconds, int seed)
    {
        var (isFrench, isPoor, hasTools) = (seed % 2 == 0, seed % 4 > 1, seed >= 100);
        var (width, height) = Wish is [_, _, var wide, var high] ? (wide, high) : (540, 960);
        try
        {
            using var game = new GameRun(width, height, change: isPoor ? EndStories : GiveDayPass, isDebug: hasTools, language: isFrench ? "fr-FR" : "en-GB");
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
            DeviceStore.Sign = isPoor ? null : game.Server.SignPurchase;
            (DeviceAdverts.Supply, DeviceAdverts.ConsentApplies) = (AdvertSupply.House, seed % 4 is 1 or 2);
            if (isFrench)
                game.World.Device.DeviceCountry = "FR";
        }
    }

    private static Action Popup(string name) => () => WindowManager.Instance?.LoadPanel<UIBaseAnimationView>(name)?.Open();

    private static Action Page<T>() where T : UISubviewService => static () =>
    {
        var page = WindowManager.Instance?.LoadPage<T>();
        page?.Init();
        page?.Open();
    };

    private static void EndStories(JsonNode settings)
    {
        foreach (var story in settings["Stories"]!.AsArray())
            story!["PlannedChapters"] = story["Chapters"]!.AsArray().Count;
    }

    /// <summary>For a story in its first weeks.</summary>
    private static void GiveDayPass(JsonNode settings) => settings["Lobby"]!["Lists"]!["DayPass"] = new JsonArray("S005");

    /// <param name="View">What it is for: once that has opened, others come first.</param>
    /// <param name="Then">The button that leads there.</param>
    /// <param name="IsTrouble">The log may complain.</param>
    private sealed record Situation(string Name, Action<GameRun> Happen, string View = "", string Then = "", bool IsTrouble = false);

    /// <param name="prepare">Done whenever the game starts.</param>
    /// <param name="folder">For pictures and the report; null without them.</param>
    private sealed class Walk(GameRun game, int seed, Action<GameRun> prepare, string? folder)
    {
        private const int Patience = 30;

        /// <summary>One of the testers' buttons does as it says.</summary>
        private const string CrashTest = "test Crashlytics";

        /// <summary>What is for the first week has its time; the last one is longer than most stay away.</summary>
        private static readonly int[] DaysBetween = [1, 1, 2, 7, 20];

        private static readonly HashSet<string> Templates = FindTemplates();

        private readonly Random random = new(seed);
        private readonly Dictionary<string, int> pressed = [], chased = [];

        /// <summary>What lay over buttons that were never pressed.</summary>
        private readonly Dictionary<string, string> covers = [];

        /// <summary>What came in reach after a button was pressed.</summary>
        private readonly Dictionary<string, HashSet<string>> ways = [];

        private readonly HashSet<string> seen = [], met = [];
        private HashSet<string> inReach = [];
        private string goal = "", last = "";
        private int logged, happened, patience;
        private bool isInTrouble;

        /// <summary>Each with what led to it.</summary>
        public List<string> Faults { get; } = [];

        public void GoOn()
        {
            Look();
            if (GameLoop.ExitCode is not null || (isInTrouble && random.Next(15) == 0))
                ComeBack(days: 0);
            else if (!OrvaneSceneDirector.Instance.SceneIsLoading && BaseOrvaneScene.CurrentSceneType is ESceneType.Lobby or ESceneType.Story)
            {
                if (WindowManager.Instance?.OpeningWindow is null && random.Next(BaseOrvaneScene.CurrentSceneType == ESceneType.Story ? 20 : 200) == 0)
                    ReadOn();
                else if (random.Next(40) == 0)
                    Happen();
            }
            var known = pressed.Count;
            Act();
            for (var i = 0; i < 8; i++)
            {
                game.World.Host.Step(0.12f);
                game.World.Device.Elapsed += 120;
                // The server answers in real time.
                Thread.Sleep(1);
            }
            if (folder is not null && pressed.Count > known)
                game.World.Host.SavePicture(Path.Combine(folder, $"{seed}", $"{pressed.Count:000} {last.Replace('/', ' ')}.png"));
            // The testers' tools do damage.
            var leastBad = isInTrouble || seed >= 100 ? LogLevel.Exception : LogLevel.Error;
            var bad = game.World.Lines.Skip(logged).Where(line => line.Level >= leastBad && !line.Text.Contains(CrashTest));
            Faults.AddRange(bad.Select(line => $"{last}: {line.Text}\n{line.Stack}"));
            logged = game.World.Lines.Count;
        }

        public void SaveReport()
        {
            if (folder is null)
                return;
            File.WriteAllLines(Path.Combine(folder, $"log{seed}.txt"), game.World.Lines.Select(static line => $"{line.Level} {line.Text}"));
            var neverPressed = met.Except(pressed.Keys).Order().Select(name => covers.TryGetValue(name, out var cover) ? $"{name} (below {cover})" : name);
            File.WriteAllLines(Path.Combine(folder, $"report{seed}.txt"),
            [
                $"{seen.Count} views", .. seen.Order(),
                "Never opened", .. Templates.Except(seen).Order(),
                $"{pressed.Count} buttons, {pressed.Values.Sum()} taps", .. pressed.Keys.Order(),
                "Never pressed", .. neverPressed,
                .. Faults,
            ]);
        }

        private void Look()
        {
            var views = Scenes.FindAll<Component>().Select(static component => component.Object).Where(static view => Templates.Contains(view.Name)).Distinct();
            foreach (var view in views.Where(view => !seen.Contains(view.Name) && IsOpen(view)))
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
            var buttons = Buttons();
            var reachable = buttons.FindAll(static button => button.Place is not null);
            if (pressed.ContainsKey(last))
            {
                if (!ways.TryGetValue(last, out var way))
                    ways[last] = way = [];
                way.UnionWith(reachable.Select(static button => button.Name).Except(inReach));
            }
            inReach = [.. reachable.Select(static button => button.Name)];
            var next = reachable.Find(button => button.Name == goal) ?? reachable.Find(button => !pressed.ContainsKey(button.Name));
            (Vector2 From, Vector2 Way)? drag = null;
            if (next is null)
            {
                next = TowardsGoal(reachable);
                // Of a list that is in sight only the place must change.
                drag = TowardsHidden(next?.Name == goal ? [] : next is null ? buttons : buttons.FindAll(button => button.Name == goal));
                if (drag is not null)
                    next = null;
            }
            var place = new Vector2(random.Next(Screen.Width), random.Next(Screen.Height));
            switch (random.Next(8) == 0 ? random.Next(4) : next is not null ? 4 : drag is not null ? 1 : random.Next(5))
            {
                case 0:
                    last = "Escape";
                    host.Press(Key.Escape);
                    break;
                case 1:
                    last = "a drag";
                    var (from, way) = drag ?? (place, new Vector2(0, random.Next(-400, 400)));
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
                    if ((next ?? reachable.MinBy(button => pressed[button.Name])) is not { } button)
                        break;
                    last = button.Name;
                    if (last == goal)
                        goal = "";
                    pressed[last] = pressed.GetValueOrDefault(last) + 1;
                    host.Tap(button.Place!.Value);
                    break;
            }
        }

        /// <summary>The first step to something that was met and never pressed, as far as a way is known. Nobody looks for the same thing for ever.</summary>
        private Target? TowardsGoal(List<Target> reachable)
        {
            if (goal.Length == 0 || --patience < 0)
            {
                goal = met.Except(pressed.Keys).MinBy(name => chased.GetValueOrDefault(name)) ?? "";
                chased[goal] = chased.GetValueOrDefault(goal) + 1;
                patience = Patience;
            }
            var steps = new HashSet<string> { goal };
            for (var known = 0; steps.Count > known;)
            {
                if (reachable.Find(button => steps.Contains(button.Name)) is { } step)
                    return step;
                known = steps.Count;
                steps.UnionWith(ways.Where(way => way.Value.Overlaps(steps)).Select(static way => way.Key).ToList());
            }
            return null;
        }

        /// <summary>The lobby's pages stand there even when something hides them.</summary>
        private static bool IsOpen(SceneObject view)
        {
            if (!view.Name.StartsWith("UIPage", StringComparison.Ordinal))
                return view.ActiveInHierarchy;
            return view.ActiveInHierarchy && IsWithin(PointerRouter.HitTest(new(Screen.Width / 2f, Screen.Height / 2f)), view);
        }

        private static bool IsWithin(SceneObject? part, SceneObject whole)
        {
            while (part is not null && part != whole)
                part = part.Parent;
            return part is not null;
        }

        private static HashSet<string> FindTemplates()
        {
            var interfaces = Path.Combine(ProjectFolder.Root, "content/UI/Basic");
            var files = new[] { "PopWindow", "Views" }.SelectMany(folder => Directory.EnumerateFiles(Path.Combine(interfaces, folder)));
            // UIPopTry1 only tries out how views move.
            return [.. files.Select(static file => Path.GetFileNameWithoutExtension(file)).Where(static name => name != "UIPopTry1")];
        }

        /// <summary>One thing after the other; between them, days.</summary>
        private void Happen()
        {
            switch (happened++ % 3)
            {
                case 0:
                    var open = Array.FindAll(Situations, situation => !seen.Contains(situation.View));
                    var next = open[happened / 3 % open.Length];
                    (last, isInTrouble) = (next.Name, next.IsTrouble);
                    next.Happen(game);
                    if (next.Then.Length > 0)
                        (goal, patience) = (met.FirstOrDefault(name => name.EndsWith(next.Then, StringComparison.Ordinal)) ?? "", Patience);
                    break;
                case 1:
                    last = "a view that nothing leads to";
                    (BaseOrvaneScene.CurrentSceneType == ESceneType.Story ? UnledInStories : Unled[happened / 3 % Unled.Length])();
                    break;
                default:
                    ComeBack(DaysBetween[happened / 3 % DaysBetween.Length]);
                    break;
            }
        }

        private void ComeBack(int days)
        {
            last = "another day";
            game.World.Device.Elapsed += (long)TimeSpan.FromDays(days).TotalMilliseconds;
            game.Server.Obstacle = null;
            game.Restart();
            if (isInTrouble)
                logged = game.World.Lines.Count;
            isInTrouble = false;
            prepare(game);
        }

        /// <summary>To a choice, which has buttons of its own, or to the chapter's end. Also out of the lobby.</summary>
        private void ReadOn()
        {
            last = "reading";
            // One that is soon over, and one with a search.
            (game.Reader.Story, game.Reader.Enabled) = (random.Next(2) == 0 ? "S002" : "S006", true);
            var choices = random.Next(3) == 0 ? int.MaxValue : game.Reader.Choices + random.Next(6);
            for (var i = 0; i < 6000 && (OrvaneSceneDirector.Instance.SceneIsLoading || BaseOrvaneScene.CurrentSceneType != ESceneType.Story
                || (!StoryDirector.Instance.IsEnding() && (game.Reader.Choices < choices || Scenes.FindFirst<UIChoiceBtnModern>() is null))); i++)
            {
                if (OrvaneSceneDirector.Instance.SceneIsLoading)
                    Thread.Sleep(1);
                else
                    TextEffectsSettings.Current.TypeWriterSpeed = ReadingScreen.TypingSpeed;
                game.World.Host.Step(0.05f);
                if (i % 20 == 0)
                    Look();
            }
            game.Reader.Enabled = false;
        }

        /// <summary>In any order, each with the place at which a tap would reach it now.</summary>
        private List<Target> Buttons()
        {
            var widgets = Scenes.FindAll<Selectable>().Where(static widget => widget.CanInteract && widget is IPointerClick).Select(static widget => widget.Object);
            var areas = Scenes.FindAll<TapArea>().Select(static area => area.Object);
            var links = Scenes.FindAll<Label>().Where(static label => label.Text.Contains("<link"));
            var buttons = widgets.Concat(areas).Select(static button => new Target(button, NameOf(button), PlaceOf(button)))
                .Concat(links.Select(static label => new Target(label.Object, NameOf(label.Object), LinkIn(label)))).ToArray();
            met.UnionWith(buttons.Select(static button => button.Name));
            if (folder is not null)
                foreach (var hidden in buttons.Where(button => button.Place is null && !pressed.ContainsKey(button.Name)))
                    covers[hidden.Name] = PointerRouter.HitTest(MiddleOf(hidden.Object)) is { } cover ? NameOf(cover) : "nothing";
            random.Shuffle(buttons);
            return [.. buttons];
        }

        /// <summary>Where to drag a list to see a button in it that was never pressed.</summary>
        private (Vector2 From, Vector2 Way)? TowardsHidden(List<Target> buttons)
        {
            foreach (var button in buttons.Where(button => button.Place is null && !pressed.ContainsKey(button.Name)).OrderBy(button => button.Name != goal))
                for (var at = button.Object.Parent; at is not null; at = at.Parent)
                    if (at.Get<ScrollView>() is not null && IsWithin(PointerRouter.HitTest(MiddleOf(at)), at))
                        return (MiddleOf(at), Vector2.Clamp(MiddleOf(at) - MiddleOf(button.Object), new Vector2(-250), new Vector2(250)));
            return null;
        }

        private static Vector2 MiddleOf(SceneObject part) => part.Box.ToScreen(part.Box.Area.Center);

        /// <summary>Masks lie bare at their edges only.</summary>
        private static Vector2? PlaceOf(SceneObject button)
        {
            var area = button.Box.Area;
            foreach (var share in (ReadOnlySpan<float>)[0.5f, 0.04f, 0.96f])
            {
                var place = button.Box.ToScreen(new(area.Center.X, area.Min.Y + (area.Max.Y - area.Min.Y) * share));
                var isOnScreen = place is { X: > 0, Y: > 0 } && place.X < Screen.Width && place.Y < Screen.Height;
                if (isOnScreen && PointerRouter.FindHandler<IPointerClick>(PointerRouter.HitTest(place)) == button)
                    return place;
            }
            return null;
        }

        private static Vector2? LinkIn(Label label)
        {
            var area = label.Box.Area;
            for (var y = area.Min.Y; y < area.Max.Y; y += 16)
                for (var x = area.Min.X; x < area.Max.X; x += 16)
                    if (label.Box.ToScreen(new(x, y)) is var place && label.LinkAt(place) is not null && IsWithin(PointerRouter.HitTest(place), label.Object.Parent!))
                        return place;
            return null;
        }

        /// <summary>Rows of one list have one name; tabs differ by what they say, and stories by what a tap on them leads to.</summary>
        private static string NameOf(SceneObject button)
        {
            var names = new List<string>();
            for (var at = button; at is not null && names.Count < 5; at = at.Parent)
                names.Insert(0, at.Name);
            var name = Regex.Replace(string.Join('/', names), @"\d+", "#");
            return button.Name.EndsWith("Tab", StringComparison.Ordinal) ? $"{name} {button.GetInChildren<Label>()?.Text}"
                : name.EndsWith("/S#", StringComparison.Ordinal) ? $"{name} {button.Components.FirstOrDefault(static part => part is UICategoryBookCell)?.GetType().Name}" : name;
        }

        /// <param name="Place">Null while nothing of it lies bare.</param>
        private sealed record Target(SceneObject Object, string Name, Vector2? Place);
    }
}
