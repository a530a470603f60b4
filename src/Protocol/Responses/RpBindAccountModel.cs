using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpBindAccountModel : ResponseModelBase
{
    public int UserId;
    public ELoginType LoginType;
    public ISocialData? SocialData;
    public LoginRewardEvent? LoginReward;
}
