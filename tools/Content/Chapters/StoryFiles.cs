using Fablet.Engine;

namespace Fablet.Content;

/// <summary>What the chapters of a story can show.</summary>
/// <param name="code">The story's.</param>
/// <param name="all">Everything that can be loaded but chapters, also for other stories.</param>
internal sealed class StoryFiles(string code, IReadOnlyDictionary<string, List<Asset>> all)
{
    public string Code => code;

    /// <summary>The story's, as written.</summary>
    public string Settings { get; } = all.GetValueOrDefault($"Stories/StoryConfig/{code}.config")?[0].Source.Text ?? "";

    /// <summary>Whether another story has this code.</summary>
    public bool IsOtherStory(string other) => other != code && Has($"Stories/StoryConfig/{other}.config");

    public bool Has(string path) => all.ContainsKey(path);

    /// <summary>Also where the name goes on with the letter of what the reader chose: MC_F, but not harbour_dusk for "harbour".</summary>
    public bool HasAnyOf(string path)
    {
        var start = path + "_";
        return all.ContainsKey(path) || all.Keys.Any(other => other.StartsWith(start, StringComparison.Ordinal) && other[start.Length..].Split('_')[0] is [>= 'A' and <= 'Z']);
    }

    /// <summary>The paths that begin so.</summary>
    public IEnumerable<string> Below(string start) => all.Keys.Where(path => path.StartsWith(start, StringComparison.Ordinal));

    /// <summary>As written; empty when there is none.</summary>
    public string TextOf(string path) => all.GetValueOrDefault(path)?[0].Source.Text ?? "";

    public TableData TableOf(string name) => all.GetValueOrDefault($"Config/{name}")?[0] is { } asset ? TableData.Read(asset.Bytes) : new TableData("", [], []);
}
