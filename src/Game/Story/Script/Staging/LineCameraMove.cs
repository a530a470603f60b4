/// <summary>"*CameraMove Right InOutSine 2": looks along a wide background.</summary>
public sealed class LineCameraMove : Line
{
    private string curve = CommandConstants.LINEAR;

    public override LineType Type => LineType.CameraMove;

    /// <summary>One of <see cref="CommandConstants.CAMERA_MOVE_DIRECTIONS"/>.</summary>
    public string Direction { get; private set; } = CommandConstants.LEFT;

    /// <summary>2 is twice as fast as usual.</summary>
    public float SpeedMultiple { get; private set; } = 1;

    /// <summary>
    /// Every curve other than InOutSine is treated as linear.
    /// </summary>
    public Ease AnimCurve => curve == CommandConstants.IN_OUT_SINE ? Ease.InOutSine : Ease.Linear;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lcamera_moveContext)node;
        Direction = statement.camera_direction().GetText();
        // The curve may be left out of the statement; it is then linear.
        curve = statement.anim_curve()?.GetText() ?? CommandConstants.LINEAR;
        // A missing or unreadable speed leaves the multiple at 1, without a report from here.
        if (statement.duration() is { } speed && ANTLRUtility.TryParseNumber(speed.GetText(), out var multiple))
            SpeedMultiple = multiple;
    }

    /// <summary>
    /// EndExecute goes along as a callback, so the statement ends when DisplayManager calls it, not
    /// when this method returns.
    /// </summary>
    public override void Execute() => DisplayManager.DOCameraMove(this, EndExecute);

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.Move(this);

    /// <summary>
    /// Takes no callback, since nothing waits for this move.
    /// </summary>
    public override void PrepareResource() => DisplayManager.InstantCameraMove(this);

    /// <summary>
    /// Default values are left out: Left, linear and 1 give "*CameraMove Left", while a speed of 2
    /// gives "*CameraMove Left 2".
    /// </summary>
    public override string ToString() =>
        "*CameraMove " + Direction + (curve == CommandConstants.LINEAR ? "" : " " + curve)
        + (SpeedMultiple == 1 ? "" : " " + SpeedMultiple);
}
