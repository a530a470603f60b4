namespace Server.Models.Response;

[WireRecord]
public sealed class RpSendFeedbackModel : ResponseModelBase;
