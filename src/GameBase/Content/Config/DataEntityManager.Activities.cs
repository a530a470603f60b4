/*
 * Holds the tables of timed events and answers lookups in them by id, picture or shop place.
 * LoadActivities fills the event lists in one pass; before it runs they are empty and lookups find
 * nothing. The levels of a reading season work otherwise: they load when asked for, one season at
 * a time, into a shared list, and CurRewardIndex remembers which season that list holds.
 * GetActivityDuration finds the event behind an avatar's item and gives its start and end, which
 * come from TransTime or, for the reading reward, from the running season.
 */
using System.Globalization;
using Quorvel.CoreUtil;

namespace Quorvel.Config;

// Events that run for a limited time. The lists hold all rows, also those that are switched off or over.
public sealed partial class DataEntityManager
{
    /// <summary>
    /// Four digits of year, then two each for month, day, hour (of 24), minute and second. Its
    /// length, 14, is also the length that TransTime checks for and cuts to.
    /// </summary>
    private const string TimeFormat = "yyyyMMddHHmmss";

    /// <summary>
    /// The load assigns a list to each of these properties and doesn't fill the present one, so
    /// read the property again after a load and don't hold on to a list.
    /// </summary>
    public List<EntityActivityTheme.Data> ActivityTheme { get; private set; } = [];
    public List<EntityActivityPiggyBank.Data> ActivityPiggyBank { get; private set; } = [];
    public List<EntityActivityReadingReward.Data> ActivityReadingReward { get; private set; } = [];
    public List<EntityActivityLimitedPack.Data> ActivityLimitedPack { get; private set; } = [];
    public List<EntityActivityLimitedProgressPack.Data> ActivityLimitedProgressPack { get; private set; } = [];
    public List<EntityActivitySignInSevenDays.Data> ActivitySignInSevenDays { get; private set; } = [];
    public List<EntityActivityKeyFree.Data> ActivityKeyFree { get; private set; } = [];
    public List<EntityActivityTask.Data> ActivityTasks { get; private set; } = [];
    public List<EntityActivityPuzzle.Data> ActivityPuzzle { get; private set; } = [];
    public List<EntityActivityReturnReward.Data> ActivityReturnReward { get; private set; } = [];
    public List<EntityActivitySecretBox.Data> ActivitySecretBox { get; private set; } = [];
    public List<EntityActivityJigsawRewards.Data> JigsawRewards { get; private set; } = [];
    public List<EntityActivityJigsawPicture.Data> JigsawPicture { get; private set; } = [];
    public List<EntityActivityJigsawPiece.Data> JigsawPiece { get; private set; } = [];
    public List<EntityActivityJigsawShop.Data> JigsawShop { get; private set; } = [];

    /// <summary>By picture, one piece for each place.</summary>
    public Dictionary<string, List<EntityActivityJigsawPiece.Data>> JigsawPieceDict { get; private set; } = [];

    /// <summary>Day 1 is the first.</summary>
    public List<EntityEventCalendarReward.Data> CalendarRewardDays { get; private set; } = [];

    /// <summary>The levels of the season last asked for.</summary>
    public List<EntityReadingReward.Data> ReadingRewards { get; } = [];

    /// <summary>0 = none yet.</summary>
    public int CurRewardIndex { get; private set; }

    /// <summary>
    /// Goes through the rows in order: the first one with the id wins, and null means that no row
    /// has it. The other lookups with Find follow the same rule.
    /// </summary>
    public EntityActivityTheme.Data? GetActivityTheme(string id) => ActivityTheme.Find(row => row.ThemeID == id);

    public EntityActivityTask.Data? GetActivityTask(int id) => ActivityTasks.Find(row => row.TaskID == id);

    public EntityActivityPiggyBank.Data? GetActivityPiggyBank(string id) => ActivityPiggyBank.Find(row => row.ActivityID == id);

    public EntityActivityLimitedPack.Data? GetActivityLimitedPack(string id) => ActivityLimitedPack.Find(row => row.ActivityID == id);

    public EntityActivitySecretBox.Data? GetActivitySecretBox(string id) => ActivitySecretBox.Find(row => row.ActivityID == id);

    public EntityActivityLimitedProgressPack.Data? GetActivityLimitedProgressPack(string id) => ActivityLimitedProgressPack.Find(row => row.ActivityID == id);

    public EntityActivitySignInSevenDays.Data? GetActivitySignInSevenDays(string id) => ActivitySignInSevenDays.Find(row => row.ActivityID == id);

    public EntityActivityKeyFree.Data? GetActivityKeyFree(string id) => ActivityKeyFree.Find(row => row.ActivityID == id);

    public EntityActivityReturnReward.Data? GetActivityReturnReward(string id) => ActivityReturnReward.Find(row => row.ActivityID == id);

    public EntityActivityJigsawRewards.Data? GetPuzzleRewards(string activityID) => JigsawRewards.Find(row => row.ActivityID == activityID);

    public EntityActivityJigsawPicture.Data? GetPuzzlePicture(string puzzleFileName) => JigsawPicture.Find(row => row.PictureFileName == puzzleFileName);

    /// <summary>Of the running season.</summary>
    public EntityActivityReadingReward.Data? GetActivityReadingReward() =>
        ActivityReadingReward.Find(static row => row.ActivityID == Upstairs.Game.ReadingSeason.Plan);

    /// <summary>
    /// A known picture gives the dictionary's own list, so sorting or changing it would show in
    /// later calls. An unknown picture gives a new empty list.
    /// </summary>
    public List<EntityActivityJigsawPiece.Data> GetPuzzlePieces(string puzzleFileName) => JigsawPieceDict.GetValueOrDefault(puzzleFileName) ?? [];

    /// <summary>Null beyond the end of the shop.</summary>
    public string? GetPuzzleShopProductID(int index) => index >= 0 && index < JigsawShop.Count ? JigsawShop[index].ProductId : null;

    /// <summary>Unix seconds of a time such as 20310501120000 in the device's time zone; 0 for what is no time.</summary>
    public long TransTime(string time)
    {
        // A wrong length is logged but doesn't end the method. Longer text goes on, and its first
        // 14 characters are read: 2031050112000099 gives the same seconds as 20310501120000.
        if (time.Length != TimeFormat.Length)
            LogUtil.Error("[TransTime] time string is illegal!");
        // The length is tested again because the cut would throw on shorter text. Digits that form
        // no real date, such as month 13, fail the parse and go on to the log below.
        if (time.Length >= TimeFormat.Length
            && DateTime.TryParseExact(time[..TimeFormat.Length], TimeFormat, CultureInfo.InvariantCulture, DateTimeStyles.None, out var date))
            return TimeUtil.GetSecondsFromEpoch(date);

        // From here on the work is only for the log. The text is cut at places 4, 6, 8, 10, 12 and
        // 14 to show how far it could be read: for 203105 the loop reads 2031 and 5, then stops at
        // the day.
        Span<int> parts = stackalloc int[6];
        var start = 0;
        for (var i = 0; i < parts.Length; i++)
        {
            var end = start + (i == 0 ? 4 : 2);
            // The end is tested first because AsSpan throws beyond the text. NumberStyles.None
            // takes bare digits, so a sign or a space in a part stops the loop.
            if (end > time.Length || !int.TryParse(time.AsSpan(start, end - start), NumberStyles.None, CultureInfo.InvariantCulture, out parts[i]))
                break;
            start = end;
        }
        LogUtil.Error("year{0} month{1} day{2} hour{3} minute{4} second{5}", parts[0], parts[1], parts[2], parts[3], parts[4], parts[5]);
        return 0;
    }

    /// <summary>The levels of the running season. The list is shared, and filled anew for another season.</summary>
    public List<EntityReadingReward.Data> LoadReadingRewards() => LoadReadingRewards(Upstairs.Game.ReadingSeason.Plan);

    /// <summary>Whether the running season gives the thing to wear: each season gives other things.</summary>
    public bool IsInReadingRewards(UserImagePart part, string name)
    {
        // Asking for the levels can load the running season's table and refill the shared list. A
        // level counts when either its basic or its upgraded reward holds the thing.
        return LoadReadingRewards().Exists(level => Has(level.BasicItemList, level.BasicItemCount) || Has(level.UpgreadeItemList, level.UpgreadeItemCount));

        // For a BonusPack the count is no amount but the id of the pack. Types and details pair up
        // by place: the second type belongs to the second detail, and what one list has beyond the
        // other is ignored. Both halves must match in the same pair, the type by the name of the
        // enum member. An unknown pack is logged by GetBonusPack and counts as no match.
        bool Has(int item, int count) =>
            item == (int)Item.BonusPack && GetBonusPack(count) is { } pack && pack.ArticleType.Zip(pack.ArticleDetail).Contains(($"{part}", name));
    }

    /// <summary>When the event runs that an avatar's item belongs to, in Unix seconds. (0, 0) when there is none.</summary>
    public (long Start, long End) GetActivityDuration(EntityUserImage.Data userImage)
    {
        var (type, id) = (userImage.ActivityType, userImage.ActivityID);
        // TryParse wants the exact case of a member's name but takes numbers as well: "5" becomes
        // KeyFree, while "9" passes here and ends in the default case below.
        if (string.IsNullOrEmpty(id) || string.IsNullOrEmpty(type) || !Enum.TryParse<ActivityType>(type, out var activity))
        {
            LogUtil.Error($"[GetActivityDuration] Activity {type} - {id} is illegal!");
            return default;
        }
        switch (activity)
        {
            case ActivityType.ReadingReward:
                // The season already has its times as numbers, so neither TransTime nor the item's
                // id is needed here.
                return (Upstairs.Game.ReadingSeason.Start, Upstairs.Game.ReadingSeason.End);
            case ActivityType.PiggyBank:
                // Each end is parsed by itself, so a start that is no time gives 0 for the start
                // alone. A missing row is logged with the name of the lookup and gives (0, 0).
                return GetActivityPiggyBank(id) is { } bank ? Between(bank.StartTime, bank.EndTime) : Missing(nameof(GetActivityPiggyBank));
            case ActivityType.LimitedPack:
                return GetActivityLimitedPack(id) is { } pack ? Between(pack.StartTime, pack.EndTime) : Missing(nameof(GetActivityLimitedPack));
            case ActivityType.SignInSevenDays:
                return GetActivitySignInSevenDays(id) is { } days ? Between(days.StartTime, days.EndTime) : Missing(nameof(GetActivitySignInSevenDays));
            case ActivityType.KeyFree:
                return GetActivityKeyFree(id) is { } week ? Between(week.StartTime, week.EndTime) : Missing(nameof(GetActivityKeyFree));
            default:
                LogUtil.Error($"[GetActivityDuration] {type} is illegal!");
                return default;
        }

        (long, long) Between(string start, string end) => (TransTime(start), TransTime(end));

        (long, long) Missing(string lookup)
        {
            LogUtil.Error($"[GetActivityDuration] {lookup} {id} is null!");
            return default;
        }
    }

    private List<EntityReadingReward.Data> LoadReadingRewards(int index)
    {
        // The season that is already loaded comes from memory. The lower bound is needed because
        // CurRewardIndex is 0 while nothing is loaded: without it, a request for 0 would pass as
        // loaded.
        if (index >= 1 && index == CurRewardIndex)
            return ReadingRewards;
        var table = ResourcesAsset.Load<EntityReadingReward>($"Config/ReadingReward/ReadingReward_Config{index}");
        // The list is emptied and refilled in place, so whoever holds it sees the new season too.
        // After a missing table it is empty, not left with the levels of the season before.
        ReadingRewards.Clear();
        ReadingRewards.AddRange(table?.DataList ?? []);
        // A missing table may come with the next download.
        CurRewardIndex = table is null ? 0 : index;
        return ReadingRewards;
    }

    /// <summary>
    /// Leaves ReadingRewards and CurRewardIndex alone: a season's levels stay in memory through a
    /// reload of these tables, until another season is asked for.
    /// </summary>
    private void LoadActivities()
    {
        CalendarRewardDays = Load<EntityEventCalendarReward>("Config/EventCalendarRewards/EventCalendarReward_M5").DataList;
        ActivityTheme = Load<EntityActivityTheme>("Config/Activities/ActivityTheme").DataList;
        ActivityPiggyBank = Load<EntityActivityPiggyBank>("Config/Activities/ActivityPiggyBank").DataList;
        ActivityReadingReward = Load<EntityActivityReadingReward>("Config/Activities/ActivityReadingReward").DataList;
        ActivityLimitedPack = Load<EntityActivityLimitedPack>("Config/Activities/ActivityLimitedPack").DataList;
        ActivitySignInSevenDays = Load<EntityActivitySignInSevenDays>("Config/Activities/ActivitySignInSevenDays").DataList;
        ActivityKeyFree = Load<EntityActivityKeyFree>("Config/Activities/ActivityKeyFree").DataList;
        ActivityPuzzle = Load<EntityActivityPuzzle>("Config/Activities/ActivityPuzzle").DataList;
        ActivityLimitedProgressPack = Load<EntityActivityLimitedProgressPack>("Config/Activities/ActivityLimitedProgressPack").DataList;
        ActivityTasks = Load<EntityActivityTask>("Config/Activities/ActivityTask").DataList;
        ActivityReturnReward = Load<EntityActivityReturnReward>("Config/Activities/ActivityReturnReward").DataList;
        ActivitySecretBox = Load<EntityActivitySecretBox>("Config/Activities/ActivitySecretBox").DataList;
        JigsawRewards = Load<EntityActivityJigsawRewards>("Config/JigsawPuzzle/JigsawRewards").DataList;
        JigsawPicture = Load<EntityActivityJigsawPicture>("Config/JigsawPuzzle/JigsawPicture").DataList;
        JigsawPiece = Load<EntityActivityJigsawPiece>("Config/JigsawPuzzle/JigsawPiece").DataList;
        JigsawShop = Load<EntityActivityJigsawShop>("Config/JigsawPuzzle/JigsawShop").DataList;
        // Must come after JigsawPiece, from which it is built. When two rows share picture and
        // place, the first is kept: (a, 1), (a, 1), (b, 1) give one piece for a and one for b,
        // while JigsawPiece still holds all three. Pieces stay in the order of the table and are
        // not sorted by place.
        JigsawPieceDict = JigsawPiece.DistinctBy(static row => (row.PictureFileName, row.PositionIndex))
            .GroupBy(static row => row.PictureFileName).ToDictionary(static pieces => pieces.Key, static pieces => pieces.ToList());
    }
}
