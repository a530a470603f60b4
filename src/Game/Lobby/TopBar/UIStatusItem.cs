using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>One balance of the top bar: how much, when the next free one comes, and the way to more.</summary>
public sealed class UIStatusItem : Component
{
    private const string IsIn = "IsIn";

    private static readonly Wait countdownInterval = Wait.Seconds(1);

    [Field] public Item ItemType;
    [Field] private UITextLocalization Text = null!;

    [Field] private SceneObject? Icon;

    /// <summary>Shows how long the next ticket takes.</summary>
    [Field] private bool HasCountDown;

    [Field] private SceneObject? CountDown;
    [Field] private UITextLocalization? Time;
    [Field] private SceneObject? Plus;
    [Field] private Button? Btn;
    [Field] private Animator Anim = null!;

    /// <summary>Shines when something won arrives.</summary>
    [Field] private SceneObject? Fx;

    [Field] private float FxDuration = 1.15f;

    private bool _isOpeningStore, _isOpeningCoinExchange, _isOpeningTask, _isHideCountDown;
    private Tween? shining;

    /// <summary>The exchange that was opened from the top bar, by whichever item.</summary>
    private static UIPopCoinExchange? uiPopCoinExchange;

    public bool IsShown { get; private set; }

    /// <summary>Whole thousands as "k", whole millions as "m".</summary>
    public static string GetStatusFormattedString(int count) => count switch
    {
        < 10_000 => count.ToString(),
        < 1_000_000 => $"{count / 1000}k",
        _ => $"{count / 1_000_000}m",
    };

    /// <summary>Where something won flies to: the counter on screen, which a page may have itself, or the one that the top bar can show.</summary>
    public static UIStatusItem? CounterOf(Item type)
    {
        var counters = Scenes.FindAll<UIStatusItem>().FindAll(item => item.ItemType == type);
        return counters.Find(static item => item.IsShown) ?? counters.FirstOrDefault();
    }

    /// <summary>Puts the goal of something won below or above its counter, which moves with the length of all numbers beside it.</summary>
    public static SceneObject Align(SceneObject goal, Item type)
    {
        if (CounterOf(type)?.Icon is { } icon)
            goal.Position = goal.Position with { X = icon.Position.X };
        return goal;
    }

    public void PlayAnim(string name, bool isIn)
    {
        if (name == IsIn)
            IsShown = isIn;
        Anim.SetBool(name, isIn);
    }

    public void OpenStore()
    {
        if (_isOpeningCoinExchange && uiPopCoinExchange.Alive())
            uiPopCoinExchange.Close();
        uiPopCoinExchange = null;
        if (!_isOpeningStore)
            WindowManager.Instance?.LoadPanel<UIBaseAnimationView>("UIPopStore")?.Open();
        TamberEventManager.Raise(new UpdateStoreViewEvent(ItemType));
    }

    public void OpenCoinExchange()
    {
        if (_isOpeningCoinExchange || WindowManager.Instance?.LoadPanel<UIPopCoinExchange>("UIPopCoinExchange") is not { } exchange)
            return;
        uiPopCoinExchange = exchange;
        if (_isOpeningStore || _isOpeningTask)
        {
            exchange.HideTips();
            exchange.NeedReshowLog = true;
        }
        TamberEventManager.Raise(new HideCloseBtnEvent());
        _isOpeningCoinExchange = true;
        exchange.Open();
    }

    // The bar comes up with its balances in sight.
    protected override void OnCreate() => PlayAnim(IsIn, true);

    protected override void OnStart() => Fx?.SetActive(false);

    protected override void OnEnable()
    {
        this.Listen<UpdateStatusCount>(OnUpdateStatusCount);
        this.Listen<ChangeStoreStateEvent>(OnChangeStoreState);
        this.Listen<ChangeCoinExchangeStateEvent>(OnChangeCoinExchangeState);
        this.Listen<ChangeTaskStateEvent>(OnChangeTaskState);
        this.Listen<ShowStatusFxEvent>(OnShowStatusFx);
        this.Listen<ShowCountDownEvent>(OnShowCountDown);
        this.Listen<HideCountDownEvent>(OnHideCountDown);
        // It may have changed while other views had the bar to themselves.
        ShowCount();
        RefreshCountDown();
    }

    private void OnUpdateStatusCount(UpdateStatusCount e)
    {
        if (e.Type != ItemType)
            return;
        ShowCount();
        RefreshCountDown();
    }

    private void OnChangeStoreState(ChangeStoreStateEvent e) => _isOpeningStore = e.IsOpeningStore;

    private void OnChangeCoinExchangeState(ChangeCoinExchangeStateEvent e) => _isOpeningCoinExchange = e.IsOpeningCoinExchange;

    private void OnChangeTaskState(ChangeTaskStateEvent e) => _isOpeningTask = e.IsOpeningTask;

    private void OnShowStatusFx(ShowStatusFxEvent e)
    {
        if (e.Type != ItemType || !IsShown)
            return;
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_RewardHit");
        Anim.Play("hit");
        if (Fx is null)
            return;
        Fx.SetActive(true);
        shining?.Kill();
        shining = Tweens.Call(FxDuration, () => Fx.SetActive(false)).OwnedBy(this);
    }

    private void OnShowCountDown(ShowCountDownEvent e)
    {
        if (e.Type == ItemType)
            SuppressCountDown(false);
    }

    private void OnHideCountDown(HideCountDownEvent e)
    {
        if (e.Type == ItemType)
            SuppressCountDown(true);
    }

    private void SuppressCountDown(bool isHidden)
    {
        _isHideCountDown = isHidden;
        if (isHidden)
            CountDown?.SetActive(false);
        else
            RefreshCountDown();
        Plus?.SetActive(!isHidden);
        if (Btn.Alive())
            Btn.Enabled = !isHidden;
    }

    private void ShowCount() => Text.SetTextDirect(GetStatusFormattedString(PlayerDataManager.Instance.GetItemCount(ItemType)));

    private void RefreshCountDown()
    {
        if (!HasCountDown || _isHideCountDown || !Object.ActiveInHierarchy)
            return;
        StopAllRoutines();
        var left = PlayerDataManager.Instance.GetNextRecoveryLeftTime();
        CountDown?.SetActive(left >= 0);
        if (left >= 0)
            Time?.SetTextDirect(ActivitiesManager.Clock(left));
        StartRoutine(CountOneSecond());
    }

    private System.Collections.IEnumerator CountOneSecond()
    {
        yield return countdownInterval;
        RefreshCountDown();
    }
}
