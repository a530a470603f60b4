using System.Text.RegularExpressions;
using Quorvel.UserData;
using Server.Models.Response;

namespace Quorvel.UI;

/// <summary>A new player says who sent him.</summary>
public sealed partial class UIPopInviteCode : UIOrvaneAnimView
{
    [Field] private TextInput CodeInput = null!;
    [Field] private Button SubmitButton = null!;
    [Field] private List<InviteFriendsTaskReward> RewardList = [];

    private static List<int> RewardItems => DataEntityManager.Instance.GetKVIntArray("EnterInviteCode_ItemList") ?? [];

    private static List<int> RewardCounts => DataEntityManager.Instance.GetKVIntArray("EnterInviteCode_ItemCount") ?? [];

    public override void Open() => OpenWith(Manager, overlap: true);

    public override void Show()
    {
        // First the text: the caret goes to its end.
        if (InviteFriendsManager.InvitationCodeFromAppLink is { Length: > 0 } code)
            CodeInput.Text = code;
        base.Show();
        InviteFriendsTaskReward.Show(RewardList, RewardItems, RewardCounts);
    }

    public void OnSubmitButton()
    {
        var code = CodeInput.Text.Trim().ToUpperInvariant();
        if (code == PlayerDataManager.Instance.InvitationCode)
        {
            Warn(ECode.SelfInvitationError);
            return;
        }
        if (!InviteFriendsManager.Instance.IsCodeLegal(code))
        {
            Warn(ECode.InvitationCodeInvalid);
            return;
        }
        var (diamonds, tickets, coins) = InviteFriendsManager.Instance.GetReward(RewardItems, RewardCounts);
        InviteFriendsManager.Instance.RequestClaimInviteeBonus(code, diamonds, tickets, coins, (gotDiamonds, gotTickets, gotCoins) =>
        {
            AnalyticsUtility.UpdateInviteProperty();
            AnalyticsUtility.InviteMember();
            Close();
            UIPopCommonReward.PopReward(InviteFriendsManager.ToItems(gotDiamonds, gotTickets, gotCoins), null, null);
            TamberEventManager.Raise(new RefreshEventEnterInvitationCodeEvent());
        }, Warn);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        CodeInput.Changed.AddListener(TakeCode);
        TakeCode("");
    }

    private void TakeCode(string text)
    {
        CodeInput.SetQuietly(CodeIn(text));
        SubmitButton.Interactable = CodeInput.Text.Length > 0;
    }

    /// <summary>Players also paste the whole invitation, or a friend's own words around the code.</summary>
    private static string CodeIn(string text)
    {
        if (SharedCode().Match(text) is { Success: true } shared)
            return shared.Value;
        return Words().Matches(text).Select(static word => word.Value)
            .LastOrDefault(static word => InviteFriendsManager.Instance.IsCodeLegal(word.ToUpperInvariant()))
            ?? string.Concat(text.Where(char.IsLetterOrDigit).Take(InviteFriendsManager.CodeLength));
    }

    [GeneratedRegex(@"(?<=\?c=)\w+")]
    private static partial Regex SharedCode();

    [GeneratedRegex(@"[\p{L}\p{N}]+")]
    private static partial Regex Words();

    private static void Warn(ECode code)
    {
        var kind = code switch
        {
            ECode.SelfInvitationError => "EQUAL_SELF",
            ECode.InvitationCodeInvalid => "ILLEGAL",
            ECode.InviteeBonusClaimed => "BONUS_CLAIMED",
            _ => "",
        };
        var description = $"TIPS_INVITATION_CODE_{kind}_DES";
        var warning = kind.Length == 0
            ? UIPopCommonWarningMin.AboutNetwork()
            : UIPopCommonWarningMin.CreateView(code == ECode.InvitationCodeInvalid ? UIInviteText.Choose(description) : description,
                $"TIPS_INVITATION_CODE_{kind}_TITLE", $"BTN_INVITATION_CODE_{kind}", "", bSingleButton: true);
        warning?.Open();
    }
}
