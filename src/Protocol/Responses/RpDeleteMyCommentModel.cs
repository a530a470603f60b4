namespace Server.Models.Response;

[WireRecord]
public sealed class RpDeleteMyCommentModel : ResponseModelBase;
