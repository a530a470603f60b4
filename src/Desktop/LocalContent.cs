using Fablet.Engine;
using Fablet.LocalServer;
using Quorvel.Assets;

namespace Fablet.Desktop;

/// <summary>The content host of this machine, inside the game's own process.</summary>
internal static class LocalContent
{
    /// <summary>All that the first pages need came with the program, so the host leaves them the machine.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(5);

    /// <summary>Downloads come from it once it stands. Without it they end as without a network.</summary>
    public static async Task Serve(string folder)
    {
        try
        {
            await Task.Delay(Patience);
            var host = await Task.Run(() => ContentHost.Start(folder));
            AssetDownloader.BuiltInHost = host.Address;
            Log.Info($"[LocalContent] Content from {folder} at {host.Address}");
        }
        catch (Exception fault)
        {
            Log.Warning($"[LocalContent] The content host did not start: {fault.Message}");
        }
    }
}
