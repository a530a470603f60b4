using System.Numerics;
using Quorvel;
using Quorvel.CoreUtil;

/// <summary>Where the player's figure stands, beside the lobby and out of its sight. Views show the picture that its cameras take.</summary>
public sealed class UserImageScene : Component
{
    /// <summary>Of the picture: more pixels would cost time, and nobody sees them.</summary>
    private const float MaxHeight = 1920;

    [Field] private float CharCameraSize = 9.6f, SceneCameraSize = 9.6f;
    [Field] private Vector3 CharCameraPos, SceneCameraPos;

    /// <summary>Aside, for the panel that opens beside the figure; and the way there and back.</summary>
    [Field] private Vector3 CharMoveCameraPos;
    [Field] private Curve? CharMoveCameraCurve, CharRecoverCameraCurve;
    [Field] private float CharMoveCameraDuration = 0.32f, CharRecoverCameraDuration = 0.32f;

    [Field] private Camera SceneCamera = null!, CharCamera = null!, CharSilhouetteCamera = null!;
    [Field] private SceneObject SceneParent = null!;
    [Field] public UserImageCharacter Character = null!;

    private SceneObject? CurScene;
    private bool Inited;

    public RenderTexture? RT { get; private set; }

    private static (int Width, int Height) PictureSize
    {
        get
        {
            var scale = Math.Min(1, MaxHeight / Screen.Height);
            return ((int)(Screen.Width * scale), (int)(Screen.Height * scale));
        }
    }

    /// <summary>Once; later calls do nothing.</summary>
    public void InitSceneAndChar()
    {
        if (Inited)
            return;
        Inited = true;
        CharCamera.Object.LocalPosition = CharCameraPos;
        CharCamera.Size = CharSilhouetteCamera.Size = CharCameraSize;
        SceneCamera.Object.LocalPosition = SceneCameraPos;
        SceneCamera.Size = SceneCameraSize;
        CreateRenderTexture();
        RefreshImageView();
        UserImageManager.Instance.ClearImageCart();
    }

    public void CreateRenderTexture()
    {
        var (width, height) = PictureSize;
        RT = new RenderTexture(width, height);
        CharCamera.Target = SceneCamera.Target = RT;
    }

    /// <summary>The window may have another size than when the picture was last taken.</summary>
    public void FitScreen()
    {
        if ((RT?.Width, RT?.Height) != PictureSize)
            CreateRenderTexture();
    }

    public void RefreshImageView()
    {
        var look = UserImageManager.Instance.CurPreviewImageModel;
        if (CurScene?.Name != look.SelectedBackground)
        {
            CurScene?.Destroy();
            CurScene = LoadScene(look.SelectedBackground);
        }
        Character.InitView(look);
    }

    /// <summary>Null when there is no such place.</summary>
    public SceneObject? LoadScene(string background)
    {
        if (ResourcesAsset.Load<SceneObject>(ResourcesRoute.UserImageScene(background)) is not { } template)
        {
            var fault = $"SceneBackgroundManager.LoadScene(sceneName, parent) {background} does not exist.";
            LogUtil.Error(fault);
            CrashlyticsHelper.LogException(fault, "no stack");
            return null;
        }
        var scene = template.Instantiate(SceneParent);
        scene.LocalPosition = default;
        scene.Name = background;
        scene.SetLayerRecursively(LayerMaskUtil.LayerScene);
        return scene;
    }

    public Sequence DoCharacterCameraMove() => MoveCamera(CharMoveCameraPos, CharMoveCameraDuration, CharMoveCameraCurve);

    public Sequence RevertCharacterCameraMove() => MoveCamera(CharCameraPos, CharRecoverCameraDuration, CharRecoverCameraCurve);

    public void ShowSilhouette() => Character.ShowSilhouette();

    public void CloseSilhouette() => Character.CloseSilhouette();

    /// <summary>For developers: what the cameras see, as a file.</summary>
    public void RecordPng()
    {
        if (RT is not null)
            PictureFile.Save(RT, "ScreenSgort.png");
    }

    protected override void OnEnable()
    {
        this.Listen<RefreshUserImageEvent>(OnRefresh);
        // The look may have changed while nobody looked.
        if (Inited)
            RefreshImageView();
    }

    private void OnRefresh(RefreshUserImageEvent _) => RefreshImageView();

    private Sequence MoveCamera(Vector3 place, float seconds, Curve? curve)
    {
        var way = new Sequence().OwnedBy(this);
        var camera = CharCamera.Object;
        return Vector3.Distance(camera.LocalPosition, place) < 1e-5f ? way : way.Append(camera.MoveLocalTo(place, seconds).Ease(curve ?? Curve.Of(Ease.OutQuad)));
    }
}
