using Quorvel;

/// <summary>How speakers move in plain reading, as tuned for the present shot size.</summary>
public sealed class CharacterMovementData
{
    private ModelZoom curZoom = ModelZoom.Full;

    public CharacterMovementData() => SwitchToFullData();

    /// <summary>From the moment the speaker before begins to leave. All times in seconds.</summary>
    public float SwitchCharMoveInDelay { get; private set; }

    public TweenMovementData MoveInData { get; private set; } = null!;

    public TweenMovementData MoveOutData { get; private set; } = null!;

    // When the camera starts to turn, and for how long.

    public float CamDelaySideToMiddle { get; private set; }

    public float CamDelayMiddleToSide { get; private set; }

    public float CamDelayLeftToRight { get; private set; }

    public float CamMoveLeftToCenterDuration { get; private set; }

    public float CamMoveLeftToRightDuration { get; private set; }

    public Curve? SwitchCharCamCurve { get; private set; }

    public void Refresh(ModelZoom zoom)
    {
        if (zoom == curZoom)
            return;
        switch (zoom)
        {
            case ModelZoom.Full: SwitchToFullData(); break;
            case ModelZoom.Half or ModelZoom.LowHalf: SwitchToHalfData(); break;
            case ModelZoom.Close: SwitchToCloseData(); break;
            default: throw new ArgumentOutOfRangeException(nameof(zoom), zoom, "There is no such shot size.");
        }
        curZoom = zoom;
    }

    public void SwitchToFullData()
    {
        var tuned = CharacterDialogSettings.Current;
        (SwitchCharMoveInDelay, MoveInData, MoveOutData) = (tuned.SwitchCharMoveInDelay, tuned.MoveInData, tuned.MoveOutData);
        (CamDelaySideToMiddle, CamDelayMiddleToSide, CamDelayLeftToRight) =
            (tuned.CameraDelaySideToMiddle, tuned.CameraDelayMiddleToSide, tuned.CameraDelayForLeftToRight);
        (CamMoveLeftToCenterDuration, CamMoveLeftToRightDuration, SwitchCharCamCurve) =
            (tuned.CameraMoveLeftToCenterDuration, tuned.CameraMoveLeftToRightDuration, tuned.SwitchCharCameraCurve);
    }

    public void SwitchToHalfData()
    {
        var tuned = CharacterDialogSettings.Current;
        (SwitchCharMoveInDelay, MoveInData, MoveOutData) = (tuned.SwitchCharMoveInDelay_Half, tuned.MoveInData_Half, tuned.MoveOutData_Half);
        (CamDelaySideToMiddle, CamDelayMiddleToSide, CamDelayLeftToRight) =
            (tuned.CameraDelaySideToMiddle_Half, tuned.CameraDelayMiddleToSide_Half, tuned.CameraDelayForLeftToRight_Half);
        (CamMoveLeftToCenterDuration, CamMoveLeftToRightDuration, SwitchCharCamCurve) =
            (tuned.CameraMoveLeftToCenterDuration_Half, tuned.CameraMoveLeftToRightDuration_Half, tuned.SwitchCharCameraCurve_Half);
    }

    public void SwitchToCloseData()
    {
        var tuned = CharacterDialogSettings.Current;
        (SwitchCharMoveInDelay, MoveInData, MoveOutData) = (tuned.SwitchCharMoveInDelay_Close, tuned.MoveInData_Close, tuned.MoveOutData_Close);
        (CamDelaySideToMiddle, CamDelayMiddleToSide, CamDelayLeftToRight) =
            (tuned.CameraDelaySideToMiddle_Close, tuned.CameraDelayMiddleToSide_Close, tuned.CameraDelayForLeftToRight_Close);
        (CamMoveLeftToCenterDuration, CamMoveLeftToRightDuration, SwitchCharCamCurve) =
            (tuned.CameraMoveLeftToCenterDuration_Close, tuned.CameraMoveLeftToRightDuration_Close, tuned.SwitchCharCameraCurve_Close);
    }
}
