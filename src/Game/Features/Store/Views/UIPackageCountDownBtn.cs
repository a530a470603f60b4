using Quorvel.Config;

namespace Quorvel.UI;

/// <summary>Leads from the lobby's edge to the running offer, until it is bought or over.</summary>
public sealed class UIPackageCountDownBtn : LobbyActivityBtn
{
    /// <summary>For the one-time offers, and for all others.</summary>
    [Field] private SceneObject PackageImage1 = null!, PackageImage2 = null!;

    private EntityPackage.Data? shown;

    protected override bool IsRunning => (shown = PackageManager.Instance.GetLobbyPackage()) is not null;

    protected override long LeftTime => PackageManager.Instance.GetCloseTime();

    protected override string Popup => nameof(UIPopPackage);

    public override bool RefreshBtn()
    {
        PackageImage1.SetActive(!PackageManager.Instance.IsTimeLimited);
        PackageImage2.SetActive(PackageManager.Instance.IsTimeLimited);
        return base.RefreshBtn();
    }

    protected override void ShowLeftTime()
    {
        TimeText.AsItIs = true;
        TimeText.text = ActivitiesManager.Clock(LeftTime);
    }

    protected override void OnEnable()
    {
        TamberEventManager.AddListener<BuyPackageSuccessEvent>(OnBought);
        base.OnEnable();
    }

    protected override void OnDisable() => TamberEventManager.RemoveListener<BuyPackageSuccessEvent>(OnBought);

    private void OnBought(BuyPackageSuccessEvent purchase)
    {
        if (purchase.ProductId == shown?.ProductId)
            Object.SetActive(false);
    }
}
