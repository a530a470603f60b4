using System.Globalization;
using Fablet.Desktop;
using Fablet.Engine;
using Quorvel;
using Quorvel.Assets;
using Quorvel.Scene;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;

if (LaunchOptions.Parse(args, out var fault) is not { } options)
{
    Console.Error.WriteLine(fault);
    return 2;
}

Log.Written += static line =>
{
    if (line.Level >= LogLevel.Error)
        // The log files have the stacks of all faults.
        Console.Error.WriteLine(line.Level == LogLevel.Exception ? $"{line.Text}\n{line.Stack}" : line.Text);
};
if (options.Server is { } address)
    GameServerAddress.Current = AssetDownloader.BuiltInHost = address;
var server = options.Server is null ? LocalServices.Start(options.Host ?? Path.Combine(AppContext.BaseDirectory, "content")) : null;
// All that is made until a story is open fits in here: the collector needn't stop the start for it.
GC.TryStartNoGCRegion(48 << 20);
return WindowHost.Run("Fablet", Start, options.Screenshot, options.Frames);

void Start()
{
    (StoryScene.TestStoryCode, StoryScene.TestStoryChapter) = (options.Story, options.Chapter);
    LauncherScene.Open();
    if (options.Read is { } folder)
        AutomaticRun.Begin(folder, options.Choices);
    if (server is not null)
        _ = LocalServices.Join(server);
}
