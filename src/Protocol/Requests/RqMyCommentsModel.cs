namespace Server.Models.Request;

[WireRecord]
public sealed class RqMyCommentsModel : RequestModelBase;
