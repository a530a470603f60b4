using Quorvel;

/// <summary>Plain reading. Has no boxes yet: a tap takes the story on, and the first open option of a choice is picked.</summary>
public class StoryUIContextDefault : StoryUIContextBase
{
    private static ScriptInterpreter Interpreter => StoryDirector.Instance.ScriptInterpreter;

    public override Tween OnEnter(LineComponent line) => new Sequence();

    public override Tween OnExit() => new Sequence();

    public override void OnInstantEnter(LineComponent line) { }

    public override void OnInstantExit() { }

    public override void DisplayDialogue(LineDialogue ld)
    {
        base.DisplayDialogue(ld);
        OnTap(() => Interpreter.EndDialog(ld));
    }

    public override void DisplayChoice(LineGroupChoice lgc)
    {
        base.DisplayChoice(lgc);
        OnTap(() =>
        {
            lgc.Pick(lgc.Options.FindIndex(lgc.IsOpen));
            Interpreter.EndExecute();
        });
    }

    private static void OnTap(Action goOn)
    {
        if (UIManager.ScreenBtn.Alive())
            UIManager.ScreenBtn.Register(goOn);
        else
            goOn();
    }
}
