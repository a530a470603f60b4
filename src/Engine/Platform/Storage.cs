using System.Diagnostics.CodeAnalysis;

namespace Fablet.Engine;

/// <summary>The folders of the program. They are set by the executable or a test before the first use.</summary>
public static class Storage
{
    /// <summary>What the program writes: saves, preferences, downloads, logs.</summary>
    public static string PersistentFolder { get; set; } =
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Fablet");

    /// <summary>Has the id of the device, which stays the same wherever the program writes all else. Usually the same folder.</summary>
    [AllowNull]
    public static string DeviceFolder { get => field ?? PersistentFolder; set; }

    /// <summary>Read-only content that came with the program.</summary>
    public static string PackagedFolder { get; set; } = Path.Combine(AppContext.BaseDirectory, "content");
}
