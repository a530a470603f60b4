namespace Quorvel.UserData;

// What the player has reached in activities that run for a limited time.
public sealed partial class PlayerDataManager
{
    private LiveEvents? liveEvents;

    public PiggyBankEvent PiggyBankEvent => Live.PiggyBank;

    public string? PiggyBankId => PiggyBankEvent.Id;

    public int PiggyBankScore => PiggyBankEvent.Score;

    public bool IsPiggyBankExchanged => PiggyBankEvent.IsExchanged;

    public LimitPackEvent LimitedPackEvent => Live.Pack;

    public string? LimitedPackEventId => LimitedPackEvent.EventId;

    public bool IsLimitedPackPurchased => LimitedPackEvent.Purchased;

    public LimitedProgressPackEvent LimitedProgressPackEvent => Live.ProgressPack;

    public string? LimitedProgressPackEventId => LimitedProgressPackEvent.EventId;

    public SpecialLoginDaysRewardEvent SpecialLoginDaysRewardEvent => Live.SevenDays;

    public string? SignInSevenDaysEventId => SpecialLoginDaysRewardEvent.EventId;

    public int SignInSevenDaysClaimedDays => SpecialLoginDaysRewardEvent.ClaimedDays;

    /// <summary>The player's login days when the first gift was taken.</summary>
    public int SignInSevenDaysStartLoginDay => SpecialLoginDaysRewardEvent.StartLoginDay;

    public SecretBoxEvent SecretBoxEvent => Live.SecretBox;

    public string? SecretBoxEventId => SecretBoxEvent.EventId;

    private LiveEvents Live => liveEvents ?? throw NoPlayer();

    private EventModule Events => Document.EventModule;

    public void StartNewPiggyBankActivity(EntityActivityPiggyBank.Data config) => Live.Start(config);

    public void TryClosePiggyBankActivity() => LiveEvents.TellEnd<PiggyBankOpenOrCloseEvent>(PiggyBankId);

    /// <param name="round">The round in which the bank was sold, as with packs and boxes; null for the present one.</param>
    public bool PurchasePiggyBankActivity(string? round = null) => Live.BuyPiggyBank(round ?? PiggyBankId);

    public void AddPiggyBankScore(int increaseNum) => Live.FillPiggyBank(increaseNum);

    public void StartLimitedPackActivity(EntityActivityLimitedPack.Data config) => Live.Start(config);

    public void TryCloseLimitedPackActivity() => LiveEvents.TellEnd<LimitedPackOpenOrCloseEvent>(LimitedPackEventId);

    public void PurchaseLimitedPackActivity(string? round = null) => Live.BuyPack(round ?? LimitedPackEventId);

    public void StartNewLimitedProgressPackActivity(EntityActivityLimitedProgressPack.Data config) => Live.Start(config);

    public void TryCloseLimitedProgressPackActivity() => LiveEvents.TellEnd<LimitedProgressPackOpenOrCloseEvent>(LimitedProgressPackEventId);

    public void AddSpendDiamondAmountDuringEvent(int amount) => Live.AddSpentDiamonds(amount);

    public void AddPurchaseDiamondAmountDuringEvent(int amount) => Live.AddBoughtDiamonds(amount);

    /// <param name="index">Counted from 0.</param>
    public void SetProgressBarCellClaimed(int index) => Live.TakeProgressGift(index);

    public bool HasUnclaimedProgressPackReward() => Live.HasProgressGift();

    public void StartSignInSevenDaysActivity(EntityActivitySignInSevenDays.Data config) => Live.Start(config);

    public void TryCloseSignInSevenDaysActivity() => LiveEvents.TellEnd<SignInSevenDaysOpenOrCloseEvent>(SignInSevenDaysEventId);

    public void SetSignInSevenDaysActivityData() => Live.TakeDailyGifts(TotalLoginDays, SignInSevenDaysClaimedDays + 1);

    public int GetSignInSevenDaysActivityLoginDay() => string.IsNullOrEmpty(SignInSevenDaysEventId) ? 0 : TotalLoginDays - SignInSevenDaysStartLoginDay;

    public void StartNewSecretBoxActivity(EntityActivitySecretBox.Data config) => Live.Start(config);

    public void TryCloseSecretBoxActivity() => LiveEvents.TellEnd<SecretBoxEventOpenOrCloseEvent>(SecretBoxEventId);

    public void AddSecretBoxOpenBoxCount(string? round = null) => Live.OpenSecretBox(round ?? SecretBoxEventId);

    /// <param name="index">Counted from 0.</param>
    public void SetSecretBoxProgressCellClaimed(int index) => Live.TakeSecretBoxGift(index);

    public bool HasUnclaimedSecretBoxReward() => Live.HasSecretBoxGift();

    public bool HasBoughtAllSecretBoxes() => Live.HasBoughtAllSecretBoxes();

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
}
