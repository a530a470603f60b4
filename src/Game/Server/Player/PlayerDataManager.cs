using Quorvel.CoreUtil;

namespace Quorvel.UserData;

/// <summary>
/// Owns the player's document and what every story remembers of its reader. Others read and change both in place, through here, and
/// mark what they changed. The changes are saved soon after, and uploaded with the next <see cref="Save"/>. Main thread only.
/// </summary>
public sealed partial class PlayerDataManager : Singleton<PlayerDataManager>
{
    private PlayerModel? playerModel;

    /// <summary>Unix milliseconds.</summary>
    public long LoginTimeBeforeThisLogin { get; set; }

    /// <summary>0 before the login.</summary>
    public int UserId => playerModel?.UserId ?? 0;

    private PlayerModel Document => playerModel ?? throw NoPlayer();

    public void Init(PlayerModel playerModel)
    {
        if (this.playerModel is { } before && before.UserId != playerModel.UserId)
        {
            SaveLocal();
            ClearStoryDetailStatus();
            SimpleSingletons.EndPlayer();
        }
        DocumentGaps.Fill(playerModel);
        this.playerModel = playerModel;
        InitPayments(playerModel.PaymentModule);
        liveEvents = new LiveEvents(playerModel.EventModule, Change);
        origins = new DiamondOrigins(playerModel.PaymentModule, liveEvents, UpdateDirtyFlag);
        calendar = new GiftCalendar(playerModel.EventModule, UpdateDirtyFlag);
        jigsaw = new JigsawRound(playerModel.EventModule, Change);
        tasks = new TaskRecords(playerModel.TaskModule, playerModel.EventModule);
        (isInSyncTicket, askedTickets, doubt) = (false, default, 0);
        avatar = null;
        given.Clear();
        Invitees = [];
        completedChaptersOfAllStories = null;
        ForgetSaves();
    }

    public bool IsValid() => playerModel is not null;

    /// <summary>Begins a new login day when the UTC day has changed.</summary>
    public void CheckIsNextDay()
    {
        var now = TimeUtil.MilliTimestamp;
        var lifecycle = Document.LifecycleModule;
        if (TimeUtil.IsSameDayUtc(now, lifecycle.LastLoginTime))
            return;
        lifecycle.LastLoginTime = now;
        lifecycle.DailyLoginTimes = 1;
        lifecycle.TotalLoginDays++;
        lifecycle.DailyWatchAdCount = 0;
        UpdateDirtyFlag();
    }

    /// <summary>By chapters completed or days played, as configured.</summary>
    public bool CheckIsNewPlayer() =>
        TotalCompleteChapterCount() < DataEntityManager.Instance.GetKVInt("NewPlayerCompletedChaptersCountLimit")
        || Document.LifecycleModule.TotalLoginDays < DataEntityManager.Instance.GetKVInt("NewPlayerLoginDayCountLimit");

    protected override void OnLateUpdate() => SaveLocalInTime();

    protected override void OnPause(bool paused)
    {
        if (paused)
            SaveLocal();
    }

    protected override void OnQuit()
    {
        SaveLocal();
        LocalStorage.Flush();
    }

    private static InvalidOperationException NoPlayer() => new("No player has logged in.");
}
