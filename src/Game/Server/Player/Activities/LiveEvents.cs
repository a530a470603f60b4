namespace Quorvel.UserData;

/// <summary>
/// What the player has reached in activities that run for a limited time. An activity that ends keeps its record: a later round with the
/// same id goes on with it.
/// </summary>
/// <param name="onChange">Saves at once.</param>
internal sealed class LiveEvents(EventModule events, Action onChange)
{
    /// <summary>Diamonds saved by reading, which the player can buy.</summary>
    public PiggyBankEvent PiggyBank => events.PiggyBankEvent;

    /// <summary>One offer, bought once.</summary>
    public LimitPackEvent Pack => events.LimitPackEvent;

    /// <summary>Gifts for diamonds spent and bought.</summary>
    public LimitedProgressPackEvent ProgressPack => events.LimitedProgressPackEvent;

    /// <summary>Seven gifts for seven days.</summary>
    public SpecialLoginDaysRewardEvent SevenDays => events.SpecialLoginDaysRewardEvent;

    public SecretBoxEvent SecretBox => events.SecretBoxEvent;

    public void Start(EntityActivityPiggyBank.Data round) => Change(() => events.PiggyBankEvent = new PiggyBankEvent { Id = round.ActivityID, Score = round.InitialNum });

    public void Start(EntityActivityLimitedPack.Data round) => Change(() => events.LimitPackEvent = new LimitPackEvent { EventId = round.ActivityID });

    public void Start(EntityActivityLimitedProgressPack.Data round) => Change(() =>
        events.LimitedProgressPackEvent = new LimitedProgressPackEvent { EventId = round.ActivityID, ClaimedRewardIdList = [] });

    public void Start(EntityActivitySignInSevenDays.Data round) => Change(() =>
        events.SpecialLoginDaysRewardEvent = new SpecialLoginDaysRewardEvent { EventId = round.ActivityID });

    public void Start(EntityActivitySecretBox.Data round) => Change(() =>
        events.SecretBoxEvent = new SecretBoxEvent { EventId = round.ActivityID, ProgressRewardClaimedList = [] });

    /// <summary>Views of the activity look at it anew. Nothing to tell when it never began.</summary>
    public static void TellEnd<T>(string? id) where T : TamberGameEvent, new()
    {
        if (!string.IsNullOrEmpty(id))
            TamberEventManager.Raise(new T());
    }

    public void BuyPiggyBank()
    {
        if (!string.IsNullOrEmpty(PiggyBank.Id))
            Change(() => PiggyBank.IsExchanged = true);
    }

    public void FillPiggyBank(int increase)
    {
        if (!string.IsNullOrEmpty(PiggyBank.Id))
            Change(() => PiggyBank.Score += increase);
    }

    public void BuyPack()
    {
        if (!string.IsNullOrEmpty(Pack.EventId))
            Change(() => Pack.Purchased = true);
    }

    public void AddSpentDiamonds(int amount) => Change(() => ProgressPack.SpendDiamondAmount += amount);

    public void AddBoughtDiamonds(int amount) => Change(() => ProgressPack.PurchaseDiamondAmount += amount);

    /// <param name="index">Counted from 0.</param>
    public void TakeProgressGift(int index) => Change(() => (ProgressPack.ClaimedRewardIdList ??= []).Add(index));

    public bool HasProgressGift()
    {
        if (DataEntityManager.Instance.GetActivityLimitedProgressPack(ProgressPack.EventId ?? "") is not { } row)
            return false;
        var reached = new[] { row.Condition1, row.Condition2, row.Condition3, row.Condition4, row.Condition5 }
            .Count(condition => condition is [var spent, var bought, ..] && ProgressPack.SpendDiamondAmount >= spent && ProgressPack.PurchaseDiamondAmount >= bought);
        return (ProgressPack.ClaimedRewardIdList?.Count ?? 0) < reached;
    }

    /// <param name="loginDays">The player's login days so far.</param>
    public void TakeDailyGift(int loginDays)
    {
        if (string.IsNullOrEmpty(SevenDays.EventId))
            return;
        Change(() =>
        {
            if (SevenDays.ClaimedDays == 0)
                SevenDays.StartLoginDay = loginDays;
            SevenDays.ClaimedDays++;
        });
    }

    public void OpenSecretBox() => Change(() => SecretBox.OpenBoxCount++);

    /// <param name="index">Counted from 0.</param>
    public void TakeSecretBoxGift(int index) => Change(() => (SecretBox.ProgressRewardClaimedList ??= []).Add(index));

    public bool HasSecretBoxGift() => DataEntityManager.Instance.GetActivitySecretBox(SecretBox.EventId ?? "") is { } row
        && (SecretBox.ProgressRewardClaimedList?.Count ?? 0) < row.ProgressPointTarget.Count(target => SecretBox.OpenBoxCount >= target);

    public bool HasBoughtAllSecretBoxes() =>
        DataEntityManager.Instance.GetActivitySecretBox(SecretBox.EventId ?? "") is { } row && SecretBox.OpenBoxCount >= row.BoxCount;

    private void Change(Action change)
    {
        change();
        onChange();
    }
}
