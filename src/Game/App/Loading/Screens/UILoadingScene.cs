using System.Collections;
using System.Numerics;
using Quorvel;
using Quorvel.Config.Remote;
using Quorvel.Loading;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>The start-up's loading screen. It stays until the lobby, or the story that was read last, has taken over.</summary>
public sealed partial class UILoadingScene : LoadingBarScreen
{
    private const string Lobby = "Lobby";

    private const float FeedbackShowDelay = 0.5f, HeartNormalSizeScreenHeight = 1920;

    private static readonly int[] loadingProgresses = [3, 5, 10, 18, 25, 26, 27, 30, 40, 42, 44, 45, 48, 50, 80, 85, 90, 95, 99, 100];

    /// <summary>Shows once the player is known.</summary>
    [Field] private SceneObject? loadingNode;

    /// <summary>Grows with the screen.</summary>
    [Field] private SceneObject? loadingHeart;

    [Field] private SceneObject? FeedbackBtn;

    protected override float EaseTime => 0.05f;

    protected override bool HasEnded => GameLoading.Instance.Status == ELoadingStatus.End;

    protected override float TargetProgress => GameLoading.Instance.Status switch
    {
        ELoadingStatus.None => 0,
        ELoadingStatus.DownloadAssets => 50 + 30 * Math.Clamp(GameLoading.Instance.DownloadProgress, 0, 1),
        var status => loadingProgresses[(int)status],
    };

    /// <summary>The story may open by itself: its next chapter is there, and needs no ticket any more.</summary>
    public static bool CouldReadStory(string code)
    {
        if (GameConfigManager.Instance.GetStoryData(code) is not { } story || VersionConfigUtility.NeedUpdateApp(story))
            return false;
        var player = PlayerDataManager.Instance;
        return player.GetStoryBrief(code) is not { CurChapterIndex: var chapter }
            || (GameConfigManager.Instance.GetStoryAvailableChapterLength(code) >= chapter && player.IsPayTicket(code, chapter));
    }

    /// <summary>To what the player read last.</summary>
    public void DirectEnterStory() => OrvaneSceneDirector.Instance.DirectEnterStory(UserDataManager.Instance.LastPosition ?? "", EnterStorySource.loading);

    public IEnumerator LoadLobbyScene() => OrvaneSceneDirector.Instance.crSwitchTo(ESceneType.Lobby, withLoadingView: false);

    protected override void OnCreate()
    {
        InitProgress();
        if (loadingHeart is not null)
            loadingHeart.LocalScale = new Vector2(Math.Max(1, 1080f / Screen.Width * Screen.Height / HeartNormalSizeScreenHeight));
    }

    protected override void OnStart()
    {
        StartRoutine(StartProgressUpdating());
        LoadingSize?.Object.SetActive(false);
        loadingNode?.SetActive(false);
        FeedbackBtn?.SetActive(false);
        Tweens.Call(FeedbackShowDelay, () => FeedbackBtn?.SetActive(true)).OwnedBy(this);
        StartRoutine(ShowTips());
        StartRoutine(ShowVersion());
        StartRoutine(HandOver());
    }

    protected override void OnEnable() => this.Listen<LoadingSceneProcessUpdateEvent>(OnDownload);

    private void OnDownload(LoadingSceneProcessUpdateEvent e) => ShowDownload(e.Process, e.Total);

    private IEnumerator HandOver()
    {
        // The full bar has been seen by then.
        while (!LoadingCompleted || GameLoading.Instance.Status < ELoadingStatus.End)
            yield return Wait.EndOfFrame;
        FeedbackBtn?.SetActive(false);
        var last = UserDataManager.Instance.LastPosition;
        if (string.IsNullOrEmpty(last) || last == Lobby || !CouldReadStory(last))
            yield return LoadLobbyScene();
        else
            DirectEnterStory();
        Object.Destroy();
    }
}
