using System.Numerics;

/// <summary>"*CameraZoom 1.5 2 (0.3, 0.6)": goes nearer to a point of the background.</summary>
public sealed class LineCameraZoom : Line
{
    public const float DEFAULT_DURATION = 1;

    private static readonly Vector2 NoAnchor = new(-1, -1);

    public override LineType Type => LineType.CameraZoom;

    public float ZoomFactor { get; private set; } = 1;

    /// <summary>Seconds.</summary>
    public float Duration { get; private set; } = DEFAULT_DURATION;

    /// <summary>From 0 to 1 on both axes; negative when the camera stays where it is.</summary>
    public Vector2 Anchor { get; private set; } = NoAnchor;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lcamera_zoomContext)node;
        ZoomFactor = Number(statement.multiplier().GetText());
        if (statement.duration() is { } duration)
            Duration = Number(duration.GetText());
        if (statement.anchor() is not { } anchor)
            return;
        var point = new Vector2(Number(anchor.x_coord().GetText()), Number(anchor.y_coord().GetText()));
        var isValid = ANTLRUtility.IsValidAnchorCoord(point.X) && ANTLRUtility.IsValidAnchorCoord(point.Y);
        if (isValid)
            Anchor = point;
        else
            ScriptFaults.Warn(this, "[Script] Invalid CameraZoom anchor coordinate, need to be between 0 and 1",
                "The point to go to is outside the picture: both numbers must be between 0 and 1.");

        // The grammar lets only numbers through.
        static float Number(string text) => ANTLRUtility.TryParseNumber(text, out var number) ? number : 1;
    }

    public override void Execute() => DisplayManager.DOCameraZoom(this, EndExecute);

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.Zoom(this);

    public override void PrepareResource() => DisplayManager.InstantCameraZoom(this);

    public override string ToString() =>
        "*CameraZoom " + ZoomFactor + (Duration == DEFAULT_DURATION ? "" : " " + Duration)
        + (Anchor.X < 0 ? "" : $" ({Anchor.X}, {Anchor.Y})");
}
