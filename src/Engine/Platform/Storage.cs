namespace Fablet.Engine;

/// <summary>The two folders of the program. Both are set by the executable or a test before the first use.</summary>
public static class Storage
{
    /// <summary>What the program writes: saves, preferences, downloads, logs.</summary>
    public static string PersistentFolder { get; set; } =
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Fablet");

    /// <summary>Read-only content that came with the program.</summary>
    public static string PackagedFolder { get; set; } = Path.Combine(AppContext.BaseDirectory, "content");
}
