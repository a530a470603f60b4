using System.Collections;
using System.Diagnostics;
using Fablet.Engine;
using Quorvel;
using Quorvel.Assets;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.Scene;
using Quorvel.Translate;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>A game without a window, with folders of its own and none of the managers of the test before.</summary>
public sealed class GameWorld : IDisposable
{
    private readonly string previousFolder = Storage.PersistentFolder;
    private readonly IPlatform previousPlatform = Platform.Current;
    private readonly INotificationCenter previousNotifications = NotificationCenter.Current;

    public GameWorld(int width = 1080, int height = 1920)
    {
        Folder = Directory.CreateTempSubdirectory("fablet-test-").FullName;
        Storage.PersistentFolder = Folder;
        Host = new HeadlessHost(width, height);
        Platform.Current = Device;
        NotificationCenter.Current = Notifications;
        Log.Written += Lines.Add;
        KnowStories();
        // Templates name classes of both.
        ComponentTypes.Add(typeof(ResourcesAsset).Assembly);
        ComponentTypes.Add(typeof(StoryDirector).Assembly);
        Server.Models.MessagePackInitialize.Initialize();
        TestServer.Begin();
    }

    public HeadlessHost Host { get; private set; }

    public string Folder { get; }

    public TestPlatform Device { get; } = new();

    public HandNotifications Notifications { get; } = new();

    /// <summary>Everything logged since the start of the test.</summary>
    public List<LogLine> Lines { get; } = [];

    public IEnumerable<string> Faults => Lines.Where(line => line.Level >= LogLevel.Error).Select(line => line.Text);

    /// <summary>The program is closed and started again, with what it left on the disk.</summary>
    /// <param name="folder">Another one than before.</param>
    public void Restart(string? folder = null)
    {
        Host.Close();
        End();
        Storage.PersistentFolder = folder ?? Storage.PersistentFolder;
        Host = new HeadlessHost(Screen.Width, Screen.Height);
        KnowStories();
        var server = GameServerAddress.Current;
        TestServer.Begin();
        GameServerAddress.Current = server;
    }

    /// <summary>For what the network and other threads do in their own time.</summary>
    public void WaitUntil(Func<bool> condition)
    {
        for (var start = Stopwatch.StartNew(); !condition(); Thread.Sleep(1))
        {
            Assert.True(start.Elapsed < TimeSpan.FromSeconds(30), $"It never comes to an end. {string.Join('\n', Faults)}");
            Host.Step();
        }
    }

    /// <summary>Fires, waves and fog rest, and what came into the picture stands there: pictures of the stage can be compared.</summary>
    public void RestStage()
    {
        SceneObject?[] places = [Scenes.FindFirst<StoryScene>()?.Object, VideoSceneManager.Instance?.Object];
        foreach (var place in places.OfType<SceneObject>())
        {
            foreach (var running in place.GetAllInChildren<SpriteUVMove>())
                running.Get<Renderer>()!.Material!.TextureOffset = default;
            place.GetAllInChildren<Animator>().ForEach(Rest);
        }
    }

    private static void Rest(Animator living)
    {
        for (var layer = 0; layer < living.Clips?.Layers.Count; layer++)
        {
            var states = living.Clips.Layers[layer];
            var state = states.Find(living.GetState(layer));
            while (state is { IsLooping: false, Next: { } next })
                state = states.Find(next);
            if (state is not null)
                living.Play(state.Name, layer, state.IsLooping ? 0 : 1);
        }
    }

    public void Run(IEnumerator steps)
    {
        var routine = AssetDownloadHelper.Instance.StartRoutine(steps)!;
        WaitUntil(() => routine.IsDone);
    }

    /// <summary>What the start-up does once the server has answered.</summary>
    public static void LogIn(SimplePlayerModel? answer = null, bool isServerRight = false)
    {
        TimeUtil.SetupStartPoint(new DateTime(2031, 5, 1, 12, 0, 0, DateTimeKind.Utc));
        answer ??= new SimplePlayerModel { UserId = 7 };
        var player = PlayerDataManager.Instance;
        player.SaveLocal();
        var isStored = player.LoadLocalPlayerData(answer.UserId, out var local);
        player.Init(isStored && !isServerRight ? player.SyncLocalPlayerData(local, answer) : player.InitLocalPlayerData(local, answer));
        player.UpdateDirtyFlag();
        player.ClearStoryDetailStatus();
    }

    public void Dispose()
    {
        Log.Written -= Lines.Add;
        End();
        Platform.Current = previousPlatform;
        NotificationCenter.Current = previousNotifications;
        Storage.PersistentFolder = previousFolder;
        Remove(Folder);
    }

    /// <summary>A worker that the end has cut off may still be making its last folder.</summary>
    private static void Remove(string folder)
    {
        for (var attempt = 1; ; attempt++)
            try
            {
                Directory.Delete(folder, recursive: true);
                return;
            }
            catch (IOException) when (attempt < 100)
            {
                Thread.Sleep(5);
            }
    }

    private void End()
    {
        SimpleSingletons.DestroyAll();
        Host.Dispose();
    }

    internal static void KnowStories() => ResourcesAsset.Source = EmptySettings;

    /// <summary>Every table and every story's settings are there, with nothing in them. Texts of stories aren't.</summary>
    internal static EngineObject? EmptySettings(Type type, string path)
    {
        var isTable = type.BaseType is { IsGenericType: true } parent && parent.GetGenericTypeDefinition() == typeof(ConfigTable<>);
        return (isTable && !path.Contains("LocalizationS0")) || type == typeof(StoryConfig) || type == typeof(ItemResources) || type == typeof(FontSetting)
            ? (EngineObject)Activator.CreateInstance(type)!
            : null;
    }
}

/// <summary>A device whose counter the test turns itself.</summary>
public sealed class TestPlatform : DesktopPlatform
{
    public long Elapsed { get; set; } = 1000;

    public override long ElapsedMilliseconds => Elapsed;

    public override long FreeDiskBytes => FreeMegabytes << 20;

    public long FreeMegabytes { get; set; } = 10_000;

    public override bool HasNetwork => true;

    public override bool IsNetworkMobile => IsMobile;

    public bool IsMobile { get; set; }

    public override string Language => DeviceLanguage;

    public string DeviceLanguage { get; set; } = "en-GB";

    public override string Country => DeviceCountry;

    public string DeviceCountry { get; set; } = "GB";

    public List<string> OpenedAddresses { get; } = [];

    /// <summary>False on a machine without a browser or a mail program.</summary>
    public bool OpensAddresses { get; set; } = true;

    /// <summary>Null: the one that the device keeps.</summary>
    public string? NewDeviceId { get; set; }

    public override string DeviceId => NewDeviceId ?? base.DeviceId;

    public string? PickedPicture { get; set; }

    public override void PickPictures(bool several, Action<string[]?> onPicked) => MainThread.Post(() => onPicked(PickedPicture is null ? null : [PickedPicture]));

    public override bool OpenAddress(string address)
    {
        if (!OpensAddresses || !IsOpenable(address))
            return false;
        OpenedAddresses.Add(address);
        return true;
    }
}
