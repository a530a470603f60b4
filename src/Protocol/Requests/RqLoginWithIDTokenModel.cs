using Server.Models.Data;

namespace Server.Models.Request;

/// <summary>Logs in again without asking the provider.</summary>
[WireRecord]
public sealed class RqLoginWithIDTokenModel : RequestModelBase
{
    /// <summary>From the latest login reply.</summary>
    public string? IDToken;

    public ELoginType LoginType;
    public EPlatform Platform;
}
