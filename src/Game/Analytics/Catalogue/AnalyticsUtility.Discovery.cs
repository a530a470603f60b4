using static Quorvel.Analytics.EField;

namespace Quorvel.Analytics;

// How players find their stories.
public static partial class AnalyticsUtility
{
    /// <summary>A story's tile was really seen.</summary>
    public static void StoryImpression(string storyCode, EnterStorySource source, StoryEnterAnalyticsContext? context) =>
        Send(EEvent.StoryImpression, ApplyStoryFields(new(Common), storyCode, CurrentChapter(storyCode, otherwise: 0), source, context, includeFirstRead: false));

    /// <summary>A story's own page opens.</summary>
    public static void ClickStory(string storyCode, int chapterIndex, EnterStorySource source, StoryEnterAnalyticsContext? context) =>
        Send(EEvent.ClickStory, ApplyStoryFields(new(Common), storyCode, chapterIndex, source, context, includeFirstRead: true));

    /// <summary>The reader goes from the story's own page into the story.</summary>
    public static void ClickStoryDetail(string storyCode, int chapterIndex, EnterStorySource source, StoryEnterAnalyticsContext? context) =>
        Send(EEvent.ClickStoryDetail, ApplyStoryFields(new(Common), storyCode, chapterIndex, source, context, includeFirstRead: true));

    /// <summary>The reader has come into the story.</summary>
    public static void ChooseStory(string storyCode, int chapterIndex, EnterStorySource source) =>
        Send(EEvent.ChooseStory, ApplyStoryFields(new(Common), storyCode, chapterIndex, source, Director.EnterStoryAnalyticsContext, includeFirstRead: true));

    /// <summary>The lobby opens with a choice for a new player.</summary>
    public static void NewPlayerChoose() => Send(EEvent.NewPlayerChoose, new(Common)
    {
        { int0, LoginTimeManager.IsFirstLogin },
        { str7, DefaultString },
    });

    /// <param name="storyCode">Empty when the player took none.</param>
    public static void ClickNewPlayerChoose(string storyCode) => Send(EEvent.ClickNewPlayerChoose, new(Common)
    {
        { int0, LoginTimeManager.IsFirstLogin },
        { str3, storyCode },
        { str7, ReadingLanguage(storyCode, CurrentChapter(storyCode, otherwise: 1)) },
    });

    public static void NewPlayerTag(IEnumerable<string> tags) => Send(EEvent.NewPlayerTag, new(Common)
    {
        { str0, string.Join(';', tags) },
    });

    /// <param name="recommendStory">The story that the player took, else null.</param>
    /// <param name="mainCount">How many of the recommended stories are on screen.</param>
    public static void Recommend(string triggerStory, string? recommendStory, int recommendType, IReadOnlyList<string> recommends, int mainCount) =>
        Send(EEvent.Recommend, new(Common)
        {
            { str3, triggerStory },
            { str4, recommendStory, !string.IsNullOrEmpty(recommendStory) },
            { int0, recommendType },
            { str6, string.Join(';', recommends) },
            { str5, string.Join(';', recommends.Take(mainCount)) },
        });

    /// <param name="includeFirstRead">Tells also whether the chapter is new to the reader.</param>
    private static EventFields ApplyStoryFields(EventFields map, string storyCode, int chapterIndex,
        EnterStorySource source, StoryEnterAnalyticsContext? context, bool includeFirstRead)
    {
        var place = Player.GetVisitedStoryIndex(storyCode);
        map.Add(str0, source);
        map.Add(str3, storyCode);
        map.Add(int0, place);
        map.Add(int7, place == -1);
        map.Add(int1, includeFirstRead && Player.GetReadTimes(storyCode, chapterIndex) == 0 ? 1 : 0, includeFirstRead);
        map.Add(int3, chapterIndex);
        map.Add(str7, ReadingLanguage(storyCode, chapterIndex));
        ApplyStoryEnterAnalyticsContext(map, context ?? StoryEnterAnalyticsContext.Empty);
        return map;
    }

    private static void ApplyStoryEnterAnalyticsContext(EventFields map, StoryEnterAnalyticsContext context)
    {
        map.Add(int2, context.SlotIndex);
        map.Add(int4, context.RowIndex);
        map.Add(str4, string.IsNullOrEmpty(context.SessionId) ? DiscoverSessionManager.StartSessionIfNeeded() : context.SessionId);
        map.Add(str1, context.RowType, context.HasRowContext);
        map.Add(str2, context.RowSubtype, context.HasRowContext && !string.IsNullOrEmpty(context.RowSubtype));
    }
}
