using Fablet.Engine;
using Fablet.LocalServer;
using Quorvel.Assets;

namespace Fablet.Desktop;

/// <summary>The game server and the content host of this machine, inside the game's own process.</summary>
internal static class LocalServices
{
    /// <summary>Calls and downloads go to it once it stands. Without it they end as without a network.</summary>
    /// <param name="content">The folder of built content.</param>
    public static async Task Serve(string content)
    {
        try
        {
            var host = await Task.Run(() => LocalHost.Start(content, Path.Combine(Storage.PersistentFolder, "server"),
                log: static line => Log.Warning($"[LocalServices] {line}")));
            AssetDownloader.BuiltInHost = host.Address;
            Log.Info($"[LocalServices] Game server and content from {content} at {host.Address}");
        }
        catch (Exception fault)
        {
            Log.Warning($"[LocalServices] The game server did not start: {fault.Message}");
        }
    }
}
