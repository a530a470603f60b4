namespace Server.Models.Request;

/// <summary>Deletes the account for good.</summary>
[WireRecord]
public sealed class RqCleanupAccountModel : RequestModelBase
{
    /// <summary>As the player typed it.</summary>
    public string? ConsentText;
}
