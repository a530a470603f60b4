using Quorvel;

/// <summary>Which game this is.</summary>
public static class Build
{
    private static string? version, versionStr;

    /// <summary>The program's own version.</summary>
    public static string Version
    {
        get
        {
            if (version is null)
                LogUtil.Information("[Build] True App Version: " + (version = typeof(Build).Assembly.GetName().Version!.ToString(3)));
            return version;
        }
    }

    /// <summary>The version by which content and server decide; the program's own unless a file beside the content says otherwise.</summary>
    public static string VersionStr
    {
        get
        {
            if (versionStr is null)
                LogUtil.Information("[Build] Logical App Version: " + (versionStr = ReadText("VersionStr") ?? Version));
            return versionStr;
        }
        internal set => versionStr = value;
    }

    private static string? ReadText(string name)
    {
        var file = Path.Combine(Storage.PackagedFolder, name + ".txt");
        return File.Exists(file) ? File.ReadAllText(file).Trim() : null;
    }
}
