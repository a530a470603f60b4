using Quorvel.CoreUtil;

namespace Quorvel.UserData;

/// <summary>How much the player has paid, how often and when. Amounts are cents.</summary>
internal sealed class PaymentRecord(PaymentModule payments, Action onChange)
{
    public DateTime LatestPaidTime => TimeUtil.DateTimeFromEpochWithSeconds(payments.LatestPaidTime);

    public DateTime FirstPayTime => TimeUtil.DateTimeFromEpochWithSeconds(payments.FirstPayTime);

    public void AddAmount(int cent)
    {
        payments.TotalPayAmount += cent;
        if (payments.FirstPayAmount == 0)
            payments.FirstPayAmount = cent;
        payments.MaxSinglePayAmount = Math.Max(payments.MaxSinglePayAmount, cent);
        payments.DailyPayAmount += cent;
        payments.DailyMaxPayAmount = Math.Max(payments.DailyMaxPayAmount, payments.DailyPayAmount);
        onChange();
    }

    public void AddTimes(int count)
    {
        payments.TotalPayTimes += count;
        onChange();
    }

    /// <summary>A payment is made now. The first one of a UTC day counts the day.</summary>
    public void MarkNow()
    {
        var now = TimeUtil.Timestamp;
        if (!TimeUtil.IsSameDayUtc(LatestPaidTime, TimeUtil.UtcNow))
            payments.TotalPayDays++;
        payments.LatestPaidTime = now;
        if (payments.FirstPayTime == 0)
            payments.FirstPayTime = now;
        onChange();
    }

    public int TimesOf(string productId) => payments.StorePayTimes.GetValueOrDefault(productId);

    public void AddTimesOf(string productId)
    {
        payments.StorePayTimes[productId] = TimesOf(productId) + 1;
        onChange();
    }

    public void ForgetTimesOf(string productId)
    {
        if (!payments.StorePayTimes.ContainsKey(productId))
            return;
        payments.StorePayTimes[productId] = 0;
        onChange();
    }
}
