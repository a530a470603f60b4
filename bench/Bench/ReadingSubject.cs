/*
 * Starts the built game as a process of its own and takes the figures from the text that it
 * prints. Measure first lets the game unpack and leave a reader in a story, then repeats the start
 * beside that of an empty window, and at last lets it read to the end. All runs share one
 * temporary data folder, which is how a later run finds what the first has left. Run gives back
 * the printed text, and Number picks a value out of it by the words before it.
 */
using System.Diagnostics;
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Fablet.Content;

namespace Fablet.Bench;

/// <summary>What a reader feels: the game itself in a window on a virtual display, from its start to the end of the first chapter. Takes two minutes.</summary>
public sealed class ReadingSubject : ISubject
{
    private const int Rounds = 5;

    public string Name => "reading";

    public IEnumerable<Figure> Measure()
    {
        var game = Path.Combine(ProjectFolder.Root, "artifacts/game/fablet");
        if (!File.Exists(game))
            throw new FileNotFoundException("The game hasn't been built: run ./play first.", game);
        var window = Path.Combine(ProjectFolder.Root, "bench/EmptyWindow/bin/Release/net10.0/EmptyWindow");
        string[] host = ["--host", ProjectFolder.BuiltContent];
        var data = Directory.CreateTempSubdirectory("fablet-reading-").FullName;
        try
        {
            // The first start takes the content out, and leaves the reader in the story.
            Run(game, data, [.. host, "--chapter", "S001.1", "--screenshot", Path.Combine(data, "first.png"), "--frames", "240"]);
            var (empty, loaded, firstLine) = (new double[Rounds], new double[Rounds], new double[Rounds]);
            for (var i = 0; i < Rounds; i++)
            {
                // The empty window is timed in the same round as the game, so a slow machine slows
                // both, and their ratio says more than seconds would.
                empty[i] = Number(Run(window, data, []), "first line after");
                var report = Run(game, data, [.. host, "--read", data], untilFirstLine: true);
                (loaded[i], firstLine[i]) = (Number(report, "story loaded after"), Number(report, "first line after"));
            }
            Array.Sort(empty);
            Array.Sort(loaded);
            Array.Sort(firstLine);
            // Medians of five, each sorted by itself. A story loaded after 0.6 s beside a window
            // after 0.2 s gives 3, just within the limit.
            yield return new("from the start to the loaded story", loaded[Rounds / 2] / empty[Rounds / 2], 3, "empty windows");
            // The bars that fill and the box that opens take more than half of this time, on any machine.
            yield return new("from the start to the line that was left", firstLine[Rounds / 2], 1.5, "s");

            var reading = Run(game, data, [.. host, "--read", data]);
            yield return new("99 of 100 frames, scene changes included", Number(reading, "within"), 33, "ms");
            yield return new("memory at most", Number(reading, "at most"), 300, "MB");
        }
        finally
        {
            // Also runs when a start fails or the caller stops enumerating early.
            Directory.Delete(data, recursive: true);
        }
    }

    private static string Run(string program, string data, string[] arguments, bool untilFirstLine = false)
    {
        // With -a, xvfb-run looks for a free display number, so another virtual display doesn't
        // get in the way.
        var start = new ProcessStartInfo("xvfb-run", ["-a", "-s", "-screen 0 1280x1100x24", program, .. arguments]) { RedirectStandardOutput = true };
        start.Environment["XDG_DATA_HOME"] = data;
        using var process = Process.Start(start)!;
        // Reads until the program closes its output, so the program has to end by itself.
        if (!untilFirstLine)
            return process.StandardOutput.ReadToEnd();
        var report = new StringBuilder();
        while (process.StandardOutput.ReadLine() is { } line)
        {
            report.AppendLine(line);
            // The report ends here, so the time of the loaded story has to be printed before this
            // line.
            if (line.StartsWith("first line"))
                break;
        }
        // The process started here is xvfb-run; the game and the display are its children and
        // would live on without it.
        process.Kill(entireProcessTree: true);
        return report.ToString();
    }

    /// <summary>
    /// Takes the first place where the words are followed by a space and a number. The point is
    /// read as a decimal point whatever the machine's language. A report without it, as after a
    /// crash, ends the measurement with the whole text.
    /// </summary>
    private static double Number(string report, string after) =>
        NumberAfter(after).Match(report) is { Success: true } found
            ? double.Parse(found.Groups[1].Value, CultureInfo.InvariantCulture)
            : throw new InvalidOperationException($"The program told nothing of \"{after}\": {report}");

    private static Regex NumberAfter(string words) => new(Regex.Escape(words) + @" ([0-9.]+)");
}
