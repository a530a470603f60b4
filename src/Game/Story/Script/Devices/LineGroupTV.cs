/// <summary>"*AddTV" to "*RemoveTV": a broadcast, with a scene and people of its own.</summary>
public sealed class LineGroupTV(LineComponent? parent = null) : LineGroupPresentation(parent)
{
    public override LineType Type => LineType.GroupTV;

    public TVDevices Device { get; set; }

    public SceneSwitchType SwitchType { get; set; } = SceneSwitchType.Direct;

    public string Scene { get; set; } = "";

    public string Item { get; set; } = "";

    public List<TVCharacter> CharList { get; set; } = [];

    private LineScene SceneLine => new() { SceneName = Scene, switchType = SwitchType };

    public override void LeaveOnScreen(FastCompleteResourceCache screen)
    {
        screen.EnterSet(SceneLine);
        screen.Open(this, OwnView.Mode | OwnView.Framing | OwnView.People);
    }

    /// <summary>The last picture stays behind when the broadcast is over.</summary>
    public override void CloseOnScreen(FastCompleteResourceCache screen)
    {
        base.CloseOnScreen(screen);
        screen.RestCameras();
    }

    public override void PrepareResource() => DisplayManager.InstantDisplayTV(this);

    protected override void Open(Action onOpen) => DisplayManager.RefreshBG(SceneLine, IfStillHere(() => DisplayManager.DisplayTV(this, onOpen)));
}
