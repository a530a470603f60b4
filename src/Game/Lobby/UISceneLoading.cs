using System.Numerics;
using Quorvel;
using Quorvel.Config;
using Quorvel.Loading;
using Quorvel.Scene;
using Quorvel.UI;

/// <summary>Covers the way into a story: its poster, and how far it is.</summary>
public sealed class UISceneLoading : LoadingBarScreen
{
    private const float TopBarDelay = 5;

    private static readonly int[] loadingProgresses = [5, 10, 15, 20, 40, 95, 100];

    [Field] private SceneObject? posterRoot;
    [Field] private SceneObject? loadingItems;
    [Field] private SceneObject? TopBar;

    protected override float EaseTime => 0.3f;

    protected override bool HasEnded => StoryLoading.Instance.Status == EStoryLoadingStatus.End;

    protected override float TargetProgress => StoryLoading.Instance.Status switch
    {
        EStoryLoadingStatus.None => 0,
        EStoryLoadingStatus.Download => 40 + 55 * Math.Clamp(StoryLoading.Instance.DownloadProgress, 0, 1),
        var status => loadingProgresses[(int)status],
    };

    /// <summary>Above everything, the views of the scene that goes or comes included.</summary>
    public void SetOverlay()
    {
        var canvas = Object.GetOrAdd<Canvas>();
        canvas.OverrideSorting = true;
        canvas.SortingLayer = "Top Layer";
        canvas.Order = 100;
    }

    public void SetDefault() => Get<Canvas>()?.Destroy();

    public void ShowLoadingItems() => loadingItems?.SetActive(true);

    public void OnHomeBtn()
    {
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_BtnConfirm");
        AnalyticsData.ResetStorySession();
        StoryLoading.Instance.Stop();
        OrvaneSceneDirector.Instance.ForceSwitchTo(ESceneType.Lobby);
    }

    protected override void OnStart()
    {
        ShowPoster(OrvaneSceneDirector.Instance.SceneLoadingStoryCode);
        OrvaneSceneDirector.Instance.SceneLoadingStoryCode = "";
        InitProgress();
        StartRoutine(StartProgressUpdating());
        StartRoutine(ShowTips());
        LoadingSize?.Object.SetActive(false);
        TamberEventManager.Raise(new OnSceneLoadingEvent());
        TopBar?.SetActive(false);
        Tweens.Call(TopBarDelay, () => TopBar?.SetActive(true)).OwnedBy(this);
    }

    protected override void OnEnable() => TamberEventManager.AddListener<SceneLoadingProcessUpdateEvent>(OnDownload);

    protected override void OnDisable() => TamberEventManager.RemoveListener<SceneLoadingProcessUpdateEvent>(OnDownload);

    private void OnDownload(SceneLoadingProcessUpdateEvent e) => ShowDownload(e.Process, e.Total);

    private void ShowPoster(string storyCode)
    {
        if (storyCode.Length == 0 || posterRoot is null)
            return;
        var poster = ResourcesAssetHelper.Instantiate("Cards/Poster/" + storyCode, posterRoot);
        poster?.GetOrAdd<UIPosterAdapt>();
    }
}
