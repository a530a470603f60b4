namespace Server.Models.Request;

/// <summary>The developer tools' reset; players delete their account by <see cref="RqCleanupAccountModel"/>.</summary>
[WireRecord]
public sealed class RqDeleteAccountModel : RequestModelBase;
