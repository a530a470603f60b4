using Quorvel.UserData;
using static Quorvel.RedpointSystem.RedpointType;

namespace Quorvel.RedpointSystem;

/// <summary>
/// Counts what waits for the player. A view registers its badge when it starts; whoever changes what badges count names the change, and
/// nobody sets a badge himself. Only badges on the screen are counted.
/// </summary>
public sealed partial class RedpointManager : SimpleSingleton<RedpointManager>
{
    private const int MostShown = 99;

    private readonly Dictionary<RedpointType, RedpointCell> RegisterRedpointDic = [];

    private readonly Dictionary<RedpointEventType, RedpointType[]> RedpointTriggerDic = new()
    {
        [RedpointEventType.GetCalenardReward] = [CalenardRewards_Redpoint, Event_Redpoint, Event_Cases_Redpoint],
        [RedpointEventType.GetDailyCheckInReward] = [DailyCheckIn_Redpoint, Event_Redpoint, Event_Cases_Redpoint],
        [RedpointEventType.CalenardRewardRefresh] = [CalenardRewards_Redpoint, Event_Redpoint, Event_Cases_Redpoint],
        [RedpointEventType.DailyCheckInRefresh] = [DailyCheckIn_Redpoint, Event_Redpoint, Event_Cases_Redpoint],
        [RedpointEventType.ReadMail] = [MailBox_Redpoint, Me_Redpoint],
        [RedpointEventType.CollectMail] = [MailBox_Redpoint, Me_Redpoint],
        [RedpointEventType.WatchAd] = [Event_Redpoint, Watch_Lobby_Ad_Redpoint, Event_Cases_Redpoint],
        [RedpointEventType.MyComment] = [Me_Redpoint, MyComment_Redpoint],
        [RedpointEventType.ReadingReward] = [Event_Redpoint, ReadingReward_Redpoint, Event_Activity_Redpoint],
        [RedpointEventType.SignInSevenDays] = [Event_Redpoint, SignInSevenDays_Redpoint, Event_Activity_Redpoint],
        [RedpointEventType.KeyFree] = [Event_Redpoint, KeyFree_Redpoint, Event_Activity_Redpoint],
        [RedpointEventType.LimitedPack] = [Event_Redpoint, LimitedPack_Redpoint, Event_Activity_Redpoint],
        [RedpointEventType.UserImage] = [.. Enumerable.Range((int)UserImage_Redpoint, 11).Select(static kind => (RedpointType)kind)],
        [RedpointEventType.Facebook_Follow_Us] = [Event_Redpoint, Facebook_Follow_Us_Redpoint, Event_Cases_Redpoint],
        [RedpointEventType.JigsawPuzzle] = [Event_Redpoint, JigsawPuzzle_RedPoint, Event_Activity_Redpoint],
        [RedpointEventType.Task] = [Event_Redpoint, Task_RedPoint, Vip_Task1_RedPoint, Vip_Task2_RedPoint, Vip_Task3_RedPoint],
        [RedpointEventType.Notification] = [Event_Redpoint, Event_Cases_Redpoint, NotificationEvent_RedPoint],
        [RedpointEventType.BindEmail] = [Event_Redpoint, Event_Cases_Redpoint, BindEmail_RedPoint],
        [RedpointEventType.LimitedProgressPack] = [Event_Redpoint, LimitedProgressPack_Redpoint, Event_Activity_Redpoint],
        [RedpointEventType.SecretBox] = [Event_Redpoint, SecretBox_Redpoint, Event_Activity_Redpoint],
    };

    /// <summary>A badge shows the sum of its rules.</summary>
    private Dictionary<RedpointType, Func<int>[]> RedpointRefreshDic = [];

    /// <summary>The badge that was there first stays as long as its object does.</summary>
    public void RegisterRedpoint(RedpointType type, RedpointCell redpointCell)
    {
        if (RegisterRedpointDic.TryGetValue(type, out var known) && !known.IsNull())
            LogUtil.Error($"[Redpoint] RedpointCell already register! type: {type}");
        else
            RegisterRedpointDic[type] = redpointCell;
        RefreshRedpoint(type);
    }

    public void RefreshRedpoint(RedpointType type)
    {
        if (!RedpointRefreshDic.TryGetValue(type, out var rules) || !RegisterRedpointDic.TryGetValue(type, out var cell) || cell.IsNull())
            return;
        ShowRedpoint(PlayerDataManager.Instance.IsValid() ? rules.Sum(static rule => rule()) : 0, cell);
    }

    /// <summary>Something that badges count has changed.</summary>
    public void TriggerRedpoint(RedpointEventType redpointEventType)
    {
        foreach (var type in RedpointTriggerDic.GetValueOrDefault(redpointEventType) ?? [])
            RefreshRedpoint(type);
    }

    public void RefreshAllRedpoint()
    {
        MailManager.Instance.RequestMails();
        foreach (var type in Enum.GetValues<RedpointType>())
            RefreshRedpoint(type);
    }

    public void ShowRedpoint(int count, RedpointCell? redpointCell)
    {
        if (redpointCell is null)
        {
            LogUtil.Error("[Redpoint] ShowRedpoint error! RedpointCell is null");
            return;
        }
        if (redpointCell.Obj.Alive())
            redpointCell.Obj.SetActive(count > 0);
        if (!redpointCell.CountText.Alive())
            return;
        redpointCell.CountText.Object.SetActive(count > 0);
        if (count > 0)
            redpointCell.CountText.text = GetCountFormat(count);
    }

    public string GetCountFormat(int count) => $"{Math.Min(count, MostShown)}";

    public void OnRefreshMailListEvent(RefreshMailListEvent _)
    {
        RefreshRedpoint(Me_Redpoint);
        RefreshRedpoint(MailBox_Redpoint);
    }

    protected override bool IsOfPlayer => true;

    protected override void Init()
    {
        base.Init();
        TamberEventManager.AddListener<RefreshMailListEvent>(OnRefreshMailListEvent);
        TamberEventManager.AddListener<PurchaseSubscriptionEvent>(OnSubscription);
        TamberEventManager.AddListener<NewDayEvent>(OnNewDay);
        RedpointRefreshDic = MakeRules();
        PlayerCommentsManager.Instance.RequestMyComment();
    }

    public override void Destroy()
    {
        base.Destroy();
        TamberEventManager.RemoveListener<RefreshMailListEvent>(OnRefreshMailListEvent);
        TamberEventManager.RemoveListener<PurchaseSubscriptionEvent>(OnSubscription);
        TamberEventManager.RemoveListener<NewDayEvent>(OnNewDay);
    }

    /// <summary>Subscribers have tasks of their own, some of them done before they subscribed.</summary>
    private void OnSubscription(PurchaseSubscriptionEvent _) => TriggerRedpoint(RedpointEventType.Task);

    /// <summary>Gifts wait again, whatever page is open.</summary>
    private void OnNewDay(NewDayEvent _)
    {
        TriggerRedpoint(RedpointEventType.GetCalenardReward);
        TriggerRedpoint(RedpointEventType.GetDailyCheckInReward);
        TriggerRedpoint(RedpointEventType.WatchAd);
        TriggerRedpoint(RedpointEventType.SignInSevenDays);
    }
}
