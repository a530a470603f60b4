/// <summary>Facts about the device and the way to the store page.</summary>
public static class DeviceUtil
{
    private const string ApplicationId = "com.quorvelgame.fablet";

    /// <summary>Sent by the game server; empty until then.</summary>
    public static string RemoteStoreDetailLink { get; set; } = "";

    /// <summary>The store's web site. The server of this machine has one as long as nothing else is set.</summary>
    public static string StoreHost { get => field ?? Quorvel.GameServerAddress.Current ?? Quorvel.GameServerAddress.Usual; set; }

    public static string DeviceId => Platform.Current.DeviceId;

    public static string FixedDeviceId => Platform.Current.DeviceId;

    public static string DeviceModel => Platform.Current.DeviceModel;

    public static string OSVersion => Platform.Current.OperatingSystem;

    // As numbers, for reports

    public static int DeviceType => (int)Platform.Current.DeviceKind;

    public static int GraphicsDeviceType => (int)GraphicsDevice.Type;

    public static int MaxTextureSize => GraphicsDevice.MaxTextureSize;

    // Content is made for phones: a desktop reads all their picture formats.
    public static bool SupportsETC2RGB => true;

    public static bool SupportsETC2RGBA8 => true;

    public static bool SupportsDXT5 => true;

    public static bool SupportsAstcRGB => true;

    public static bool SupportsAstcRGBA => true;

    public static bool SupportsTextureSize4096 => MaxTextureSize >= 4096;

    /// <summary>A desktop has none.</summary>
    public static bool CheckGooglePlayServicesAvailable() => false;

    /// <summary>A desktop has none.</summary>
    public static string? GetAndroidAdvertiserId() => null;

    public static void OpenStoreDetailPageWithMono(Component? mono = null)
    {
        if (RemoteStoreDetailLink.Length > 0)
            Quorvel.CoreUtil.PlatformUtil.OpenURL(RemoteStoreDetailLink);
        else
            OpenStoreRatePageWithMono(mono);
    }

    /// <summary>Opens a page of the web; one that begins with "/" is at the game's own server.</summary>
    public static void OpenPage(string address) => Quorvel.CoreUtil.PlatformUtil.OpenURL(address.StartsWith('/') ? StoreHost + address : address);

    /// <summary>The game's page in the store, where readers say what they think of it.</summary>
    public static void OpenStoreRatePageWithMono(Component? mono = null) =>
        Quorvel.CoreUtil.PlatformUtil.OpenURL($"{StoreHost}/store/apps/details?id={ApplicationId}");
}

/// <summary>The desktop program answers as the Android one, whose content and accounts it shares.</summary>
public static class DeviceUtility
{
    public static string GetDeviceId() => "dv_" + Platform.Current.DeviceId;

    public static bool IsAndroid() => true;

    public static bool IsOrvaneAndroid() => IsAndroid();

    public static bool IsIOS() => false;

    public static bool IsOrvaneIOS() => IsIOS();
}

/// <summary>How strong the machine is, by its memory.</summary>
public static class SystemConstance
{
    private const float HighMachineLevel = 2.0f;
    private const float LowMachineLevel = 1.2f;

    public static bool IsHighMachine => HighMachine();

    public static bool IsLowMachine => LowMachine();

    public static bool HighMachine() => Gigabytes >= HighMachineLevel;

    public static bool LowMachine() => Gigabytes < LowMachineLevel;

    private static float Gigabytes => Platform.Current.MemoryMegabytes / 1024f;
}

public static class SystemUtility
{
    public static void Set30FPS() => GameLoop.TargetFrameRate = 30;

    public static void Set60FPS() => GameLoop.TargetFrameRate = 60;

    public static void EnableScreenSleep() => Platform.Current.KeepsScreenOn = false;

    public static void DisableScreenSleep() => Platform.Current.KeepsScreenOn = true;
}
