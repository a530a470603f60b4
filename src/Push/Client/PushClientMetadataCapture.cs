using System.Globalization;
using Fablet.Engine;

namespace Tamberly.Beaconry.Core;

/// <summary>Reads from the device what the push server may know of it. What can't be read is absent. Main thread only.</summary>
public static class PushClientMetadataCapture
{
    private static int mainThreadId;

    public static void RememberMainThread() => mainThreadId = Environment.CurrentManagedThreadId;

    public static void EnsureMainThread()
    {
        if (mainThreadId == 0 ? SynchronizationContext.Current is not MainThread : Environment.CurrentManagedThreadId != mainThreadId)
            throw new InvalidOperationException("Capture client metadata on the Orvane main thread before awaiting.");
    }

    /// <param name="versionCode">Below 0: the build has none.</param>
    public static PushClientMetadata Capture(string? loginId, string? clientId, string? appVersion = null, long versionCode = -1)
    {
        EnsureMainThread();
        var device = Platform.Current;
        var deviceId = Read(() => device.DeviceId);
        return new PushClientMetadata(
            Read(() => appVersion), Read(NameOfSystem), Read(() => device.OperatingSystem), Read(() => device.DeviceModel), null, "Desktop",
            Read(static () => CultureInfo.CurrentUICulture.Name), CaptureTimezone(),
            deviceId?.ToLowerInvariant() is "n/a" or "unsupported" ? null : deviceId, loginId, clientId,
            versionCode < 0 ? null : versionCode.ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>Null: unknown.</summary>
    public static string? CaptureTimezone()
    {
        EnsureMainThread();
        return Read(static () =>
        {
            // The machine may have travelled since the program began.
            TimeZoneInfo.ClearCachedData();
            return ValidTimezone(TimeZoneInfo.Local.Id);
        });
    }

    internal static string? ValidTimezone(string id) =>
        id.Equals("Local", StringComparison.OrdinalIgnoreCase) || id.Length > PushClientMetadata.MaximumLength
        || PushClientDesiredState.StrictUtf8.GetByteCount(id) > 1024 ? null : id;

    private static string NameOfSystem() => OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "macOS" : "Linux";

    private static string? Read(Func<string?> reader)
    {
        try
        {
            return reader() is { } value && !string.IsNullOrWhiteSpace(value) && PushClientMetadata.IsValid(value) ? value : null;
        }
        catch (Exception)
        {
            return null;
        }
    }
}
