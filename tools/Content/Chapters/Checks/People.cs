/*
 * Finds people who are named in a statement but have no figure, or not the face that is asked for.
 * Check picks the word that names the person, which stands first, second or in a parameter,
 * depending on the command. FaultOf then tells one fault at most for that person, and the first
 * that fits wins.
 */
namespace Fablet.Content;

/// <summary>Who speaks, is shown or lends a body, and isn't drawn.</summary>
internal sealed class People(Figures figures) : IChapterCheck
{
    /// <summary>
    /// "(Char Leo)" names Leo, and each such parameter is checked, so one broadcast can have
    /// several faults.
    /// </summary>
    public IEnumerable<ScriptFault> Check(Statement statement) => statement.Command switch
    {
        Statement.Speech or "*ChangeAppearance" or "*StartShowAppearance" or "*StartLookChoice" or "*SendPicture" or "*SendVideo" or "*ChangeDefaultEmotion"
            => FaultOf(statement.Words.FirstOrDefault(), statement),
        "*ChangeBody" or "#VideoCallTop" or "#VideoCallButtom" => FaultOf(statement.Words.ElementAtOrDefault(1), statement),
        "*AddTV" or "*ChangeTVScene" => statement.Parameters.Where(static words => words is [{ Text: "Char" }, _, ..]).SelectMany(words => FaultOf(words[1], statement)),
        _ => [],
    };

    /// <summary>
    /// Without a person there is nothing to check, so a missing word gives no fault.
    /// </summary>
    private IEnumerable<ScriptFault> FaultOf(Word? person, Statement statement)
    {
        if (person is null)
            yield break;
        var (name, isSpeech) = (Figures.InOneWord(person), statement.Command == Statement.Speech);
        // A speaker of several words without a name in brackets is taken for a tale without its
        // "Narrator:". This branch is taken even if IsNew denies, so face and figure aren't tested
        // for such a name.
        if (isSpeech && name != person.Text && statement.Part("display_name") is null)
        {
            if (figures.IsNew(name))
                yield return person.Fault($"Readers would see the name {name}. What is told begins with \"Narrator:\"; a name of several words stands in brackets, as in \"Anna[The old one]: …\".");
        }
        else if (statement.Part("emotion") is { } face && figures.WrongFace(name, face.Text) is { } advice)
            yield return face.Fault(advice);
        else if (statement["DisplayMode"]?.Text != "Invisible" && figures.IsUnknown(name) && figures.IsNew(name))
            yield return person.Fault(figures.NoFigure(name) + (isSpeech ? $" For a voice from somewhere write \"{name}{{DisplayMode Invisible}}: …\"." : ""));
    }
}
