using Quorvel.CoreUtil;

namespace Quorvel.UserData;

/// <summary>What this run knows of the player's subscription, and the period that the store named last.</summary>
internal sealed class Subscription(PaymentModule payments, Action onChange)
{
    private bool isCardOn;

    /// <summary>The server has checked the subscription: the stored period no longer counts.</summary>
    public bool IsVerified { get; set; }

    /// <summary>The active card runs for a year.</summary>
    public bool IsYearCard { get; set; }

    public bool IsNormalCard { get; set; }

    /// <summary>The store reports an active subscription.</summary>
    public bool IsCardOn
    {
        get => isCardOn;
        set
        {
            isCardOn = value;
            payments.SubscriptionCardExpireTime = value ? 1 : 0;
            onChange();
            AnalyticsUtility.UpdateVIPProperty();
        }
    }

    public bool IsInPeriod =>
        payments is { LastSubscriptionTime: not 0, ExpireSubscriptionTime: not 0 } && TimeUtil.UtcNow.Ticks is var now
        && payments.LastSubscriptionTime < now && now <= payments.ExpireSubscriptionTime;

    /// <summary>Before the server has been asked, the stored period is enough.</summary>
    public bool IsOn => isCardOn || (!IsVerified && IsInPeriod);
}
