using System.Numerics;

namespace Quorvel.UI;

/// <summary>Reports once in a visit that a story was really seen: at least half of its tile, on the screen and inside all that clips it.</summary>
public sealed class UIStoryImpressionReporter : Component
{
    public const float ImpressionThreshold = 0.5f;

    private static readonly Vector2[] worldCorners = new Vector2[4];

    private readonly List<AncestorClipCacheEntry> ancestorClipCache = [];
    private string storyCode = "", reportedSessionId = "";
    private StoryEnterAnalyticsContext analyticsContext = StoryEnterAnalyticsContext.Empty;
    private EnterStorySource enterSource = EnterStorySource.lobby_poster;
    private bool isChecking, usesDynamicSession;

    /// <summary>On a page that stands still one look is enough.</summary>
    private bool hasLooked;

    /// <summary>In which it came up: it has its place from the next one on.</summary>
    private int firstFrame;

    /// <summary>With the session of the last report.</summary>
    public StoryEnterAnalyticsContext AnalyticsContext => analyticsContext;

    public static void InitReporter(SceneObject? target, string code, StoryEnterAnalyticsContext? context, EnterStorySource source) =>
        target?.GetOrAdd<UIStoryImpressionReporter>().Init(code, context, source);

    public static StoryEnterAnalyticsContext GetContextOrFallback(SceneObject? host, StoryEnterAnalyticsContext fallback) =>
        host?.Get<UIStoryImpressionReporter>()?.AnalyticsContext ?? fallback;

    public static bool IsVisibleEnough(UIRect? target) => target.Alive() && target.Object.ActiveInHierarchy && GetVisibleRatio(target) >= ImpressionThreshold;

    public static float GetVisibleRatio(UIRect? target) => GetVisibleRatio(target, null);

    public static Rect GetScreenRect(UIRect? target)
    {
        if (!target.Alive())
            return default;
        target.GetWorldCorners(worldCorners);
        var (min, max) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var corner in worldCorners)
        {
            var point = Canvas.WorldToScreen(target.Object, corner);
            (min, max) = (Vector2.Min(min, point), Vector2.Max(max, point));
        }
        return new Rect(min.X, min.Y, max.X - min.X, max.Y - min.Y);
    }

    public static Rect GetIntersection(Rect a, Rect b)
    {
        var (min, max) = (Vector2.Max(a.Min, b.Min), Vector2.Min(a.Max, b.Max));
        return min.X >= max.X || min.Y >= max.Y ? default : new Rect(min.X, min.Y, max.X - min.X, max.Y - min.Y);
    }

    public void Init(string code, StoryEnterAnalyticsContext? context, EnterStorySource source)
    {
        (storyCode, analyticsContext, enterSource) = (code, context ?? StoryEnterAnalyticsContext.Empty, source);
        usesDynamicSession = analyticsContext.SessionId.Length == 0;
        reportedSessionId = "";
        RebuildAncestorClipCache();
        RefreshCheckingState();
    }

    public void RefreshRowIndex(int rowIndex) => analyticsContext = analyticsContext with { RowIndex = rowIndex };

    public bool IsVisibleEnoughCached() => Object.ActiveInHierarchy && GetVisibleRatio(Get<UIRect>(), ancestorClipCache) >= ImpressionThreshold;

    protected override void OnEnable()
    {
        firstFrame = Time.FrameCount;
        RefreshCheckingState();
    }

    protected override void OnDisable() => isChecking = false;

    protected override void OnParentChanged() => RebuildAncestorClipCache();

    protected override void OnLateUpdate()
    {
        RefreshCheckingState();
        if (!isChecking || Time.FrameCount == firstFrame || !DiscoverSessionManager.CanReportStoryImpressionForRowType(analyticsContext.RowType))
        {
            hasLooked = false;
            return;
        }
        if (hasLooked && Redraw.IsStill)
            return;
        hasLooked = true;
        if (!IsVisibleEnoughCached())
            return;
        var session = analyticsContext.SessionId.Length > 0 ? analyticsContext.SessionId : DiscoverSessionManager.StartSessionIfNeeded();
        analyticsContext = analyticsContext with { SessionId = session };
        var isNew = StoryImpressionDeduplicator.TryMarkReported(
            session, enterSource, analyticsContext.RowType, analyticsContext.RowSubtype, storyCode, analyticsContext.SlotIndex);
        reportedSessionId = session;
        isChecking = false;
        if (isNew)
            AnalyticsUtility.StoryImpression(storyCode, enterSource, analyticsContext);
    }

    private static float GetVisibleRatio(UIRect? target, List<AncestorClipCacheEntry>? cache)
    {
        var whole = GetScreenRect(target);
        if (whole.Width <= 0 || whole.Height <= 0)
            return 0;
        var visible = ApplyAncestorClipRects(target!, GetIntersection(whole, new Rect(0, 0, Screen.Width, Screen.Height)), cache);
        return visible.Width * visible.Height / (whole.Width * whole.Height);
    }

    private static Rect ApplyAncestorClipRects(UIRect target, Rect visibleRect, List<AncestorClipCacheEntry>? cache)
    {
        if (cache is not null)
        {
            foreach (var entry in cache)
            {
                if (visibleRect.Width <= 0 || visibleRect.Height <= 0)
                    break;
                visibleRect = entry.Clip(visibleRect);
            }
            return visibleRect;
        }
        for (var at = target.Object.Parent; at is not null && visibleRect.Width > 0 && visibleRect.Height > 0; at = at.Parent)
            visibleRect = at.ActiveInHierarchy ? AncestorClipCacheEntry.Of(at).Clip(visibleRect) : default;
        return visibleRect;
    }

    private void RebuildAncestorClipCache()
    {
        ancestorClipCache.Clear();
        for (var at = Object.Parent; at is not null; at = at.Parent)
            if (AncestorClipCacheEntry.Of(at) is { IsEmpty: false } entry)
                ancestorClipCache.Add(entry);
    }

    private void RefreshCheckingState()
    {
        isChecking = storyCode.Length > 0 && Get<UIRect>() is not null
            && (reportedSessionId.Length == 0 || (usesDynamicSession && reportedSessionId != DiscoverSessionManager.CurrentSessionId));
        if (isChecking && usesDynamicSession && analyticsContext.SessionId.Length > 0 && analyticsContext.SessionId != DiscoverSessionManager.CurrentSessionId)
            analyticsContext = analyticsContext with { SessionId = "" };
    }

    /// <summary>Something above a tile that may hide parts of it.</summary>
    private readonly record struct AncestorClipCacheEntry(UIRect? RectTransform, RectMask? RectMask, ShapeMask? Mask, ScrollView? ScrollRect)
    {
        public bool IsEmpty => RectMask is null && Mask is null && ScrollRect is null;

        public static AncestorClipCacheEntry Of(SceneObject at) => new(at.Get<UIRect>(), at.Get<RectMask>(), at.Get<ShapeMask>(), at.Get<ScrollView>());

        public Rect Clip(Rect visible)
        {
            if (RectMask is { ActiveAndEnabled: true } || Mask is { ActiveAndEnabled: true })
                visible = GetIntersection(visible, GetScreenRect(RectTransform));
            return ScrollRect is { ActiveAndEnabled: true } scroll ? GetIntersection(visible, GetScreenRect(scroll.Viewport)) : visible;
        }
    }
}
