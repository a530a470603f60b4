namespace Quorvel.CoreUtil;

public static class DiskUtil
{
    /// <summary>Free megabytes where the persistent data folder stands.</summary>
    public static int GetAvailableSpace() => (int)Math.Min(int.MaxValue, Platform.Current.FreeDiskBytes >> 20);
}
