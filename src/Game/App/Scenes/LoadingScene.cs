using System.Collections;
using Quorvel.Loading;
using Quorvel.UI;
using Quorvel.UserData;

namespace Quorvel.Scene;

/// <summary>Shows the start-up's loading screen, and starts the interface and the services that it waits for.</summary>
public sealed class LoadingScene : BaseOrvaneScene
{
    /// <summary>Shows until the loading screen covers it.</summary>
    [Field] private SceneObject? originBg;

    private SceneObject? loadingScene;

    public override void OnEnter()
    {
        LogUtil.Warning("Enter LoadingScene");
        base.OnEnter();
        foreach (var splash in originBg?.GetAllInChildren<UISplash>() ?? [])
            splash.StartRoutine(splash.Splash());
        GameLoading.Instance.Run();
        StartRoutine(LoadingEntry());
    }

    public override void OnExit()
    {
        base.OnExit();
        loadingScene?.Destroy();
        originBg?.Destroy();
        loadingScene = originBg = null;
    }

    private IEnumerator LoadingEntry()
    {
        while (GameLoading.Instance.Status < ELoadingStatus.FetchServerBaseInfo)
            yield return Wait.NextFrame;
        LoadChiefDirector();
        loadingScene = UIChiefDirector.Instance?.LoadLoadingScene();
        UserDataManager.Instance.LoadUserData();
        MainCamera?.Object.SetActive(false);
        InitSDKOrManager();
    }
}
