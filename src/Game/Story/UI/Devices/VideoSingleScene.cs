using System.Numerics;
using Quorvel;

/// <summary>One half of a video call: a background and a character, each with its camera.</summary>
public sealed class VideoSingleScene : Component
{
    private const float SingleWidthToHeightRatio = 0.82f;

    [Field] private Camera _SceneCamera = null!, _CharCamera = null!;
    [Field] private SceneObject _SceneParent = null!, _CharParent = null!;

    private VideoSceneManager manager = null!;
    private bool isTop;
    private RawImage? shownOn;

    /// <summary>How many screens wide the background is.</summary>
    private int panelSize = 1;

    public CharacterBase? _Character { get; set; }

    public SceneObject? _CurScene { get; set; }

    /// <summary>Of the background's camera. In a wide window it sees less, so that the background still reaches from edge to edge.</summary>
    private float SceneSize
    {
        get;
        set
        {
            field = value;
            _SceneCamera.Size = _SceneCamera.Bounds is { } area ? Math.Min(value, area.Width / 2 * _SceneCamera.PixelHeight / _SceneCamera.PixelWidth) : value;
        }
    }

    private static StoryDisplayManager Display => StoryDisplayManager.Instance;

    public void InitSceneAndChar(VideoSceneManager videoManager, string sceneName, string charName, string direction)
    {
        manager = videoManager;
        _CurScene = Display.BGManager.LoadScene(sceneName, _SceneParent);
        UpdatePanelNum();
        _Character = Display.CharManager.LoadCharacterByAppearData(charName, _CharParent);
        Frame(manager._initCharCameraSize, manager._initCharCameraPos);
        SceneSize = manager._startSceneCameraSize;
        var place = _SceneCamera.Object.LocalPosition;
        _SceneCamera.Object.LocalPosition = place with { X = Display.CamManager.GetCameraMoveTargetValue(direction, panelSize) };
    }

    /// <summary>Fills this part of a view from now on.</summary>
    public void ShowOn(RawImage image)
    {
        shownOn = image;
        Fit();
    }

    /// <summary>As large and as sharp as it is shown by now.</summary>
    public void Fit()
    {
        if (shownOn is not { } image || !image.Alive())
            return;
        var area = image.Box.Area;
        var size = Vector2.Abs(image.Box.ToScreen(new Vector2(area.Right, area.Top)) - image.Box.ToScreen(new Vector2(area.X, area.Y)));
        image.Texture = _SceneCamera.Target = _CharCamera.Target = new RenderTexture((int)size.X, (int)size.Y);
        SceneSize = SceneSize;
    }

    public void SetTopScene() => SetDialogPos(isTop: true);

    /// <summary>The upper one is mirrored: the two look at each other.</summary>
    public void SetDialogPos(bool isTop)
    {
        this.isTop = isTop;
        _CharParent.LocalScale = new Vector2(isTop ? -1 : 1, 1);
        Frame(manager._startCharCameraSize, GetStartPos());
    }

    public void Frame(bool isNear)
    {
        Frame(isNear ? manager._endCharCameraSize : manager._startCharCameraSize, isNear ? GetEndPos() : GetStartPos());
        SceneSize = isNear ? manager._endSceneCameraSize : manager._startSceneCameraSize;
    }

    public Vector3 GetStartPos() => OnThisSide(manager._startCharCameraPos);

    public Vector3 GetEndPos() => OnThisSide(manager._endCharCameraPos);

    /// <summary>Nearer to who speaks. Nothing moves when it is near already.</summary>
    public Tween DoCharacterCameraZoom() =>
        Zoom(manager._endCharCameraSize, GetEndPos(), manager._endSceneCameraSize, manager._CharCameraZoomTime, manager._moveCurve);

    public Tween RevertCharacterCameraZoom() =>
        Zoom(manager._startCharCameraSize, GetStartPos(), manager._startSceneCameraSize, manager._CharCameraRevertTime, manager._revertCurve);

    /// <summary>For developers: what the cameras see, as a file.</summary>
    public void RecordPng()
    {
        if (_SceneCamera.Target is { } picture)
            PictureFile.Save(picture, "ScreenSgort.png");
    }

    private Vector3 OnThisSide(Vector3 place) => isTop ? place with { X = -place.X } : place;

    private Sequence Zoom(float size, Vector3 place, float sceneSize, float seconds, Curve? curve)
    {
        var sequence = new Sequence();
        if (_CharCamera.Size != size)
            sequence.Append(_CharCamera.SizeTo(size, seconds).Ease(curve))
                .Insert(0, Tween.Float(() => SceneSize, value => SceneSize = value, sceneSize, seconds).Ease(curve).For(Object))
                .Insert(0, _CharCamera.Object.MoveLocalTo(place, seconds).Ease(curve));
        return sequence;
    }

    private void Frame(float size, Vector3 place) => (_CharCamera.Size, _CharCamera.Object.LocalPosition) = (size, place);

    private void UpdatePanelNum()
    {
        var layer = _CurScene.Alive() ? _CurScene.Find("s1")?.Get<SpriteRenderer>() : null;
        if (layer?.Sprite is not { } picture)
        {
            CustomDebugControl.LogError("Cannot find s1 layer of this scene");
            panelSize = 1;
            return;
        }
        _SceneCamera.Bounds = layer.Bounds.Transform(layer.Object.WorldMatrix);
        panelSize = (int)MathF.Round((float)picture.Area.Width / picture.Area.Height / SingleWidthToHeightRatio, MidpointRounding.ToEven);
    }
}
