/*
 * Turns wins, spending, adverts and tasks into events, each a fresh set of fields built on Common
 * and passed to Send. The slots are generic, so the same one means different things in different
 * events: int0 is an item in RewardGet but a count of purchases in SecretBox. Story and choice are
 * read from Director at the moment of the call; ResUseItem lets useSource decide whether they
 * apply, RewardGet asks IsInStory.
 */
using static Quorvel.Analytics.EField;

namespace Quorvel.Analytics;

// What players win and spend, and what they do for it.
public static partial class AnalyticsUtility
{
    /// <param name="useSource">Name of an <see cref="ItemUseSource"/>.</param>
    public static void ResUseItem(int itemId, int count, string useSource, string? customize_name = "") => Send(EEvent.ResUseItem, new(Common)
    {
        { int0, itemId },
        { int1, count },
        { int3, Director.ChapterIndex, IsInStory },
        { str1, useSource },
        { str3, EmptyIsDefault(useSource is "use_choice" or "use_main_chapter" or "use_story_chapter" ? Director.StoryCode : "") },
        { str4, EmptyIsDefault(useSource == "use_choice" ? Director.CurChoiceID : "") },
        { str5, MissingIsDefault(customize_name) },
    });

    /// <summary>Nothing won is nothing to report.</summary>
    /// <param name="source">Name of an <see cref="ItemSource"/>.</param>
    public static void RewardGet(string orderID, string source, int itemId, int count, int dailyLoginProcess = 0, string? customize_name = "", int progressId = 0)
    {
        // Zero and negative counts both end here, before any field is built.
        if (count < 1)
            return;
        // Outside a story, story and choice are passed as empty strings and EmptyIsDefault settles
        // what is reported, so a stale Director value can't get in.
        Send(EEvent.RewardGet, new(Common)
        {
            { str0, orderID },
            { str1, source },
            { int0, itemId },
            { int1, count },
            { int2, dailyLoginProcess },
            { int4, progressId },
            { str3, EmptyIsDefault(IsInStory ? Director.StoryCode : "") },
            { str4, EmptyIsDefault(IsInStory ? Director.CurChoiceID : "") },
            { str5, MissingIsDefault(customize_name) },
        });
    }

    public static void SecretBox(int buyTimes, int randomId, int randomNum) => Send(EEvent.SecretBox, new(Common)
    {
        { int0, buyTimes },
        { int1, randomId },
        { int2, randomNum },
    });

    /// <summary>
    /// The third value on int2 is its condition: picture 2 with piece 7 still incomplete gives int0
    /// = 2 and int1 = 7, and completeId counts only once isJigsawAllDone is true.
    /// </summary>
    public static void JigsawProgress(int jigsawPicId, int puzzleUnlockId, int completeId, bool isJigsawAllDone) => Send(EEvent.JigsawProgress, new(Common)
    {
        { int0, jigsawPicId },
        { int1, puzzleUnlockId },
        { int2, completeId, isJigsawAllDone },
    });

    public static void DayPassFree(string storyName) => Send(EEvent.DayPassFree, new(Common)
    {
        { str3, storyName },
    });

    /// <param name="schedule">How often the player has done it.</param>
    public static void TaskGet(string taskType, int taskId, int schedule) => Send(EEvent.TaskGet, new(Common)
    {
        { str6, taskType },
        { int0, taskId },
        { int1, schedule },
    });

    /// <summary>
    /// Level and advanced state come from Player when this runs, so a call made before Player is
    /// updated reports the old level.
    /// </summary>
    public static void LisenceLevelup(LisenceLevelupType type) => Send(EEvent.LisenceLevelup, new(Common)
    {
        { str0, type },
        { int0, Player.ReadingRewardIsAdvanced },
        { int1, Player.ReadingRewardLevel },
    });

    /// <summary>
    /// Goes out under the name VideoAds, not the method's own. The scheme is read from
    /// AdvertisementManager at the time of the call.
    /// </summary>
    public static void WatchAds(int times, ERewardedAdPosition position) => Send(EEvent.VideoAds, new(Common)
    {
        { str0, position },
        { int0, AdvertisementManager.AdvertisementScheme },
        { int1, times },
    });

    /// <param name="position">Where the advert was shown.</param>
    public static void AdRevenue(string position, double revenue, string? revenuePrecision) => Send(EEvent.AdRevenue, new(Common)
    {
        { str0, position },
        { double0, revenue },
        { str1, Or(revenuePrecision, "None~") },
    });

    /// <summary>An advert is about to show.</summary>
    public static void AdPlay(string position) => Send(EEvent.AdPlay, new(Common)
    {
        { str0, position },
        { int0, Player.UserTier ?? 0 },
    });
}
