using System.Text.RegularExpressions;
using Fablet.Grammar;

namespace Fablet.Content;

/// <summary>A chapter's tags, under which the game remembers where readers were and what they picked.</summary>
internal sealed partial class ChapterTags(StoryFiles files, string script)
{
    private static readonly string[] Kinds = ["Tag", "Choice", "If", "Condition", "Attr", "Item", "Idea", "Pic", "Game", "Loop"];

    private readonly HashSet<string> earlier = [];

    /// <summary>In which the lines stand now; empty outside of all.</summary>
    private string piece = "";

    /// <summary>Wants the statements in their order.</summary>
    public IEnumerable<(Capture Place, string Advice)> FaultsOf(string statement)
    {
        if (Piece().Match(statement) is { Success: true } border)
            piece = border.Groups[1].Value;
        if (Tag().Match(statement).Groups["tag"] is not { Success: true } tag)
            yield break;
        var words = tag.Value.Split('_');
        if (words.Length > 1 && files.IsOtherStory(words[1]))
            yield return (tag, $"This tag belongs to {words[1]}. Here it is \"{string.Join('_', [words[0], files.Code, .. words[2..]])}\".");
        if (!earlier.Add(tag.Value))
            yield return (tag, $"The tag {tag.Value} stands here for the second time: the reader's first pick or gift would count for both.");
        if (words[0] == "Tag" && piece != "" && OpenedPiece().Matches(script).Count(opening => opening.Groups[1].Value == piece) > 1)
            yield return (tag, $"{piece} is read in several places, and this tag would lead readers back to the first. "
                + $"Write one below each \"*OpenInsertOption {piece}\" instead.");
    }

    /// <returns>A tag that looks like one of another kind. The game takes any.</returns>
    public static IEnumerable<(Capture Place, string Advice)> DoubtsOf(string statement)
    {
        // Those of posts have no "#", and names of their own.
        if (Tag().Match(statement).Groups["tag"] is { Success: true } tag && statement[tag.Index - 1] == '#' && tag.Value.Split('_') is [var first, _, ..]
            && !Kinds.Contains(first, StringComparer.OrdinalIgnoreCase) && Spelling.Closest(first, Kinds) is { } kind)
            yield return (tag, $"Other tags don't begin with \"#{first}\". Did you mean \"#{kind}{tag.Value[first.Length..]}\"?");
    }

    /// <summary>Of a choice on a line of its own, behind what happens once, or in the brackets of a post.</summary>
    [GeneratedRegex(@"^(?:\*(?:Add|Sub|Send)\w+ [^:]*)?#(?<tag>[\w.-]+)\s*$|^\*AddTweet\b[^:]*[(|]\s*Tag\s+(?<tag>[\w.-]+)")]
    private static partial Regex Tag();

    /// <summary>Where a piece begins, with its name, or ends.</summary>
    [GeneratedRegex(@"^\*(?:StartInsertOption\s+([\w.-]+)|EndInsertOption\b)")]
    private static partial Regex Piece();

    [GeneratedRegex(@"^[ \t]*\*OpenInsertOption\s+([\w.-]+)", RegexOptions.Multiline)]
    private static partial Regex OpenedPiece();
}
