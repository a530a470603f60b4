namespace Server.Models.Response;

[WireRecord]
public sealed class RpNewCommentsModel : ResponseModelBase;
