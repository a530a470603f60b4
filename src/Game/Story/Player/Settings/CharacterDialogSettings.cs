/*
 * Holds the delays, durations, movements and camera curves for changes of speaker, as three
 * parallel sets of the same nine values: names without a suffix, then _Half, then _Close. Nothing
 * here picks a set or falls back from one to another, so a value changed in one leaves the other
 * two as they are. Until something is assigned, numbers are 0, movements are empty objects and
 * curves are null.
 */
namespace Quorvel;

/// <summary>How speakers enter, leave and change places, and how the cameras follow them: one set for each shot size. Seconds.</summary>
public sealed class CharacterDialogSettings : TuningAsset<CharacterDialogSettings>
{
    [Field("switchCharMoveInDelay")] public float SwitchCharMoveInDelay;
    [Field("moveInData")] public TweenMovementData MoveInData = new();
    [Field("moveOutData")] public TweenMovementData MoveOutData = new();
    [Field("cameraDelaySideToMiddle")] public float CameraDelaySideToMiddle;
    [Field("cameraDelayMiddleToSide")] public float CameraDelayMiddleToSide;
    /// <summary>
    /// Left to right has its own delay because neither end is the middle; no separate value exists
    /// for right to left.
    /// </summary>
    [Field("cameraDelayForLeftToRight")] public float CameraDelayForLeftToRight;
    [Field("cameraMoveLeftToCenterDuration")] public float CameraMoveLeftToCenterDuration;
    [Field("cameraMoveLeftToRightDuration")] public float CameraMoveLeftToRightDuration;
    /// <summary>
    /// The key is "cameraCurve", unlike the field's name, so renaming one must not be taken to
    /// rename the other. Null until a curve is assigned.
    /// </summary>
    [Field("cameraCurve")] public Curve? SwitchCharCameraCurve;

    [Field("switchCharMoveInDelay_Half")] public float SwitchCharMoveInDelay_Half;
    [Field("moveInData_Half")] public TweenMovementData MoveInData_Half = new();
    [Field("moveOutData_Half")] public TweenMovementData MoveOutData_Half = new();
    [Field("cameraDelaySideToMiddle_Half")] public float CameraDelaySideToMiddle_Half;
    [Field("cameraDelayMiddleToSide_Half")] public float CameraDelayMiddleToSide_Half;
    [Field("cameraDelayForLeftToRight_Half")] public float CameraDelayForLeftToRight_Half;
    [Field("cameraMoveLeftToCenterDuration_Half")] public float CameraMoveLeftToCenterDuration_Half;
    [Field("cameraMoveLeftToRightDuration_Half")] public float CameraMoveLeftToRightDuration_Half;
    [Field("cameraCurve_Half")] public Curve? SwitchCharCameraCurve_Half;

    /// <summary>
    /// The order repeats that of the sets above; a value added to one set needs its counterpart in
    /// the others.
    /// </summary>
    [Field("switchCharMoveInDelay_Close")] public float SwitchCharMoveInDelay_Close;
    [Field("moveInData_Close")] public TweenMovementData MoveInData_Close = new();
    [Field("moveOutData_Close")] public TweenMovementData MoveOutData_Close = new();
    [Field("cameraDelaySideToMiddle_Close")] public float CameraDelaySideToMiddle_Close;
    [Field("cameraDelayMiddleToSide_Close")] public float CameraDelayMiddleToSide_Close;
    [Field("cameraDelayForLeftToRight_Close")] public float CameraDelayForLeftToRight_Close;
    [Field("cameraMoveLeftToCenterDuration_Close")] public float CameraMoveLeftToCenterDuration_Close;
    [Field("cameraMoveLeftToRightDuration_Close")] public float CameraMoveLeftToRightDuration_Close;
    [Field("cameraCurve_Close")] public Curve? SwitchCharCameraCurve_Close;
}
