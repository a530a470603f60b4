using System.Numerics;

/// <summary>
/// The two half scenes of a video call: the reader's character below, the other one above. They stand beside the stage, and fill textures
/// that the view of the call shows. There is one at a time.
/// </summary>
public sealed class VideoSceneManager : Component
{
    // Of the characters' cameras: while it rings, in the conversation, and near whoever speaks. Units.
    [Field] public float _initCharCameraSize, _startCharCameraSize, _endCharCameraSize;
    [Field] public Vector3 _initCharCameraPos, _startCharCameraPos, _endCharCameraPos;
    [Field] public float _startSceneCameraSize, _endSceneCameraSize;
    [Field] public Curve? _moveCurve, _revertCurve;

    /// <summary>Seconds.</summary>
    [Field] public float _CharCameraZoomTime, _CharCameraRevertTime;

    /// <summary>Seconds before the box of a line opens.</summary>
    [Field] public float _DialogStartDelay;

    [Field] private VideoSingleScene _BottomScene = null!, _TopScene = null!;

    private static VideoSceneManager? instance;
    private bool inited;

    /// <summary>Null while there is no call.</summary>
    public static VideoSceneManager? Instance => instance.Alive() ? instance : null;

    public CharacterBase? BottomChar => _BottomScene._Character;

    public CharacterBase? TopChar => _TopScene._Character;

    public VideoSingleScene BottomScene => _BottomScene;

    public VideoSingleScene TopScene => _TopScene;

    /// <summary>Counts once.</summary>
    public void Init(LineGroupVideoCall group)
    {
        if (inited)
            return;
        inited = true;
        instance = this;
        var setting = group.GetVideoSetting();
        _BottomScene.InitSceneAndChar(this, setting[0], setting[1], setting[2]);
        _TopScene.InitSceneAndChar(this, setting[3], setting[4], setting[5]);
    }

    /// <summary>The telephone has rung: now the two look at each other.</summary>
    public void TransferToDialogPos()
    {
        _BottomScene.SetDialogPos(isTop: false);
        _TopScene.SetTopScene();
    }

    public Tween DoCharacterCameraZoom(bool isBottom) => (isBottom ? _BottomScene : _TopScene).DoCharacterCameraZoom();

    public Tween RevertCharacterCameraZoom(bool isBottom) => (isBottom ? _BottomScene : _TopScene).RevertCharacterCameraZoom();

    /// <summary>At once: this one is near, the other one not.</summary>
    public void ShowSpeaker(bool isBottom)
    {
        _BottomScene.Frame(isNear: isBottom);
        _TopScene.Frame(isNear: !isBottom);
    }

    public void Destory() => Object.Destroy();

    protected override void OnDestroy()
    {
        if (instance == this)
            instance = null;
    }
}
