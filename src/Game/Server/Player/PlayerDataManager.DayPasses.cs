using Quorvel.CoreUtil;

namespace Quorvel.UserData;

// Stories that are open without tickets for a while.
public sealed partial class PlayerDataManager
{
    private const int OftenDrawn = 3;

    private PaymentModule Payments => Document.PaymentModule;

    public bool HasFreeDayPassCard() => Payments.DayPasses?.Any(pass => pass.Value.IsFree && IsInDayPass(pass.Key)) == true;

    /// <summary>False while that story's pass runs.</summary>
    public bool AddFreeDayPassCard(string storyCode)
    {
        if (IsInDayPass(storyCode))
        {
            LogUtil.Error(storyCode + " already in DayPass BUT want to add a free DayPass card!");
            return false;
        }
        Change(() => (Payments.DayPasses ??= [])[storyCode] = new DayPassInfo
        {
            Code = storyCode,
            StartTime = TimeUtil.Timestamp,
            Duration = (long)(DataEntityManager.Instance.GetKVFloat("DayPassCardDuration") * 3600),
            IsFree = true,
        });
        return true;
    }

    /// <summary>Of the latest free pass.</summary>
    public string? GetDayPassLastStoryCode() => Payments.DayPassLastStoryCode;

    public void UpdateDayPassLastStoryCode(string storyCode) => Change(() => Payments.DayPassLastStoryCode = storyCode);

    public void UpdateDayPassStorySelectedTimes(string storyCode) => Change(() =>
    {
        var times = Payments.DayPassStorySelectedTimes ??= [];
        times[storyCode] = times.GetValueOrDefault(storyCode) + 1;
    });

    /// <summary>Stories that were drawn often enough.</summary>
    public List<string> GetAllMaxShowTimesDayPassStory() =>
        [.. (Payments.DayPassStorySelectedTimes ?? []).Where(static story => story.Value >= OftenDrawn).Select(static story => story.Key)];
}
