using System.Text.RegularExpressions;

namespace Fablet.Content;

/// <summary>Names of people, where they are given and where texts show them.</summary>
/// <param name="read">The chapters that readers of this one know, with itself.</param>
internal sealed partial class Names(StoryFiles files, Figures figures, ReaderValues values, IEnumerable<Chapter> read) : IChapterCheck
{
    /// <summary>Whether somebody has asked for the reader's name, or the writer knows that nobody has. Unless somebody else is named, it is the reader's.</summary>
    private bool isAsked = read.SelectMany(static chapter => chapter.Statements).Any(static statement =>
        statement.Command is "*NameInput" or "*StartNameInput" && ReaderValues.AskedName(statement) is null or { Text: CommandConstants.MC });

    public IEnumerable<ScriptFault> Check(Statement statement)
    {
        if (statement.Part("display_name") is { } name && name.Text.StartsWith("NAME_"))
        {
            var texts = files.TableOf("LocalizationOthers/Localization_Others").Rows.Select(static row => row.Cells[0]).ToHashSet();
            if (!texts.Contains(name.Text))
                yield return name.Fault($"Config/LocalizationOthers/Localization_Others.csv has no name {name.Text}: readers would see that.{Faults.Meant(name.Text, texts)}");
        }
        // Who has a name, a gender or another body needs no figure.
        foreach (var person in PeopleIn(statement))
            if (figures.IsNowhere(person.Text) && Spelling.Closest(person.Text, Known(person.Text)) is { } meant)
                yield return person.Doubt($"Is {person.Text} somebody else than {meant}?");
        if (!isAsked && ReaderValues.ShownBy(statement).FirstOrDefault(static value => value.Text.Replace("_MC", "") is "FirstName" or "LastName" or "CustomName") is { } unasked)
        {
            isAsked = true;
            yield return unasked.Doubt($"Up to here nobody has asked for the reader's name: the text would say {CommandConstants.MC}. \"*NameInput Alex\" asks.");
        }
    }

    private IEnumerable<string> Known(string person) =>
        figures.Drawn().Append(CommandConstants.MC).Concat(values.Named.Contains(person) ? [] : values.Named);

    private static IEnumerable<Word> PeopleIn(Statement statement)
    {
        var given = statement.Command is "*StartGenderChoice" or "*ChangeBody" or "*AddComputerSearch" ? statement.Words.FirstOrDefault() : ReaderValues.AskedName(statement);
        var asked = statement.Questions.Where(static question => question.About is "Gender" or "Race").Select(static question => question.Name);
        return asked.Prepend(given).OfType<Word>().Concat(
            from text in statement.Words.Concat(statement.Texts)
            from person in Shown().Matches(text.Text)
            select text.Piece(person.Groups["name"]));
    }

    /// <summary>"${FirstName_Leo}" in a text, "$&lt;FirstName_Leo&gt;" as the name of a speaker.</summary>
    [GeneratedRegex(@"[{<](?:FirstName|LastName|CustomName)_(?<name>[\w.-]+)|\{GenderKey_(?<name>[^_}]+)_")]
    private static partial Regex Shown();
}
