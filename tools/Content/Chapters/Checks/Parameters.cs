/*
 * Finds parameters that the game would ignore or show as text, and statements that lack one they
 * need. The loop looks at each parameter by itself and tells one thing about it at most. The
 * checks after it look at the whole statement and don't exclude each other, so one statement can
 * have several findings. Nothing is remembered between statements.
 */
namespace Fablet.Content;

/// <summary>Parameters that do nothing as they are written, or without another one.</summary>
internal sealed class Parameters : IChapterCheck
{
    /// <summary>
    /// If one of these stands within a condition, a "|" is missing before it; if one follows an
    /// open bracket in an option's text, the bracket was meant as a parameter.
    /// </summary>
    private static readonly string[] OfOptions = ["Cost", "HideWhen", "LockWhen", "ItemFile", "File", "ShowIcon", "Tip"];

    public IEnumerable<ScriptFault> Check(Statement statement)
    {
        // The order of the branches decides which finding is told. "Cost" is checked only with a
        // word and then a number, as in "(Cost Coins 5)", where "Coins" is marked. Of a condition
        // the first and the last word are left out, so a name at the very end counts as its value.
        foreach (var parameter in statement.Parameters)
            if (parameter is [{ Text: "Cost" }, var money, { Text: [>= '0' and <= '9', ..] }, ..] && money.Text != CommandConstants.DIAMOND)
                yield return money.Fault($"There is no money called {money.Text}: the option would be free. Readers pay with Diamond.");
            else if (parameter is [{ Text: "HideWhen" or "LockWhen" }, .. var condition, _] && condition.FirstOrDefault(static word => OfOptions.Contains(word.Text)) is { } next)
                yield return next.Fault($"{next.Text} would belong to the condition before it. Between them stands a \"|\", as in \"(LockWhen Keys < 1|Tip It is locked.)\".");
            else if (statement.IsCommand && parameter is [_, { Text: [':', ..] } text, ..])
                yield return text.Doubt("Readers will see this, too: no colon stands before a text in parentheses.");
            else if (statement.Command == "*AddPopup" && parameter[0].Text == "Title" && statement["Type"]?.Text != "Achievement")
                yield return parameter[0].Doubt("Only an achievement shows its title: \"Type Achievement\".");
        // Only the last bracket is looked at. In "Open it (Cost Diamond 5" it stands at 8, nothing
        // closes it and "Cost" follows, so that one character is marked. "(smiling" would pass, as
        // it begins no parameter.
        if (statement is { Command: Statement.Option, Texts: [var option, ..] } && option.Text.LastIndexOf('(') is >= 0 and var start
            && !option.Text[start..].Contains(')') && OfOptions.Contains(option.Text[(start + 1)..].Split(' ')[0]))
            yield return option.Piece(start, 1).Fault("This bracket has no end: readers would see it as text, and it would do nothing.");
        if (statement is { Command: "*AddAttribute" or "*SubAttribute", Parameters: [[var notice, ..], ..] } && !statement.Has("ShowIcon"))
            yield return notice.Doubt("Readers get a notice only with a picture: \"ShowIcon heart\".");
        // What is missing has no word to mark, so the fault stands at the start of the statement.
        if (statement.Command is "*AddPopup" or "*AddSearchText" && !statement.Has("Content"))
            yield return statement.Start.Doubt("Readers see this only with a text: \"Content A lamp is lit\".");
        // Where there is no signal, nothing else is seen.
        if (statement.Command is "*AddTV" or "*ChangeTVScene" && !statement.Has("Scene") && statement["Item"]?.Text != "NoSignal")
            yield return statement.Start.Doubt("The picture is black without a place: \"Scene\" says which.");
    }
}
