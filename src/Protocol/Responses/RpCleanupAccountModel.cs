namespace Server.Models.Response;

[WireRecord]
public sealed class RpCleanupAccountModel : ResponseModelBase;
