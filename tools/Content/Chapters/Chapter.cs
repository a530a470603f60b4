using System.Text.RegularExpressions;
using Antlr4.Runtime;

namespace Fablet.Content;

/// <summary>A chapter's statements in their order, without remarks. Each line is read for itself, so that a mistake costs no other.</summary>
internal sealed partial class Chapter
{
    /// <summary>Where a block begins that is read on a screen or a page of its own.</summary>
    public static readonly string[] Screens =
    [
        "*AddChat", "*AddPhoneCall", "*AddVideoCall", "*AddTV", "*AddSocialPlatform", "*AddComputerSearch", "*AddLetter", "*AddArticle", "*StartWriteLetter",
    ];

    private readonly FabletGrammarL lexer = new(null);
    private readonly FabletGrammar parser = new(null) { ErrorHandler = new StoryErrorStrategy() };
    private readonly List<Statement> statements = [];

    public Chapter(string script)
    {
        // What can't be read is told by the ScriptChecker.
        lexer.RemoveErrorListeners();
        parser.RemoveErrorListeners();
        _ = new StatementKeyIDs(ref script);
        // The lines keep their numbers.
        script = Remark().Replace(script, static remark => new string('\n', remark.Value.Count('\n')));
        Statement[] around = [];
        foreach (var (index, text) in script.Split('\n').Index())
        {
            var line = text + "\n";
            if (Read(line, index + 1) is not { } node)
                continue;
            statements.Add(new Statement(line, node, ((BufferedTokenStream)parser.TokenStream).GetTokens(), around));
            around = OpenAfter(statements[^1]);
        }
    }

    public IReadOnlyList<Statement> Statements => statements;

    /// <summary>The blocks in which the next statement stands. A route ends where the next one of its choice begins.</summary>
    private static Statement[] OpenAfter(Statement statement)
    {
        if (statement.Command == Statement.Route)
            return statement.Around is [.. var outer, { Command: Statement.Route }] ? [.. outer, statement] : [.. statement.Around, statement];
        if (statement.Command.StartsWith("*Start", StringComparison.Ordinal) || Screens.Contains(statement.Command))
            return [.. statement.Around, statement];
        return statement.In(statement.Ends)?.Around ?? statement.Around;
    }

    private FabletGrammar.LineContext? Read(string line, int number)
    {
        var mode = lexer.CurrentMode;
        var node = Parse(line, number, Lexer.DEFAULT_MODE);
        // No page holds a command: one whose end is misspelt ends before the next.
        var isPage = mode is FabletGrammarL.MLETTER or FabletGrammarL.MARTICLE && (node is null || line.TrimStart() is not ['*', ..]);
        return isPage ? Parse(line, number, mode) : node;
    }

    /// <returns>Null for an empty line and for a command that there isn't.</returns>
    private FabletGrammar.LineContext? Parse(string line, int number, int mode)
    {
        lexer.SetInputStream(new AntlrInputStream(line));
        lexer.Line = number;
        lexer.PushMode(mode);
        parser.TokenStream = new BufferedTokenStream(lexer);
        // What stands behind a whole statement is a remark or a mistake.
        return parser.document().line().FirstOrDefault(static node => node.GetType() != typeof(FabletGrammar.LineContext));
    }

    /// <summary>What a writer has put aside, or only says to other writers.</summary>
    [GeneratedRegex(@"^[ \t]*(?://[^\n]*|/\*.*?^\*/\r?$)", RegexOptions.Multiline | RegexOptions.Singleline)]
    private static partial Regex Remark();
}
