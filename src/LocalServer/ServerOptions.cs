using System.Globalization;
using System.Net;
using System.Net.Sockets;
using Fablet.LocalServer.Push;

namespace Fablet.LocalServer;

/// <summary>What the command line of a server that runs alone can ask for.</summary>
/// <param name="Address">Null: only this machine reaches it.</param>
/// <param name="PushPort">Null: there is no push server.</param>
internal sealed record ServerOptions(
    string Content, string Data = "artifacts/server", int Port = 5080, IPAddress? Address = null, int? PushPort = PushServer.UsualPort, bool IsDebug = false)
{
    public const string Usage = """
        The game server, with the content that games download.
          fablet-server CONTENT [DATA] [PORT] [options]
            CONTENT            artifacts/content after a build
            DATA               a folder for the players alone, which is closed to all other users; artifacts/server unless given
            PORT               5080 unless given
            --address 10.0.0.7 one of this machine's addresses, at which games on other machines reach it; else only this machine does
            --push PORT        of the server for messages, which is always for this machine only; 5081 unless given, 0 for none
            --debug            gives every game the developers' tools

        A game comes here by   ./play --server 10.0.0.7:5080   (the number, no name)
        The log of two weeks   DATA/logs
        Backup                 copy DATA/game.db.copy at any time, or DATA/game.db after the end
        Back again             end the server, lay the copy into DATA as game.db, remove game.db-wal and game.db-shm if they are there, begin
        docs/running-a-server.md says more, also how one player comes back.
        """;

    /// <summary>Null with the reason when an argument is unknown or has no sensible value.</summary>
    public static ServerOptions? Parse(string[] arguments, out string fault)
    {
        var places = new List<string>();
        var options = new ServerOptions("");
        fault = "";
        for (var i = 0; i < arguments.Length; i++)
        {
            var value = i + 1 < arguments.Length ? arguments[i + 1] : "";
            switch (arguments[i])
            {
                case "--debug":
                    options = options with { IsDebug = true };
                    break;
                case "--address" when IPAddress.TryParse(value, out var address) && address.AddressFamily == AddressFamily.InterNetwork && !address.Equals(IPAddress.Any):
                    options = options with { Address = address };
                    i++;
                    break;
                case "--push" when PortOf(value) is { } port:
                    options = options with { PushPort = port == 0 ? null : port };
                    i++;
                    break;
                case ['-', ..]:
                    fault = $"\"{arguments[i]} {value}\" is not understood.";
                    return null;
                default:
                    places.Add(arguments[i]);
                    break;
            }
        }
        fault = places.Count is 0 or > 3 ? "There must be a folder of built content."
            : !Directory.Exists(Path.Combine(places[0], "host")) ? $"There is no built content in {Path.GetFullPath(places[0])}: ./play makes it in artifacts/content."
            : places.Count == 3 && PortOf(places[2]) is null ? $"{places[2]} is no port."
            // Developers' tools ask nobody who he is.
            : options is { IsDebug: true, Address: not null } ? "Developers' tools are for this machine only: either --address or --debug."
            : "";
        if (fault.Length > 0)
            return null;
        options = options with { Content = places[0], Data = places.ElementAtOrDefault(1) ?? options.Data };
        return places.Count == 3 ? options with { Port = PortOf(places[2])!.Value } : options;
    }

    private static int? PortOf(string text) => ushort.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var port) ? port : null;
}
