namespace Server.Models.Response;

[WireRecord]
public sealed class RpDeleteAccountModel : ResponseModelBase;
