namespace Quorvel.CoreUtil;

/// <summary>Space in whole megabytes.</summary>
public static class DiskUtil
{
    /// <summary>Free megabytes where the persistent data folder stands.</summary>
    public static int GetAvailableSpace() => Megabytes(Platform.Current.FreeDiskBytes);

    /// <summary>Free on the disk that holds the path.</summary>
    public static int CheckAvailableSpace(string path) => Megabytes(new DriveInfo(Path.GetFullPath(path)).AvailableFreeSpace);

    public static int CheckTotalSpace(string path) => Megabytes(new DriveInfo(Path.GetFullPath(path)).TotalSize);

    public static int CheckBusySpace(string path)
    {
        var disk = new DriveInfo(Path.GetFullPath(path));
        return Megabytes(disk.TotalSize - disk.TotalFreeSpace);
    }

    /// <summary>A phone's card or its own storage; a desktop has one for both.</summary>
    public static int CheckAvailableSpace(bool isExternal) => CheckAvailableSpace(Storage.PersistentFolder);

    public static int CheckTotalSpace(bool isExternal) => CheckTotalSpace(Storage.PersistentFolder);

    public static int CheckBusySpace(bool isExternal) => CheckBusySpace(Storage.PersistentFolder);

    /// <summary>Whether writing failed for want of space. The message depends on the system's language, the code doesn't.</summary>
    public static bool IsDiskFull(Exception? fault) => fault is IOException && (OperatingSystem.IsWindows()
        ? (fault.HResult & 0xFFFF) is 0x27 or 0x70
        : fault.HResult is 28 or 122 or 69);

    private static int Megabytes(long bytes) => (int)Math.Min(int.MaxValue, bytes >> 20);
}
