/// <summary>"*StartInsertGroup" to "*EndInsertGroup": pieces of script that are run where the story calls them, not where they stand.</summary>
public sealed class LineGroupInsert(LineComponent? parent = null) : TracelessGroup(parent)
{
    private readonly Dictionary<string, LIneGroupInsertOption> options = [];

    public override LineType Type => LineType.GroupInsert;

    public override void OrganizeGroup()
    {
        foreach (var option in LineChildren.OfType<LIneGroupInsertOption>())
        {
            if (options.TryGetValue(option.ChoiceName, out var earlier))
                ScriptFaults.Warn(earlier, $"[InsertGroup] There are several {option.ChoiceName}", $"Another piece below is called \"{option.ChoiceName}\", too. That one is read, and nobody reads this one.");
            options[option.ChoiceName] = option;
        }
        if (!Director.RegisterInsertGroup(this))
            ScriptFaults.Warn(this, "[InsertGroup] The chapter has several",
                "A chapter has one insert group, and nobody reads the pieces of a second. Write them into the first.");
    }

    public override void Execute() => EndExecute();

    public override void FastComplete() { }

    /// <summary>Runs a piece; then the current line ends, as it does without such a piece.</summary>
    public void OpenInsertOption(string choiceName)
    {
        if (Find(choiceName) is { } option)
            option.Execute();
        else
            Interpreter.EndExecute();
    }

    /// <summary>The same in a silent replay.</summary>
    public void InstantOpenInsertOption(string choiceName) => Find(choiceName)?.FastComplete();

    private LIneGroupInsertOption? Find(string choiceName)
    {
        if (!options.TryGetValue(choiceName, out var option))
            ScriptFaults.ReportHere($"[InsertGroup] : {choiceName} is not exist in InsertGroup",
                $"The insert group of this chapter has no \"{choiceName}\".");
        else if (Interpreter.IsOpen(option.LineChildren))
            ScriptFaults.ReportHere($"[InsertGroup] : {choiceName} opens itself and would never end", $"\"{choiceName}\" opens itself and would never end.");
        else
            return option;
        return null;
    }
}
