using Quorvel.CoreUtil;
using Quorvel.Loading;
using Quorvel.UserData;

namespace Quorvel.Scene;

/// <summary>The first scene: it begins the loading and makes way as soon as there is something to show.</summary>
public sealed class LauncherScene : Component
{
    /// <summary>The start of the game: from here on the log is kept. Says where scenes come from, and opens the first.</summary>
    public static void Open()
    {
        // Finding out the classes that templates name takes a while, and any thread can do it.
        Task.Run(static () =>
        {
            ComponentTypes.Add(typeof(LauncherScene).Assembly);
            ComponentTypes.Add(typeof(ResourcesAsset).Assembly);
        });
        TimeUtil.DebugOffset = static () => UserDataManager.Instance.GetDebugOffsetTime();
        PlatformUtil.NoBrowser = UIContactView.ShowPage;
        LogUtil.InitializeFileLogging();
        LogUtil.InitializeThreadSafeLogDispatcher();
        // Who listens comes first: the link that started the program is followed at once.
        InviteFriendsManager.RegisterInvitationDeeplinkActivatedEvent();
        MarketingManager.RegisterStoryMarketingDeeplinkActivatedEvent();
        OrvaneDeeplinkReceiver.RegisterDeeplinkHandler();
        Scenes.Register(nameof(LauncherScene), static () => new SceneObject(nameof(LauncherScene)).Add<LauncherScene>());
        Scenes.Register(OrvaneSceneDirector.EmptyScene, static () => { });
        Scenes.TemplateSource = static name => ResourcesAsset.Load<SceneObject>("Scenes/" + name);
        Scenes.Load(nameof(LauncherScene));
    }

    /// <summary>The log in the game's own window, for developers and testers.</summary>
    public static void LoadLogView()
    {
        Log.Filter = LogLevel.Log;
        ResourcesAsset.Load<SceneObject>("TolvaConsole/TolvaConsoleEntry")?.Instantiate();
    }

    protected override void OnCreate()
    {
        PoolManager.AwakeTime = DateTime.UtcNow.ToLocalTime();
        PrepareMiscSettings();
        TamberEventManager.AddListener<LoadLocalAssetFinishEvent>(OnLoadLocalAssetFinish);
        GameLoading.Instance.Run();
    }

    protected override void OnDestroy() => TamberEventManager.RemoveListener<LoadLocalAssetFinishEvent>(OnLoadLocalAssetFinish);

    private static void PrepareMiscSettings()
    {
        SystemUtility.Set60FPS();
        Log.Filter = RuntimeIndicator.EnableIndicator ? LogLevel.Log : LogLevel.Warning;
    }

    private static void Loading()
    {
        if (GameLoading.Instance.Status > ELoadingStatus.Begin)
            Scenes.Load(OrvaneSceneDirector.GetScene(StoryScene.TestStoryCode.Length > 0 ? ESceneType.Story : ESceneType.Loading));
    }

    private void OnLoadLocalAssetFinish(LoadLocalAssetFinishEvent _)
    {
        TamberEventManager.RemoveListener<LoadLocalAssetFinishEvent>(OnLoadLocalAssetFinish);
        Loading();
    }
}
