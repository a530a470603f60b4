using Quorvel.Config.Remote;
using Quorvel.CoreUtil;

namespace Quorvel.UserData;

// Stories that are open without tickets for a while.
public sealed partial class PlayerDataManager
{
    private const int OftenDrawn = 3;
    private const float SecondsPerHour = 3600;

    /// <summary>Seconds.</summary>
    public int DayPassCardDuration => (int)(DataEntityManager.Instance.GetKVFloat("DayPassCardDuration") * SecondsPerHour);

    /// <summary>By story code, also those that have run out.</summary>
    public Dictionary<string, DayPassInfo> DayPasses => Payments.DayPasses;

    public bool IsInDayPass(string? storyCode) =>
        !string.IsNullOrEmpty(storyCode) && playerModel?.PaymentModule.DayPasses.GetValueOrDefault(storyCode) is { } pass
        && TimeUtil.Timestamp < pass.StartTime + pass.Duration;

    /// <summary>A day pass or an activity opens the story without tickets.</summary>
    public bool IsDonotNeedKey(string storyCode) =>
        !string.IsNullOrEmpty(storyCode) && (IsInDayPass(storyCode) || ActivitiesManager.Instance.IsInKeyFreeActivity(storyCode));

    /// <summary>Who opens the chapter now pays for it.</summary>
    public bool CostsTicket(string storyCode, int index) => !IsPayTicket(storyCode, index) && !IsDonotNeedKey(storyCode);

    /// <summary>Seconds that the pass still runs: below 0 once it has run out, 0 without one.</summary>
    public long GetFinishTime(string storyCode) =>
        DayPasses.GetValueOrDefault(storyCode) is { } pass ? pass.StartTime + pass.Duration - TimeUtil.Timestamp : 0;

    public bool HasFreeDayPassCard() => GetFreeDayPassCardStory() is not null;

    /// <summary>Whose free pass runs; null for none. The story may have been withdrawn since.</summary>
    public string? GetFreeDayPassCardStory() =>
        DayPasses.FirstOrDefault(pass => pass.Value.IsFree && IsInDayPass(pass.Key) && GameConfigManager.Instance.GetStoryData(pass.Key) is not null).Key;

    /// <summary>False while that story's pass runs.</summary>
    public bool AddFreeDayPassCard(string storyCode) => AddDayPass(storyCode, isFree: true);

    /// <summary>One that was paid for. A pass that runs already runs longer.</summary>
    public bool AddDayPassCard(string storyCode)
    {
        if (!IsInDayPass(storyCode))
            return AddDayPass(storyCode, isFree: false);
        Change(() =>
        {
            DayPasses[storyCode].Duration += DayPassCardDuration;
            DayPasses[storyCode].IsFree = false;
        });
        return true;
    }

    /// <summary>From now on it runs as long as a new one.</summary>
    public void RestartDayPass(string storyCode) => Change(() => DayPasses[storyCode].StartTime = TimeUtil.Timestamp);

    public void ClearAllDayPassCard() => Change(DayPasses.Clear);

    /// <summary>Of the latest free pass.</summary>
    public string? GetDayPassLastStoryCode() => Payments.DayPassLastStoryCode;

    public void UpdateDayPassLastStoryCode(string storyCode) => Change(() => Payments.DayPassLastStoryCode = storyCode);

    public void UpdateDayPassStorySelectedTimes(string storyCode) => Change(() =>
        Payments.DayPassStorySelectedTimes[storyCode] = Payments.DayPassStorySelectedTimes.GetValueOrDefault(storyCode) + 1);

    /// <summary>Stories that were drawn often enough.</summary>
    public List<string> GetAllMaxShowTimesDayPassStory() =>
        [.. Payments.DayPassStorySelectedTimes.Where(static story => story.Value >= OftenDrawn).Select(static story => story.Key)];

    private bool AddDayPass(string storyCode, bool isFree)
    {
        if (IsInDayPass(storyCode))
        {
            LogUtil.Error(storyCode + " already in DayPass BUT want to add a free DayPass card!");
            return false;
        }
        Change(() => DayPasses[storyCode] = new DayPassInfo { Code = storyCode, StartTime = TimeUtil.Timestamp, Duration = DayPassCardDuration, IsFree = isFree });
        return true;
    }
}
