using Fablet.Engine;

namespace Fablet.Content;

/// <summary>What the last good build was made from, and which stories it left to the next one.</summary>
/// <param name="Sources">Other sources, or other code that reads them, have another text.</param>
/// <param name="Waiting">In the order in which they are to be made.</param>
internal sealed record BuildStamp(string Sources, IReadOnlyList<string> Waiting)
{
    // ./play looks for its first word.
    private const string FirstPages = "first pages, without";

    /// <summary>Null before the first build.</summary>
    public static BuildStamp? Read(string file) => !File.Exists(file) ? null
        : File.ReadAllText(file).Split('\n') is [var waiting, var sources] ? new(sources, waiting[FirstPages.Length..].Split(' ', StringSplitOptions.RemoveEmptyEntries))
        : new(File.ReadAllText(file), []);

    public void Write(string file) => SafeFile.Replace(file, Waiting.Count == 0 ? Sources : $"{FirstPages} {string.Join(' ', Waiting)}\n{Sources}");
}
