using Quorvel;
using Quorvel.Config.Remote;
using Quorvel.UserData;
using static CharacterRuntimeConstants;

// What the analytics hear about the reading.
public static partial class StoryUtility
{
    private static int ReadTimes => PlayerDataManager.Instance.GetReadTimes(Director.StoryCode, Director.ChapterIndex);

    public static void TrackEventStoryChapterProgress() =>
        AnalyticsUtility.StoryChapterProgress(Director.StoryCode, GetIntimacyLeader(), Director.ChapterIndex, ReadTimes, Director.ScriptVersion);

    /// <summary>Also tells when it was the last chapter of a finished story.</summary>
    public static void TrackEventStoryChapterDone()
    {
        var (code, chapter) = (Director.StoryCode, Director.ChapterIndex);
        var total = GameConfigManager.Instance.GetTotalUpdatedChapterCount(code);
        AnalyticsUtility.StoryChapterDone(code, GetIntimacyLeader(), chapter, total, ReadTimes, Director.ScriptVersion);
        if (GameConfigManager.Instance.GetStoryData(code) is { Updating: false, Chapters: { } chapters } && chapters.Length < chapter + 1)
            AnalyticsUtility.StoryDone(code, ReadTimes < 2, total, chapter);
    }

    public static void TrackTagEvent(string? tag)
    {
        var look = Look.Of(CommandConstants.MC);
        AnalyticsUtility.StoryTag(tag ?? "", Director.StoryCode, Director.ChapterIndex, look.Face, look.Hair, look.Outfit, look.Accessories, Director.ScriptVersion);
    }

    public static void TrackTagEvent(LineTag line) => TrackTagEvent(line.Tag);

    public static void TrackEventStoryScriptTag(LineTag line) =>
        AnalyticsUtility.StoryScriptTag(Director.StoryCode, line.Tag ?? "", Director.ChapterIndex, Director.ScriptVersion);

    // What the reader chose. Amounts are money that was paid for this choice.

    public static void TrackEventStoryChoice(LineGroupChoice group, int index, double payAmount) =>
        TrackChoice(Look.Of(CommandConstants.MC), group.Tag, index + 1, payAmount, TotalCost(group.Options));

    public static void TrackEventStoryChoice(LineGroupConfirm group, int index, double payAmount) =>
        TrackChoice(Look.Of(group.CharName), group.Tag, index + 1, payAmount, 0);

    public static void TrackEventStoryChoice(LineSendImage line, double payAmount) =>
        TrackChoice(Look.Of(line.IDName), line.Tag, 1, payAmount, 0);

    public static void TrackEventStoryChoice(LineAddTweet line, double payAmount) =>
        TrackChoice(Look.Of(line._characterName), line._tag, 1, payAmount, 0);

    public static void TrackEventStoryChoice(LineGroupGenderChoice group) => TrackChoice(Look.Of(group.CharName), group.Tag, 1, 0, 0);

    public static void TrackEventStoryChoice(LineGroupAppearanceChoice group, int index, double payAmount)
    {
        var option = group.Options[index];
        var look = Look.Of(group.CharName);
        var file = option.FileName ?? "";
        var accessories = string.Join(',', option.Accessory);
        string resources;
        (look, resources) = group.LookPart switch
        {
            Face => (look with { Face = file }, $"face:{file}"),
            Hair => (look with { Hair = file }, $"hair:{file}"),
            Outfit => (look with { Outfit = file }, $"outfit:{file}"),
            Accessory => (look with { Accessories = option.Accessory }, $"acc:[{accessories}]"),
            Multi => (new Look(look.Character, option.Face ?? "", option.Hair ?? "", option.Outfit ?? "", option.Accessory),
                $"face:{option.Face},hair:{option.Hair},outfit:{option.Outfit},acc:[{accessories}]"),
            WholeBody => (look with { Face = option.Face ?? "", Hair = option.Hair ?? "", Outfit = option.Outfit ?? "" },
                $"face:{option.Face},hair:{option.Hair},outfit:{option.Outfit}"),
            Pet => (look with { Face = "", Hair = "", Outfit = "" }, ""),
            _ => (look, ""),
        };
        if (!LookPartToZoomType.ContainsKey(group.LookPart) && group.LookPart != Accessory)
            LogUtil.Error("AddStoryChoiceEventTracking Error : LookPart is " + group.LookPart);
        TrackChoice(look, group.Tag, index + 1, payAmount, TotalCost(group.Options), resources);
    }

    /// <summary>After the day's first login: how long the player read on the day before.</summary>
    public static void CheckDayReadTimeState(bool isTodayFirstLogin)
    {
        var player = PlayerDataManager.Instance;
        if (!isTodayFirstLogin)
            return;
        if (player.DailyReadDurationRecordTime is var day && day != DateTime.UnixEpoch)
            AnalyticsUtility.DayReadTime(player.DailyReadDuration, day.Year * 10000 + day.Month * 100 + day.Day);
        player.ResetDailyReadDuration();
    }

    private static int TotalCost(List<LineOption> options) => options.Where(option => option.CostType == CommandConstants.DIAMOND).Sum(option => option.CostAmount);

    private static void TrackChoice(Look look, string? choiceName, int optionID, double payAmount, int totalCost, string resources = "") =>
        AnalyticsUtility.StoryChoice(look.Character, look.Face, look.Hair, Director.StoryCode, choiceName ?? "", look.Outfit, look.Accessories,
            optionID, Director.ChapterIndex, payAmount, totalCost, Director.ScriptVersion, resources);

    private sealed record Look(string Character, string Face, string Hair, string Outfit, IReadOnlyList<string> Accessories)
    {
        public static Look Of(string character)
        {
            Director.SDM.GetCharacterBodyData(Director.SDM.GetGenderCharacterName(character), out var face, out var hair, out var outfit, out var accessories);
            return new Look(character, face, hair, outfit, accessories);
        }
    }
}
