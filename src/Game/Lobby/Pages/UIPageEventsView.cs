using System.Numerics;
using Quorvel.RedpointSystem;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>
/// The lobby's third page: tasks, and a card for everything that runs. It decides which cards show and looks again whenever their owner
/// says that something changed. A swipe changes the tab.
/// </summary>
public sealed class UIPageEventsView : Component
{
    private const int TasksTab = 0, EventsTab = 1;

    public enum MoveType
    {
        Title,
        Card,
    }

    /// <summary>Something that comes in when its tab does.</summary>
    public sealed class Move
    {
        [Field] public MoveType _Type;
        [Field] public UIEventCardBase _Card = null!;
    }

    [Field] private List<Move> _MoveList = [];

    /// <summary>Seconds between two cards, between two titles, until the first title, and until the page can be scrolled.</summary>
    [Field] private float _cardMoveTemp = 0.05f, _titleMoveTemp = 0.05f, _titleMoveStart, _canMoveTemp = 0.3f;

    [Field] private ScrollView _Scroll = null!;
    [Field] private UIEventScrollView _EventScroll = null!;
    [Field] private SceneObject _Content = null!;
    [Field] private SceneObject? topArea, topArea2, bottomArea;
    [Field] private UITapBar TapBar = null!;
    [Field] private SceneObject TasksGroup = null!, EventsGroup = null!;
    [Field] private float DragThreshold = 200;

    [Field] private UICalRewardEventBlock _CalRewardEvent = null!;
    [Field] private UIEventVIPSubscription _VIPSubEvent = null!;
    [Field] private UIEventDiamondCard _DiamondCardEvent = null!;
    [Field] private UIEventNotification _NotificationEvent = null!;
    [Field] private UIEventBindEmail _BindEmailEvent = null!;
    [Field] private UIEventDailyCheckIn _PopOnlineEvent = null!;
    [Field] private UIEventWatchAd _WatchAdEvent = null!;
    [Field] private UIEventReadingReward _ReadingRewardEvent = null!;
    [Field] private UIEventLimitedPack _LimitedPackEvent = null!;
    [Field] private UIEventLimitedProgressPack _LimitedProgressPackEvent = null!;
    [Field] private UIEventSecretBox _SecretBoxEvent = null!;
    [Field] private UIEventSignInSevenDays _SignInSevenDaysEvent = null!;
    [Field] private UIEventKeyFree _KeyFreeEvent = null!;
    [Field] private UIEventPiggyBank _PiggyBankEvent = null!;
    [Field] private UIEventJigsawPuzzle _PuzzleEvent = null!;
    [Field] private UIEventInviteFriends _InviteFriendsEvent = null!;
    [Field] private UIEventEnterInvitationCode _EnterInvitationCodeEvent = null!;

    /// <summary>The lists of tasks and the clocks above them.</summary>
    [Field] private EventsTaskLists Tasks = null!;

    private Sequence? sequence;
    private Vector2 startPos;

    private static ActivitiesManager Activities => ActivitiesManager.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <summary>Each time the page becomes the current one.</summary>
    public void InitView()
    {
        if (!Player.IsValid())
            return;
        _CalRewardEvent.InitView();
        _VIPSubEvent.InitView();
        _DiamondCardEvent.InitView();
        _NotificationEvent.InitView();
        _BindEmailEvent.Object.SetActive(Player.CanBindEmail());
        RefreshOnlineTime();
        RefreshWatchAd();
        ShowActivities();
        _InviteFriendsEvent.InitView();
        _EnterInvitationCodeEvent.InitView();
        TasksGroup.SetActive(true);
        EventsGroup.SetActive(false);
        StayToMove();
        TapBar.Init();
        TapBar.RegisterTapAction(TasksTab, () => OpenTab(TasksGroup));
        TapBar.RegisterTapAction(EventsTab, () => OpenTab(EventsGroup));
        CheckInitTap();
        Layout.RebuildNow(_Content);
    }

    /// <summary>Ends the way in; all cards wait for the next one.</summary>
    public void StayToMove()
    {
        sequence?.Kill();
        sequence = null;
        _Content.Box.AnchoredPosition -= new Vector2(0, _Content.Box.OffsetMax.Y);
        _EventScroll.SetMove(false);
        foreach (var move in Moving())
        {
            move._Card._Anim!.SetBool("move", false);
            move._Card._Anim.Play("idle");
        }
    }

    public void InitMove() => StayToMove();

    public void StartMove()
    {
        sequence = new Sequence().For(Object);
        var moving = Moving().ToLookup(static move => move._Type);
        Insert(moving[MoveType.Card], 0, _cardMoveTemp);
        Insert(moving[MoveType.Title], _titleMoveStart, _titleMoveTemp);
        sequence.InsertCallback(_canMoveTemp, () => _EventScroll.SetMove(true));

        void Insert(IEnumerable<Move> moves, float at, float interval)
        {
            foreach (var move in moves)
            {
                sequence.InsertCallback(at, () => move._Card._Anim!.SetBool("move", true));
                at += interval;
            }
        }
    }

    /// <summary>Without any task the events come first.</summary>
    public void CheckInitTap() => TapBar.ToggleSort(TasksGroup.Children.Any(static child => child.ActiveSelf) ? TasksTab : EventsTab);

    public void ToggleSort(int index) => TapBar.ToggleSort(index);

    public void RefreshWatchAd()
    {
        var isOffered = AdvertisementManager.IsShowLobbyAd() || AdvertisementManager.IsInVIPDoubleLobbyAdCountDown();
        if (!isOffered)
            RedpointManager.Instance.TriggerRedpoint(RedpointEventType.WatchAd);
        Offer(_WatchAdEvent, isOffered);
        if (isOffered)
            _WatchAdEvent.InitView();
    }

    // A drag that began on a card

    public void BeginDragAction(PointerEvent pointer) => _Scroll.OnBeginDrag(pointer);

    public void DragAction(PointerEvent pointer) => _Scroll.OnDrag(pointer);

    public void EndDragAction(PointerEvent pointer) => _Scroll.OnEndDrag(pointer);

    // The lists of tasks

    public void RefreshReturnRewardArea() => Tasks.RefreshReturnRewardArea();

    public void RefreshDailyTask() => Tasks.RefreshDailyTask();

    public void RefreshWeeklyTask() => Tasks.RefreshWeeklyTask();

    public void RefreshVipTask() => Tasks.RefreshVipTask();

    public void ShowInAnim() => Tasks.ShowInAnim();

    public void ShowIdle2Anim() => Tasks.ShowIdle2Anim();

    public void ClearAllDailyTask() => Tasks.ClearAllDailyTask();

    public void ClearAllWeeklyTask() => Tasks.ClearAllWeeklyTask();

    public void ClearAllVipTask() => Tasks.ClearAllVipTask();

    /// <summary>Each part lays itself out when it changes.</summary>
    public void Rebuild() { }

    // What the cards lead into

    public void OpenVIPView() => UISubviewVIPIntroduction.OpenAsPopup();

    public void OpenDailyView() => Open("UIPopOnlineTimeReward");

    public void OpenCalendarRewardView()
    {
        if (WindowManager.Instance?.LoadPanel<UIPopCalendarReward>(nameof(UIPopCalendarReward)) is not { } view)
            return;
        view.InitView();
        view.Open();
    }

    public void OpenDiamondCardView() => Open("UIPopDiamondCard");

    public void OpenInviteFriendsView()
    {
        if (InviteFriendsManager.Instance.CouldOpenInviteFriendsView())
            WindowManager.Instance?.LoadPage<UISubviewInviteFriends>()?.Open();
        else
            UIPopCommonWarningMin.CreateView("TIPS_CONT_INVITE_FRIENDS_DES", "TIPS_CONT_INVITE_FRIENDS_TITLE", "BTN_CONT_INVITE_FRIENDS", "", true)?.Open();
    }

    public void OpenEnterInvitationCodeView() => Open("UIPopInviteCode");

    public void OpenReadingRewardView() => UISubviewReadingReward.OpenAsPopup();

    public void OnReturnRewardExpandButtonClick()
    {
        Activities.RefreshReturnRewardDict();
        Open("UIPopReturnReward");
    }

    protected override void OnCreate()
    {
        PageMargins.LeaveCutouts([topArea, topArea2], bottomArea);
        _EventScroll.DragBegan += RememberStart;
        _EventScroll.DragEnded += CheckSwipe;
    }

    protected override void OnEnable()
    {
        this.Listen<CalendarRewardCollectEvent>(_ => _CalRewardEvent.InitView());
        this.Listen<PopOnlineTimeRewardCollectEvent>(_ => RefreshOnlineTime());
        this.Listen<DiamondCardSuccessEvent>(_ => _DiamondCardEvent.InitView());
        this.Listen<OnPlayerGroupingChangeEvent>(_ => RefreshWatchAd());
        this.Listen<WatchAdRefreshEvent>(_ => RefreshWatchAd());
        this.Listen<ReadingRewardOpenOrCloseEvent>(_ => Refresh(_ReadingRewardEvent));
        this.Listen<EventCardBeginDragEvent>(e => BeginDragAction(e.StartPos));
        this.Listen<EventCardDragEvent>(e => DragAction(e.Pos));
        this.Listen<EventCardEndDragEvent>(e => EndDragAction(e.EndPos));
        this.Listen<LimitedPackOpenOrCloseEvent>(_ => Refresh(_LimitedPackEvent));
        this.Listen<LimitedProgressPackOpenOrCloseEvent>(_ => Refresh(_LimitedProgressPackEvent));
        this.Listen<SecretBoxEventOpenOrCloseEvent>(_ => Refresh(_SecretBoxEvent));
        this.Listen<SignInSevenDaysOpenOrCloseEvent>(_ => Refresh(_SignInSevenDaysEvent));
        this.Listen<KeyFreeOpenOrCloseEvent>(_ => Refresh(_KeyFreeEvent));
        this.Listen<PiggyBankOpenOrCloseEvent>(_ => Refresh(_PiggyBankEvent));
        this.Listen<PuzzleOpenOrCloseEvent>(_ => Refresh(_PuzzleEvent));
        this.Listen<BindEmailCompleteEvent>(_ => _BindEmailEvent.Object.SetActive(false));
        this.Listen<PurchaseSubscriptionEvent>(OnSubscription);
        this.Listen<NewDayEvent>(OnNewDay);
    }

    private static void Open(string popup) => WindowManager.Instance?.OpenPanel(popup);

    private static void Show(UIActivityCard card)
    {
        card.Object.SetActive(card.IsRunning);
        if (card.Object.ActiveSelf)
            card.InitView();
    }

    private IEnumerable<Move> Moving() => _MoveList.Where(static move => move._Card.Object.ActiveInHierarchy && move._Card._Anim.Alive()).ToList();

    private void ShowActivities()
    {
        foreach (var card in EventsGroup.GetAllInChildren<UIActivityCard>(includeInactive: true))
            Show(card);
    }

    private void Refresh(UIActivityCard card)
    {
        Show(card);
        if (!card.Object.ActiveSelf)
            Layout.RebuildNow(_Content);
    }

    private void OpenTab(SceneObject tab)
    {
        TasksGroup.SetActive(tab == TasksGroup);
        EventsGroup.SetActive(tab == EventsGroup);
        if (tab == TasksGroup)
        {
            TaskManager.Instance.PayWhatIsDue();
            Tasks.Refresh();
        }
        else
        {
            // Some may have begun while the page was open.
            ShowActivities();
        }
        Layout.RebuildNow(_Content);
        StayToMove();
        StartMove();
        if (tab == TasksGroup)
            ShowInAnim();
    }

    private void RememberStart(PointerEvent pointer) => startPos = pointer.Position;

    private void CheckSwipe(PointerEvent pointer)
    {
        var way = Object.Box.FromScreen(pointer.Position) - Object.Box.FromScreen(startPos);
        if (Math.Abs(way.X) > Math.Abs(way.Y) && Math.Abs(way.X) >= DragThreshold)
            TapBar.ToggleSort(way.X < 0 ? TasksTab : EventsTab);
    }

    private void RefreshOnlineTime()
    {
        Offer(_PopOnlineEvent, _PopOnlineEvent.CanCollect());
        if (_PopOnlineEvent.Object.ActiveSelf)
            _PopOnlineEvent.InitView();
    }

    /// <summary>For a card that comes or goes while the others stand.</summary>
    private void Offer(UIEventCardBase card, bool isOffered)
    {
        if (isOffered == card.Object.ActiveSelf)
            return;
        card.Object.SetActive(isOffered);
        Layout.RebuildNow(_Content);
        if (!isOffered || !card._Anim.Alive())
            return;
        card._Anim.SetBool("move", true);
        card._Anim.Play("idle2");
    }

    private void OnNewDay(NewDayEvent _)
    {
        RefreshOnlineTime();
        RefreshWatchAd();
    }

    private void OnSubscription(PurchaseSubscriptionEvent _)
    {
        // Subscribers have more gifts.
        RefreshOnlineTime();
        if (TasksGroup.ActiveInHierarchy)
            Tasks.Refresh();
    }
}
