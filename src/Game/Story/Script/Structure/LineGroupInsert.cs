/// <summary>"*StartInsertGroup" to "*EndInsertGroup": pieces of script that are run where the story calls them, not where they stand.</summary>
public sealed class LineGroupInsert(LineComponent? parent = null) : LineGroup(parent)
{
    private readonly Dictionary<string, LIneGroupInsertOption> options = [];

    public override LineType Type => LineType.GroupInsert;

    public override void OrganizeGroup()
    {
        foreach (var option in LineChildren.OfType<LIneGroupInsertOption>())
            options[option.ChoiceName] = option;
        Director.RegisterInsertGroup(this);
    }

    public override void Execute() => EndExecute();

    public override void FastComplete() { }

    public LIneGroupInsertOption? FindOption(string choiceName)
    {
        if (options.TryGetValue(choiceName, out var option))
            return option;
        ScriptFaults.ReportHere($"[InsertGroup] : {choiceName} is not exist in InsertGroup",
            $"The insert group of this chapter has no \"{choiceName}\".");
        return null;
    }
}
