namespace Server.Models.Request;

/// <summary>Asks for the server's base information, before and again after the login.</summary>
[WireRecord]
public sealed class RqServerBaseInfoModel : RequestModelBase
{
    /// <summary>Always empty.</summary>
    public string? SFC;
}
