using System.Collections;
using System.Numerics;
using Quorvel;
using Quorvel.Assets;
using Quorvel.CoreUtil;
using Quorvel.Loading;
using Quorvel.Scene;
using Quorvel.UI;

/// <summary>Covers the way into a story: its poster, and how far it is.</summary>
public sealed class UISceneLoading : LoadingBarScreen
{
    private const float TopBarDelay = 5;
    private const float PosterCheckSeconds = 0.2f;

    private static readonly int[] loadingProgresses = [5, 10, 15, 20, 40, 95, 100];

    [Field] private SceneObject? posterRoot;
    [Field] private SceneObject? loadingItems;
    [Field] private SceneObject? TopBar;

    /// <summary>Over what the device's edge hides.</summary>
    [Field] private SceneObject? bottom;

    [Field] private SceneObject? BG;

    /// <summary>The story's card, until its poster is here.</summary>
    [Field] private Image? blurPost;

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
        AurivoxAudioManager.Instance.PlayClick();
        AnalyticsData.ResetStorySession();
        StoryLoading.Instance.Stop();
        OrvaneSceneDirector.Instance.ForceSwitchTo(ESceneType.Lobby);
    }

    protected override void OnStart()
    {
        FitScreen();
        if (OrvaneSceneDirector.Instance.SceneLoadingStoryCode is { Length: > 0 } code)
            StartRoutine(LoadPoster(code));
        OrvaneSceneDirector.Instance.SceneLoadingStoryCode = "";
        InitProgress();
        StartRoutine(StartProgressUpdating());
        StartRoutine(ShowTips());
        LoadingSize?.Object.SetActive(false);
        TamberEventManager.Raise(new OnSceneLoadingEvent());
        TopBar?.SetActive(false);
        Tweens.Call(TopBarDelay, () => TopBar?.SetActive(true)).OwnedBy(this);
    }

    protected override void OnEnable()
    {
        this.Listen<SceneLoadingProcessUpdateEvent>(OnDownload);
        this.Listen<StoryIsMadeEvent>(OnStoryIsMade);
    }

    private void OnDownload(SceneLoadingProcessUpdateEvent e) => ShowDownload(e.Process, e.Total);

    private void OnStoryIsMade(StoryIsMadeEvent e)
    {
        if (LoadingSize is null)
            return;
        LoadingSize.text = e.IsReady ? "LOADING_SIZE" : "LOADING_NEW_STORY";
        LoadingSize.Object.SetActive(!e.IsReady);
    }

    private void FitScreen()
    {
        if (bottom is not null && UIChiefDirector.Instance is { } director)
            bottom.Box.Height = director.overlay.BottomCutout.Height;
        if (BG is null)
            return;
        var (width, height) = (BG.Box.Width, BG.Box.Height);
        if (ScreenUtil.StdHWRatio < height / width)
            BG.Box.Width = (height + 10) / ScreenUtil.StdHWRatio;
        else if (ScreenUtil.StdHWRatio > height / width)
            BG.Box.Height = (width + 10) * ScreenUtil.StdHWRatio;
    }

    /// <summary>At once where it is on this device; otherwise the story's loading fetches it meanwhile.</summary>
    private IEnumerator LoadPoster(string storyCode)
    {
        SceneObject? poster;
        while (!ResourcesWrapper.TryLoadStoryPoster(storyCode, out poster))
        {
            if (blurPost is { Sprite: null })
                ShowBlurPoster(storyCode);
            yield return Wait.Seconds(PosterCheckSeconds);
        }
        poster.Instantiate(posterRoot).GetOrAdd<UIPosterAdapt>();
        blurPost?.Object.SetActive(false);
    }

    private void ShowBlurPoster(string storyCode)
    {
        if (ResourcesWrapper.LoadStoryBlurCards(storyCode) is not { } card || UIChiefDirector.Instance is not { } director)
            return;
        blurPost!.Sprite = card;
        blurPost.Object.SetActive(true);
        blurPost.Box.AnchoredPosition = blurPost.Box.AnchoredPosition with { Y = -director.overlay.SafeRoot.Box.AnchoredPosition.Y };
        blurPost.Object.LocalScale = new Vector2((director.overlay.Root.Box.Height + 10) / blurPost.Box.Height);
    }
}
