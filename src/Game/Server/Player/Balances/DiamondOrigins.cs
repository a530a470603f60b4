namespace Quorvel.UserData;

/// <summary>Which part of the diamonds was paid for, and which was given. The two make up the balance.</summary>
internal sealed class DiamondOrigins(PaymentModule payments, LiveEvents events, Action onChange)
{
    /// <summary>Reports tell the two apart as if they were items of their own.</summary>
    private const int PAY_DIAMOND = 4, FREE_DIAMOND = 5;

    /// <summary>What the last spending took of each, until it is reported with the choice that it was for.</summary>
    public int CostPaid { get; set; }

    public int CostFree { get; set; }

    /// <summary>Makes the parts fit a balance that changed elsewhere.</summary>
    public void Fit(int balance)
    {
        if (payments.FreeDiamond + payments.PayDiamond != balance)
            (payments.FreeDiamond, payments.PayDiamond) = payments.PayDiamond > balance
                ? (balance, 0)
                : (balance - payments.PayDiamond, payments.PayDiamond);
        if (payments is { FreeDiamond: <= 0, PayDiamond: <= 0 })
            (payments.FreeDiamond, payments.PayDiamond) = (balance, 0);
        onChange();
    }

    /// <summary>Paid diamonds go first.</summary>
    public void Spend(int count, ItemUseSource source)
    {
        if (count < 1)
            return;
        events.AddSpentDiamonds(count);
        var paid = Math.Min(payments.PayDiamond, count);
        payments.PayDiamond -= paid;
        payments.FreeDiamond -= count - paid;
        (CostPaid, CostFree) = (paid, count - paid);
        if (paid > 0)
            AnalyticsUtility.ResUseItem(PAY_DIAMOND, paid, source.ToString());
        if (count > paid)
            AnalyticsUtility.ResUseItem(FREE_DIAMOND, count - paid, source.ToString());
        onChange();
    }

    public void AddFree(int count)
    {
        payments.FreeDiamond += count;
        onChange();
    }

    public void AddPaid(int count)
    {
        events.AddBoughtDiamonds(count);
        payments.PayDiamond += count;
        onChange();
    }
}
