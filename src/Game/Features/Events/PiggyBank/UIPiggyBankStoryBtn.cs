using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>The bank within a story: in sight while the reader chooses, and its count rolls when something was saved.</summary>
public sealed class UIPiggyBankStoryBtn : StoryActivityBtn
{
    private const string IsInParameter = "IsIn", Collect = "Collect";

    [Field] private Animator Anim = null!, IconAnim = null!, CandyAnim = null!;

    /// <summary>Seconds until it leaves, and that the count rolls.</summary>
    [Field] private float StayTime = 0.5f, GrowUpTime = 0.5f;

    [Field] private UITextLocalization CountText = null!;

    private Tween? outTween, rolling;
    private int shownCount;
    private bool IsIn;

    private static int Score => PlayerDataManager.Instance.PiggyBankScore;

    public override void Init() => ShowCount(Score);

    protected override void OnCreate() => Btn.Clicked.AddListener(static () => WindowManager.Instance?.OpenPanel(nameof(UIPopPiggyBank)));

    protected override void OnEnable()
    {
        this.Listen<ShowPiggyBankBtnEvent>(OnShow);
        this.Listen<HidePiggyBankBtnEvent>(OnHide);
        this.Listen<PiggyBankExpUpEvent>(OnSaved);
        this.Listen<PiggyBankBtnRefreshEvent>(OnRefresh);
        // The button shows no time, but the offer ends on time also during reading.
        StartRoutine(Countdown.Run(static () => ActivitiesManager.Instance.GetPiggyBankLeftTime(), static () => { }, static () => { }));
    }

    private void ShowCount(int count) => CountText.text = Quorvel.UI.CountText.Times(shownCount = count);

    /// <summary>Not while a choice is on screen, nor before what was saved has arrived.</summary>
    private void CheckOut()
    {
        if (IsIn || rolling is not null)
            return;
        outTween?.Kill();
        outTween = Tweens.Call(StayTime, () => Anim.SetBool(IsInParameter, false)).OwnedBy(this);
    }

    private void OnShow(ShowPiggyBankBtnEvent _)
    {
        IsIn = true;
        outTween?.Kill();
        Anim.SetBool(IsInParameter, true);
    }

    private void OnHide(HidePiggyBankBtnEvent _)
    {
        IsIn = false;
        CheckOut();
    }

    private void OnRefresh(PiggyBankBtnRefreshEvent _) => Init();

    /// <summary>When what was saved has flown here.</summary>
    private void OnSaved(PiggyBankExpUpEvent _)
    {
        var flight = GlobalSettings.Current.piggyBankFlyTime;
        outTween?.Kill();
        rolling?.Kill();
        rolling = new Sequence().OwnedBy(this)
            .Insert(flight, Tween.Float(() => shownCount, value => ShowCount((int)value), Score, GrowUpTime))
            .InsertCallback(flight, () =>
            {
                IconAnim.SetTrigger(Collect);
                CandyAnim.SetTrigger(Collect);
                AurivoxAudioManager.Instance.PostUISfxPlay("SFX_SugerHit");
            })
            .OnComplete(() =>
            {
                rolling = null;
                CheckOut();
            });
    }
}
