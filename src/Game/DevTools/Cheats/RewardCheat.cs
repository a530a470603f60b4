/*
 * Puts the player into states that are otherwise reached by paying, waiting or logging in: passes,
 * online rewards, sign-in days, season progress and limited offers. OnCreate shows the present
 * passes and consent before it connects the toggles. Most actions change the player directly, then
 * raise an event or call UpdateDirtyFlag, in that order, so that listeners and saving work on the
 * new values. Numbers come from text fields through ItemCheat.TryRead, and an unreadable one
 * leaves everything as it was. OnUpdate keeps a clock on the panel.
 */
using System.Globalization;
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.Purchasing;
using Quorvel.UserData;

/// <summary>Brings testers to the states of gifts, passes and offers.</summary>
public sealed class RewardCheat : Component
{
    private const int PackagePosition = 3;
    /// <summary>
    /// A tick is 100 nanoseconds, so a second has 10,000,000 and a minute sixty times that.
    /// </summary>
    private const long TicksPerMinute = 600_000_000;

    [Field] private Button cancelBtn = null!;
    [Field] private Toggle VIPPass = null!;
    [Field] private Toggle DiamondCard = null!;
    [Field] private Toggle ConsentToggle = null!;
    [Field] private Button ClearPackageRecordButton = null!;
    [Field] private Button CompleteNextOnlineRewardButton = null!;
    [Field] private TextInput TotalLoginDaysInputField = null!;
    [Field] private TextInput ReadingRewardExpInputField = null!;
    [Field] private TextInput LimitedPackSpentInputField = null!;
    [Field] private TextInput MonthlySignInInputField = null!;

    /// <summary>Minutes.</summary>
    [Field] private TextInput OffsetTimeInputField = null!;

    [Field] private Label TimeNow = null!;
    [Field] private SceneObject InvitedFriendPlane = null!;
    [Field] private TextInput SecretBoxRandomTestCount = null!;
    [Field] private Button SecretBoxTestBtn = null!;

    /// <summary>
    /// The timestamp last written to the clock, which lets OnUpdate skip the frames in between.
    /// </summary>
    private long secondOnShow;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <summary>As if the store had said so.</summary>
    public void TryOnVIPPass(bool isOn)
    {
        Player.SubscriptionCardState = isOn;
        TamberEventManager.Raise(new PurchaseSubscriptionEvent());
        Player.UpdateDirtyFlag();
    }

    public void TryOnDiamondCard(bool isOn)
    {
        // On gives a card that ends 24 hours from now. Off puts the end a day into the past, so
        // that the card has already run out.
        Player.DiamondCardExpireTime = TimeUtil.UtcNow.AddDays(isOn ? 1 : -1);
        Player.UpdateDirtyFlag();
    }

    /// <summary>The next start asks whether adverts may know the player, whatever he has answered before.</summary>
    public void OnConsentToggle(bool isOn)
    {
        // Both stored answers are removed whichever way the toggle goes; one left behind could
        // keep the question from being asked.
        Preferences.Delete(DeviceConsent.AnswerKey);
        Preferences.Delete(MonetizationPolicyControl.GDPR_Consent_Key);
        DeviceAdverts.ConsentApplies = isOn;
    }

    public void ClearPackageRecord()
    {
        // Only products at this store position lose their count of purchases; the records of the
        // rest stay.
        foreach (var row in DataEntityManager.Instance.GetStoreInfoList().Values.Where(static row => row.Position == PackagePosition))
            Player.DeleteStorePayTimes(row.ProductId);
        Player.UpdateDirtyFlag();
    }

    public void CompleteNextOnlineReward()
    {
        TamberEventManager.Raise(new PopOnlineTimeRewardRefreshEvent());
        UserDataManager.Instance.Save();
    }

    public void AddOnlineTime()
    {
        // The target goes up before the event, so that a listener which reads it sees the new
        // number.
        Player.TargetEnableCount++;
        TamberEventManager.Raise(new PopOnlineTimeRewardRefreshEvent());
        Player.UpdateDirtyFlag();
    }

    public void AddMonthSignDay()
    {
        if (!ItemCheat.TryRead(MonthlySignInInputField, out var days))
            return;
        AddDays(days);
        Player.UpdateDirtyFlag();
    }

    public void AddDays(int addDay)
    {
        LogUtil.Warning("Cheat AddDays : {0}", addDay);
        // Doesn't call UpdateDirtyFlag itself; AddMonthSignDay does that afterwards, and another
        // caller has to do the same.
        Player.CheatSetDay(TimeSpan.FromDays(addDay));
    }

    public void ForceRefreshTask() => TaskManager.Instance.RefreshDailyTask(forceRenew: true);

    public void OnInvitedFriendPlane() => InvitedFriendPlane.SetActive(true);

    public void OnTestBtn() => UserDataManager.Instance.CreatFakeMail("FAKEMAIL_REISSUE_TITLE", "FAKEMAIL_REISSUE_DES");

    public void ClearAllDayPass() => Player.ClearAllDayPassCard();

    /// <summary>Adds to what is set already.</summary>
    public void SetDebugOffsetTime()
    {
        // The present offset is turned from ticks into whole minutes and the typed number is
        // added: 90 minutes set and 30 typed give 120, and -30 typed gives 60. Seconds are lost in
        // the division.
        if (ItemCheat.TryRead(OffsetTimeInputField, out var minutes))
            UserDataManager.Instance.SetDebugOffsetTime(minutes + (int)(UserDataManager.Instance.GetDebugOffsetTime().Ticks / TicksPerMinute));
    }

    public void ReSetDebugOffsetTime() => UserDataManager.Instance.SetDebugOffsetTime(0);

    public void OnTotalLoginDaysBtn()
    {
        if (ItemCheat.TryRead(TotalLoginDaysInputField, out var days))
            Player.TotalLoginDays = days;
    }

    public void OnReadingRewardExpBtn()
    {
        // Between two seasons there are no levels.
        if (!ItemCheat.TryRead(ReadingRewardExpInputField, out var exp) || Player.ReadingRewardId == 0)
            return;
        // The experience must be added first, since the upgrade below depends on the new total.
        Player.AddReadingRewardExp(exp);
        ActivitiesManager.Instance.TryUpgradeLevel();
    }

    public void OnLimitedProgressPackAddSpentBtn()
    {
        if (ItemCheat.TryRead(LimitedPackSpentInputField, out var diamonds))
            Player.AddSpendDiamondAmountDuringEvent(diamonds);
    }

    /// <summary>Counts what the boxes would hold. Nothing is given.</summary>
    public void TryTestSecretBoxRandomReward()
    {
        if (!ItemCheat.TryRead(SecretBoxRandomTestCount, out var count))
            return;
        // Nothing is drawn on this line. The draws happen when the loop below groups the sequence,
        // and going through it a second time would draw again. Math.Max is needed because Range
        // throws on a negative count. OfType drops draws that gave null, so the logged times can
        // add up to less than count.
        var prizes = Enumerable.Range(0, Math.Max(0, count)).Select(static _ => ActivitiesManager.Instance.GetSecretBoxRandomReward()).OfType<ItemGroup>();
        LogUtil.Warning("SecretBoxRandomTestResult: (Test For {0} Times)", count);
        // One line for each pair of item and amount: ten draws with item 1 six times as 100 and
        // four times as 200 log two lines, with 6 and 4.
        foreach (var item in prizes.GroupBy(static prize => prize.ItemId))
            foreach (var prize in item.GroupBy(static prize => prize.ItemCount))
                LogUtil.Warning("ItemId:{0}, ItemCount:{1}, ObtainTimes:{2}", item.Key, prize.Key, prize.Count());
    }

    protected override void OnCreate()
    {
        cancelBtn.Clicked.AddListener(() => Object.SetActive(false));
        // Set quietly and before the listeners are added, so that opening the panel doesn't grant
        // a pass or delete the stored consent.
        VIPPass.SetQuietly(Player.IsInSubscription);
        DiamondCard.SetQuietly(Player.IsDiamondCardActive);
        ConsentToggle.SetQuietly(DeviceAdverts.ConsentApplies);
        VIPPass.Changed.AddListener(TryOnVIPPass);
        DiamondCard.Changed.AddListener(TryOnDiamondCard);
        ConsentToggle.Changed.AddListener(OnConsentToggle);
        SecretBoxTestBtn.Clicked.AddListener(TryTestSecretBoxRandomReward);
        ClearPackageRecordButton.Clicked.AddListener(ClearPackageRecord);
        CompleteNextOnlineRewardButton.Clicked.AddListener(CompleteNextOnlineReward);
    }

    protected override void OnUpdate()
    {
        // Runs every frame, but the text is built only when the timestamp has changed.
        if (secondOnShow == TimeUtil.Timestamp)
            return;
        secondOnShow = TimeUtil.Timestamp;
        TimeNow.Text = TimeUtil.UtcNow.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
    }
}
