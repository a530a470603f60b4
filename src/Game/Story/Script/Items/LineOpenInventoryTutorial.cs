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

    public override void Execute()
    {
        // The first step had the reader open the inventory, and the second one points into it. Who left between them finds it closed.
        var display = DisplayManager.UIManager;
        if (IsDue && Tutorial == TutorialID.Inventory2 && TutorialManager.IsTutorialFinished(TutorialID.Inventory1) && display.UIInventoryView is null)
            display.DisplayInventoryView(shouldEndExecute: false, openFormStory: false, null);
        base.Execute();
    }
}
