namespace Quorvel.CoreUtil;

public static class DiskUtil
{
    /// <summary>Free megabytes where the persistent data folder stands.</summary>
    public static int GetAvailableSpace() => (int)Math.Min(int.MaxValue, Platform.Current.FreeDiskBytes >> 20);

    /// <summary>Whether writing failed for want of space. The message depends on the system's language, the code doesn't.</summary>
    public static bool IsDiskFull(Exception? fault) => fault is IOException && (OperatingSystem.IsWindows()
        ? (fault.HResult & 0xFFFF) is 0x27 or 0x70
        : fault.HResult is 28 or 122 or 69);
}
