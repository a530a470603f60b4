using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Asks for a rating in the store.</summary>
public sealed class UIPopRateUs : UIOrvaneAnimView
{
    [Field] private Button RateUsBtn = null!;

    public override void Show()
    {
        base.Show();
        RateUsBtn.Clicked.AddListener(OnRateUs);
    }

    public void OnRateUs()
    {
        DeviceUtil.OpenStoreRatePageWithMono(this);
        UserDataManager.Instance.SetIsRateUs(true);
        Close();
    }
}
