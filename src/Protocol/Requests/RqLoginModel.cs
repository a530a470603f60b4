using Server.Models.Data;

namespace Server.Models.Request;

[WireRecord]
public sealed class RqLoginModel : RequestModelBase
{
    /// <summary>The fixed device id, or the account id that the provider gave.</summary>
    public string? LoginId;

    public ELoginType LoginType;

    /// <summary>Null for a device login.</summary>
    public ISocialData? SocialData;

    public EPlatform Platform;
}
