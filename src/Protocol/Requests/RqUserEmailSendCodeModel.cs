namespace Server.Models.Request;

/// <summary>Has a verification code mailed.</summary>
[WireRecord]
public sealed class RqUserEmailSendCodeModel : RequestModelBase
{
    public string? Email;
    public string? Subject;

    /// <summary>In the player's language; the server puts the code in.</summary>
    public string? BodyFormat;
}
