using Fablet.Engine;
using Fablet.LocalServer;
using Fablet.LocalServer.Push;
using Quorvel;
using Quorvel.Assets;
using Quorvel.Beaconry;
using Quorvel.Login;
using Quorvel.Purchasing;
using Quorvel.UserData;

namespace Fablet.Desktop;

/// <summary>The game server and the content host of this machine, inside the game's own process.</summary>
internal static class LocalServices
{
    /// <summary>Each game on this machine has a push server of its own.</summary>
    private const int PushPorts = 10;

    /// <summary>Begins on a worker, while the window opens.</summary>
    /// <param name="content">The folder of built content.</param>
    /// <param name="isDebug">The game shows its developers' tools.</param>
    public static Task<LocalHost> Start(string content, bool isDebug)
    {
        GameServerAddress.Current = null;
        return Task.Run(() => LocalHost.Start(
            content, Path.Combine(Storage.PersistentFolder, "server"), isDebug ? new TesterClock() : null, isDebug: isDebug,
            log: static line => LogUtil.WarningThreadSafe($"[LocalServices] {line}"), pushPorts: [.. Enumerable.Range(PushServer.UsualPort, PushPorts)],
            onDamage: static isWhole => MainThread.Post(isWhole ? SaveTrouble.TellRepaired : SaveTrouble.TellLost)));
    }

    /// <summary>Main thread. Calls and downloads go to the host once it stands; without it they end as without a network.</summary>
    public static async Task Join(Task<LocalHost> starting)
    {
        try
        {
            var host = await starting;
            if (host.IsDebug)
            {
                InviteFriendsManager.DebugServer = host.Address;
                TesterClock.Offset = UserDataManager.Instance.GetDebugOffsetTime();
            }
            GameServerAddress.Current = AssetDownloader.BuiltInHost = host.Address;
            DeviceStore.Sign = host.SignPurchase;
            SignInProvider.Vouch = host.SignIn;
            host.MailSent = DeviceMail.Receive;
            GameServerAddress.FindTrouble = () => host.Trouble switch
            {
                StorageTrouble.Full => ("DISK_FULL_WARNING_CONTENT", "DISK_FULL_WARNING_TITLE"),
                StorageTrouble.Closed => ("SAVES_CLOSED_DESC", "SAVES_CLOSED_TITLE"),
                _ => null,
            };
            Log.Info($"[LocalServices] Game server and content at {host.Address}");
            TalewispHost.ServerAddress = await host.FindPushAddress();
        }
        catch (Exception fault)
        {
            // Never another server: what happens there must not count here.
            GameServerAddress.Current = AssetDownloader.BuiltInHost = GameServerAddress.Nowhere;
            Log.Warning($"[LocalServices] The game server did not start: {fault.Message}");
        }
    }

    /// <summary>The players' database is one whole file afterwards.</summary>
    public static async Task End(Task<LocalHost> starting)
    {
        try
        {
            await (await starting).DisposeAsync();
        }
        catch (Exception)
        {
            // The server never started, which the log knows already.
        }
    }

    /// <summary>The server's clock, as testers have turned it. The game asks the server for the time at its start, and lives by that.</summary>
    private sealed class TesterClock : TimeProvider
    {
        private static long offset;

        public static TimeSpan Offset { set => Volatile.Write(ref offset, value.Ticks); }

        public override DateTimeOffset GetUtcNow() => base.GetUtcNow().AddTicks(Volatile.Read(ref offset));
    }
}
