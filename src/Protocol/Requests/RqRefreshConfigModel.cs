namespace Server.Models.Request;

/// <summary>No call of the game sends this.</summary>
[WireRecord]
public sealed class RqRefreshConfigModel : RequestModelBase;
