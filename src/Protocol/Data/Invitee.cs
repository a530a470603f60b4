namespace Server.Models.Data;

/// <summary>A friend who entered the player's code.</summary>
[WireRecord]
public sealed class Invitee
{
    public int UserId;
    public string? UserName;

    /// <summary>A number as text.</summary>
    public string? Avatar;

    /// <summary>All payments, in cents.</summary>
    public long PaymentAmount;

    public long JoinTime;
    public string? JoinDevice;
    public bool IsVIP;

    /// <summary>A number as text.</summary>
    public string? AvatarFrame;
}
