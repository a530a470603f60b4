using Fablet.Engine;

namespace Fablet.Desktop;

/// <summary>What the game keeps for its player. Damage it can live with, but not with files that it may not open.</summary>
internal static class SaveFolder
{
    private static readonly string[] Parts = ["keys", "LocalStorage", "server"];

    /// <summary>An I/O error tells which file or folder the trouble is with.</summary>
    public static void Check()
    {
        // Without its id the device would be a new one, with a new player.
        if (Path.Combine(Storage.PersistentFolder, "device") is var device && File.Exists(device))
            Open(device);
        foreach (var part in Parts)
        {
            var folder = Path.Combine(Storage.PersistentFolder, part);
            if (!Directory.Exists(folder))
                continue;
            foreach (var file in Directory.EnumerateFiles(folder))
                Open(file);
        }
    }

    private static void Open(string file) => File.Open(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite).Dispose();
}
