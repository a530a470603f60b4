using Quorvel.CoreUtil;
using Quorvel.UI;

namespace Quorvel.Assets;

/// <summary>
/// Files below the persistent folder, by relative path with slashes. Main thread. Errors of writing are logged and reach the caller;
/// a full disk is told to the player.
/// </summary>
public static class PersistentFileUtil
{
    private static bool _inDiskFullState;

    /// <summary>Asks the player whether downloads may go. Once per run.</summary>
    public static Action OnDiskFull { get; set; } = OfferToFreeSpace;

    /// <exception cref="ArgumentException">The path leads out of the persistent folder: paths come from manifests and replies too.</exception>
    public static string GetFullPath(string relativePath) => IsInside("", relativePath)
        ? Storage.PersistentFolder + "/" + relativePath
        : throw new ArgumentException($"\"{relativePath}\" lies outside of the game's folder.", nameof(relativePath));

    /// <summary>Whether the path stays below a folder, however it is written.</summary>
    public static bool IsInside(string folder, string relativePath)
    {
        if (relativePath.Contains('\0'))
            return false;
        var root = Path.GetFullPath(Path.Combine(Storage.PersistentFolder, folder)).TrimEnd(Path.DirectorySeparatorChar) + Path.DirectorySeparatorChar;
        return Path.GetFullPath(Storage.PersistentFolder + "/" + relativePath).StartsWith(root, StringComparison.Ordinal);
    }

    public static string GetUrl(string relativePath) => new Uri(GetFullPath(relativePath)).AbsoluteUri;

    public static bool Exists(string relativePath) => File.Exists(GetFullPath(relativePath));

    /// <summary>Null when there is no such file.</summary>
    public static string? ReadAllText(string relativePath) => Exists(relativePath) ? File.ReadAllText(GetFullPath(relativePath)) : null;

    /// <summary>Null when there is no such file.</summary>
    public static string[]? ReadAllLine(string relativePath) => Exists(relativePath) ? File.ReadAllLines(GetFullPath(relativePath)) : null;

    /// <summary>Null when there is no such file.</summary>
    public static byte[]? ReadAllBytes(string relativePath) => Exists(relativePath) ? File.ReadAllBytes(GetFullPath(relativePath)) : null;

    /// <summary>Null with a log line when it can't be opened.</summary>
    public static Bundle? ReadAssetBundle(string relativePath) => Bundle.Load(GetFullPath(relativePath));

    /// <summary>Null for what is missing or no picture.</summary>
    public static Texture? ReadTexture(string relativePath) => ReadAllBytes(relativePath) is { } file ? PictureFile.Decode(file) : null;

    /// <summary>Ogg Vorbis; null for what is missing.</summary>
    public static EncodedSound? ReadAudioClip(string relativePath) => ReadAllBytes(relativePath) is { } file ? new EncodedSound(file) : null;

    /// <summary>A crash leaves the old text or the new.</summary>
    public static void WriteAllText(string relativePath, string text) => Write(nameof(WriteAllText), () => SafeFile.Replace(GetFullPath(relativePath), text));

    /// <summary>A crash leaves the old content or the new.</summary>
    public static void WriteAllBytes(string relativePath, byte[] bytes) => Write(nameof(WriteAllBytes), () => SafeFile.Replace(GetFullPath(relativePath), bytes));

    public static void AppendAllText(string relativePath, string text) => Write(nameof(AppendAllText), () => File.AppendAllText(GetFullPath(relativePath), text));

    public static void AppendBytes(string relativePath, byte[] bytes, int offset, int count) => Write(nameof(AppendBytes), () =>
    {
        try
        {
            using var file = new FileStream(GetFullPath(relativePath), FileMode.Append);
            file.Write(bytes, offset, count);
        }
        catch (DirectoryNotFoundException fault)
        {
            // Somebody has cleaned up during a download.
            Upstairs.Game.ReportFault(fault.ToString(), $"[PersistentFileUtil] AppendBytes PathNotFound - path: {relativePath} byteLen: {bytes.Length} offset: {offset} count: {count}");
            throw;
        }
    });

    public static void Copy(string src, string dst, bool overwrite) => Write(nameof(Copy), () => File.Copy(GetFullPath(src), GetFullPath(dst), overwrite));

    /// <summary>False, and nothing is changed, without a source or when the target must not be replaced.</summary>
    public static bool Move(string src, string dst, bool overwrite)
    {
        if (!Exists(src) || (!overwrite && Exists(dst)))
            return false;
        Write(nameof(Move), () => File.Move(GetFullPath(src), GetFullPath(dst), overwrite));
        return true;
    }

    public static void Delete(string relativePath)
    {
        if (Exists(relativePath))
            File.Delete(GetFullPath(relativePath));
    }

    public static void CreateDirectory(string relativePath) => Write(nameof(CreateDirectory), () => Directory.CreateDirectory(GetFullPath(relativePath)));

    /// <summary>False when it may not be written.</summary>
    public static bool CreateEmptyFile(string relativePath)
    {
        try
        {
            Write(nameof(CreateEmptyFile), () => File.WriteAllBytes(GetFullPath(relativePath), []));
            return true;
        }
        catch (Exception fault) when (fault is not IOException)
        {
            LogUtil.Error($"[PersistentFileUtil] {nameof(CreateEmptyFile)}: {fault.Message}");
            return false;
        }
    }

    private static void Write(string operation, Action write)
    {
        try
        {
            write();
        }
        catch (IOException fault)
        {
            LogUtil.Error($"[PersistentFileUtil] {operation}: {fault.Message}");
            if (DiskUtil.IsDiskFull(fault))
                OnDiskFull();
            throw;
        }
    }

    private static void OfferToFreeSpace()
    {
        if (_inDiskFullState)
            return;
        LogUtil.Error("Disk Full!");
        var size = CountText.Short(AssetCacheCleaner.GetTotalSize());
        var question = "DISK FULL! To free up some space, click 'OK' to remove downloaded game resources and then restart the game manually. "
            + $"About {size} bytes will be released.";
        if (UIPopCommonWarning.CreateView(question, "Warning", "OK", "No", bSingleButton: false) is not { } dialog)
            return;
        _inDiskFullState = true;
        SimpleSingletons.Add(static () => _inDiskFullState = false);
        dialog.RegisterButton(OK: static () =>
        {
            AssetCacheCleaner.DeleteAll();
            GameLoop.Quit();
        }, Close: null);
        dialog.Open();
    }
}
