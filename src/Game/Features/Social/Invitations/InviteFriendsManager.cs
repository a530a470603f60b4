using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.UserData;

/// <summary>When a player may invite friends, and say who invited him.</summary>
public sealed class InviteFriendsManager : SimpleSingleton<InviteFriendsManager>
{
    public bool CouldOpenInviteFriendsView() => FirstLoginPlus("InviteFriendsCDTime") <= TimeUtil.UtcNow;

    public bool CouldEnterInvitationCode() => FirstLoginPlus("EnterInviteCodeTimeLimit") >= TimeUtil.UtcNow && PlayerDataManager.Instance.Inviter == 0;

    private static DateTime FirstLoginPlus(string days) => PlayerDataManager.Instance.FirstLoginTime.AddDays(DataEntityManager.Instance.GetKVFloat(days));
}
