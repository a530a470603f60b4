/// <summary>A framing of the character camera: half its height and its place, in units.</summary>
public class ScalingData
{
    [Field] public float CameraSize;
    [Field] public float OffsetX;
    [Field] public float OffsetY;

    public ScalingData() { }

    public ScalingData(float cameraSize, float offsetX, float offsetY) => (CameraSize, OffsetX, OffsetY) = (cameraSize, offsetX, offsetY);
}

/// <summary>For one kind of look that the reader chooses.</summary>
public sealed class ZoomScalingData : ScalingData
{
    [Field] public ZoomType Type;

    public ZoomScalingData() { }

    public ZoomScalingData(ZoomType type, float cameraSize, float offsetX, float offsetY) : base(cameraSize, offsetX, offsetY) => Type = type;
}

/// <summary>For accessories, which scripts show at a level of their own.</summary>
public sealed class AccessoryScalingData : ScalingData
{
    [Field] public string ScaleLevel = "";

    public AccessoryScalingData() { }

    public AccessoryScalingData(string scaleLevel, float cameraSize, float offsetX, float offsetY) : base(cameraSize, offsetX, offsetY) =>
        ScaleLevel = scaleLevel;
}

/// <summary>For the presentations that show a character beside something else.</summary>
public sealed class CharacterScalingData
{
    [Field] public float CameraSize;
    [Field] public float OffsetX;
    [Field] public float OffsetY;
}

/// <summary>Sizes are parts of the cameras' own.</summary>
public sealed class WholeBodyChooseData
{
    [Field] public float Duration;
    [Field] public Curve? Curve;
    [Field] public float CharacterCameraOrthosizeRatio = 1;
    [Field] public float SceneCameraOrthosizeRatio = 1;
    [Field] public float OffsetX;
    [Field] public float OffsetY;
}

/// <summary>A shot size as it looks when the cameras are turned to one side.</summary>
public sealed class ModelZoomData
{
    [Field] public ModelZoom Type;
    [Field] public CameraMoveDirection Direction;
    [Field] public float CharacterCameraOrthosizeRatio;
    [Field] public float SceneCameraOrthosizeRatio;
    [Field] public float OffsetX;
    [Field] public float OffsetY;

    /// <summary>How far the background moves when the cameras turn to the speaker.</summary>
    [Field] public float SwitchCharCameraOffset;

    [Field] public float SwitchCharCameraTime;

    public ModelZoomData() { }

    public ModelZoomData(ModelZoom type, CameraMoveDirection direction, float characterCameraOrthosizeRatio, float sceneCameraOrthosizeRatio,
        float offsetX, float offsetY) =>
        (Type, Direction, CharacterCameraOrthosizeRatio, SceneCameraOrthosizeRatio, OffsetX, OffsetY) =
        (type, direction, characterCameraOrthosizeRatio, sceneCameraOrthosizeRatio, offsetX, offsetY);
}

/// <summary>Makes room for the views at a chapter's end.</summary>
public sealed class CompleteViewCharZoomData
{
    [Field] public CameraMoveDirection Direction;
    [Field] public float CameraSize;
    [Field] public float OffsetX;
    [Field] public float OffsetY;

    public CompleteViewCharZoomData() { }

    public CompleteViewCharZoomData(CameraMoveDirection direction, float cameraSize, float offsetX, float offsetY) =>
        (Direction, CameraSize, OffsetX, OffsetY) = (direction, cameraSize, offsetX, offsetY);
}
