/// <summary>"*ClearDialogue": the box closes and the speaker leaves.</summary>
public sealed class LineClearDialogue : Line
{
    public override LineType Type => LineType.ClearDialogue;

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.EmptyStage();

    public override void Execute() => DisplayManager.ClearDialogue(this, EndExecute);

    public override string ToString() => "*ClearDialogue";
}
