/// <summary>"*StartHairChoice" to "*EndHairChoice" and the like: one step of a look choice.</summary>
public sealed class LineAppearanceChoice : TracelessLine, IStartEnd
{
    private string command = "";
    private string accessoryPart = "";
    private string accessoryScale = "";

    public override LineType Type => LineType.AppearanceChoice;

    /// <summary>"face", "hair", "outfit", "wholebody", "multi", "pet" or "accessory".</summary>
    public string LookPart { get; private set; } = "";

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lappearance_choiceContext)node;
        command = statement.appearance_choice().GetText();
        LookPart = ANTLRUtility.RemoveFirstAndLastWord(command);
        if (statement.accessorypart() is not { } accessory)
            return;
        accessoryPart = accessory.accessorypart_part().GetText();
        accessoryScale = accessory.accessorypart_scale().GetText();
    }

    public bool IsStart() => CommandConstants.START_APPEARANCE.Contains(command);

    public bool IsEnd() => CommandConstants.END_APPEARANCE.Contains(command);

    public LineGroup CreateLineGroup() =>
        new LineGroupAppearanceChoice(this) { LookPart = LookPart, AcessoryPart = accessoryPart, AcessoryScale = accessoryScale };

    public override string ToString() => accessoryPart == "" ? "*" + command : $"*{command} ({accessoryPart} {accessoryScale})";
}
