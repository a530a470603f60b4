using Quorvel.CoreUtil;
using Quorvel.RedpointSystem;

namespace Quorvel.UserData;

// What the player has reached in activities that run for a limited time. Each change is saved at once. An activity that ends keeps its
// record: a later round with the same id goes on with it.
public sealed partial class PlayerDataManager
{
    private const int ShopSlots = 4;

    private EventModule Events => Document.EventModule;

    // Piggy bank: diamonds saved by reading, which the player can buy.

    public PiggyBankEvent PiggyBankEvent => Events.PiggyBankEvent;

    public string? PiggyBankId => PiggyBankEvent.Id;

    public int PiggyBankScore => PiggyBankEvent.Score;

    public bool IsPiggyBankExchanged => PiggyBankEvent.IsExchanged;

    public void StartNewPiggyBankActivity(EntityActivityPiggyBank.Data config) => Change(() =>
        Events.PiggyBankEvent = new PiggyBankEvent { Id = config.ActivityID, Score = config.InitialNum });

    public void TryClosePiggyBankActivity() => TellEnd<PiggyBankOpenOrCloseEvent>(PiggyBankId);

    public void PurchasePiggyBankActivity()
    {
        if (!string.IsNullOrEmpty(PiggyBankId))
            Change(() => PiggyBankEvent.IsExchanged = true);
    }

    public void AddPiggyBankScore(int increaseNum)
    {
        if (!string.IsNullOrEmpty(PiggyBankId))
            Change(() => PiggyBankEvent.Score += increaseNum);
    }

    // Limited pack: one offer, bought once.

    public LimitPackEvent LimitedPackEvent => Events.LimitPackEvent;

    public string? LimitedPackEventId => LimitedPackEvent.EventId;

    public bool IsLimitedPackPurchased => LimitedPackEvent.Purchased;

    public void StartLimitedPackActivity(EntityActivityLimitedPack.Data config) => Change(() =>
        Events.LimitPackEvent = new LimitPackEvent { EventId = config.ActivityID });

    public void TryCloseLimitedPackActivity() => TellEnd<LimitedPackOpenOrCloseEvent>(LimitedPackEventId);

    public void PurchaseLimitedPackActivity()
    {
        if (!string.IsNullOrEmpty(LimitedPackEventId))
            Change(() => LimitedPackEvent.Purchased = true);
    }

    // Limited progress pack: gifts for diamonds spent and bought.

    public LimitedProgressPackEvent LimitedProgressPackEvent => Events.LimitedProgressPackEvent;

    public string? LimitedProgressPackEventId => LimitedProgressPackEvent.EventId;

    public void StartNewLimitedProgressPackActivity(EntityActivityLimitedProgressPack.Data config) => Change(() =>
        Events.LimitedProgressPackEvent = new LimitedProgressPackEvent { EventId = config.ActivityID, ClaimedRewardIdList = [] });

    public void TryCloseLimitedProgressPackActivity() => TellEnd<LimitedProgressPackOpenOrCloseEvent>(LimitedProgressPackEventId);

    public void AddSpendDiamondAmountDuringEvent(int amount) => Change(() => LimitedProgressPackEvent.SpendDiamondAmount += amount);

    public void AddPurchaseDiamondAmountDuringEvent(int amount) => Change(() => LimitedProgressPackEvent.PurchaseDiamondAmount += amount);

    /// <param name="index">Counted from 0.</param>
    public void SetProgressBarCellClaimed(int index) => Change(() => (LimitedProgressPackEvent.ClaimedRewardIdList ??= []).Add(index));

    public bool HasUnclaimedProgressPackReward()
    {
        if (DataEntityManager.Instance.GetActivityLimitedProgressPack(LimitedProgressPackEventId ?? "") is not { } row)
            return false;
        var pack = LimitedProgressPackEvent;
        var reached = new[] { row.Condition1, row.Condition2, row.Condition3, row.Condition4, row.Condition5 }
            .Count(condition => condition is [var spent, var bought, ..] && pack.SpendDiamondAmount >= spent && pack.PurchaseDiamondAmount >= bought);
        return (pack.ClaimedRewardIdList?.Count ?? 0) < reached;
    }

    // Seven gifts for seven days.

    public SpecialLoginDaysRewardEvent SpecialLoginDaysRewardEvent => Events.SpecialLoginDaysRewardEvent;

    public string? SignInSevenDaysEventId => SpecialLoginDaysRewardEvent.EventId;

    public int SignInSevenDaysClaimedDays => SpecialLoginDaysRewardEvent.ClaimedDays;

    /// <summary>The player's login days when the first gift was taken.</summary>
    public int SignInSevenDaysStartLoginDay => SpecialLoginDaysRewardEvent.StartLoginDay;

    public void StartSignInSevenDaysActivity(EntityActivitySignInSevenDays.Data config) => Change(() =>
        Events.SpecialLoginDaysRewardEvent = new SpecialLoginDaysRewardEvent { EventId = config.ActivityID });

    public void TryCloseSignInSevenDaysActivity() => TellEnd<SignInSevenDaysOpenOrCloseEvent>(SignInSevenDaysEventId);

    public void SetSignInSevenDaysActivityData()
    {
        if (string.IsNullOrEmpty(SignInSevenDaysEventId))
            return;
        Change(() =>
        {
            var days = SpecialLoginDaysRewardEvent;
            if (days.ClaimedDays == 0)
                days.StartLoginDay = TotalLoginDays;
            days.ClaimedDays++;
        });
    }

    public int GetSignInSevenDaysActivityLoginDay() => string.IsNullOrEmpty(SignInSevenDaysEventId) ? 0 : TotalLoginDays - SignInSevenDaysStartLoginDay;

    // Secret boxes.

    public SecretBoxEvent SecretBoxEvent => Events.SecretBoxEvent;

    public string? SecretBoxEventId => SecretBoxEvent.EventId;

    public void StartNewSecretBoxActivity(EntityActivitySecretBox.Data config) => Change(() =>
        Events.SecretBoxEvent = new SecretBoxEvent { EventId = config.ActivityID, ProgressRewardClaimedList = [] });

    public void TryCloseSecretBoxActivity() => TellEnd<SecretBoxEventOpenOrCloseEvent>(SecretBoxEventId);

    public void AddSecretBoxOpenBoxCount() => Change(() => SecretBoxEvent.OpenBoxCount++);

    /// <param name="index">Counted from 0.</param>
    public void SetSecretBoxProgressCellClaimed(int index) => Change(() => (SecretBoxEvent.ProgressRewardClaimedList ??= []).Add(index));

    public bool HasUnclaimedSecretBoxReward() => DataEntityManager.Instance.GetActivitySecretBox(SecretBoxEventId ?? "") is { } row
        && (SecretBoxEvent.ProgressRewardClaimedList?.Count ?? 0) < row.ProgressPointTarget.Count(target => SecretBoxEvent.OpenBoxCount >= target);

    public bool HasBoughtAllSecretBoxes() =>
        DataEntityManager.Instance.GetActivitySecretBox(SecretBoxEventId ?? "") is { } row && SecretBoxEvent.OpenBoxCount >= row.BoxCount;

    private void Change(Action change)
    {
        change();
        SaveChange();
    }

    private void SaveChange()
    {
        UpdateDirtyFlag();
        Save();
    }

    /// <summary>Views of the activity look at it anew. Nothing to tell when it never began.</summary>
    private static void TellEnd<T>(string? id) where T : TamberGameEvent, new()
    {
        if (!string.IsNullOrEmpty(id))
            TamberEventManager.Raise(new T());
    }
}
