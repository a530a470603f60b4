using Quorvel.Tutorial;

/// <summary>"*OpenInventoryTutorialStep1: What you find is kept here."</summary>
public sealed class LineOpenInventoryTutorial() : LineTutorial(KEY_PREFIX)
{
    public const string KEY_PREFIX = "OPEN_INVENTORY_TUTTORIAL";

    public override LineType Type => LineType.OpenInventoryTutorial;

    protected override TutorialID? Tutorial => Command switch
    {
        CommandConstants.OPEN_INVENTORY_TUTORIALSTEP1 => TutorialID.Inventory1,
        CommandConstants.OPEN_INVENTORY_TUTORIALSTEP2 => TutorialID.Inventory2,
        _ => null,
    };

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lopen_InventoryTutorialContext)node;
        Read(statement.open_InventoryTutorialStep().GetText(), statement.dialogue().GetText());
    }
}
