/// <summary>"*AutoPlay On" to "*AutoPlay Off": the lines go on by themselves.</summary>
public sealed class LineGroupAutoPlay(LineComponent? parent = null) : LineGroupPresentation(parent)
{
    public override LineType Type => LineType.GroupAutoPlay;

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.Open(this, OwnView.None);

    public override void PreExitGroup() => Close(EndExecute);

    public override void PrepareResource() => SwitchOn();

    protected override void Open(Action onOpen)
    {
        SwitchOn();
        onOpen();
    }

    protected override void Close(Action onClosed)
    {
        Director.SetAutoPlaySwitch(false);
        DisplayManager.CloseAutoPlay(this);
        onClosed();
    }

    private void SwitchOn()
    {
        DisplayManager.DisplayAutoPlay(this);
        Director.SetAutoPlaySwitch(true);
    }
}
