using Quorvel;
using Quorvel.Scene;
using Quorvel.UserData;

/// <summary>
/// The visit to the lobby in which stories are seen. It ends on the way into a story, and a long time in the background begins a new one.
/// </summary>
public static class DiscoverSessionManager
{
    public const string NewPlayerChooseRowType = "newplayerchoose", CompleteStoryPopRowType = "complete_story_pop", ExitStoryPopRowType = "exit_story_pop";

    private const double BackgroundTimeoutSeconds = 30;

    private static bool isListening, isStoryImpressionPausedForNewPlayerRecommendation;

    /// <summary>By the counter that goes on while the machine sleeps; null while the game is in front.</summary>
    private static long? backgroundTime;

    static DiscoverSessionManager() => SimpleSingletons.Add(Reset);

    /// <summary>Empty while none is open.</summary>
    public static string CurrentSessionId { get; private set; } = "";

    public static bool CanReportStoryImpression => BaseOrvaneScene.CurrentSceneType == ESceneType.Lobby && !OrvaneSceneDirector.Instance.SceneIsLoading;

    /// <summary>Begins to follow the game's scenes, once.</summary>
    public static void Touch()
    {
        if (isListening)
            return;
        isListening = true;
        TamberEventManager.AddListener<OnSwitchSceneEvent>(OnSwitchScene);
        TamberEventManager.AddListener<ApplicationPauseEvent>(OnPause);
        TamberEventManager.AddListener<ApplicationFocusEvent>(OnFocus);
    }

    public static string StartSessionIfNeeded()
    {
        Touch();
        if (CurrentSessionId.Length == 0)
        {
            CurrentSessionId = AnalyticsData.NewId(DeviceUtil.DeviceId);
            StoryImpressionDeduplicator.Clear();
        }
        return CurrentSessionId;
    }

    public static void EndSession()
    {
        CurrentSessionId = "";
        StoryImpressionDeduplicator.Clear();
    }

    public static void OnEnterDiscover()
    {
        if (!IsNewPlayerRecommendationPending())
            ResumeStoryImpressionForNewPlayerRecommendation();
        StartSessionIfNeeded();
    }

    public static void OnEnterStory() => EndSession();

    public static bool IsNewPlayerRecommendationPending() => PlayerDataManager.Instance is { VisitedStories.Count: 0, LastStory.Length: 0 };

    /// <summary>A new player chooses first: what lies behind the choice hasn't been seen.</summary>
    public static void PauseStoryImpressionForNewPlayerRecommendation() => isStoryImpressionPausedForNewPlayerRecommendation = true;

    public static void ResumeStoryImpressionForNewPlayerRecommendation() => isStoryImpressionPausedForNewPlayerRecommendation = false;

    public static bool CanReportStoryImpressionForRowType(string rowType) => rowType is CompleteStoryPopRowType or ExitStoryPopRowType
        ? !OrvaneSceneDirector.Instance.SceneIsLoading && BaseOrvaneScene.CurrentSceneType is ESceneType.Lobby or ESceneType.Story
        : CanReportStoryImpression && (!isStoryImpressionPausedForNewPlayerRecommendation || rowType == NewPlayerChooseRowType);

    private static void OnSwitchScene(OnSwitchSceneEvent e)
    {
        if (e is { _fromType: ESceneType.Lobby, _toType: ESceneType.Story })
            OnEnterStory();
        // On the way back the lobby begins the visit itself, when its first page shows.
    }

    private static void OnPause(ApplicationPauseEvent e) => Follow(isAway: e.isPause);

    private static void OnFocus(ApplicationFocusEvent e) => Follow(isAway: !e.isFocus);

    private static void Follow(bool isAway)
    {
        var now = Platform.Current.ElapsedMilliseconds;
        if (!isAway && now - backgroundTime > BackgroundTimeoutSeconds * 1000)
        {
            EndSession();
            StartSessionIfNeeded();
        }
        backgroundTime = isAway ? now : null;
    }

    private static void Reset()
    {
        (isListening, isStoryImpressionPausedForNewPlayerRecommendation, backgroundTime) = (false, false, null);
        EndSession();
    }
}
