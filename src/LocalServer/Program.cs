using System.Runtime.InteropServices;
using System.Globalization;
using Fablet.LocalServer;
using Fablet.LocalServer.Push;

const string usage = """
    The game server for games on this machine, with the content that they download.
      fablet-server CONTENT [DATA] [PORT] [--debug]
        CONTENT    artifacts/content after a build
        DATA       where players are kept; artifacts/server unless given
        PORT       5080 unless given
        --debug    also answers developers' tools
    """;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
var isDebug = args.Contains("--debug");
string[] places = [.. args.Where(static argument => argument != "--debug")];
ushort port = 5080;
if (places.Length is 0 or > 3 || (places.Length == 3 && !ushort.TryParse(places[2], out port)) || !Directory.Exists(Path.Combine(places[0], "host")))
{
    Console.Error.WriteLine(usage);
    return 2;
}
try
{
    await using var host = await LocalHost.Start(places[0], places.Length > 1 ? places[1] : "artifacts/server", port: port, isDebug: isDebug, log: Console.Error.WriteLine, pushPorts: [PushServer.UsualPort]);
    Console.WriteLine($"Game server and content at {host.Address}");
    var end = new TaskCompletionSource();
    using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
    using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
    await end.Task;
    return 0;

    void End(PosixSignalContext signal)
    {
        signal.Cancel = true;
        end.TrySetResult();
    }
}
catch (IOException fault)
{
    Console.Error.WriteLine(fault.Message);
    return 1;
}
