using System.Collections;
using Quorvel.Assets;

namespace Quorvel;

/// <summary>Loads the views that come first ahead of their use, one a frame, so that the lobby and the first story open without a jolt.</summary>
public sealed class PoolManager : Singleton<PoolManager>
{
    private static readonly string[] UIPath =
    [
        "UI/{0}/UILobbyScene",
        "UI/{0}/Prefab/TopBar",
        "UI/Widgets/Lobby/StoryTopBar",
        "UI/{0}/UIStoryScene",
        "MiniGame/Common/MiniGameMain",
        "UI/{0}/Views/UIPageDiscoverView",
        "UI/{0}/Views/UIPageEventView",
        "UI/{0}/Views/UIPageMeView",
        "UI/Widgets/Lobby/LobbyRightBar",
    ];

    /// <summary>What can be loaded again goes.</summary>
    public static void OnLowMemory()
    {
        LogUtil.Warning("[PoolManager] OnLowMemory ClearAllCache");
        ResourcesCache.ClearAll();
    }

    /// <summary>One that is missing costs a log line and nothing else.</summary>
    public IEnumerator PreLoad()
    {
        foreach (var pattern in UIPath)
        {
            ResourcesAsset.TryLoad<SceneObject>(string.Format(pattern, UIStyleManager.Instance.GetUIFolderName(Path.GetFileName(pattern))), out _);
            yield return Wait.NextFrame;
        }
    }

    protected override void OnStart() => MemoryWatch.RunsLow += OnLowMemory;
}
