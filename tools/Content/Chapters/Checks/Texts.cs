using System.Text.RegularExpressions;

namespace Fablet.Content;

/// <summary>What readers would see in a text, and its writer didn't mean them to.</summary>
internal sealed partial class Texts(StoryFiles files) : IChapterCheck
{
    public IEnumerable<ScriptFault> Check(Statement statement)
    {
        foreach (var text in statement.Texts)
        {
            foreach (var finding in TextTags.Check(text, files.Has))
                yield return finding;
            if (statement.IsCommand)
                continue;
            if (Remark().Match(text.Text) is { Success: true } remark)
                yield return text.Piece(remark).Doubt("Readers will see this, too: "
                    + (statement.Command == Statement.PageLine ? "a letter or an article holds no remarks." : "a remark stands on a line of its own."));
            if (statement.Command != Statement.PageLine && BareName().Match(text.Text) is { Success: true } name)
                yield return text.Piece(name).Doubt($"Readers will see this as it stands here. For the name write \"${{{name.Value}}}\".");
        }
    }

    [GeneratedRegex(@"(?<=\s)//(?=\s)")]
    private static partial Regex Remark();

    /// <summary>Without the signs that make it a name.</summary>
    [GeneratedRegex(@"(?<!\$\{)\b(?:FirstName|LastName|CustomName)\w*")]
    private static partial Regex BareName();
}
