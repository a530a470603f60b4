using Fablet.Engine;

namespace Fablet.Desktop;

/// <summary>What the game keeps for its player. Damage it can live with, but not with files that it may not open.</summary>
internal static class SaveFolder
{
    private static readonly string[] Parts = ["keys", "LocalStorage", "server"];

    /// <summary>An I/O error tells which file or folder the trouble is with.</summary>
    public static void Check()
    {
        // With an id that isn't kept the device would be a new one at the next start, with a new player.
        DesktopPlatform.ReadOrMakeDeviceId();
        foreach (var part in Parts)
        {
            var folder = Path.Combine(Storage.PersistentFolder, part);
            if (!Directory.Exists(folder))
                continue;
            foreach (var file in Directory.EnumerateFiles(folder))
                using (File.Open(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite)) { }
        }
    }
}
