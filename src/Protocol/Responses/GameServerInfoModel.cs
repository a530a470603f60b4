namespace Server.Models.Response;

[WireRecord]
public sealed class GameServerInfoModel
{
    /// <summary>Paths of calls are appended to it.</summary>
    public string? Url;

    /// <summary>The server's certificate must carry <see cref="SSLCertPublicKey"/>.</summary>
    public bool SSLVerify;

    /// <summary>Upper-case hexadecimal digits; empty to leave the check to the platform.</summary>
    public string? SSLCertPublicKey;
}
