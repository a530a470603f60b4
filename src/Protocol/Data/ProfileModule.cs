namespace Server.Models.Data;

/// <summary>The player as others see them.</summary>
[WireRecord]
public sealed class ProfileModule
{
    public string? Nickname;
    public int? Age;
    public int? Gender;

    /// <summary>A number as text.</summary>
    public string? Avatar;

    public string? Email;
    public string? PhoneNumber;
    public string? Region;
    public int? TimeZone;
    public ABTestModule? ABTest;

    /// <summary>A number as text; "0" = no frame.</summary>
    public string? AvatarFrame;

    public List<int> OwnedAvatarFrames = [];
    public List<int> OwnedAvatars = [];

    /// <summary>The advert tier. Once above 0 it stays.</summary>
    public int? UserTier;

    public string? BioText;
    public List<string>? Followers;
    public List<string>? Followings;

    /// <summary>Of the stories that the player prefers.</summary>
    public EPairing Pairing;
}
