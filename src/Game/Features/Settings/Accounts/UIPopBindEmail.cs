using Quorvel.RedpointSystem;
using Quorvel.UserData;
using Server.Models.Response;

namespace Quorvel.UI;

/// <summary>Links an e-mail address to the player: a code goes there, comes back by the player's hand, and the first time it pays diamonds.</summary>
public sealed class UIPopBindEmail : UIOrvaneAnimView
{
    private const int CodeLength = 6;
    private const string WrongAddress = "BIND_EMAIL_INVALID_USER", WrongCode = "BIND_EMAIL_WRONG_CODE";

    [Field] private TextInput EmailAddressInput = null!;
    [Field] private TextInput CodeInput = null!;
    [Field] private Button Collect = null!;
    [Field] private Label DiamondCountTip = null!;

    /// <summary>Where the last code went.</summary>
    private string? PlayerEmail;

    private int BindEmailRewardDiamondCount, BrazilBindEmailRewardDiamondCount;
    private bool IsBrazilUser;

    private int Reward => IsBrazilUser ? BrazilBindEmailRewardDiamondCount : BindEmailRewardDiamondCount;

    protected override void OnCreate()
    {
        base.OnCreate();
        InitView();
    }

    public void InitView()
    {
        IsBrazilUser = UserDataManager.Instance.IsBrazilUser();
        EmailAddressInput.Text = CodeInput.Text = "";
        PlayerEmail = null;
        OnAddressChanged();
        BindEmailRewardDiamondCount = DataEntityManager.Instance.GetKVInt(nameof(BindEmailRewardDiamondCount));
        BrazilBindEmailRewardDiamondCount = DataEntityManager.Instance.GetKVInt(nameof(BrazilBindEmailRewardDiamondCount));
        DiamondCountTip.Text = CountText.Plus(Reward);
    }

    /// <summary>Without a code on its way there is nothing to take, and Enter sends one.</summary>
    public void OnAddressChanged() => Collect.Interactable = PlayerEmail is not null && EmailAddressInput.Text == PlayerEmail;

    public void OnSendButtonClick()
    {
        if (!RegexUtil.MatchEmail(EmailAddressInput.Text))
        {
            Tip(WrongAddress);
            return;
        }
        TamberEventManager.Raise(FullScreenLock.LockEventForIAP);
        var (address, texts) = (EmailAddressInput.Text, DataEntityManager.Instance);
        RequestManager.Instance.SendUserEmailVerificationCode(address, texts.TranslateText("BIND_EMAIL_USER_TITLE"), texts.TranslateText("BIND_EMAIL_USER_CONTENT"),
            _ =>
            {
                TamberEventManager.Raise(FullScreenLock.UnlockEvent);
                AwaitCode(address);
                // Who comes back from the letter types the code.
                firstInput = CodeInput;
                UITipCache.Instance.TakeBack(WrongAddress);
                Tip("BIND_EMAIL_SEND_SUCCESS");
            }, answer =>
            {
                // The code of a moment ago counts, unless it went to another address.
                if (answer?.ReturnCode == ECode.SendEmailTooFrequently && PlayerEmail is null)
                    AwaitCode(address);
                OnFailed(answer);
            });
    }

    public void OnCollectButtonClick()
    {
        if (PlayerEmail is null || EmailAddressInput.Text != PlayerEmail || CodeInput.Text.Length != CodeLength)
        {
            Tip(WrongCode);
            return;
        }
        TamberEventManager.Raise(FullScreenLock.LockEventForIAP);
        RequestManager.Instance.SendUserEmailBind(PlayerEmail, CodeInput.Text.ToUpperInvariant(), reply =>
        {
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            UITipCache.Instance.TakeBack(WrongCode);
            if (PlayerDataManager.Instance.HasBindEmail())
                Keep(reply.EmailData);
            else
                Pay(reply.EmailData);
        }, OnFailed);
    }

    private void AwaitCode(string address)
    {
        PlayerEmail = address;
        OnAddressChanged();
    }

    private static void Tip(string id) => UITipCache.Instance.AddTipsDict(id);

    private static void OnFailed(ResponseModel? answer)
    {
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        var tip = answer?.ReturnCode switch
        {
            ECode.InvalidUserEmail => WrongAddress,
            ECode.AlreadyBoundEmail => "BIND_EMAIL_ALREADY",
            ECode.SendEmailTooFrequently => "BIND_EMAIL_SEND_FREQUENTLY",
            ECode.WrongEmail => "BIND_EMAIL_WRONG_ADRESS",
            ECode.WrongEmailVerifyCode => WrongCode,
            _ => null,
        };
        if (tip is not null)
            Tip(tip);
    }

    /// <summary>The address counts as bound once its gift has come: till then the button can be pressed again.</summary>
    private void Pay(EmailData? address)
    {
        List<ItemGroup> gift = [new ItemGroup(Item.Diamond, Reward)];
        PlayerDataManager.Instance.AddItems(gift, false, "BindEmail", (_, _, _) =>
        {
            Keep(address);
            RedpointManager.Instance.TriggerRedpoint(RedpointEventType.Notification);
            AnalyticsUtility.RewardGet("", nameof(ItemSource.res_emailbind), (int)Item.Diamond, Reward);
            UIPopCommonReward.PopReward(gift, null, static () => TamberEventManager.Raise(new UpdateStatusCount(Item.Diamond)));
            TamberEventManager.Raise(new BindEmailCompleteEvent());
        }, null, ItemSource.res_emailbind, -1);
    }

    private void Keep(EmailData? address)
    {
        PlayerDataManager.Instance.SetUserEmail(address);
        Close();
    }
}
