using System.Diagnostics;
using System.Globalization;
using System.Net.NetworkInformation;
using System.Runtime.InteropServices;

namespace Fablet.Engine;

public class DesktopPlatform : IPlatform
{
    private string? deviceId;

    public virtual string DeviceId
    {
        get
        {
            try
            {
                return deviceId ??= ReadOrMakeDeviceId();
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                Log.Error($"[DesktopPlatform] The device id could not be kept: {exception.Message}");
                // Remembered as well, so the id stays the same for this instance although no file
                // holds it.
                return deviceId = Guid.NewGuid().ToString("N");
            }
        }
    }

    public DeviceKind DeviceKind => DeviceKind.Desktop;

    public string DeviceModel => $"{RuntimeInformation.OSArchitecture} desktop";

    public string OperatingSystem => RuntimeInformation.OSDescription;

    public virtual string Country
    {
        get
        {
            try
            {
                // A neutral culture such as "en" names no region, so the system's region steps in;
                // "en-GB" gives GB.
                var region = CultureInfo.CurrentUICulture is { IsNeutralCulture: false, Name.Length: > 0 } culture
                    ? new RegionInfo(culture.Name) : RegionInfo.CurrentRegion;
                // Parts of the world have numbers, and no region at all has a name of its own.
                return region.TwoLetterISORegionName is { Length: 2 } country and not "IV" ? country : "Unknown";
            }
            catch (ArgumentException)
            {
                return "Unknown";
            }
        }
    }

    public virtual string Language => CultureInfo.CurrentUICulture.Name;

    /// <summary>
    /// Shifting by 20 bits divides by 1,048,576: 8,589,934,592 bytes give 8192. The runtime reports
    /// what the garbage collector may use, which a container limit can lower.
    /// </summary>
    public int MemoryMegabytes => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    public virtual long FreeDiskBytes
    {
        get
        {
            try
            {
                // The folder may not exist before the first save, and on Unix a missing path has
                // no drive to ask.
                Directory.CreateDirectory(Storage.PersistentFolder);
                return new DriveInfo(Path.GetFullPath(Storage.PersistentFolder)).AvailableFreeSpace;
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or ArgumentException)
            {
                Log.Warning($"[DesktopPlatform] Free disk space is unknown: {exception.Message}");
                // Unknown counts as plenty, so a check for enough space passes rather than blocks.
                return long.MaxValue;
            }
        }
    }

    public virtual bool HasNetwork => NetworkInterface.GetIsNetworkAvailable();

    public virtual bool IsNetworkMobile
    {
        get
        {
            var ways = NetworkInterface.GetAllNetworkInterfaces().Where(static way =>
                way is { OperationalStatus: OperationalStatus.Up, NetworkInterfaceType: not (NetworkInterfaceType.Loopback or NetworkInterfaceType.Tunnel) }).ToList();
            // One cable or Wi-Fi connection beside the modem makes this false. The count is needed
            // because TrueForAll is true for an empty list.
            return ways.Count > 0 && ways.TrueForAll(static way => way.NetworkInterfaceType is NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2);
        }
    }

    public virtual long ElapsedMilliseconds =>
        System.OperatingSystem.IsLinux() ? SinceBoot() : Environment.TickCount64;

    /// <summary>The window's own once there is one.</summary>
    public virtual string Clipboard { get; set; } = "";

    public virtual bool KeepsScreenOn { get; set; }

    /// <summary>
    /// Uri lowers the scheme, so "HTTPS" passes too. Relative addresses fail.
    /// </summary>
    public static bool IsOpenable(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is "http" or "https" or "mailto";

    public virtual bool OpenAddress(string address)
    {
        if (!IsOpenable(address))
        {
            Log.Warning("[DesktopPlatform] Refused to open an address that is neither http, https nor mailto.");
            return false;
        }
        try
        {
            // The shell picks the program for the address; without it, Process.Start would look
            // for an executable of that name. Disposing releases the handle only and leaves the
            // opened program running.
            using var opened = Process.Start(new ProcessStartInfo(new Uri(address).AbsoluteUri) { UseShellExecute = true });
            return true;
        }
        catch (Exception exception)
        {
            Log.Warning($"[DesktopPlatform] Could not open an address: {exception.Message}");
            return false;
        }
    }

    /// <summary>
    /// There is no picker here, so the answer is null. It is posted, so the callback runs later and
    /// not inside this call.
    /// </summary>
    public virtual void PickPictures(bool several, Action<string[]?> onPicked) => MainThread.Post(() => onPicked(null));

    // The runtime's own counters stand still on Linux while the machine sleeps.
    private static long SinceBoot()
    {
        const int bootTime = 7;
        // 12 seconds and 345,678,901 nanoseconds give 12,345 milliseconds. A result other than 0
        // means the clock could not be read.
        return clock_gettime(bootTime, out var now) == 0 ? now.Seconds * 1000 + now.Nanoseconds / 1_000_000 : Environment.TickCount64;
    }

    [DllImport("libc")]
    private static extern int clock_gettime(int clock, out TimeSpec now);

    /// <summary>
    /// Order and width must match the C struct that libc fills in; nint follows the platform's word
    /// size.
    /// </summary>
    [StructLayout(LayoutKind.Sequential)]
    private struct TimeSpec
    {
        public nint Seconds;
        public nint Nanoseconds;
    }

    /// <summary>Made once and the same ever after: by it the server knows the player. A copy steps in for a damaged file. I/O errors reach the caller.</summary>
    public static string ReadOrMakeDeviceId()
    {
        var path = Path.Combine(Storage.DeviceFolder, "device");
        var copy = path + ".copy";
        // On a first start both files are missing and a new id is made; if only the main file is
        // unreadable, it is rebuilt from the copy.
        if (Read(path) is not { } id)
            Keep(path, id = Read(copy) ?? Guid.NewGuid().ToString("N"));
        if (Read(copy) is null)
            try
            {
                Keep(copy, id);
            }
            catch (IOException)
            {
                // The file itself is whole, and the next start tries again.
            }
        return id;

        // Whoever has the id can log in as the player.
        static void Keep(string file, string id) => SafeFile.Replace(file, System.Text.Encoding.UTF8.GetBytes(id), isPrivate: true);

        // A missing, empty or cut-off file gives null. Parsing also drops stray white space, and
        // "N" brings the id to 32 digits without dashes.
        static string? Read(string file) => File.Exists(file) && Guid.TryParse(File.ReadAllText(file), out var known) ? known.ToString("N") : null;
    }
}
