using System.Text.RegularExpressions;

namespace Fablet.Content;

/// <summary>What a reader's first minutes need: the lobby and a story. The other stories can be built while somebody reads.</summary>
internal static partial class FirstPages
{
    private static readonly string[] Referring = [".xml", ".ref", ".json"];

    /// <summary>All sources but those of later stories, with what covers borrow from these.</summary>
    public static List<SourceFile> Of(List<SourceFile> sources, IReadOnlyCollection<string> storyCodes, IReadOnlyCollection<string> laterStories)
    {
        var later = sources.Where(source => laterStories.Contains(Placement.Of(source.LogicalPath, storyCodes).Region)).ToLookup(static source => source.LogicalPath);
        var needed = sources.Where(source => !later.Contains(source.LogicalPath)).ToList();
        var known = new HashSet<string>();
        // What is borrowed may borrow itself: the list grows while it is read.
        for (var i = 0; i < needed.Count; i++)
            if (Referring.Contains(needed[i].Extension))
                foreach (Match path in LogicalPath().Matches(needed[i].Text))
                    if (later.Contains(path.Value) && known.Add(path.Value))
                        needed.AddRange(later[path.Value]);
        return needed;
    }

    [GeneratedRegex(@"\w+(?:/[\w.@-]+)+")]
    private static partial Regex LogicalPath();
}
