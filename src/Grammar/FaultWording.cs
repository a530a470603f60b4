using Antlr4.Runtime;
using Antlr4.Runtime.Atn;
using Antlr4.Runtime.Misc;

namespace Fablet.Grammar;

/// <summary>Says in a writer's words what a script's reader stumbled over, and what it would have taken instead.</summary>
internal static class FaultWording
{
    private const string Loop = "Loop";

    /// <summary>Keywords that have several spellings, and so no text of their own in the grammar's list.</summary>
    private static readonly Dictionary<int, string[]> SeveralSpellings = new()
    {
        [FabletGrammar.ADD_ARTICLE] = ["AddArticle"],
        [FabletGrammar.ADD_LETTER] = ["AddLetter"],
        [FabletGrammar.ATTRIBUTE_PREDICATION] = ["MaxKey", "MinKey", "MaxVal", "MinVal"],
        [FabletGrammar.ELSEIF] = ["Elseif"],
        [FabletGrammar.ENDIF] = ["Endif"],
        [FabletGrammar.END_CHOICE] = ["EndChoice"],
        [FabletGrammar.START_CHOICE] = ["StartChoice"],
        [FabletGrammar.LOOP_PARAM] = [Loop],
    };

    /// <summary>What a "#" may stand before, beside a tag.</summary>
    private static readonly int[] Settings =
    [
        FabletGrammar.FIRST_NAME, FabletGrammar.LAST_NAME, FabletGrammar.DISPLAY_MODULE, FabletGrammar.OPERATION_MODULE,
        FabletGrammar.VIDEO_CALL_TOP, FabletGrammar.VIDEO_CALL_BUTTOM,
    ];

    public static string OfCharacter(string character, int mode) => mode switch
    {
        FabletGrammarL.MDIALOGUE => "Nothing is said after the \":\", so the next line would be taken for it.",
        FabletGrammarL.MCOMMENT => "The comment after \"//\" is empty, so the next line would be taken for it.",
        FabletGrammarL.MWORDS => $"A text is missing before the \"{character}\".",
        FabletGrammarL.MLETTER => "A letter cannot hold a \"*\": write ✱, and readers see one. Its last line is \"*RemoveLetter\".",
        FabletGrammarL.MARTICLE => "An article cannot hold a \"*\": write ✱, and readers see one. Its last line is \"*RemoveArticle\".",
        _ when character == "=" =>
            "A comparison is written with blanks around it, as in \"Courage >= 3\" or \"Courage == 3\". A value is set without a sign: \"*SetAttribute Courage 3\".",
        _ when char.IsControl(character[0]) => "There is an invisible character here that does not belong into a script.",
        _ when char.IsWhiteSpace(character[0]) => "There is a blank of another kind here. Type it anew.",
        _ => $"The character {character} may stand in a text, but not in a name or a command.",
    };

    /// <param name="found">The token at which reading failed; the one before it was still right.</param>
    public static ScriptFault OfStatement(FabletGrammar parser, BufferedTokenStream tokens, IToken found, RecognitionException fault)
    {
        var line = LineOf(found, tokens);
        var isComplete = fault.Context is FabletGrammar.DocumentContext;
        // Where the statement begins that can't be read.
        var start = isComplete ? found : StatementOf(fault.Context).Start;
        var expected = isComplete ? new IntervalSet() : Expected(parser, fault);
        var known = KnownMistakes(line, found, start, expected).ToList();
        if (known.Count > 0)
            return known.MinBy(static mistake => (mistake.Line, mistake.Column));
        var above = line.FindLast(token => token.TokenIndex < start.TokenIndex);
        // What follows a whole statement can still look like the beginning of what somebody says.
        if (isComplete || (above is not null && (expected.Contains(FabletGrammar.COLON) || OneWord(above, start) != "")))
            return At(start, Leftover(above, start));
        return At(found, Problem(found, expected) + (Suggestion(found, expected) is { Length: > 0 } near ? near : $" Expected: {List(expected)}."));
    }

    /// <summary>
    /// Mistakes that have words of their own. Each says for itself when it was made, and their order means nothing: of several in a line the leftmost is told.
    /// </summary>
    private static IEnumerable<ScriptFault> KnownMistakes(List<IToken> line, IToken found, IToken start, IntervalSet expected)
    {
        var before = line.FindAll(token => token.TokenIndex < found.TokenIndex);
        var previous = before.LastOrDefault();
        // A free text without its ")" runs on over the following lines, and what fails is the rest of a line that is right in itself.
        if (before.Find(static token => token.Type == FabletGrammar.WORDS && token.Text.Contains('\n')) is { } text)
            yield return At(text, $"This text runs on to line {found.Line}. Is a \")\" missing at its end?");
        // Any other word behind a "#" is a tag, and complete.
        if (line is [{ Type: FabletGrammar.HASH }, { Type: FabletGrammar.WORD } word, ..] && Spelling.Closest(word.Text, Settings.SelectMany(Spellings)) is { } setting)
            yield return At(word, $"There is no \"#{word.Text}\". Did you mean \"#{setting}\"?");
        if (previous?.Type == FabletGrammar.ASTERISK)
            yield return At(found, IsLineEnd(found) ? "The command after the \"*\" is missing." : $"There is no command \"*{Shown(found)}\"."
                + (OneWord(found, line.Find(token => token.TokenIndex > found.TokenIndex)) is { Length: > 0 } whole ? whole : Suggestion(found, expected, "*")));
        if (found.Type is FabletGrammar.IN or FabletGrammar.ON or FabletGrammar.OUT && line.Exists(static token => token.Type == FabletGrammar.ADD_PHONE_CALL))
            yield return At(found, $"\"{found.Text}\" stands before the name, as in \"*AddPhoneCall {found.Text} {previous?.Text}\".");
        if (found.Type == FabletGrammar.BRACKET_L && line is [_, { Type: FabletGrammar.SCENE }, ..])
            yield return At(found, $"The brackets stand before the name, as in \"*Scene (Time 1) {previous?.Text}\".");
        if (found.Type == FabletGrammar.BRACKET_L && line[0].Type == FabletGrammar.ASTERISK && before.Exists(static token => token.Type == FabletGrammar.HASH))
            yield return At(found, "The brackets stand before the tag, as in \"*AddAttribute Courage 1 (ShowIcon heart) #Attr_S001_door\".");
        var isAfterLoop = previous?.Text.StartsWith(Loop, StringComparison.Ordinal) == true;
        if (found.Text == Loop || (isAfterLoop && found.Type is FabletGrammar.COMMA or FabletGrammar.CHOICE_LETTER or FabletGrammar.LETTERS_COMMA))
            yield return At(found, "Routes that lead back are written without blanks, in capitals: \"(Loop A,B)\".");
        var isSpeech = line.Exists(static token => token.Type == FabletGrammar.COLON);
        if (before is [{ Type: FabletGrammar.CHOICE_LETTER } letter])
            if (found.Type == FabletGrammar.BRACKET_R)
                yield return At(found, $"No bracket belongs here. An option is written \"{letter.Text}. Open the door.\", and its route begins with \"{letter.Text}\" alone on a line.");
            else if (isSpeech && found.Type != FabletGrammar.WORD)
                yield return At(found, $"\"{letter.Text}\" is the letter of an option, which is written \"{letter.Text}. Open the door.\" A speaker's name needs more than one letter.");
        if (line is [_, { Type: FabletGrammar.IF or FabletGrammar.ELSEIF } branch, { Type: not FabletGrammar.BRACKET_L } condition, ..])
            yield return At(condition, $"A condition stands in parentheses, as in \"*{branch.Text} (Courage >= 3)\".");
        if (start == line[0] && expected.Contains(FabletGrammar.COLON) && !isSpeech)
            yield return At(start, line is [{ Text: [>= 'a' and <= 'n'] small }] ? $"The letter of an option is a capital: \"{small.ToUpperInvariant()}\"."
                : start.Text is [>= 'A' and <= 'N', '.', _, ..] ? $"A blank is missing after \"{start.Text[..2]}\"."
                : "The \":\" is missing. What somebody says is written \"Name: text\".");
        if (expected.Contains(FabletGrammar.HASH) && (IsLineEnd(found) || found.Type == FabletGrammar.WORD))
            yield return At(found, "A tag is missing here, under which the game remembers that this has happened, as in \"#Attr_S001_door\".");
        if (found.Type == TokenConstants.EOF && expected.Contains(FabletGrammar.NL3))
            yield return At(found, "An option cannot be the last line of a script.");
    }

    /// <summary>For a line that goes on after a complete statement, or begins with what can begin none.</summary>
    private static string Leftover(IToken? previous, IToken found) => previous switch
    {
        not null when OneWord(previous, found) is { Length: > 0 } word => $"The line is complete before \"{Shown(found)}\".{word}",
        not null when IsKeyword(found.Type) && found.Type is not (FabletGrammar.IN or FabletGrammar.ON or FabletGrammar.OUT or FabletGrammar.OFF) =>
            $"The line is complete before \"{Shown(found)}\". Parameters and conditions stand in parentheses.",
        not null => $"The line is complete before \"{Shown(found)}\". Nothing more may follow.",
        null when IsKeyword(found.Type) =>
            $"\"{Shown(found)}\" is a word of the script language: a command has a \"*\" before it, and a speaker needs another name.",
        null => $"A line cannot begin with \"{Shown(found)}\". Expected: a speaker, a command with \"*\", or a tag with \"#\".",
    };

    private static string Problem(IToken found, IntervalSet expected)
    {
        if (IsLineEnd(found))
            return "The line ends too early.";
        if (found.Type == FabletGrammar.CHOICE_KV)
            return $"\"{found.Text}\" needs a blank before its value.";
        if (expected.Contains(FabletGrammar.WORD))
        {
            if (IsKeyword(found.Type))
                return $"\"{Shown(found)}\" is a word of the script language and cannot be a name.";
            if (found.Type == FabletGrammar.FLOAT)
                return $"The number {found.Text} cannot be a name.";
            if (found.Type == FabletGrammar.CHOICE_LETTER)
                return $"\"{found.Text}\" alone is the letter of an option and cannot be a name.";
        }
        return $"\"{Shown(found)}\" does not belong here.";
    }

    /// <summary>The word that the written one was probably meant to be, or nothing.</summary>
    private static string Suggestion(IToken found, IntervalSet expected, string sign = "") => found.Type == FabletGrammar.WORD
        && (Spelling.Closest(found.Text, expected.ToList().Where(IsKeyword).SelectMany(Spellings)) ?? Keyword(found.Text)) is { } best ? $" Did you mean \"{sign}{best}\"?" : "";

    /// <summary>For a keyword in two pieces: "Else If".</summary>
    private static string OneWord(IToken first, IToken? second) =>
        second is not null && Keyword(first.Text.Trim() + second.Text.Trim()) is { } word ? $" \"{word}\" is one word." : "";

    /// <summary>The keyword of these letters, great or small.</summary>
    private static string? Keyword(string letters) => Enumerable.Range(1, FabletGrammar._ATN.maxTokenType).Where(IsKeyword)
        .SelectMany(Spellings).FirstOrDefault(word => word.Equals(letters, StringComparison.OrdinalIgnoreCase));

    private static string List(IntervalSet expected)
    {
        var words = expected.ToList()
            .Where(type => type != FabletGrammar.CHOICE_LETTER || !expected.Contains(FabletGrammar.WORD))
            .SelectMany(Descriptions).Distinct().ToList();
        return words.Count == 1 ? words[0] : string.Join(", ", words[..^1]) + " or " + words[^1];
    }

    private static IEnumerable<string> Descriptions(int type) => type switch
    {
        FabletGrammar.WORD => ["a name"],
        FabletGrammar.FLOAT => ["a number"],
        FabletGrammar.CHOICE_LETTER => ["a letter from A to N"],
        FabletGrammar.WORDS or FabletGrammar.DIALOGUE or FabletGrammar.SINGLE_COMMENT or FabletGrammar.CHOICE_TEXT => ["a text"],
        FabletGrammar.COMPARE_SYMBOL => ["a comparison (>, <, >=, <= or ==) between blanks"],
        FabletGrammar.NL or FabletGrammar.NL2 or FabletGrammar.NL3 or FabletGrammar.NL4 or FabletGrammar.NL5 => ["a line break"],
        _ => Spellings(type).Select(text => $"\"{text}\""),
    };

    /// <summary>All that could have stood at the place of the fault.</summary>
    private static IntervalSet Expected(FabletGrammar parser, RecognitionException fault)
    {
        if (fault is not NoViableAltException { DeadEndConfigs: { } readings })
            return fault.GetExpectedTokens();

        // Several readings were still open and all ended here: each would have gone on in its own way.
        var expected = new IntervalSet();
        foreach (var reading in readings.configs)
            AddNext(parser.Atn, reading.state, reading.context, expected);
        return expected;
    }

    private static void AddNext(ATN grammar, ATNState state, PredictionContext callers, IntervalSet expected)
    {
        var next = grammar.NextTokens(state);
        expected.AddAll(next);
        if (!next.Contains(TokenConstants.EPSILON))
            return;

        expected.Remove(TokenConstants.EPSILON);
        for (var i = 0; i < callers.Size; i++)
            if (callers.GetReturnState(i) != PredictionContext.EMPTY_RETURN_STATE)
                AddNext(grammar, grammar.states[callers.GetReturnState(i)], callers.GetParent(i), expected);
    }

    private static string[] Spellings(int type) =>
        SeveralSpellings.TryGetValue(type, out var texts) ? texts
        : FabletGrammar.DefaultVocabulary.GetLiteralName(type) is { } quoted ? [quoted[1..^1]]
        : [];

    private static bool IsKeyword(int type) => Spellings(type) is [var text, ..] && char.IsLetter(text[0]);

    private static ScriptFault At(IToken token, string message) => new(token.Line, token.Column + 1, message);

    /// <summary>The token's text, as far as it fits into a message.</summary>
    private static string Shown(IToken token)
    {
        var text = token.Text.AsSpan().Trim();
        var end = text.IndexOfAny('\r', '\n');
        return end < 0 && text.Length <= 40 ? text.ToString() : $"{text[..Math.Min(end < 0 ? 40 : end, 40)]}...";
    }

    private static List<IToken> LineOf(IToken token, BufferedTokenStream tokens)
    {
        var start = token.TokenIndex;
        while (start > 0 && !IsLineEnd(tokens.Get(start - 1)))
            start--;
        return [.. tokens.GetTokens().Skip(start).TakeWhile(static next => !IsLineEnd(next))];
    }

    private static FabletGrammar.LineContext StatementOf(RuleContext part) => part as FabletGrammar.LineContext ?? StatementOf(part.Parent);

    private static bool IsLineEnd(IToken token) => token.Type is TokenConstants.EOF
        or FabletGrammar.NL or FabletGrammar.NL2 or FabletGrammar.NL3 or FabletGrammar.NL4 or FabletGrammar.NL5;
}
