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

    public override void PrepareResource()
    {
        DisplayManager.InstantRefreshBG(SceneLine);
        ResetCameras();
        DisplayManager.InstantDisplayTV(this);
    }

    protected override void Open(Action onOpen) => DisplayManager.RefreshBG(SceneLine, IfStillHere(() =>
    {
        ResetCameras();
        DisplayManager.DisplayTV(this, onOpen);
    }));

    /// <summary>The set stands before cameras in their resting place.</summary>
    private static void ResetCameras()
    {
        var cameras = DisplayManager.CamManager;
        cameras.CurrentCharacterModelZoom = cameras.CurrentSceneModelZoom = ModelZoom.Full;
        cameras.CurCameraMoveDirection = CameraMoveDirection.Center;
    }
}
