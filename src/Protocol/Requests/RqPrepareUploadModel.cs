namespace Server.Models.Request;

/// <summary>Asks for a ticket to upload feedback files.</summary>
[WireRecord]
public sealed class RqPrepareUploadModel : RequestModelBase;
