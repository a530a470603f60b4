using System.Globalization;
using Fablet.Content;
using Fablet.Engine;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;

const string usage = """
    Turns the sources in content/ into what the game loads.
      build [--all]     builds what has changed
    """;

var root = FindRoot(AppContext.BaseDirectory);
var builder = new ContentBuilder(Path.Combine(root, "content"), Path.Combine(root, "artifacts", "content"));
switch (args)
{
    case ["build", ..]:
        if (!args.Contains("--all") && builder.IsUpToDate())
            return 0;
        // The game's own code checks the content: it needs an engine, but no window.
        using (new HeadlessHost())
        {
            var faults = builder.Build(Console.Out);
            foreach (var fault in faults)
                Console.Error.WriteLine(fault);
            return faults.Count > 0 ? 1 : 0;
        }
    default:
        Console.Error.WriteLine(usage);
        return 2;
}

static string FindRoot(string folder)
{
    while (!File.Exists(Path.Combine(folder, "Fablet.slnx")))
        folder = Path.GetDirectoryName(folder) ?? throw new InvalidOperationException("This program belongs into the project's own folders.");
    return folder;
}
