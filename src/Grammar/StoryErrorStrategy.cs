using Antlr4.Runtime;
using Antlr4.Runtime.Misc;

/// <summary>
/// Lets a statement that cannot be read cost only itself: one report, then reading goes on with the next line.
/// Its <see cref="FabletGrammar.LineContext"/> keeps the fault in <c>exception</c>, wherever inside it arose.
/// </summary>
public sealed class StoryErrorStrategy : DefaultErrorStrategy
{
    private static readonly IntervalSet LineEnds = new(
        TokenConstants.EOF, FabletGrammar.NL, FabletGrammar.NL2, FabletGrammar.NL3, FabletGrammar.NL4, FabletGrammar.NL5);

    /// <summary>Never guesses a missing token nor drops one too many.</summary>
    public override IToken RecoverInline(Parser recognizer) => throw new InputMismatchException(recognizer);

    public override void Sync(Parser recognizer)
    {
        var next = recognizer.Atn.NextTokens(recognizer.Atn.states[recognizer.State]);
        if (next.Contains(recognizer.InputStream.LA(1)) || next.Contains(TokenConstants.EPSILON))
            return;

        var fault = new InputMismatchException(recognizer);
        if (recognizer.Context is not FabletGrammar.DocumentContext document)
            throw fault;

        ReportError(recognizer, fault);
        // "M: Hello" reads as the letter of an option and a stray colon. The letter would open a route that nobody wrote.
        if (recognizer.CurrentToken.Type == FabletGrammar.COLON
            && document.children?.LastOrDefault() is FabletGrammar.Lchoice_letterContext)
            document.RemoveLastChild();
        ConsumeUntil(recognizer, LineEnds);
    }

    public override void Recover(Parser recognizer, RecognitionException fault)
    {
        // The parts of a statement hand the fault up to the statement as a whole.
        if (recognizer.Context is not (FabletGrammar.LineContext or FabletGrammar.DocumentContext))
            throw fault;
        ConsumeUntil(recognizer, LineEnds);
    }
}
