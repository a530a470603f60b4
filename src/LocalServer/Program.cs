using System.Globalization;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using Fablet.LocalServer;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
if (args.Contains("--help"))
{
    Console.WriteLine(ServerOptions.Usage);
    return 0;
}
if (ServerOptions.Parse(args, out var mistake) is not { } options)
{
    Console.Error.WriteLine($"{mistake}\n{ServerOptions.Usage}");
    return 2;
}
ServerLog? log = null;
try
{
    if (!LocalHost.CanKeepPlayersIn(options.Data))
        throw new IOException($"{Path.GetFullPath(options.Data)} isn't for the players alone: name a new folder, such as {Path.Combine(options.Data, "players")}.");
    // Before the log makes it.
    PrivateFile.MakeFolder(options.Data);
    log = ServerLog.Open(Path.Combine(options.Data, "logs"));
    int[]? pushPorts = options.PushPort is { } push ? [push] : null;
    await using var host = await LocalHost.Start(options.Content, options.Data,
        port: options.Port, isDebug: options.IsDebug, log: Tell, pushPorts: pushPorts, address: options.Address);
    Console.WriteLine($"Game server and content at {host.Address}");
    log.Write($"Begun at {host.Address}.");
    var end = new TaskCompletionSource();
    using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
    using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
    await end.Task;
    log.Write("Ended in order.");
    return 0;

    void End(PosixSignalContext signal)
    {
        signal.Cancel = true;
        end.TrySetResult();
    }
}
catch (Exception fault) when (fault is IOException or SocketException or UnauthorizedAccessException)
{
    Tell(fault.Message);
    return 1;
}

// What is wrong also shows in the terminal.
void Tell(string line)
{
    Console.Error.WriteLine(line);
    log?.Write(line);
}
