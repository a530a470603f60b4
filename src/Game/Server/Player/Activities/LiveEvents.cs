using Quorvel.RedpointSystem;

namespace Quorvel.UserData;

/// <summary>
/// What the player has reached in activities that run for a limited time. An activity that ends keeps its record: a later round with the
/// same id goes on with it (<see cref="Rounds"/>).
/// </summary>
/// <param name="change">Makes a change and saves it.</param>
internal sealed class LiveEvents(EventModule events, Action<Action> change)
{
    /// <summary>Diamonds saved by reading, which the player can buy.</summary>
    public PiggyBankEvent PiggyBank => events.PiggyBankEvent;

    /// <summary>One offer, bought once.</summary>
    public LimitPackEvent Pack => events.LimitPackEvent;

    /// <summary>Gifts for diamonds spent and bought.</summary>
    public LimitedProgressPackEvent ProgressPack => events.LimitedProgressPackEvent;

    /// <summary>The days count from the first gift that is taken.</summary>
    public SpecialLoginDaysRewardEvent SevenDays => events.SpecialLoginDaysRewardEvent;

    public SecretBoxEvent SecretBox => events.SecretBoxEvent;

    private EarlierRounds Earlier => events.Earlier;

    public void Start(EntityActivityPiggyBank.Data round) => change(() => events.PiggyBankEvent =
        Rounds.TurnTo(round.ActivityID, PiggyBank, Earlier.PiggyBanks, () => new() { Id = round.ActivityID, Score = round.InitialNum }));

    public void Start(EntityActivityLimitedPack.Data round) => change(() => events.LimitPackEvent =
        Rounds.TurnTo(round.ActivityID, Pack, Earlier.LimitPacks, () => new() { EventId = round.ActivityID }));

    public void Start(EntityActivityLimitedProgressPack.Data round) => change(() => events.LimitedProgressPackEvent =
        Rounds.TurnTo(round.ActivityID, ProgressPack, Earlier.LimitedProgressPacks, () => new() { EventId = round.ActivityID, ClaimedRewardIdList = [] }));

    public void Start(EntityActivitySignInSevenDays.Data round) => change(() => events.SpecialLoginDaysRewardEvent =
        Rounds.TurnTo(round.ActivityID, SevenDays, Earlier.SpecialLoginDays, () => new() { EventId = round.ActivityID }));

    public void Start(EntityActivitySecretBox.Data round) => change(() => events.SecretBoxEvent =
        Rounds.TurnTo(round.ActivityID, SecretBox, Earlier.SecretBoxes, () => new() { EventId = round.ActivityID, ProgressRewardClaimedList = [] }));

    /// <summary>Views of the activity look at it anew. Nothing to tell when it never began.</summary>
    public static void TellEnd<T>(string? id) where T : TamberGameEvent, new()
    {
        if (!string.IsNullOrEmpty(id))
            TamberEventManager.Raise(new T());
    }

    /// <param name="round">The round in which the bank was sold; by now another one may run.</param>
    /// <returns>False when nothing is known of that round.</returns>
    public bool BuyPiggyBank(string? round)
    {
        if (Rounds.Find(round, PiggyBank, Earlier.PiggyBanks) is not { } bank)
            return false;
        change(() => bank.IsExchanged = true);
        return true;
    }

    public void FillPiggyBank(int increase)
    {
        if (!string.IsNullOrEmpty(PiggyBank.Id))
            change(() => PiggyBank.Score += increase);
    }

    /// <param name="round">As for the piggy bank.</param>
    public void BuyPack(string? round)
    {
        if (Rounds.Find(round, Pack, Earlier.LimitPacks) is { } pack)
            change(() => pack.Purchased = true);
    }

    public void AddSpentDiamonds(int amount) => CountForProgressPack(() => ProgressPack.SpendDiamondAmount += amount);

    public void AddBoughtDiamonds(int amount) => CountForProgressPack(() => ProgressPack.PurchaseDiamondAmount += amount);

    /// <param name="index">Counted from 0.</param>
    public void TakeProgressGift(int index) => change(() => (ProgressPack.ClaimedRewardIdList ??= []).Add(index));

    public bool HasProgressGift()
    {
        if (DataEntityManager.Instance.GetActivityLimitedProgressPack(ProgressPack.EventId ?? "") is not { } row)
            return false;
        var reached = new[] { row.Condition1, row.Condition2, row.Condition3, row.Condition4, row.Condition5 }
            .Count(condition => condition is [var spent, var bought, ..] && ProgressPack.SpendDiamondAmount >= spent && ProgressPack.PurchaseDiamondAmount >= bought);
        return (ProgressPack.ClaimedRewardIdList?.Count ?? 0) < reached;
    }

    /// <param name="loginDays">The player's login days so far.</param>
    /// <param name="last">The gift up to which all are taken now.</param>
    public void TakeDailyGifts(int loginDays, int last)
    {
        if (string.IsNullOrEmpty(SevenDays.EventId))
            return;
        change(() =>
        {
            if (SevenDays.ClaimedDays == 0)
                SevenDays.StartLoginDay = loginDays;
            SevenDays.ClaimedDays = last;
        });
    }

    /// <param name="round">As for the piggy bank.</param>
    public void OpenSecretBox(string? round)
    {
        if ((string.IsNullOrEmpty(round) ? SecretBox : Rounds.Find(round, SecretBox, Earlier.SecretBoxes)) is { } boxes)
            change(() => boxes.OpenBoxCount++);
    }

    /// <param name="index">Counted from 0.</param>
    public void TakeSecretBoxGift(int index) => change(() => (SecretBox.ProgressRewardClaimedList ??= []).Add(index));

    public bool HasSecretBoxGift() => DataEntityManager.Instance.GetActivitySecretBox(SecretBox.EventId ?? "") is { } row
        && (SecretBox.ProgressRewardClaimedList?.Count ?? 0) < row.ProgressPointTarget.Count(target => SecretBox.OpenBoxCount >= target);

    public bool HasBoughtAllSecretBoxes() =>
        DataEntityManager.Instance.GetActivitySecretBox(SecretBox.EventId ?? "") is { } row && SecretBox.OpenBoxCount >= row.BoxCount;

    private void CountForProgressPack(Action count)
    {
        if (!ActivitiesManager.Instance.IsLimitedProgressPackActive())
            return;
        change(count);
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.LimitedProgressPack);
    }
}
