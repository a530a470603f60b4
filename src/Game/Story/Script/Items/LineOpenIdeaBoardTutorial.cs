/*
 * Shows one of the four steps that explain the idea board. Init hands the step's word and text to
 * Read of LineTutorial, and the word then picks the tutorial. Execute makes sure that the board is
 * open where the second step needs it, then leaves the rest to the base class, which raises the
 * tutorial or passes.
 */
using Quorvel.Tutorial;

/// <summary>"*OpenIdeaBoardTutorialStep1: Your clues hang here."</summary>
public sealed class LineOpenIdeaBoardTutorial() : LineTutorial(KEY_PREFIX)
{
    public const string KEY_PREFIX = "OPEN_IDEA_BOARD_TUTTORIAL";

    public override LineType Type => LineType.OpenIdeaBoardTutorial;

    /// <summary>
    /// Another word gives null, which makes IsDue false: the line then passes without a tutorial.
    /// </summary>
    protected override TutorialID? Tutorial => Command switch
    {
        CommandConstants.OPEN_IDEABOARD_TUTORIALSTEP1 => TutorialID.IdeaBoard1,
        CommandConstants.OPEN_IDEABOARD_TUTORIALSTEP2 => TutorialID.IdeaBoard2,
        CommandConstants.OPEN_IDEABOARD_TUTORIALSTEP3 => TutorialID.IdeaBoard3,
        CommandConstants.OPEN_IDEABOARD_TUTORIALSTEP4 => TutorialID.IdeaBoard4,
        _ => null,
    };

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lopen_IdeaBoardTutorialContext)node;
        Read(statement.open_IdeaBoardTutorialStep().GetText(), statement.dialogue().GetText());
    }

    /// <summary>
    /// Replaces the rule of TracelessLine: in a replay this line clears the stage.
    /// </summary>
    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.EmptyStage();

    public override void Execute()
    {
        TutorialManager.Instance.ClearCurTutorial();
        // The first step had the reader open the board, and the second one points into it. Who left between them finds it closed.
        var display = DisplayManager.UIManager;
        // The board has to open before the base class raises the tutorial that points into it. It
        // opens with shouldEndExecute false, because the tutorial ends this line and a line ends
        // its run once.
        if (IsDue && Tutorial == TutorialID.IdeaBoard2 && TutorialManager.IsTutorialFinished(TutorialID.IdeaBoard1) && !display.IsIdeaBoardShow())
            display.DisplayIdeaBoard(shouldEndExecute: false, UnlockWhenType.None, null, openFormStory: false);
        base.Execute();
    }
}
