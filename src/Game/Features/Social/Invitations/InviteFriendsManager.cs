using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Response;

/// <summary>What a friend who entered the player's code can do for him. The numbers are those of the table's rows.</summary>
public enum InviteTaskType
{
    Login_And_Enter_The_Code = 1,
    Make_A_Purchase,
    Spend_5_Dollars,
    Spend_30_Dollars,
}

/// <summary>Inviting friends: who may, with which code, and what it brings. Rewards are diamonds, tickets and coins, in this order.</summary>
public sealed partial class InviteFriendsManager : SimpleSingleton<InviteFriendsManager>
{
    internal const int CodeLength = 10;

    private const string LogTag = "[InviteFriendsManager]";
    private const string CharSeries = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    private const string InvitationCodeFromAppLinkKey = "InvitationCodeFromAppLink";
    private const string EnterInviteCodeTimeLimit = "EnterInviteCodeTimeLimit", InviteFriendsCDTime = "InviteFriendsCDTime";

    private Dictionary<InviteTaskType, Func<int>> InviteTaskDic = [];

    /// <summary>From the link that was opened last; empty when there was none.</summary>
    public static string InvitationCodeFromAppLink => Preferences.GetText(InvitationCodeFromAppLinkKey);

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <summary>Once, before links are followed.</summary>
    public static void RegisterInvitationDeeplinkActivatedEvent() => OrvaneDeeplinkReceiver.InvitationDeeplinkActivatedEvent += OnInvitationDeeplinkActivated;

    public static void OnInvitationDeeplinkActivated(Uri deeplinkUri, IReadOnlyDictionary<string, string?> parameters)
    {
        if (parameters.GetValueOrDefault("code") is not { Length: > 0 } code)
        {
            LogUtil.Error($"{LogTag} {nameof(OnInvitationDeeplinkActivated)}. Invalid InvitationDeeplink: {deeplinkUri.GetLeftPart(UriPartial.Path)}!");
            return;
        }
        Preferences.SetText(InvitationCodeFromAppLinkKey, code);
        Preferences.Save();
    }

    /// <summary>Not on the first day. One that is still to come was named by a clock that was ahead: nobody waits for it.</summary>
    public bool CouldOpenInviteFriendsView() => FirstLoginPlus(InviteFriendsCDTime) <= TimeUtil.UtcNow || Player.FirstLoginTime > TimeUtil.UtcNow;

    public bool CouldEnterInvitationCode() => FirstLoginPlus(EnterInviteCodeTimeLimit) >= TimeUtil.UtcNow && Player.Inviter == 0;

    /// <summary>The first letter is free, the last one proves those between.</summary>
    public bool IsCodeLegal(string? code)
    {
        if (code is not { Length: CodeLength })
            return false;
        var sum = 0;
        foreach (var letter in code.AsSpan(1, CodeLength - 2))
        {
            var value = CharSeries.IndexOf(letter);
            if (value < 0)
                return false;
            sum += value;
        }
        return code[^1] == CharSeries[sum % CharSeries.Length];
    }

    /// <summary>Friends who came, up to what the last gift asks for.</summary>
    public int GetInviteProgress() => Math.Min(Player.Invitees.Count, DataEntityManager.Instance.ProgressMax);

    public int GetInviteTaskProgress(InviteTaskType type) => InviteTaskDic.GetValueOrDefault(type)?.Invoke() ?? 0;

    public int GetInviteTaskProgress(int type) => GetInviteTaskProgress((InviteTaskType)type);

    public int CheckLoginAndEnterTheCodeTask() => Player.Invitees.Count;

    public int CheckMakeAPurchaseTask() => CountPayers(1);

    public int CheckSpend5DollarsTask() => CountPayers(500);

    public int CheckSpend30DollarsTask() => CountPayers(3000);

    /// <summary>What a row of a table gives. Of the same item the last count holds.</summary>
    public (int Diamonds, int Tickets, int Coins) GetReward(IReadOnlyList<int> itemId, IReadOnlyList<int> itemCount)
    {
        var (diamonds, tickets, coins) = (0, 0, 0);
        if (itemId.Count != itemCount.Count)
        {
            LogUtil.Error($"EnterInviteCode reward error! {itemId.Count} : {itemCount.Count}");
            return default;
        }
        for (var i = 0; i < itemId.Count; i++)
            switch ((Item)itemId[i])
            {
                case Item.Diamond:
                    diamonds = itemCount[i];
                    break;
                case Item.Ticket:
                    tickets = itemCount[i];
                    break;
                case Item.Coin:
                    coins = itemCount[i];
                    break;
                default:
                    LogUtil.Error($"item {itemId[i]} not exist!");
                    break;
            }
        return (diamonds, tickets, coins);
    }

    /// <summary>The player's own code, and who has entered it.</summary>
    public void RequestGetInvitationDetail(Action? onSuccess, Action? onFailed)
    {
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        RequestManager.Instance.GetInvitationDetail(reply =>
        {
            if (reply.Detail is not null)
                Player.SetInvitationModel(reply.Detail);
            InitCheatFriend();
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            onSuccess?.Invoke();
        }, onFailed);
    }

    /// <summary>For the player who was invited.</summary>
    /// <param name="onSuccess">Gets what was gained.</param>
    public void RequestClaimInviteeBonus(string invitationCode, int addDiamond, int addTicket, int addCoin, Action<int, int, int>? onSuccess, Action<ECode>? onFailed)
    {
        var why = ECode.None;
        Player.RequestClaimFriendsGift(addDiamond, addTicket, addCoin, Send, onSuccess, () => onFailed?.Invoke(why));

        void Send(Action<InvitationModule?, AssetModule?> done, Action failed) => RequestManager.Instance.ClaimInviteeBonus(
            invitationCode, addDiamond, addTicket, addCoin, reply => done(reply.InvitationModule, reply.AssetModule), code =>
            {
                why = code;
                failed();
            });
    }

    /// <summary>For a number of friends who came.</summary>
    public void RequestClaimInviteeAmountBonus(int inviteeAmount, int addDiamond, int addTicket, int addCoin, Action<int, int, int>? onSuccess, Action? onFailed) =>
        Player.RequestClaimFriendsGift(addDiamond, addTicket, addCoin,
            (done, failed) => RequestManager.Instance.ClaimInviteeAmountBonus(inviteeAmount, addDiamond, addTicket, addCoin,
                reply => done(reply.InvitationModule, reply.AssetModule), failed),
            onSuccess, onFailed);

    /// <summary>For what one friend did.</summary>
    /// <param name="toClaimCount">Counts this task's rewards, from 1.</param>
    public void RequestClaimInviteeTaskBonus(int taskId, int toClaimCount, int addDiamond, int addTicket, int addCoin,
        Action<int, int, int>? onSuccess, Action? onFailed) =>
        Player.RequestClaimFriendsGift(addDiamond, addTicket, addCoin,
            (done, failed) => RequestManager.Instance.ClaimInviteeTaskBonus(taskId, toClaimCount, addDiamond, addTicket, addCoin,
                reply => done(reply.InvitationModule, reply.AssetModule), failed),
            onSuccess, onFailed);

    /// <summary>The goods of a reward, as the popup shows them: without kinds of which there are none.</summary>
    internal static List<ItemGroup> ToItems(int diamonds, int tickets, int coins)
    {
        ItemGroup[] items = [new((int)Item.Coin, coins), new((int)Item.Ticket, tickets), new((int)Item.Diamond, diamonds)];
        return [.. items.Where(static item => item.ItemCount != 0)];
    }

    protected override void Init() => InviteTaskDic = new()
    {
        [InviteTaskType.Login_And_Enter_The_Code] = CheckLoginAndEnterTheCodeTask,
        [InviteTaskType.Make_A_Purchase] = CheckMakeAPurchaseTask,
        [InviteTaskType.Spend_5_Dollars] = CheckSpend5DollarsTask,
        [InviteTaskType.Spend_30_Dollars] = CheckSpend30DollarsTask,
    };

    private static DateTime FirstLoginPlus(string days) => Player.FirstLoginTime.AddDays(DataEntityManager.Instance.GetKVFloat(days));

    private static int CountPayers(int cents) => Player.Invitees.Count(friend => friend.PaymentAmount >= cents);
}
