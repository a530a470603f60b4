namespace Server.Models.Data;

/// <summary>The player document as it travels: the modules that only the game reads are encoded records.</summary>
[WireRecord]
public sealed class SimplePlayerModel
{
    public int UserId;
    public DeviceInfo? DeviceInfo;
    public AssetModule AssetModule = new();
    public SocialModule SocialModule = new();
    public long LatestSyncTime;
    public Version AppVersion = new();
    public byte[]? ProfileModule;

    /// <summary>Null but in documents of old versions.</summary>
    public byte[]? StoryModule;

    public byte[]? TaskModule;
    public byte[]? EventModule;
    public byte[]? PaymentModule;
    public byte[]? LifecycleModule;
    [OffWire] public long? DeletedTime;
    public DeviceInfo? CurDeviceInfo;
    [OffWire] public RedemptionModule RedemptionModule = new();
    public InvitationModule InvitationModule = new();
    public byte[]? SimpleStoryModule;
    public Version RegisterAppVersion = new();
    public string? LatestSyncDeviceId;
    public long? RegisterTime;
}
