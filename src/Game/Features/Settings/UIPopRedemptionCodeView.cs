using Quorvel.CoreUtil;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Takes the code of a gift.</summary>
public sealed class UIPopRedemptionCodeView : UIOrvaneAnimView
{
    [Field] private Button btnConfirm = null!;
    [Field] private TextInput codeInput = null!;

    private string curRedemptionCode = "";

    public override void Show()
    {
        base.Show();
        btnConfirm.Clicked.AddListener(OnRedeemCode);
        OnCodeChanged();
    }

    /// <summary>Without a code there is no gift to take.</summary>
    public void OnCodeChanged() => btnConfirm.Interactable = !string.IsNullOrWhiteSpace(codeInput.Text);

    public void OnRedeemCode()
    {
        var code = curRedemptionCode = codeInput.Text.Trim();
        PlayerDataManager.Instance.RequestCodeRedeem(code, OnRedeemed,
            onExpired: () => Fail(3, "TIPS_REDEMPTION_CODE_EXPIRED"),
            onInvalid: () => Fail(2, "TIPS_REDEMPTION_CODE_INVALID"),
            onRedeemed: () => Fail(4, "TIPS_REDEMPTION_CODE_REDEEMED"),
            onFailed: isNetwork => Fail(isNetwork ? 1 : 5, null),
            onTouchLimit: () => Fail(6, "TIPS_REDEMPTION_CODE_TOUCH_LIMIT"));
        AnalyticsUtility.GiftCodeConfirm(code);
    }

    /// <summary>Where codes are given away.</summary>
    public void TryOpenFBGroup(string linkId) => DeviceUtil.OpenPage(GlobalSettings.Instance?.faceBookGroupLink ?? "");

    private void Fail(int reason, string? notice)
    {
        AnalyticsUtility.GiftCodeVerify(curRedemptionCode, null, false, reason);
        if (notice is not null)
            UIPopCommonWarningMin.CreateView(notice, "UI_REDEMPTION_TIPS_TITLE", "", "", bSingleButton: true)?.Open();
    }

    private void OnRedeemed(int diamonds, int coins, int tickets, ERedemptionCodeSharingMode sharingMode)
    {
        Close();
        ItemGroup[] gifts = [new(Item.Diamond, diamonds), new(Item.Coin, coins), new(Item.Ticket, tickets)];
        UIPopCommonReward.PopReward([.. gifts.Where(static gift => gift.ItemCount > 0)], null, null);
        AnalyticsUtility.GiftCodeVerify(curRedemptionCode, sharingMode switch
        {
            ERedemptionCodeSharingMode.AnySingleUser => "single",
            ERedemptionCodeSharingMode.Shared => "multiplayer",
            _ => sharingMode.ToString(),
        }, true, 0);
        foreach (var gift in gifts)
            AnalyticsUtility.RewardGet(curRedemptionCode, nameof(ItemSource.res_giftcode), gift.ItemId, gift.ItemCount);
    }
}
