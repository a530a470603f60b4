using System.Globalization;
using Fablet.Content;
using Fablet.Engine;
using Quorvel;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;

const string usage = """
    Turns the sources in content/ into what the game loads.
      build [--all|--first]   builds what has changed; "first": only what the game begins with
      preview VIEW FILE.png   draws a view: preview UI/Basic/PopWindow/UIPopCommonTip tip.png
                              or a figure: preview Stories/CharacterConfig/S001/S001_Anna.cfg anna.png
      sheet FILE.png [PART]   draws all views, or those whose path holds PART, on one sheet
    """;

// The game's code saves this and that: not among the player's things.
Storage.PersistentFolder = Path.Combine(ProjectFolder.Root, "artifacts", "preview");
var builder = new ContentBuilder(Path.Combine(ProjectFolder.Root, "content"), ProjectFolder.BuiltContent, PieceCache.SharedFolder);
Storage.PackagedFolder = ProjectFolder.PackagedContent;
var previewer = new Previewer(ProjectFolder.ServedContent);
switch (args)
{
    case ["build", ..]:
        return Build(args.Contains("--all"), args.Contains("--first")) ? 0 : 1;
    case ["preview", var view, var file]:
        // The build reads all chapters, and whatever is missing there it tells itself.
        if (!Build())
            return 1;
        Log.Written += Tell;
        return previewer.Save(view, file) ? 0 : 1;
    case ["sheet", var file, .. var parts]:
        if (!Build())
            return 1;
        Log.Written += Tell;
        previewer.SaveSheet(parts, file);
        return 0;
    default:
        Console.Error.WriteLine(usage);
        return 2;
}

static void Tell(LogLine line)
{
    if (line.Level != LogLevel.Log)
        Console.Error.WriteLine(line.Text);
}

bool Build(bool all = false, bool firstPages = false)
{
    if (!all && builder.IsUpToDate(firstPages))
        return true;
    // The game's start leaves one building behind it.
    using var turn = BuildTurn.Wait(ProjectFolder.BuiltContent);
    if (!all && builder.IsUpToDate(firstPages))
        return true;
    // The game's own code checks the content: it needs an engine, but no window.
    using var host = new HeadlessHost();
    var faults = builder.Build(Console.Out, firstPages);
    // The check read chapters without any texts; a preview needs them.
    SimpleSingletons.DestroyAll();
    foreach (var fault in faults)
        Console.Error.WriteLine(fault);
    // A line that begins with its file would end the compilation around this.
    foreach (var doubt in builder.Doubts)
        Console.Error.WriteLine($"Look again at {doubt}");
    return faults.Count == 0;
}
