using System.Collections;
using Quorvel;

// For testers: friends who don't exist.
public sealed partial class InviteFriendsManager
{
    /// <summary>The address of a game server that takes such orders. Without it nothing is sent.</summary>
    public static string? DebugServer { private get; set; } = Environment.GetEnvironmentVariable("FABLET_DEBUG_SERVER");

    /// <summary>In this run so many friends count as having paid that much.</summary>
    private int Fake5DollarsFriend, Fake30DollarsFriend;

    public void CreatFakeFriends(int count) => Order($"/Invitation/AddInvitees?userId={Player.UserId}&count={count}");

    public void ClearAllFriends()
    {
        (Fake5DollarsFriend, Fake30DollarsFriend) = (0, 0);
        Order($"/Invitation/CleanInvitees?userId={Player.UserId}");
    }

    public void TryAdd5DollarFriend(int count) => Fake5DollarsFriend += count;

    public void TryAdd30DollarFriend(int count) => Fake30DollarsFriend += count;

    /// <summary>As if so many rewards had been taken.</summary>
    public void TryFinish5DollarFriendTask(int count) => Player.TaskClaimCounts[(int)InviteTaskType.Spend_5_Dollars] = count;

    /// <summary>As if so many rewards had been taken.</summary>
    public void TryFinish30DollarFriendTask(int count) => Player.TaskClaimCounts[(int)InviteTaskType.Spend_30_Dollars] = count;

    public void InitCheatFriend()
    {
        for (var i = 0; i < Player.Invitees.Count; i++)
            if (i < Fake30DollarsFriend)
                Player.Invitees[i].PaymentAmount = 3000;
            else if (i < Fake5DollarsFriend)
                Player.Invitees[i].PaymentAmount = 500;
    }

    private static void Order(string path)
    {
        if (string.IsNullOrEmpty(DebugServer))
            LogUtil.Warning($"{LogTag} Only a game server that was started for testers takes {path.Split('?')[0]}");
        else
            RequestManager.Instance.StartRoutine(Send(DebugServer + path));

        static IEnumerator Send(string address)
        {
            using var request = OrvaneWebRequestWrapper.Post(address, null);
            request.SetRequestHeader("Custom-Content-Type", "text/msgpack");
            yield return request.SendWebRequest();
        }
    }
}
