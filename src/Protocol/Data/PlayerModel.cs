namespace Server.Models.Data;

/// <summary>
/// All that an account keeps, but for the details of its stories. The game owns the modules; the ids, times, versions
/// and devices beside them are the server's and go back unchanged.
/// </summary>
[WireRecord]
public sealed class PlayerModel
{
    public int UserId;
    public DeviceInfo? DeviceInfo;
    public AssetModule AssetModule = new();
    public SocialModule SocialModule = new();

    /// <summary>Unix milliseconds.</summary>
    public long LatestSyncTime;

    public Version AppVersion = new();
    public ProfileModule ProfileModule = new() { Pairing = EPairing.Empty };

    /// <summary>Full story records, in documents of old versions only.</summary>
    public StoryModule? StoryModule;

    public TaskModule TaskModule = new();
    public EventModule EventModule = new();
    public PaymentModule PaymentModule = new();
    public LifecycleModule LifecycleModule = new();
    [OffWire] public long? DeletedTime;
    public DeviceInfo? CurDeviceInfo;
    [OffWire] public RedemptionModule RedemptionModule = new();
    public InvitationModule InvitationModule = new();

    /// <summary>The story module in use.</summary>
    public StoryModule SimpleStoryModule = new();

    public Version RegisterAppVersion = new();
    public string? LatestSyncDeviceId;
    public long? RegisterTime;
}
