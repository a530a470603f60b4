namespace Server.Models.Data;

/// <summary>The ways by which an account can be reached.</summary>
[WireRecord]
public sealed class SocialModule
{
    public DeviceData? Device;
    public FacebookData? Facebook;
    public GoogleData? Google;
    public AppleData? Apple;
    public EPlatform Platform;
    public EmailData? Email;
}
