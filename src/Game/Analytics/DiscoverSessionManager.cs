/*
 * Keeps one session id for a player's time among the stories, together with the set of impressions
 * already reported. StartSessionIfNeeded opens a session on demand; a switch from lobby to story
 * empties the id, and a return after a long absence replaces it. The set is cleared at each of
 * these changes. Scene, pause and focus events are heard only after Touch, which
 * StartSessionIfNeeded calls itself.
 */
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.Scene;
using Quorvel.UserData;

/// <summary>
/// The visit to the lobby in which stories are seen. It ends on the way into a story, and a long time in the background begins a new one.
/// </summary>
public static class DiscoverSessionManager
{
    private const double LongestPauseSeconds = 30;

    private static bool isListening, waitsForNewPlayer;
    private static double leftAt = -1;

    /// <summary>Empty while none is open.</summary>
    public static string CurrentSessionId { get; private set; } = "";

    private static bool IsNewPlayer =>
        PlayerDataManager.Instance is { VisitedStories.Count: 0, LastStory.Length: 0 };

    /// <summary>Begins to follow the game's scenes, once.</summary>
    public static void Touch()
    {
        // A second subscription would handle each event twice.
        if (isListening)
            return;
        isListening = true;
        TamberEventManager.AddListener<OnSwitchSceneEvent>(OnSwitchScene);
        TamberEventManager.AddListener<ApplicationPauseEvent>(OnPause);
        TamberEventManager.AddListener<ApplicationFocusEvent>(OnFocus);
        SimpleSingletons.Add(Reset);
    }

    public static string StartSessionIfNeeded()
    {
        Touch();
        if (CurrentSessionId.Length == 0)
            Begin();
        return CurrentSessionId;
    }

    public static void OnEnterDiscover()
    {
        // For a new player a pause that was set stays; for others it is lifted here.
        if (!IsNewPlayer)
            ResumeStoryImpressionForNewPlayerRecommendation();
        StartSessionIfNeeded();
    }

    /// <summary>A new player chooses first: what lies behind the choice hasn't been seen.</summary>
    public static void PauseStoryImpressionForNewPlayerRecommendation() => waitsForNewPlayer = true;

    public static void ResumeStoryImpressionForNewPlayerRecommendation() => waitsForNewPlayer = false;

    public static bool CanReportStoryImpressionForRowType(string rowType)
    {
        if (OrvaneSceneDirector.Instance.SceneIsLoading)
            return false;
        var scene = BaseOrvaneScene.CurrentSceneType;
        // The two pop rows also count inside a story and ignore the pause. Other rows need the
        // lobby, and while waitsForNewPlayer is set only newplayerchoose passes.
        return rowType is "complete_story_pop" or "exit_story_pop"
            ? scene is ESceneType.Lobby or ESceneType.Story
            : scene == ESceneType.Lobby && (!waitsForNewPlayer || rowType == "newplayerchoose");
    }

    private static void Begin()
    {
        CurrentSessionId = $"{DeviceUtil.FixedDeviceId}.{Guid.NewGuid()}";
        StoryImpressionDeduplicator.Clear();
    }

    private static void OnSwitchScene(OnSwitchSceneEvent e)
    {
        // Other switches, such as story to lobby, keep the id.
        if (e._fromType != ESceneType.Lobby || e._toType != ESceneType.Story)
            return;
        CurrentSessionId = "";
        StoryImpressionDeduplicator.Clear();
    }

    private static void OnPause(ApplicationPauseEvent e) => Leave(e.isPause);

    private static void OnFocus(ApplicationFocusEvent e) => Leave(!e.isFocus);

    private static void Leave(bool isAway)
    {
        if (isAway)
        {
            // Pause and loss of focus may both tell of one absence: the first sets the time, later
            // ones leave it.
            if (leftAt < 0)
                leftAt = Time.RealNow;
            return;
        }
        // Away at 100 and back at 130 is exactly 30 and keeps the session; back at 131 begins a
        // new one. With none open, nothing begins.
        if (leftAt >= 0 && Time.RealNow - leftAt > LongestPauseSeconds && CurrentSessionId.Length > 0)
            Begin();
        // -1 means present, so a second event of the same return finds nothing to measure.
        leftAt = -1;
    }

    private static void Reset()
    {
        (isListening, waitsForNewPlayer, leftAt, CurrentSessionId) = (false, false, -1, "");
        StoryImpressionDeduplicator.Clear();
    }
}

/// <summary>Which stories have been seen where in the open session.</summary>
public static class StoryImpressionDeduplicator
{
    /// <summary>
    /// The whole tuple is compared: the same story in slot 0 and then in slot 1 counts as two
    /// impressions.
    /// </summary>
    private static readonly HashSet<(string, EnterStorySource, string, string, string, int)> reported = [];

    /// <summary>True the first time.</summary>
    public static bool TryMarkReported(string sessionId, EnterStorySource source, string rowType, string rowSubtype, string storyCode, int slotIndex) =>
        reported.Add((sessionId, source, rowType, rowSubtype, storyCode, slotIndex));

    public static void Clear() => reported.Clear();
}
