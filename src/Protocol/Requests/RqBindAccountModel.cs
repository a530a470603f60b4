using Server.Models.Data;

namespace Server.Models.Request;

/// <summary>Binds a social identity to the player who is logged in.</summary>
[WireRecord]
public sealed class RqBindAccountModel : RequestModelBase
{
    /// <summary>The account id that the provider gave.</summary>
    public string? LoginId;

    public ELoginType LoginType;
    public ISocialData? SocialData;

    /// <summary>Always null; peers expect the member.</summary>
    public SimplePlayerModel? Player;

    public EPlatform Platform;
}
