namespace Quorvel.UI;

/// <summary>A button at the lobby's edge that is there as long as its activity runs, and says how long that is.</summary>
public abstract class LobbyActivityBtn(LobbyActivity activity) : LobbyRightBarBtn
{
    [Field] private Button Button = null!;
    [Field] private UITextLocalization TimeText = null!;

    public override bool RefreshBtn()
    {
        Object.SetActive(activity.IsRunning());
        return Object.ActiveSelf;
    }

    protected override void OnCreate() => Button.Clicked.AddListener(() => WindowManager.Instance?.OpenPanel(activity.Popup));

    protected override void OnEnable() => StartRoutine(Countdown.Run(activity.LeftTime, () => activity.ShowLeftTime(TimeText, false), () => Object.SetActive(false)));
}

public sealed class UILimitedPackBtn() : LobbyActivityBtn(LobbyActivity.LimitedPack)
{
    protected override void OnEnable()
    {
        TamberEventManager.AddListener<PurchaseLimitedPackSuccessEvent>(OnBought);
        base.OnEnable();
    }

    protected override void OnDisable() => TamberEventManager.RemoveListener<PurchaseLimitedPackSuccessEvent>(OnBought);

    private void OnBought(PurchaseLimitedPackSuccessEvent _) => RefreshBtn();
}

public sealed class UIPiggyBankBtn() : LobbyActivityBtn(LobbyActivity.PiggyBank)
{
    protected override void OnEnable()
    {
        TamberEventManager.AddListener<PurchasePiggyBankSuccessEvent>(OnBought);
        base.OnEnable();
    }

    protected override void OnDisable() => TamberEventManager.RemoveListener<PurchasePiggyBankSuccessEvent>(OnBought);

    private void OnBought(PurchasePiggyBankSuccessEvent _) => RefreshBtn();
}

public sealed class UISecretBoxBtn() : LobbyActivityBtn(LobbyActivity.SecretBox);
