using System.Globalization;
using Quorvel;

/// <summary>Which build this is. The release lays small texts beside the content; each is read once.</summary>
public static class Build
{
    private static string? _version, _versionStr;
    private static int _versionCode = -1, _patchNumber = -1, _svnRevision = -1, _variant = -1;

    static Build() => SimpleSingletons.Add(Reset);

    /// <summary>The program's own version.</summary>
    public static string Version => _version ??= Told("True App Version", typeof(Build).Assembly.GetName().Version!.ToString(3));

    /// <summary>The version by which content and server decide; the program's own unless a text says otherwise.</summary>
    public static string VersionStr
    {
        get => _versionStr ??= Told("Logical App Version", ReadText(nameof(VersionStr)) ?? Version);
        internal set => _versionStr = value;
    }

    public static int VersionCode => Number(ref _versionCode, nameof(VersionCode), "App Version Code");

    public static int PatchNumber => Number(ref _patchNumber, nameof(PatchNumber), "App Patch Number");

    public static int SVNRevision => Number(ref _svnRevision, nameof(SVNRevision), "SVN Revision");

    public static int Variant => Number(ref _variant, nameof(Variant), "Variant");

    internal static void Reset()
    {
        _version = _versionStr = null;
        _versionCode = _patchNumber = _svnRevision = _variant = -1;
    }

    /// <summary>0 for a text that is missing or no number.</summary>
    private static int Number(ref int known, string textName, string title)
    {
        if (known < 0)
            known = int.TryParse(ReadText(textName), CultureInfo.InvariantCulture, out var number) ? Told(title, number) : Told(title, 0);
        return known;
    }

    private static T Told<T>(string title, T value)
    {
        LogUtil.Information($"[Build] {title}: {value}");
        return value;
    }

    private static string? ReadText(string name)
    {
        var file = Path.Combine(Storage.PackagedFolder, name + ".txt");
        return File.Exists(file) ? File.ReadAllText(file).Trim() : null;
    }
}
