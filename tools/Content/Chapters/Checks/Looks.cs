/*
 * Compares tags and looks with what choices offer and what figures have. Check hands each
 * parameter that begins with one of Parts and has a value to FaultOf, which gives one fault at
 * most. There a look is either put on a named person directly, or it belongs to an option, whose
 * wearer and part come from the two blocks around it. No state is kept between statements.
 */
namespace Fablet.Content;

/// <summary>Clothes, hair and faces that somebody doesn't have.</summary>
/// <param name="read">The chapters that readers of this one know, with itself.</param>
internal sealed class Looks(Figures figures, IReadOnlyList<Chapter> read) : IChapterCheck
{
    private static readonly string[] Parts = ["Face", "Hair", "Outfit", "Accessory", "Emotion", "Attach", "File"];

    public IEnumerable<ScriptFault> Check(Statement statement)
    {
        if (statement["TagName"] is { } tag && !read.Any(chapter => chapter.Statements.Any(choice => choice.Part("tag")?.Text == tag.Text)))
            yield return tag.Fault($"Up to here no choice has the tag {tag.Text}, so nobody has chosen this look.");
        if (statement.Command == "*StartAccessoryChoice" && statement.Part("accessorypart") is null)
            yield return statement.Start.Fault("None of this would be worn: \"*StartAccessoryChoice (neck Big)\" says where.");
        foreach (var look in statement.Parameters.Where(static words => words.Length > 1 && Parts.Contains(words[0].Text)))
            if (FaultOf(look, statement) is { } fault)
                yield return fault;
    }

    /// <summary>
    /// The first word is the part and all others are the name: "Hair Long Red" gives "Hair" and
    /// "Long Red". Check lets only looks of two words or more through, so look[1] exists.
    /// </summary>
    private ScriptFault? FaultOf(Word[] look, Statement statement)
    {
        var (part, name) = (look[0].Text, string.Join(' ', look.Skip(1).Select(static word => word.Text)));
        if (statement is { Command: "*ChangeAppearance" or "*StartShowAppearance", Words: [var person, ..] })
            return figures.WrongPart(person.Text, part, name) is { } wrong ? look[1].Fault(wrong) : null;
        // The innermost block must be the choice, directly within "*StartLookChoice", whose first
        // word is the wearer. Options of other choices have no look to check.
        if (statement is not { Command: Statement.Option, Around: [.., { Command: "*StartLookChoice", Words: [{ Text: var wearer }, ..] }, var choice] })
            return null;
        // What a choice of this part asks for in place of a word that it passes by.
        var meant = choice.Command is "*StartWholeBodyChoice" or "*StartMultiChoice" ? part == "File" ? "Outfit" : null : choice.Command == $"*Start{part}Choice" ? "File" : null;
        // In "*StartHairChoice" the word "Hair" should be "File"; in "*StartWholeBodyChoice" the
        // word "File" should be "Outfit".
        if (meant is not null)
            return look[0].Fault($"\"{part}\" dresses nobody here. Did you mean \"{meant} {name}\"?");
        // "File" takes its part from the command: "*StartHairChoice" gives "Hair". An accessory
        // has the place from its choice before its name, and a pet is a figure named after wearer
        // and pet together. "File" in a choice of the whole body never comes this far.
        var undrawn = (part, choice.Command) switch
        {
            ("File", "*StartPetChoice") => figures.IsDrawn(wearer + name) ? null : figures.NoFigure(wearer + name),
            ("File", "*StartAccessoryChoice") => figures.WrongPart(wearer, "Accessory", $"{choice.Part("accessorypart")?.Text} {name}"),
            ("File", var command) => figures.WrongPart(wearer, command.Replace("*Start", "").Replace("Choice", ""), name),
            _ => figures.WrongPart(wearer, part, name),
        };
        return undrawn is null ? null : look[1].Fault(undrawn);
    }
}
