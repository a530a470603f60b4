using System.Collections;
using System.Reflection;
using Fablet.Engine;
using Quorvel;
using Quorvel.FeedbackSystem;
using Quorvel.Login;
using Quorvel.MailSystem;
using Quorvel.Purchasing;
using Quorvel.Scene;
using Quorvel.Tutorial;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>Two players on one device, one after the other.</summary>
public sealed class ChangeOfPlayerTests
{
    /// <summary>Says nothing about a player: what is loaded, the device's settings and store, and the machinery and counters of the run.</summary>
    private static readonly string[] OfTheDevice =
    [
        "AssetBundleLoader.", "ResourcesCache.", "TextPictures.", "TuningAsset<", "<TranslateManager>.", "<DataEntityManager>.", "<StoryLoading>.", ".loginModel.",
        ".localSetting.", ".IAPController.", ".PayOrigin", "DeviceAppAnalytics.", "TalewispIntegration.", "StoryImpressionDeduplicator.", "[StorySessionID]",
        "TamberEventManager.Chains.Count", "TamberEventManager.Wrappers.Count", "<HistoryOptionDataEvent>", ".CommonDict.Count", "AnalyticsMono.", ".clickedIn", ".ResVersion", ".uploads",
        "Build._variant", "BaseOrvaneScene.", "<QualityControl>.", ".fullScreenOverlay.", "<>O.", "<>c.<>9__",
    ];

    [Fact]
    public void NothingOfTheOneBeforeIsLeftAndGoingBackBringsAllAgain()
    {
        using var game = new GameRun(540, 960);
        game.Reader.Enabled = false;
        var first = game.World.Folder;
        var others = Directory.CreateTempSubdirectory("fablet-devices-").FullName;
        try
        {
            Enter(game);
            // The other one isn't new either.
            Restart(game, Path.Combine(others, "1"), asGuest: true);
            Restart(game, first, asGuest: false);
            Live(game);
            var before = Memory.Of(Document);
            Change(game, BeGuest);
            var after = Memory.Of(null);
            Assert.Empty(ListenersOfTheOneBefore());
            Change(game, SocialLoginHelper.Logout);
            var again = Memory.Of(Document);
            Change(game, BeGuest);
            var afterBoth = Memory.Of(null);

            Restart(game, Path.Combine(others, "2"), asGuest: true);
            var alone = Memory.Of(null);
            Restart(game, Path.Combine(others, "3"), asGuest: true);
            var aloneAgain = Memory.Of(null);

            // Every login counts, and has the subscription checked anew.
            Assert.DoesNotContain(Differences(before, again), static path => path != ".LifecycleModule.DailyLoginTimes" && !path.StartsWith(".PaymentModule.UnhandledPayment["));
            var left = Differences(after, alone).Union(Differences(afterBoth, alone)).Except(Differences(alone, aloneAgain))
                .Where(static path => !OfTheDevice.Any(place => path.Contains(place, StringComparison.Ordinal))).ToList();
            var found = left.Select(path => $"{path}: {after.GetValueOrDefault(path)}, {afterBoth.GetValueOrDefault(path)}, not {alone.GetValueOrDefault(path)}");
            Assert.True(left.Count == 0, string.Join('\n', found));
        }
        finally
        {
            DeviceStore.Sign = null;
            game.World.Restart(first);
            Directory.Delete(others, recursive: true);
        }
    }

    private static IEnumerable<string> Differences(Dictionary<string, string> one, Dictionary<string, string> other) =>
        one.Keys.Union(other.Keys).Where(path => one.GetValueOrDefault(path) != other.GetValueOrDefault(path));

    /// <summary>Managers that events still reach after others have taken their places.</summary>
    private static IEnumerable<string> ListenersOfTheOneBefore()
    {
        var listeners = (IDictionary)typeof(TamberEventManager).GetField("Wrappers", BindingFlags.Static | BindingFlags.NonPublic)!.GetValue(null)!;
        return from listener in listeners.Keys.Cast<Delegate>().Select(static handler => handler.Target).Distinct()
               let parent = listener?.GetType().BaseType
               where parent is { IsGenericType: true } && parent.GetGenericTypeDefinition() == typeof(SimpleSingleton<>)
                   && parent.GetField("instance", BindingFlags.Static | BindingFlags.NonPublic)!.GetValue(null) != listener
               select listener.GetType().Name;
    }

    /// <summary>As the sign-in view does it.</summary>
    private static void BeGuest()
    {
        Preferences.SetText("SignIn_Google", "guest");
        LoginManager.RecordedLoginType = ELoginType.Google;
        AnalyticsData.ResetStorySession();
        OrvaneSceneDirector.Instance.SwitchTo(ESceneType.Loading, withLoadingView: false);
        MailManager.Instance.ClearMail();
    }

    private static void Restart(GameRun game, string folder, bool asGuest)
    {
        Directory.CreateDirectory(folder);
        game.World.Host.Close();
        game.Restart(folder);
        if (asGuest)
        {
            Preferences.SetText("SignIn_Google", "guest");
            LoginManager.RecordedLoginType = ELoginType.Google;
        }
        game.Reader.Enabled = false;
        Enter(game);
    }

    private static void Enter(GameRun game)
    {
        game.ReadUntil(static () => GameRun.IsInLobby);
        game.World.Host.Run(2);
        WindowManager.Instance!.DestroyAllWindow();
        game.World.Host.Run(2);
        game.ReadUntil(static () => RequestManager.Instance.PendingCount == 0);
        LocalStorage.Flush();
    }

    private static void Change(GameRun game, Action change)
    {
        change();
        game.ReadUntil(static () => BaseOrvaneScene.CurrentSceneType == ESceneType.Loading);
        Enter(game);
    }

    /// <summary>Does a bit of everything.</summary>
    private static void Live(GameRun game)
    {
        DeviceStore.Sign = game.Server.SignPurchase;
        ((LobbyScene)BaseOrvaneScene.CurrentScene!).DirectEnterStory("S001");
        game.ReadUntil(static () => BaseOrvaneScene.CurrentSceneType == ESceneType.Story && !OrvaneSceneDirector.Instance.SceneIsLoading);
        game.Reader.Enabled = true;
        game.ReadToTheEnd();
        game.Reader.Enabled = false;
        OrvaneSceneDirector.Instance.ForceSwitchTo(ESceneType.Lobby);
        Enter(game);
        OrvaneIAPUtility.Instance.Touch();
        game.ReadUntil(static () => OrvaneIAPUtility.Instance.isSuccessInited);
        Buy(game, "fablet.diamonds1200");
        Buy(game, "fablet.diamondcard");
        Buy(game, "fablet.daypass", new() { ["DayPassStoryCode"] = "S002" });
        UISubviewVIPIntroduction.OpenAsPopup();
        game.World.Host.Run(0.7f);
        Tap<UISubviewVIPIntroduction>(game, "Subscribe");
        game.World.Host.Run(0.7f);
        Tap<UIPopDeviceStore>(game, "Pay");
        game.ReadUntil(static () => Player.HasSubscriptionRights);
        for (var page = 0; page < 4; page++)
        {
            TamberEventManager.Raise(new SwitchToPageEvent(page));
            game.World.Host.Run(1);
        }
        foreach (var page in typeof(UISubviewInviteFriends).Assembly.GetTypes().Where(static type => type.Name.StartsWith("UISubview") && type.IsSubclassOf(typeof(UIBaseAnimationView))))
        {
            WindowManager.Instance!.LoadPage<UIBaseAnimationView>(page.Name)?.Open();
            game.World.Host.Run(0.5f);
        }
        WindowManager.Instance!.DestroyAllWindow();
        UserDataManager.Instance.AddSearchHistory("river");
        FeedbackManager.Instance.Draft = ("ada@example.org", "My lamp");
        Player.SetTutorial(TutorialID.Inventory1);
        Player.UpdateDirtyFlag();
        game.World.Host.Run(1);
        game.ReadUntil(static () => RequestManager.Instance.PendingCount == 0);
    }

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static object Document => typeof(PlayerDataManager).GetField("playerModel", BindingFlags.Instance | BindingFlags.NonPublic)!.GetValue(Player)!;

    private static void Buy(GameRun game, string product, Dictionary<string, string>? extra = null)
    {
        // Orders are told apart by their time.
        game.World.Device.Elapsed += 1000;
        var times = Player.TotalPayTimes;
        OrvaneIAPUtility.Instance.ProcessShopPackPayment(product, PayOrigin.Lobby_Store, extra);
        game.World.Host.Run(0.7f);
        Tap<UIPopDeviceStore>(game, "Pay");
        game.ReadUntil(() => Player.TotalPayTimes > times);
        game.World.Host.Run(1);
        WindowManager.Instance!.DestroyAllWindow();
        game.World.Host.Run(0.5f);
    }

    private static void Tap<T>(GameRun game, string button) where T : Component
    {
        var target = Scenes.FindFirst<T>()?.Object.FindDeep(button) ?? throw new InvalidOperationException($"{typeof(T).Name} shows no {button}.");
        game.World.Host.Tap(target.Box.ToScreen(target.Box.Area.Center));
    }
}

internal static class Memory
{
    private static readonly string[] Ours = ["Game", "GameBase", "Foundation", "Protocol"];

    /// <param name="root">Null: all that the game remembers anywhere.</param>
    public static Dictionary<string, string> Of(object? root)
    {
        var found = new Dictionary<string, string>();
        var seen = new HashSet<object>(ReferenceEqualityComparer.Instance);
        var queue = new Queue<(string Path, object Value, int Depth)>();
        if (root is not null)
            queue.Enqueue(("", root, 0));
        else foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies().Where(one => Ours.Contains(one.GetName().Name)))
            foreach (var type in assembly.GetTypes().Where(type => !type.ContainsGenericParameters))
                foreach (var parent in Parents(type))
                    foreach (var field in parent.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                        if (!field.IsLiteral && field.GetValue(null) is { } value)
                            Note($"{Name(parent)}.{field.Name}", value, 0);
        while (queue.TryDequeue(out var next))
            Open(next.Path, next.Value, next.Depth);
        return found;

        void Note(string path, object value, int depth)
        {
            var type = value.GetType();
            // Times are never the same.
            if (value is long or float or double or DateTime or TimeSpan)
                return;
            if (type.IsPrimitive || type.IsEnum || value is string)
                found[path] = Convert.ToString(value, System.Globalization.CultureInfo.InvariantCulture)!.ReplaceLineEndings(" ");
            else if (value is Delegate call)
                found[path + ".Calls"] = call.GetInvocationList().Length.ToString();
            else if (depth < 12 && value is not (Delegate or Type or MemberInfo or Task or Thread) && (type.IsValueType || seen.Add(value)))
                queue.Enqueue((path, value, depth));
        }

        void Open(string path, object value, int depth)
        {
            var type = value.GetType();
            if (value is IDictionary map)
            {
                found[path + ".Count"] = map.Count.ToString();
                foreach (DictionaryEntry entry in map)
                    if (entry.Value is not null)
                        Note($"{path}[{(entry.Key is string or int or Enum ? entry.Key : Name(entry.Key.GetType()))}]", entry.Value, depth + 1);
            }
            else if (value is ICollection list && type.Namespace?.StartsWith("System") != false)
            {
                found[path + ".Count"] = list.Count.ToString();
                var i = 0;
                if (value is not byte[])
                    foreach (var item in list)
                        if (item is not null && i++ < 500)
                            Note($"{path}[{i}]", item, depth + 1);
            }
            else if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(HashSet<>))
            {
                found[path + ".Set"] = string.Join(",", ((IEnumerable)value).Cast<object?>().Take(50));
            }
            else
                foreach (var parent in Parents(type))
                    foreach (var field in parent.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                        if (field.FieldType.IsPointer is false && !field.FieldType.IsByRefLike && field.GetValue(value) is { } part)
                            Note($"{path}.{Plain(field.Name)}", part, depth + 1);
        }

        static string Plain(string field) => field.StartsWith('<') ? field[1..field.IndexOf('>')] : field;
    }

    private static string Name(Type type) => type.IsGenericType ? $"{type.Name[..^2]}<{string.Join(",", type.GetGenericArguments().Select(Name))}>" : type.Name;

    /// <summary>Those whose fields are the game's own.</summary>
    private static IEnumerable<Type> Parents(Type? type)
    {
        for (; type is not null; type = type.BaseType)
            if (Ours.Contains(type.Assembly.GetName().Name))
                yield return type;
    }
}
