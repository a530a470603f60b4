namespace Server.Models.Data;

/// <summary>The one-time reward for signing in with a social account.</summary>
[WireRecord]
public sealed class LoginRewardEvent
{
    public bool IsRewarded;
    public long RewardedTime;
    public int ClaimedDiamond;
}
