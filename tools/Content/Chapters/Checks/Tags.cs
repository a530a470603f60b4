namespace Fablet.Content;

/// <summary>Tags, under which the game remembers where readers were and what they picked.</summary>
internal sealed class Tags(StoryFiles files, Chapter chapter) : IChapterCheck
{
    private static readonly string[] Kinds = ["Tag", "Choice", "If", "Condition", "Attr", "Item", "Idea", "Pic", "Game", "Loop"];

    private readonly HashSet<string> earlier = [];

    public IEnumerable<ScriptFault> Check(Statement statement)
    {
        // A value may be set as often as one likes.
        if (statement.Command == "*SetAttribute" || (statement.Part("tag") ?? statement["Tag"]) is not { } tag)
            yield break;
        var words = tag.Text.Split('_');
        if (words.Length > 1 && files.IsOtherStory(words[1]))
            yield return tag.Fault($"This tag belongs to {words[1]}. Here it is \"{string.Join('_', [words[0], files.Code, .. words[2..]])}\".");
        if (!earlier.Add(tag.Text))
            yield return tag.Fault($"The tag {tag.Text} stands here for the second time: the reader's first pick or gift would count for both.");
        if (words[0] == "Tag" && statement.In("*StartInsertOption")?.Words is [{ Text: var piece }, ..] && IsReadTwice(piece))
            yield return tag.Fault($"{piece} is read in several places, and this tag would lead readers back to the first. "
                + $"Write one below each \"*OpenInsertOption {piece}\" instead.");
        // The game takes any. Those of posts have names of their own.
        if (statement.Command != "*AddTweet" && words.Length > 1 && !Kinds.Contains(words[0], StringComparer.OrdinalIgnoreCase) && Spelling.Closest(words[0], Kinds) is { } kind)
            yield return tag.Doubt($"Other tags don't begin with \"#{words[0]}\". Did you mean \"#{kind}{tag.Text[words[0].Length..]}\"?");
    }

    private bool IsReadTwice(string piece) =>
        chapter.Statements.Count(statement => statement is { Command: "*OpenInsertOption", Words: [{ Text: var opened }, ..] } && opened == piece) > 1;
}
