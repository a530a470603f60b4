using System.Collections;
using System.Diagnostics;
using Quorvel.Assets;

namespace Quorvel;

/// <summary>Loads the views that come first ahead of their use, a few a frame, so that the lobby and the first story open without a jolt.</summary>
public sealed class PoolManager : Singleton<PoolManager>
{
    /// <summary>Milliseconds: the loading bar still glides.</summary>
    private const int FrameBudget = 10;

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

    /// <summary>When the program began, in local time.</summary>
    public static DateTime AwakeTime { get; internal set; }

    /// <summary>What can be loaded again goes.</summary>
    public static void OnLowMemory()
    {
        LogUtil.Warning("[PoolManager] OnLowMemory ClearAllCache");
        ResourcesCache.ClearAll();
    }

    /// <summary>A view that is missing costs a log line and nothing else.</summary>
    public IEnumerator PreLoad()
    {
        var watch = Stopwatch.StartNew();
        foreach (var pattern in UIPath)
        {
            ResourcesAsset.TryLoad<SceneObject>(string.Format(pattern, UIStyleManager.Instance.GetUIFolderName(Path.GetFileName(pattern))), out _);
            if (watch.ElapsedMilliseconds < FrameBudget)
                continue;
            yield return Wait.NextFrame;
            watch.Restart();
        }
    }

    protected override void OnStart() => MemoryWatch.RunsLow += OnLowMemory;
}
