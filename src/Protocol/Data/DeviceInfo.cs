namespace Server.Models.Data;

[WireRecord]
public sealed class DeviceInfo
{
    public EPlatform Platform;
    public string? Model;
    public string? DeviceId;

    /// <summary>The id that a device login sends.</summary>
    public string? FixedDeviceId;

    public string? OSVersion;
}
