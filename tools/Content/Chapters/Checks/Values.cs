namespace Fablet.Content;

/// <summary>What a text shows or a condition asks for, and no reader has or is.</summary>
internal sealed class Values(ReaderValues values, Figures figures) : IChapterCheck
{
    private static readonly string[] Genders = [CommandConstants.MALE, CommandConstants.FEMALE];

    /// <summary>Texts that begin so are about somebody.</summary>
    private static readonly string[] People = ["FirstName", "LastName", CommandConstants.CUSTOM_NAME, CommandConstants.GENDER_KEY];

    public IEnumerable<ScriptFault> Check(Statement statement)
    {
        foreach (var question in statement.Questions)
            if (WrongName(question.About, question.Name.Text) is { } unknown)
                yield return question.Name.Fault(unknown);
            else if (question.Word is { } word && WordsOf(question) is { Length: > 0 } possible && !possible.Contains(word.Text))
                yield return word.Fault((question.About == "" ? $"{question.Name.Text} is never" : $"No {question.About.ToLowerInvariant()} is called")
                    + $" {word.Text}, only {string.Join(", ", possible)}.");
        foreach (var shown in ReaderValues.ShownBy(statement))
            if (!values.Has(shown.Text) && !Array.Exists(People, start => shown.Text.StartsWith(start, StringComparison.Ordinal)))
                yield return shown.Fault($"Nothing is called {shown.Text}: the text would have a gap here.");
        // A later chapter may ask for it.
        if (statement is { Command: "*AddAttribute" or "*SubAttribute", Words: [{ Text: var added }, ..] }
            && !values.Settled.Contains(added) && Spelling.Closest(added, values.Settled) is { } meant)
            yield return statement.Words[0].Doubt($"No chapter sets {added} or asks for it. Did you mean {meant}? A new value begins with \"*SetAttribute {added} 0\".");
    }

    private string? WrongName(string about, string name) => about switch
    {
        "" when !values.Has(name) => $"No chapter sets or adds to {name}.{Faults.Meant(name, values.Known)}",
        "HasItem" when !values.Has(name) => $"No reader ever gets {name}: \"*GainItem {name}\" would give it.{Faults.Meant(name, values.Known)}",
        "IsWearing" => figures.WrongPart(CommandConstants.MC, "Outfit", name),
        _ => null,
    };

    private string[] WordsOf(Question question) => question.About switch
    {
        "Gender" => Genders,
        "Race" => CommandConstants.RACE_LETTRT,
        _ => values.IsChosen(question.Name.Text) ? figures.KindsOf(question.Name.Text) : values.WordsOf(question.Name.Text),
    };
}
