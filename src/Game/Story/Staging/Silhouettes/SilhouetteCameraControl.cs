using Quorvel;

/// <summary>Whether any character on stage shows as an outline only.</summary>
public sealed class CharacterSilhouetteEvent(bool isOpen) : TamberGameEvent
{
    public readonly bool IsOpen = isOpen;
}

/// <summary>
/// Films the characters that show as outlines only, which no other camera sees, for a <see cref="SilhouetteSprite"/>. Stands below the camera
/// of the characters, so that it looks at the same place.
/// </summary>
public sealed class SilhouetteCameraControl : Component
{
    public static readonly CharacterSilhouetteEvent OpenEvent = new(isOpen: true), CloseEvent = new(isOpen: false);

    private const int TextureSize = 1024;

    [Field] private Camera? _mainCamera;
    [Field] private SilhouetteSprite? _silhouette;
    private Camera? targetCamera;
    private RenderTexture? renderTexture;

    protected override void OnEnable()
    {
        targetCamera = Get<Camera>();
        CloseSilhouetteMode();
        this.Listen<CharacterSilhouetteEvent>(Switch);
    }

    protected override void OnDisable() => CloseSilhouetteMode();

    protected override void OnLateUpdate() => Follow();

    private void Switch(CharacterSilhouetteEvent raised)
    {
        if (raised.IsOpen)
            OpenSilhouetteMode();
        else
            CloseSilhouetteMode();
    }

    public void OpenSilhouetteMode()
    {
        if (targetCamera is null)
            return;
        targetCamera.Target = renderTexture ??= new RenderTexture(TextureSize, TextureSize);
        targetCamera.Enabled = true;
    }

    public void CloseSilhouetteMode()
    {
        _silhouette?.CloseSilhouette();
        renderTexture = null;
        targetCamera?.Enabled = false;
        targetCamera?.Target = null;
    }

    /// <summary>Frames what the characters' camera frames.</summary>
    public void Follow()
    {
        if (renderTexture is null || targetCamera is null || !_mainCamera.Alive())
            return;
        targetCamera.Size = _mainCamera.Size;
        _silhouette?.UpdateSilhouette(renderTexture, _mainCamera.Size);
    }
}
