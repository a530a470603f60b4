using Fablet.Engine;
using Fablet.LocalServer;
using Quorvel;

namespace Fablet.Desktop;

/// <summary>What the game keeps for its player. Damage it can live with, but not with files that it may not open.</summary>
internal static class SaveFolder
{
    /// <summary>The game server writes into this file as it stands.</summary>
    private const string Database = "game.db";

    /// <summary>For games with other servers, a folder each.</summary>
    private const string Servers = "Servers";

    private static readonly string[] Parts = ["keys", "LocalStorage", "server"];

    /// <summary>
    /// Before anything is read or written. Each server counts its players from 1, so what is saved of a game there must never pass for
    /// the player's own. Only the device is the same: by it a server knows who comes back.
    /// </summary>
    public static void MoveTo(string server)
    {
        var address = new Uri(server);
        Storage.DeviceFolder = Storage.PersistentFolder;
        var name = $"{address.Host}_{address.Port}{address.AbsolutePath}".TrimEnd('/');
        Storage.PersistentFolder = Path.Combine(Storage.PersistentFolder, Servers, Uri.EscapeDataString(name));
    }

    /// <summary>An I/O error tells which file or folder the trouble is with.</summary>
    public static void Check()
    {
        foreach (var folder in new[] { Storage.DeviceFolder, Storage.PersistentFolder }.Distinct())
            PrivateFile.MakeFolder(folder, Tell);
        // With an id that isn't kept the device would be a new one at the next start, with a new player.
        DesktopPlatform.ReadOrMakeDeviceId();
        foreach (var part in Parts)
        {
            var folder = Path.Combine(Storage.PersistentFolder, part);
            if (!Directory.Exists(folder))
                continue;
            foreach (var file in Directory.EnumerateFiles(folder))
            {
                // All files but the database are replaced whole.
                var access = Path.GetFileName(file) == Database ? FileAccess.ReadWrite : FileAccess.Read;
                using (File.Open(file, FileMode.Open, access, FileShare.ReadWrite)) { }
            }
        }
    }

    /// <summary>Removes what a game that was ended without warning hadn't put in its place yet. Only a game that knows itself to be alone may do so.</summary>
    public static void Tidy()
    {
        foreach (var leftOver in Directory.EnumerateFiles(Storage.PersistentFolder, "*.tmp").ToList())
            try
            {
                File.Delete(leftOver);
            }
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
            {
                Tell($"{leftOver} stays: {fault.Message}");
            }
    }

    /// <summary>The line waits until the log is kept.</summary>
    private static void Tell(string trouble) => LogUtil.WarningThreadSafe($"[SaveFolder] {trouble}");
}
