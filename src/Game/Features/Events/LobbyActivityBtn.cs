namespace Quorvel.UI;

/// <summary>A button at the lobby's edge that is there as long as its activity runs, and says how long that is.</summary>
public abstract class LobbyActivityBtn(LobbyActivity activity) : LobbyRightBarBtn
{
    [Field] private Button Button = null!;
    [Field] private UITextLocalization TimeText = null!;

    public override bool RefreshBtn()
    {
        if (activity.IsRunning())
            EnableButton();
        else
            DisableButton();
        return Object.ActiveSelf;
    }

    public void EnableButton() => Object.SetActive(true);

    public void DisableButton() => Object.SetActive(false);

    public void RefreshCountDown()
    {
        StopAllRoutines();
        StartRoutine(Countdown.Run(activity.LeftTime, () => activity.ShowLeftTime(TimeText, false), DisableButton));
    }

    /// <summary>For buttons that look different now and then. These don't.</summary>
    public virtual void RefreshShow() { }

    public virtual void OnBtn() => WindowManager.Instance?.OpenPanel(activity.Popup);

    protected override void OnCreate() => Button.Clicked.AddListener(OnBtn);

    protected override void OnEnable() => RefreshCountDown();
}

public sealed class UILimitedPackBtn() : LobbyActivityBtn(LobbyActivity.LimitedPack)
{
    protected override void OnEnable()
    {
        this.Listen<PurchaseLimitedPackSuccessEvent>(OnBought);
        base.OnEnable();
    }

    private void OnBought(PurchaseLimitedPackSuccessEvent _) => RefreshBtn();
}

public sealed class UIPiggyBankBtn() : LobbyActivityBtn(LobbyActivity.PiggyBank)
{
    protected override void OnEnable()
    {
        this.Listen<PurchasePiggyBankSuccessEvent>(OnBought);
        base.OnEnable();
    }

    private void OnBought(PurchasePiggyBankSuccessEvent _) => RefreshBtn();
}

public sealed class UISecretBoxBtn() : LobbyActivityBtn(LobbyActivity.SecretBox);
