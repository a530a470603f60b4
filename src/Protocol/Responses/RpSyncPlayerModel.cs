namespace Server.Models.Response;

[WireRecord]
public sealed class RpSyncPlayerModel : ResponseModelBase;
