/*
 * Holds what the event and profile methods share: the common fields, the way out to
 * AnalyticsHelper and the helpers that replace missing texts. Reading Common refreshes CommonDict
 * from AnalyticsData and the player and returns that same dictionary, which the event methods use
 * as the base of their fields. The static constructor fills in the defaults and registers
 * ForgetCommon with SimpleSingletons, so that the values can be reset. The dictionary is shared
 * and has no lock, so calls must stay on one thread.
 */
using System.Globalization;
using Quorvel.Config.Remote;
using Quorvel.Scene;
using Quorvel.UserData;
using static Quorvel.Analytics.EField;

namespace Quorvel.Analytics;

/// <summary>
/// The catalogue of all that the game reports: an operation for each event, a line for each of its fields. The other parts of this class stand
/// beside this file, one for each subject. Main thread.
/// </summary>
public static partial class AnalyticsUtility
{
    private const string DefaultString = "Default", NoError = "No Error", LogTag = "[AnalyticsUtility]";
    private const int DefaultInt = 0;
    private const double DefaultDouble = 0;
    /// <summary>
    /// A double, so that dividing cents keeps the fraction: 499 gives 4.99, not 4.
    /// </summary>
    private const double CentsPerUnit = 100;

    /// <summary>
    /// One instance lives on between events, which is how older values survive a refresh. Common
    /// hands out this instance, so writing to it changes what later events start from.
    /// </summary>
    private static readonly Dictionary<EField, object?> CommonDict = [];

    /// <summary>
    /// Runs before the first use of the class, so the defaults are in place before any refresh.
    /// </summary>
    static AnalyticsUtility()
    {
        ForgetCommon();
        SimpleSingletons.Add(ForgetCommon);
    }

    /// <summary>
    /// Looked up on each use and not stored, so a replaced instance is picked up at once.
    /// </summary>
    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static StoryDirector Director => StoryDirector.Instance;

    private static bool IsInStory => BaseOrvaneScene.CurrentSceneType == ESceneType.Story;

    /// <summary>What every event carries, as it is now. What isn't known any more stays as it was.</summary>
    private static Dictionary<EField, object?> Common
    {
        get
        {
            RefreshCommonDict();
            return CommonDict;
        }
    }

    public static void RefreshCommonDict()
    {
        CommonDict[channel] = AnalyticsData.Channel;
        CommonDict[mode] = AnalyticsData.Mode;
        CommonDict[res_version] = AnalyticsData.ResVersion;
        CommonDict[SessionID] = AnalyticsData.SessionID;
        // ForgetCommon sets no default for this key, so it is absent until the first story session
        // is known.
        if (!string.IsNullOrEmpty(AnalyticsData.StorySessionID))
            CommonDict[StorySessionID] = AnalyticsData.StorySessionID;
        // Without a valid player the counters keep their last values, or 0 after a reset.
        // pay_diamond, free_diamond and vipstate have no default and are absent until a valid
        // player has been seen.
        if (Player.IsValid())
        {
            CommonDict[readbooks] = Player.VisitedStories.Count;
            CommonDict[chapter] = Player.TotalCompleteChapterCount();
            CommonDict[unicoin] = Player.Coin;
            CommonDict[diamond] = Player.Diamond;
            CommonDict[ticket] = Player.Ticket;
            CommonDict[totallogindays] = Player.TotalLoginDays;
            CommonDict[payamount] = Player.TotalPayAmount / CentsPerUnit;
            CommonDict[pay_diamond] = Player.PayDiamond;
            CommonDict[free_diamond] = Player.FreeDiamond;
            CommonDict[vipstate] = Player.IsInSubscription ? 1 : 0;
        }
        CommonDict[language] = AnalyticsData.ChosenLanguage.ToString();
    }

    /// <summary>Name of the language in which a chapter is read.</summary>
    public static string GetStoryChapterReadLanguageForAnalytics(string? storyCode, int chapterIndex)
    {
        if (!string.IsNullOrEmpty(storyCode))
        {
            var stories = GameConfigManager.Instance;
            // An index of 0 or below is read as chapter 1 if the story has at least one chapter: 0
            // becomes 1 in a story of ten, but stays 0 in a story with none.
            var index = chapterIndex <= 0 && stories.GetStoryAvailableChapterLength(storyCode) >= 1 ? 1 : chapterIndex;
            // The player's language counts only if this chapter supports it; otherwise the default
            // language below is reported.
            if (stories.IsStorySupportCurLanguage(storyCode, index))
                return DataEntityManager.Instance.LanguageCode.ToString();
        }
        return FontSetting.Current._defaultLanguageCode.ToString();
    }

    /// <summary>
    /// Null and the zero DateTime both give "Default". A time of unspecified kind is taken as local
    /// by ToUniversalTime and shifted, so pass UTC times marked as such. Milliseconds always have
    /// three digits, as in 02:03:04.500.
    /// </summary>
    public static string FormatUtcSensors(DateTime? time) => time is { Ticks: > 0 } known
        ? known.ToUniversalTime().ToString("yyyy-MM-dd HH:mm:ss.fff", CultureInfo.InvariantCulture)
        : DefaultString;

    /// <summary>
    /// The texts aren't escaped, so one that contains a semicolon would read as two. An empty list
    /// gives an empty text.
    /// </summary>
    public static string GetAccessoriesString(IEnumerable<string> texts) => string.Join(';', texts);

    private static void Send(EEvent name, EventFields fields) => AnalyticsHelper.TrackEvent(name, fields);

    /// <summary>
    /// Clearing first also drops keys that have no default, such as the session ids, so nothing of
    /// the earlier player remains.
    /// </summary>
    private static void ForgetCommon()
    {
        CommonDict.Clear();
        foreach (var field in (EField[])[channel, mode, res_version])
            CommonDict[field] = DefaultString;
        foreach (var field in (EField[])[readbooks, chapter, unicoin, diamond, ticket, totallogindays])
            CommonDict[field] = DefaultInt;
        CommonDict[payamount] = DefaultDouble;
    }

    /// <summary>An absent text stays absent.</summary>
    private static string? EmptyIsDefault(string? text) => text?.Length == 0 ? DefaultString : text;

    /// <summary>
    /// Unlike EmptyIsDefault, this also replaces null.
    /// </summary>
    private static string MissingIsDefault(string? text) => Or(text, DefaultString);

    private static string Or(string? text, string otherwise) => string.IsNullOrEmpty(text) ? otherwise : text;

    private static string ReadingLanguage(string? storyCode, int chapterIndex) => GetStoryChapterReadLanguageForAnalytics(storyCode, chapterIndex);

    /// <param name="otherwise">Nothing is known of the story yet.</param>
    private static int CurrentChapter(string storyCode, int otherwise) => Player.GetStoryBrief(storyCode)?.CurChapterIndex ?? otherwise;
}
