using Antlr4.Runtime;

namespace Fablet.Content;

/// <summary>A chapter's statements in their order, without remarks. Each line is read for itself, so that a mistake costs no other.</summary>
internal sealed class Chapter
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
        var lines = script.Split('\n').Select(static line => line + "\n").ToArray();
        var lastRemark = Array.FindLastIndex(lines, static line => line.TrimEnd() == CommandConstants.MULTICOMMENTSEND);
        Statement[] around = [];
        for (var i = 0; i < lines.Length; i++)
        {
            if (Read(lines[i], i + 1, canBeRemark: i <= lastRemark) is not { } node || !IsStatement(node))
                continue;
            statements.Add(new Statement(lines[i], node, ((BufferedTokenStream)parser.TokenStream).GetTokens(), around));
            around = OpenAfter(statements[^1]);
        }
    }

    public IReadOnlyList<Statement> Statements => statements;

    private static Statement[] OpenAfter(Statement statement)
    {
        if (statement.Command == Statement.Route)
            return statement.Around is [.. var outer, { Command: Statement.Route }] ? [.. outer, statement] : [.. statement.Around, statement];
        if (statement.Command.StartsWith("*Start", StringComparison.Ordinal) || Screens.Contains(statement.Command))
            return [.. statement.Around, statement];
        return statement.In(statement.Ends)?.Around ?? statement.Around;
    }

    /// <summary>Neither a remark nor a command that there isn't.</summary>
    private static bool IsStatement(FabletGrammar.LineContext node) => node.GetType() != typeof(FabletGrammar.LineContext) && node is not
        (FabletGrammar.Lsingleline_commentsContext or FabletGrammar.Lmulti_comments_startContext or FabletGrammar.LcommentsContext or FabletGrammar.Lmulti_comments_endContext);

    /// <param name="canBeRemark">Whether a remark of several lines ends here or later.</param>
    private FabletGrammar.LineContext? Read(string line, int number, bool canBeRemark)
    {
        var mode = lexer.CurrentMode;
        var node = Parse(line, number, Lexer.DEFAULT_MODE);
        var goesOn = mode switch
        {
            // No page holds a command: one whose end is misspelt ends before the next.
            FabletGrammarL.MLETTER or FabletGrammarL.MARTICLE => line.TrimStart() is not ['*', ..] || node is null || !IsStatement(node),
            FabletGrammarL.MCOMMENTS => canBeRemark,
            _ => false,
        };
        return goesOn ? Parse(line, number, mode) : node;
    }

    private FabletGrammar.LineContext? Parse(string line, int number, int mode)
    {
        lexer.SetInputStream(new AntlrInputStream(line));
        lexer.Line = number;
        lexer.PushMode(mode);
        parser.TokenStream = new BufferedTokenStream(lexer);
        // What stands behind a whole statement is a remark or a mistake.
        return parser.document().line().FirstOrDefault();
    }
}
