using System.Numerics;
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.Scene;

/// <summary>
/// Frames the story's two cameras: the one of the background and the one of the characters. Each has a shot size, and both turn to the side
/// of whoever speaks. Only the tweens of the last operation are remembered; earlier ones play to their end.
/// </summary>
public class CameraManager
{
    private const float AsTuned = -1;

    /// <summary>Chapters are also read without a stage: then this one moves, and nobody sees it.</summary>
    private static readonly Camera Unseen = SceneObject.NewTemplate("Camera").Add<Camera>();

    private readonly TweenRecorder tweenRecorder = new();
    private RecoveryData? recoveryData;

    /// <summary>How much more height than usual the window had when a television set was framed.</summary>
    private float setShape = 1;

    /// <summary>Where the scene camera is on its way to; moves that follow quickly must not start from halfway.</summary>
    private (Tween? Move, float X) sceneGoal;

    /// <summary>The same for the characters' camera. Its turn takes longer than some moves that may follow, and must not have the last word.</summary>
    private (Tween? Move, float X) charGoal;

    public ModelZoom CurrentCharacterModelZoom { get; set; } = ModelZoom.Full;

    public ModelZoom CurrentSceneModelZoom { get; set; } = ModelZoom.Full;

    /// <summary>The side that the cameras are turned to.</summary>
    public CameraMoveDirection CurCameraMoveDirection { get; set; } = CameraMoveDirection.Center;

    /// <summary>The stop on the background where the last camera move or scene began or ended; null before.</summary>
    public string? CurrentDirection { get; private set; }

    private static Camera SceneCamera => StoryScene.SceneCamera ?? Unseen;

    private static Camera CharCamera => StoryScene.CharacterCamera ?? Unseen;

    private float SceneX => GoalOf(SceneCamera, sceneGoal);

    private static ZoomSettings Tuned => ZoomSettings.Current;

    private static float WindowShape => Math.Max(1, ScreenUtil.HWRatio / ScreenUtil.StdHWRatio);

    private static int PanelSize => StoryDisplayManager.Instance.BGManager.PanelSize;

    public void Init()
    {
        ResetSceneCamera();
        ResetCharCamera();
        ResetCameraState();
    }

    public void Reset()
    {
        ResetSceneCamera();
        ResetCharCamera();
        KillAllTweens();
    }

    public void ResetSceneCamera() => Place(SceneCamera, Tuned.SceneCameraOrthosize, Tuned.OriginalScenePosition);

    public void ResetCharCamera() => Place(CharCamera, Tuned.CharacterCameraOrthosize, Tuned.OriginalCharacterPosition);

    /// <summary>Forgets shots, side and where to return to; the cameras stay.</summary>
    public void ResetCameraState()
    {
        ClearRecoveryData();
        CurrentCharacterModelZoom = CurrentSceneModelZoom = ModelZoom.Full;
        CurCameraMoveDirection = CameraMoveDirection.Center;
    }

    public void KillAllTweens() => tweenRecorder.KillAllTweens();

    // Shot sizes

    /// <summary>Seconds.</summary>
    public float GetDOModelZoomTime() => Tuned.ModelZoomDuration;

    public void DoModelZoom(ModelZoom zoom, ModelZoomType type) => DoModelZoomImmediately(zoom, type, AsTuned);

    /// <param name="duration">Seconds; -1: as tuned.</param>
    public void DoModelZoomImmediately(ModelZoom zoom, ModelZoomType type, float duration)
    {
        switch (type)
        {
            case ModelZoomType.ChangeAll: DoModelZoomAll(zoom, duration); break;
            case ModelZoomType.CharacterOnly: DoModelZoomCharacter(zoom, duration); break;
            case ModelZoomType.SceneOnly: DoModelZoomScene(zoom, duration); break;
            default: LogUtil.Error($"[ModelZoom] ModelZoomType is illegal !! {type}"); break;
        }
    }

    public void DoModelZoomAll(ModelZoom zoom, float duration) => DoModelZoom(zoom, duration, movesScene: true, movesCharacters: true);

    public void DoModelZoomCharacter(ModelZoom zoom, float duration) => DoModelZoom(zoom, duration, movesScene: false, movesCharacters: true);

    public void DoModelZoomScene(ModelZoom zoom, float duration) => DoModelZoom(zoom, duration, movesScene: true, movesCharacters: false);

    private void DoModelZoom(ModelZoom zoom, float duration, bool movesScene, bool movesCharacters)
    {
        tweenRecorder.Clear();
        if ((!movesScene || zoom == CurrentSceneModelZoom) && (!movesCharacters || zoom == CurrentCharacterModelZoom))
            return;

        var seconds = duration == AsTuned ? Tuned.ModelZoomDuration : duration;
        var (before, after) = (GetZoomData(CurrentSceneModelZoom), GetZoomData(zoom));
        if (movesScene)
        {
            CurrentSceneModelZoom = zoom;
            var x = SceneX + after.OffsetX - before.OffsetX;
            sceneGoal = (Frame(SceneCamera, after.SceneCameraOrthosizeRatio * Tuned.SceneCameraOrthosize,
                new Vector3(x, after.OffsetY, SceneCamera.Object.Position.Z)), x);
        }
        if (movesCharacters)
        {
            CurrentCharacterModelZoom = zoom;
            var (size, place) = CharacterShot();
            Frame(CharCamera, size, place);
        }

        Tween? Frame(Camera camera, float size, Vector3 place)
        {
            if (seconds == 0)
            {
                Place(camera, size, place);
                return null;
            }
            StopTurn(camera);
            Record(camera.SizeTo(size, seconds).Ease(Tuned.ModelZoomCurve));
            return Record(camera.Object.MoveLocalTo(place, seconds).Ease(Tuned.ModelZoomCurve));
        }
    }

    /// <summary>How the present shot has the characters.</summary>
    private (float Size, Vector3 Place) CharacterShot()
    {
        var shot = GetZoomData(CurrentCharacterModelZoom);
        return (shot.CharacterCameraOrthosizeRatio * Tuned.CharacterCameraOrthosize, new Vector3(shot.OffsetX, shot.OffsetY, CharCamera.Object.Position.Z));
    }

    /// <summary>The shot as it looks from the present side.</summary>
    public ModelZoomData GetZoomData(ModelZoom modelZoom) =>
        Tuned.GetModelZoomData(modelZoom, CurCameraMoveDirection)
        ?? Tuned.GetModelZoomData(ModelZoom.Full, CameraMoveDirection.Center)
        ?? new ModelZoomData(ModelZoom.Full, CameraMoveDirection.Center, 1, 1, 0, 0);

    // Sides

    /// <summary>Turns to the side of the speaker, unless nobody is to be seen.</summary>
    public Tween DOSwitchCharacterCameraAnimation(LineDialogue line, float time) =>
        line.DisplayMode == DialogueDisplayMode.Invisible ? new Sequence() : DOSwitchCharMove((CameraMoveDirection)line.EnterPosition, time);

    public Tween DOCenterCameraAnimation(float time) => DOSwitchCharMove(CameraMoveDirection.Center, time);

    public Tween DOCentralizeSceneCamera() => DOCenterCameraAnimation(CharacterDialogSettings.Current.CameraMoveLeftToCenterDuration);

    /// <summary>Only forgets the tweens: cameras and side stay as they are.</summary>
    public void InstantCentralizeSceneCamera() => DOSwitchCharMove(CurCameraMoveDirection, 0);

    public bool IsSceneCameraCentralized() => CurCameraMoveDirection == CameraMoveDirection.Center;

    public Tween DOSwitchCharMove(CameraMoveDirection direction, float time)
    {
        tweenRecorder.Clear();
        if (direction == CurCameraMoveDirection)
            return new Sequence();
        var before = GetZoomData(CurrentCharacterModelZoom);
        CurCameraMoveDirection = direction;
        var after = GetZoomData(CurrentCharacterModelZoom);
        var x = SceneX + after.OffsetX + after.SwitchCharCameraOffset * (int)direction
            - before.OffsetX - before.SwitchCharCameraOffset * (int)before.Direction;
        if (time == 0)
        {
            StopTurn(CharCamera);
            CharCamera.Object.LocalPosition = CharCamera.Object.LocalPosition with { X = after.OffsetX };
            MoveCameraPosition(x);
            return new Sequence();
        }
        // The characters' camera turns by itself, whatever becomes of the answer.
        TurnCharacters(time);
        // An earlier turn may wait in a sequence, and would have the last word.
        StopTurn(SceneCamera);
        var move = SceneCamera.Object.MoveLocalXTo(x, time).Ease(CharacterDialogSettings.Current.SwitchCharCameraCurve);
        sceneGoal = (move, x);
        return Record(new Sequence().Append(move));
    }

    /// <summary>The whole stage, from its middle.</summary>
    public void Rest()
    {
        DoModelZoomAll(ModelZoom.Full, 0);
        DOSwitchCharMove(CameraMoveDirection.Center, 0);
    }

    // Wide backgrounds

    /// <summary>Along a wide background.</summary>
    public Tween DOMove(LineCameraMove line)
    {
        CurCameraMoveDirection = CameraMoveDirection.Center;
        TurnCharacters(CharacterDialogSettings.Current.CameraMoveLeftToCenterDuration);
        tweenRecorder.Clear();
        CurrentDirection = line.Direction;
        StopTurn(SceneCamera);
        var target = GetCameraMoveTargetValue(line.Direction, PanelSize);
        var seconds = Seconds(target - SceneCamera.Object.LocalPosition.X, line.SpeedMultiple * Tuned.CameraMoveSpeed);
        return Record(new Sequence().Append(SceneCamera.Object.MoveLocalXTo(target, seconds).Ease(line.AnimCurve)).AppendInterval(Tuned.AfterCameraMoveDelay));
    }

    public void InstantMove(LineCameraMove line, int panelSize) => MoveCameraPosition(GetCameraMoveTargetValue(line.Direction, panelSize));

    /// <summary>Where the scene camera stands at that stop; -1 for an unknown one.</summary>
    /// <param name="direction">One of <see cref="CommandConstants.CAMERA_MOVE_DIRECTIONS"/>.</param>
    public float GetCameraMoveTargetValue(string direction, int panelSize)
    {
        var stops = CommandConstants.CAMERA_MOVE_DIRECTIONS;
        var index = Array.IndexOf(stops, direction);
        CustomDebugControl.Assert(index >= 0, "[Script] Invalid Direction : " + direction);
        return index < 0 ? -1 : (float)index / (stops.Length - 1) * GlobalSettings.Current.screenSize * (panelSize - 1);
    }

    /// <param name="direction">One of <see cref="CommandConstants.CAMERA_MOVE_DIRECTIONS"/>.</param>
    public void SetCameraPosition(string? direction)
    {
        if (direction is null || !CommandConstants.CAMERA_MOVE_DIRECTIONS.Contains(direction))
        {
            LogUtil.Error("Invalid CameraMove direction " + direction);
            return;
        }
        CurrentDirection = direction;
        MoveCameraPosition(GetCameraMoveTargetValue(direction, PanelSize));
    }

    public void MoveCameraPosition(float offsetX)
    {
        StopTurn(SceneCamera);
        SceneCamera.Object.LocalPosition = SceneCamera.Object.LocalPosition with { X = offsetX };
    }

    /// <summary>Back to the stop of the last scene or camera move.</summary>
    public void ResetCameraPos() => SetCameraPosition(CurrentDirection);

    /// <param name="isInstant">Makes no difference: the way to the anchor always shows.</param>
    public Tween DoCameraZoom(LineCameraZoom line, bool isInstant)
    {
        var toAnchor = DoCameraZoomToAnchor(line, isInstant: false);
        return Record(new Sequence().Append(SceneCamera.SizeTo(SizeOf(line), line.Duration)).Insert(0, toAnchor));
    }

    /// <summary>Brings the anchor, a point of the whole background, to the middle of the screen.</summary>
    public Tween DoCameraZoomToAnchor(LineCameraZoom line, bool isInstant)
    {
        tweenRecorder.Clear();
        var sequence = new Sequence();
        if (line.Anchor is { X: >= 0, Y: >= 0 } anchor)
        {
            var global = GlobalSettings.Current;
            var panels = PanelSize;
            StopTurn(SceneCamera);
            var target = new Vector3((anchor.X - 0.5f / panels) * panels * global.screenSize, (anchor.Y - 0.5f) * global.screenHeight, SceneCamera.Object.Position.Z);
            if (isInstant)
                SceneCamera.Object.Position = target;
            else if (target != SceneCamera.Object.Position)
                sequence.Append(SceneCamera.Object.MoveLocalTo(target, line.Duration));
        }
        return Record(sequence);
    }

    public void InstantCameraZoom(LineCameraZoom line)
    {
        DoCameraZoomToAnchor(line, isInstant: true);
        SceneCamera.Size = SizeOf(line);
    }

    // Framings of the characters

    public Tween DoCharZoom(ScalingData scaling)
    {
        tweenRecorder.Clear();
        CustomDebugControl.Log("[LookChoice] Post DoCharZoom Delay");
        var duration = Seconds(CharCamera.Size - scaling.CameraSize, Tuned.CharZoomSpeed);
        return FrameCharacters(scaling.CameraSize, scaling.OffsetX, scaling.OffsetY, duration, Tuned.CharZoomCurve);
    }

    public void InstantZoomTo(ScalingData scaling) =>
        Place(CharCamera, scaling.CameraSize, new Vector3(scaling.OffsetX, scaling.OffsetY, CharCamera.Object.LocalPosition.Z));

    /// <summary>Back to the present shot.</summary>
    public Tween RevertCharCameraZoom(float duration)
    {
        var (size, place) = CharacterShot();
        return Record(new Sequence().Append(CharCamera.SizeTo(size, duration)).Insert(0, CharCamera.Object.MoveLocalTo(place, duration)));
    }

    public virtual void InstantRevertCharCameraZoom()
    {
        var (size, place) = CharacterShot();
        Place(CharCamera, size, place);
    }

    /// <summary>Makes room for the views at a chapter's end, when a speaker stands beside them.</summary>
    public Tween DoCompleteViewCharZoom()
    {
        if (CurrentCharacterModelZoom != ModelZoom.Full || IsSceneCameraCentralized()
            || Tuned.GetCompleteViewCharZoomData(CurCameraMoveDirection) is not { } framing)
            return new Sequence();
        tweenRecorder.Clear();
        var seconds = Seconds(CharCamera.Size - framing.CameraSize, Tuned.CompleteViewCharZoomSpeed);
        return FrameCharacters(framing.CameraSize, framing.OffsetX, framing.OffsetY, seconds, Tuned.CharZoomCurve);
    }

    public Tween DoComputerSearchZoom(float duration)
    {
        tweenRecorder.Clear();
        var framing = Tuned.ComputerSearchCharacterScaling;
        SetRecoveryData();
        if (CharCamera.Size == framing.CameraSize)
            return new Sequence();
        return FrameCharacters(framing.CameraSize, framing.OffsetX, framing.OffsetY, duration, null);
    }

    /// <summary>Fits characters and background into the screen of the set, which is as wide as the window, but no wider than in a usual one.</summary>
    public Tween DoTVZoom(float duration)
    {
        tweenRecorder.Clear();
        var (framing, scene) = (Tuned.TVCharacterScaling, Tuned.TVSceneScaling);
        setShape = WindowShape;
        SetRecoveryData();
        if (scene.CameraSize > 0)
        {
            // The set covers what lies beside the picture.
            SceneCamera.Bounds = null;
            Place(SceneCamera, scene.CameraSize * setShape, SceneCamera.Object.Position + new Vector3(scene.OffsetX, scene.OffsetY, 0));
        }
        return FrameCharacters(framing.CameraSize * setShape, framing.OffsetX, framing.OffsetY, duration, null);
    }

    /// <summary>The window has another shape, and so has the set's screen. A shot that was taken since is the same in each.</summary>
    public void FitTV()
    {
        var earlier = setShape;
        setShape = WindowShape;
        Fit(CharCamera, Tuned.TVCharacterScaling.CameraSize);
        Fit(SceneCamera, Tuned.TVSceneScaling.CameraSize);

        void Fit(Camera camera, float size)
        {
            if (camera.Size == size * earlier)
                camera.Size = size * setShape;
        }
    }

    public Tween DoWholeBodyZoom()
    {
        SetRecoveryData();
        tweenRecorder.Clear();
        var framing = Tuned.WholeBodyChoose;
        var (scene, characters) = (SceneCamera.Object.Position, CharCamera.Object.Position);
        return Record(new Sequence()
            .Append(SceneCamera.SizeTo(framing.SceneCameraOrthosizeRatio * Tuned.SceneCameraOrthosize, framing.Duration).Ease(framing.Curve))
            .Join(CharCamera.SizeTo(framing.CharacterCameraOrthosizeRatio * Tuned.CharacterCameraOrthosize, framing.Duration).Ease(framing.Curve))
            .Join(SceneCamera.Object.MoveLocalTo(new Vector3(framing.OffsetX + scene.X, framing.OffsetY, scene.Z), framing.Duration).Ease(framing.Curve))
            .Join(CharCamera.Object.MoveLocalTo(new Vector3(framing.OffsetX, framing.OffsetY, characters.Z), framing.Duration).Ease(framing.Curve)));
    }

    /// <summary>Keeps where the cameras stand or are on their way to, for after a special framing, and whatever special there is inside it.</summary>
    public void SetRecoveryData() => recoveryData ??= new RecoveryData(CharCamera.Size, SceneCamera.Size,
        CharCamera.Object.Position with { X = GoalOf(CharCamera, charGoal) }, SceneCamera.Object.Position with { X = SceneX }, SceneCamera.Bounds,
        CurrentCharacterModelZoom, CurrentSceneModelZoom, CurCameraMoveDirection);

    public void ClearRecoveryData() => recoveryData = null;

    /// <summary>Back to where the cameras stood before a special framing.</summary>
    public void DoRecoveryImmediately()
    {
        if (recoveryData is not { } saved)
            return;
        tweenRecorder.Clear();
        Place(CharCamera, saved.CharacterCameraOrthosize, saved.CharacterCameraOffset);
        Place(SceneCamera, saved.SceneCameraOrthosize, saved.SceneCameraOffset);
        SceneCamera.Bounds = saved.SceneCameraBounds;
        (CurrentCharacterModelZoom, CurrentSceneModelZoom, CurCameraMoveDirection) = (saved.CharacterModelZoom, saved.SceneModelZoom, saved.Direction);
        recoveryData = null;
    }

    private void Place(Camera camera, float size, Vector3 position)
    {
        StopTurn(camera);
        camera.Size = size;
        camera.Object.Position = position;
    }

    /// <summary>To where the present side has the characters.</summary>
    private void TurnCharacters(float time)
    {
        var x = GetZoomData(CurrentCharacterModelZoom).OffsetX;
        // Only the last turn can be stopped.
        StopTurn(CharCamera);
        charGoal = (CharCamera.Object.MoveLocalXTo(x, time).Ease(CharacterDialogSettings.Current.SwitchCharCameraCurve), x);
    }

    private void StopTurn(Camera camera) => (camera == CharCamera ? charGoal : sceneGoal).Move?.Kill();

    private static float GoalOf(Camera camera, (Tween? Move, float X) goal) =>
        goal.Move is { IsActive: true } ? goal.X : camera.Object.LocalPosition.X;

    /// <summary>What isn't tuned is instant.</summary>
    private static float Seconds(float distance, float speed) => speed > 0 ? MathF.Abs(distance) / speed : 0;

    private static float SizeOf(LineCameraZoom line) => Tuned.SceneCameraOrthosize / (line.ZoomFactor > 0 ? line.ZoomFactor : 1);

    private Tween FrameCharacters(float size, float offsetX, float offsetY, float seconds, Curve? curve)
    {
        if (seconds == 0)
        {
            Place(CharCamera, size, new Vector3(offsetX, offsetY, CharCamera.Object.LocalPosition.Z));
            return new Sequence();
        }
        var sequence = new Sequence();
        StopTurn(CharCamera);
        var move = CharCamera.Object.MoveLocalTo(new Vector3(offsetX, offsetY, CharCamera.Object.LocalPosition.Z), seconds).Ease(curve);
        // With the right size the move takes no time and nobody waits for it.
        if (size != CharCamera.Size)
            sequence.Append(CharCamera.SizeTo(size, seconds).Ease(curve)).Join(move);
        return Record(sequence);
    }

    private T Record<T>(T tween) where T : Tween
    {
        tweenRecorder.RecordTween(tween);
        return tween;
    }
}
