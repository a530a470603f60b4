using System.Globalization;
using Fablet.LocalServer;

const string usage = """
    Serves built content to games on this machine.
      fablet-server FOLDER [PORT]    FOLDER is artifacts/content/host after a build; PORT is 5080 unless given
    """;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
ushort port = 5080;
if (args.Length is 0 or > 2 || (args.Length == 2 && !ushort.TryParse(args[1], out port)) || !Directory.Exists(args[0]))
{
    Console.Error.WriteLine(usage);
    return 2;
}
try
{
    await using var host = await ContentHost.Start(args[0], port);
    Console.WriteLine($"Content from {args[0]} at {host.Address}");
    // Ctrl+C ends the program.
    await Task.Delay(Timeout.Infinite);
    return 0;
}
catch (IOException fault)
{
    Console.Error.WriteLine(fault.Message);
    return 1;
}
