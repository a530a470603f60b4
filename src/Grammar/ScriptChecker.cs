using Antlr4.Runtime;

namespace Fablet.Grammar;

/// <summary>Checks whether chapter scripts can be read.</summary>
public static class ScriptChecker
{
    /// <summary>The faults in the order of the text, at most one for each line: the later ones mostly follow from the first.</summary>
    public static IReadOnlyList<ScriptFault> Check(string script)
    {
        var faults = new List<ScriptFault>();
        if (EarlyEnd(script) is > 0 and var end)
            faults.Add(new(end, 1, "The chapter ends here, and nobody reads what follows. \"*Finish\" is its last line; a route ends where the next letter stands."));
        _ = new StatementKeyIDs(ref script);

        var lexer = new FabletGrammarL(CharStreams.fromString(script));
        lexer.RemoveErrorListeners();
        lexer.AddErrorListener(new CharacterListener(faults));

        var tokens = new BufferedTokenStream(lexer);
        tokens.Fill();

        var parser = new FabletGrammar(tokens) { ErrorHandler = new StoryErrorStrategy() };
        parser.RemoveErrorListeners();
        parser.AddErrorListener(new StatementListener(faults, tokens));
        parser.document();
        faults.AddRange(EndlessRemarks(tokens.GetTokens()));

        return [.. faults.OrderBy(fault => fault.Line).ThenBy(fault => fault.Column).DistinctBy(fault => fault.Line)];
    }

    /// <summary>The line of a "*Finish" below which more stands than remarks; 0 without one.</summary>
    private static int EarlyEnd(string script)
    {
        var lines = script.Split('\n');
        var last = Array.FindLastIndex(lines, static line => line.Trim() is { Length: > 0 } text && !text.StartsWith("//"));
        var end = Array.FindIndex(lines, static line => line.TrimStart().StartsWith("*Finish"));
        return end < last ? end + 1 : 0;
    }

    /// <summary>Remarks with a "*/" that stands beside other words and so doesn't end them. A passage that is put aside may hold short ones.</summary>
    private static IEnumerable<ScriptFault> EndlessRemarks(IList<IToken> tokens)
    {
        IToken? start = null;
        foreach (var token in tokens)
            if (token.Type == FabletGrammarL.MULTI_COMMENTS_START)
                start = token;
            else if (start is not null && token.Type == FabletGrammarL.COMMENTS && token.Text.Contains("*/") && !token.Text.Contains("/*"))
            {
                var end = tokens.First(next => next.TokenIndex > token.TokenIndex && next.Type is FabletGrammarL.MULTI_COMMENTS_END or TokenConstants.EOF);
                // With the end right below, nothing else is lost in it.
                if (end.Type == TokenConstants.EOF || end.Line > token.Line + 1)
                    yield return new(start.Line, start.Column + 1,
                        $"This remark goes on to line {end.Line}. \"*/\" ends one only on a line of its own, without blanks.");
                start = null;
            }
    }

    private sealed class CharacterListener(List<ScriptFault> faults) : IAntlrErrorListener<int>
    {
        public void SyntaxError(TextWriter output, IRecognizer recognizer, int offendingSymbol, int line, int column, string message,
            RecognitionException fault)
        {
            var lexer = (FabletGrammarL)recognizer;
            var start = ((LexerNoViableAltException)fault).StartIndex;
            var character = ((ICharStream)lexer.InputStream).GetText(new(start, start));
            faults.Add(new(line, column + 1, FaultWording.OfCharacter(character, lexer.CurrentMode)));
        }
    }

    private sealed class StatementListener(List<ScriptFault> faults, BufferedTokenStream tokens) : BaseErrorListener
    {
        public override void SyntaxError(TextWriter output, IRecognizer recognizer, IToken found, int line, int column, string message,
            RecognitionException fault) =>
            faults.Add(FaultWording.OfStatement((FabletGrammar)recognizer, tokens, found, fault));
    }
}
