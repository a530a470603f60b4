using Quorvel.CoreUtil;

/// <summary>A diamond card has been bought.</summary>
public sealed class DiamondCardSuccessEvent : Quorvel.TamberGameEvent;

namespace Quorvel.UserData
{
    /// <summary>A bought card that pays diamonds daily for a month. Times are UTC.</summary>
    internal sealed class DiamondCard(PaymentModule payments, Action onChange)
    {
        private const int FirstDays = 31, FurtherDays = 30;

        /// <summary>When a card of the earlier kind runs out. New cards go on from there.</summary>
        public DateTime LegacyExpireTime
        {
            get
            {
                if (payments.DiamondCardExpireTime < 1)
                    payments.DiamondCardExpireTime = TimeUtil.Timestamp;
                return TimeUtil.DateTimeFromEpochWithSeconds(payments.DiamondCardExpireTime);
            }
        }

        public DateTime ExpireTime
        {
            get
            {
                if (payments.DiamondCardExpireTimeV2 < 1)
                    payments.DiamondCardExpireTimeV2 = payments.DiamondCardExpireTime >= 1 ? payments.DiamondCardExpireTime : TimeUtil.Timestamp;
                return TimeUtil.DateTimeFromEpochWithSeconds(payments.DiamondCardExpireTimeV2);
            }
            set
            {
                payments.DiamondCardExpireTimeV2 = TimeUtil.GetSecondsFromEpoch(value);
                onChange();
            }
        }

        public bool IsActive
        {
            get => payments.IsDiamondCardActive = TimeUtil.Timestamp < TimeUtil.GetSecondsFromEpoch(ExpireTime);
            set
            {
                payments.IsDiamondCardActive = value;
                onChange();
            }
        }

        /// <summary>Begins today, or goes on from the card that still runs.</summary>
        public void Buy()
        {
            payments.TotalDiamondCardTimes++;
            ExpireTime = IsActive ? ExpireTime.AddDays(FurtherDays) : TimeUtil.UtcNow.Date.AddDays(FirstDays);
            payments.IsDiamondCardActive = true;
            TamberEventManager.Raise(new DiamondCardSuccessEvent());
        }
    }
}
