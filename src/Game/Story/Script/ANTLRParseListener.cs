using System.Text;
using Antlr4.Runtime;
using Antlr4.Runtime.Tree;
using Quorvel;

/// <summary>Collects all that the parser skips in a script, for one report at the end. Add it to a parser before it reads.</summary>
public sealed class ANTLRParseListener(string script) : IParseTreeListener
{
    private const string ANTLR_ERROR_INIT_MSG = "[ANTLRErrorListener] Error : ";

    private readonly string[] _textSet = [.. script.ReplaceLineEndings("\n").Split('\n').Select(static line => line.TrimEnd())];
    private readonly StringBuilder _errorMessage = new();

    public void VisitErrorNode(IErrorNode node)
    {
        var line = node.Symbol.Line;
        _errorMessage.Append($"\nLine : {line}, Text : {_textSet.ElementAtOrDefault(line - 1)}, but ANTLR : {node.GetText()}  ");
    }

    public void VisitTerminal(ITerminalNode node) { }

    public void EnterEveryRule(ParserRuleContext ctx) { }

    public void ExitEveryRule(ParserRuleContext ctx) { }

    /// <summary>Logs what was skipped, if anything.</summary>
    public void EndRecord()
    {
        if (_errorMessage.Length > 0)
            LogUtil.Error(ANTLR_ERROR_INIT_MSG + _errorMessage);
    }
}
