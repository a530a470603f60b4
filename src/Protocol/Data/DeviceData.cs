namespace Server.Models.Data;

[WireRecord]
public sealed class DeviceData : ISocialData
{
    public string? DeviceId;
}
