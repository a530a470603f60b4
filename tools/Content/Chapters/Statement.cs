using Antlr4.Runtime;
using Antlr4.Runtime.Tree;

namespace Fablet.Content;

/// <summary>One line of a chapter as the game's grammar reads it. Of a line with a mistake there is what stands before that.</summary>
internal sealed class Statement
{
    /// <summary>In place of a command, for lines that have none.</summary>
    public const string Tag = "tag", Option = "option", Route = "route", Speech = "speech", PageLine = "page line";

    private const string Signs = "()[]{}|,#:";

    private static readonly int[] TextTokens =
        [FabletGrammar.DIALOGUE, FabletGrammar.CHOICE_TEXT, FabletGrammar.WORDS, FabletGrammar.FULL_LINE, FabletGrammar.FULL_LINE2];

    private readonly string line;
    private readonly List<Word> words = [];
    private readonly List<Word[]> parameters = [];

    /// <param name="tokens">All of the line, also behind a mistake.</param>
    public Statement(string line, FabletGrammar.LineContext node, IList<IToken> tokens, Statement[] around)
    {
        (this.line, Around) = (line, around);
        Command = CommandOf(node);
        Start = new Word(Command, tokens[0].Line, tokens[0].Column + 1);
        Texts = [.. tokens.Where(static token => TextTokens.Contains(token.Type)).Select(token => WordOf(token, token))];
        // The sign and the command come first.
        foreach (var part in node.children.Skip(IsCommand ? 2 : 0).OfType<ScriptNode>())
            if (part is FabletGrammar.ConditionContext || NameOf(part).Contains("_param"))
                parameters.AddRange((part.children ?? []).OfType<ScriptNode>().Select(pair => WordsOf(pair, NameOf(pair)).ToArray()).Where(static pair => pair.Length > 0));
            else
                words.AddRange(WordsOf(part, NameOf(part)));
        // The grammar takes all that stands behind an option's letter as one text, and doesn't read on behind a mistake.
        if (Command == Option && Texts is [var text, ..])
            ReadParameters(text, '(');
        else if (node.children.OfType<IErrorNode>().FirstOrDefault(static rest => rest.GetText() is "(" or "|") is { Symbol: var sign })
            ReadParameters(new Word(line[sign.StartIndex..], sign.Line, sign.Column + 1), sign.Text[0]);
    }

    /// <summary>"*AddChat" or "#FirstName", else what kind of line it is.</summary>
    public string Command { get; }

    public bool IsCommand => Command is ['*' or '#', ..];

    /// <summary>How the block begins that ends here: "*AddChat" for "*RemoveChat"; else empty.</summary>
    public string Ends => Command.Replace("*End", "*Start").Replace("*Remove", "*Add") is var beginning && beginning != Command ? beginning : "";

    public Word Start { get; }

    /// <summary>What stands behind the command or before the colon, but for parameters and texts.</summary>
    public IReadOnlyList<Word> Words => words;

    /// <summary>What stands in brackets, each with its name as the first word: "Scene harbour". A condition counts as one.</summary>
    public IReadOnlyList<Word[]> Parameters => parameters;

    /// <summary>What it asks in a condition, and what it compares with each other.</summary>
    public IEnumerable<Question> Questions =>
        parameters.SelectMany(Question.In).Concat(words.Where(static word => word.Part == "attr_array").Select(static value => new Question("", value, null)));

    /// <summary>All that readers see of it.</summary>
    public IReadOnlyList<Word> Texts { get; }

    /// <summary>The beginnings of the blocks and routes in which it stands, the innermost last.</summary>
    public Statement[] Around { get; }

    /// <summary>The value of a parameter, such as "File"; null without one.</summary>
    public Word? this[string parameter] => parameters.Find(words => words.Length > 1 && words[0].Text == parameter)?[1];

    public bool Has(string parameter) => parameters.Exists(words => words[0].Text == parameter);

    /// <summary>What the grammar calls so, such as "tag"; null without one.</summary>
    public Word? Part(string name) => words.Find(word => word.Part == name);

    /// <summary>The innermost block around it that begins so.</summary>
    public Statement? In(params string[] commands) => Around.LastOrDefault(block => commands.Contains(block.Command));

    private static string CommandOf(FabletGrammar.LineContext node) => node switch
    {
        FabletGrammar.LtagContext => Tag,
        FabletGrammar.LoptionContext => Option,
        FabletGrammar.Lchoice_letterContext => Route,
        FabletGrammar.Lfull_lineContext => PageLine,
        // With a mistake in it nobody says it.
        FabletGrammar.LdialogContext => node.exception is null ? Speech : "",
        _ => string.Concat(node.children.Take(2).Select(static part => part.GetText())).TrimEnd(),
    };

    private static string NameOf(ScriptNode node) => FabletGrammar.ruleNames[node.RuleIndex];

    private IEnumerable<Word> WordsOf(ScriptNode node, string part) => node switch
    {
        FabletGrammar.NlContext or FabletGrammar.DialogueContext or FabletGrammar.Choice_textContext or FabletGrammar.Full_lineContext or { ChildCount: 0 } => [],
        FabletGrammar.NameContext => [WordOf(node.Start, node.Stop, part)],
        _ => node.children.SelectMany(child => child is ScriptNode inner ? WordsOf(inner, part)
            : ((ITerminalNode)child).Symbol is var token && Signs.Contains(token.Text) ? [] : [WordOf(token, token, part)]),
    };

    private void ReadParameters(Word text, char sign)
    {
        var start = text.Text.IndexOf(sign) + 1;
        var end = text.Text.IndexOfAny(['(', ')'], start);
        if (start > 0)
            foreach (var parameter in text.Piece(start, (end < 0 ? text.Text.Length : end) - start).Split('|'))
                parameters.Add([.. parameter.Split(' ', parameter.Text.Split(' ')[0] is CommandConstants.TITLE or CommandConstants.TIP ? 2 : int.MaxValue)]);
    }

    private Word WordOf(IToken first, IToken last, string part = "")
    {
        var end = last.StopIndex + 1;
        // Letters that no name may have are a mistake, and still belong to it.
        while (part != "" && end < line.Length && char.IsLetterOrDigit(line[end]))
            end++;
        var text = line[first.StartIndex..end];
        return new Word(text.Trim(), first.Line, first.Column + 1 + text.Length - text.TrimStart().Length, part);
    }
}
