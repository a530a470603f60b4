namespace Server.Models.Response;

/// <summary>The ticket for uploading feedback files.</summary>
[WireRecord]
public sealed class RpPrepareUploadModel : ResponseModelBase
{
    /// <summary>For the first upload.</summary>
    public string? Token;

    /// <summary>PEM; the log packages are locked with it.</summary>
    public string? PublicKey;

    /// <summary>Below 1: no limit.</summary>
    public int MaxLogFileCount;
}
