using System.Numerics;
using Quorvel;
using Quorvel.RedpointSystem;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>The reading pass within a story: in sight while the reader chooses, and its bar grows with what reading brings.</summary>
public sealed class UIReadingRewardBtn : StoryActivityBtn
{
    private const string IsInParameter = "IsIn";

    [Field] private Animator Anim = null!;
    [Field] private Slider Slider = null!;

    /// <summary>The glow runs along the bar.</summary>
    [Field] private SceneObject SliderFillArea = null!, SliderFX = null!;

    /// <summary>With nothing to claim, and with something.</summary>
    [Field] private SceneObject Close = null!, Open = null!;

    /// <summary>Seconds for the whole bar, and until it leaves.</summary>
    [Field] private float GrowUpSpeed = 1, StayTime = 0.5f;

    [Field] private float SliderMin = 0.1f;

    private Tween? outTween, growing;
    private int ShowingLevel, ShowingExp;

    /// <summary>The bar is on its way to its end, from which it begins anew.</summary>
    private bool wraps;
    private bool IsIn;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public override void Init()
    {
        growing?.Kill();
        (growing, ShowingLevel, ShowingExp, wraps, IsIn) = (null, Player.ReadingRewardLevel, Player.ReadingRewardExp, false, false);
        SliderFX.SetActive(false);
        Slider.Value = Target();
        RefreshLook();
    }

    protected override void OnCreate() => Btn.Clicked.AddListener(() =>
    {
        Btn.Interactable = false;
        UISubviewReadingReward.OpenAsPopup(() =>
        {
            if (!Btn.Alive())
                return;
            Btn.Interactable = true;
            // Levels can be bought there, and their gifts left for later.
            Init();
        });
    });

    protected override void OnEnable()
    {
        this.Listen<ShowReadingRewardBtnEvent>(OnShow);
        this.Listen<HideReadingRewardBtnEvent>(OnHide);
        this.Listen<ReadingRewardExpUpEvent>(OnGrown);
        this.Listen<ReadingRewardBtnRefreshEvent>(OnClaimed);
        // The button shows no time, but the season ends on time also during reading.
        StartRoutine(Countdown.Run(static () => Player.IsInReadingRewardDuration() ? 1 : 0, static () => { }, ActivitiesManager.Instance.CountDownEnd));
    }

    /// <summary>Where the bar belongs.</summary>
    private float Target()
    {
        var (rows, level) = (DataEntityManager.Instance.LoadReadingRewards(), Player.ReadingRewardLevel);
        var part = 0f;
        if (level > 0 && !rows.Exists(row => row.LevelID == level))
            LogUtil.Error("[UIReadingRewardBtn] {0} not have level {1} config!", Player.ReadingRewardConfigId, level);
        else
            part = rows.Find(row => row.LevelID == level + 1) is { } next ? Math.Min(1, Player.ReadingRewardExp / (float)next.RequiredExp) : 1;
        return SliderMin + part * (1 - SliderMin);
    }

    private void RefreshLook()
    {
        var hasGift = RedpointManager.Instance.UnclaimedReadingReward() > 0;
        Open.SetActive(hasGift);
        Close.SetActive(!hasGift);
    }

    /// <summary>Not while a choice is on screen or the bar grows.</summary>
    private void CheckOut()
    {
        if (IsIn || growing is not null)
            return;
        outTween?.Kill();
        outTween = Tweens.Call(StayTime, () => Anim.SetBool(IsInParameter, false)).OwnedBy(this);
    }

    private void OnShow(ShowReadingRewardBtnEvent _)
    {
        IsIn = true;
        outTween?.Kill();
        Anim.SetBool(IsInParameter, true);
    }

    private void OnHide(HideReadingRewardBtnEvent _)
    {
        IsIn = false;
        CheckOut();
    }

    private void OnGrown(ReadingRewardExpUpEvent _)
    {
        growing?.Kill();
        var (target, value) = (Target(), Slider.Value);
        var way = new Sequence().OwnedBy(this);
        // However many levels were won, the bar wraps once; more can come on its way.
        wraps |= ShowingLevel < Player.ReadingRewardLevel;
        if (wraps)
            way.Append(Grow(1, GrowUpSpeed * (1 - value))).AppendCallback(() =>
            {
                wraps = false;
                Place(0);
            }).Append(Grow(target, GrowUpSpeed * target));
        else if (ShowingExp < Player.ReadingRewardExp)
            way.Append(Grow(target, GrowUpSpeed * Math.Max(0, target - value)));
        Place(value);
        SliderFX.SetActive(true);
        growing = way.OnComplete(() =>
        {
            growing = null;
            SliderFX.SetActive(false);
            CheckOut();
        });
        RefreshLook();
        (ShowingLevel, ShowingExp) = (Player.ReadingRewardLevel, Player.ReadingRewardExp);
    }

    private Tween Grow(float to, float seconds) => Tween.Float(() => Slider.Value, Place, to, seconds).Ease(Ease.OutSine);

    private void Place(float value)
    {
        Slider.Value = value;
        SliderFX.Box.AnchoredPosition = new Vector2(value * SliderFillArea.Box.Width, 0);
    }

    private void OnClaimed(ReadingRewardBtnRefreshEvent _) => Init();
}
