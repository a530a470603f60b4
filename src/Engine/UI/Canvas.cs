using System.Numerics;

namespace Fablet.Engine;

/// <summary>
/// A page of the interface. The outermost canvas fits the screen, whatever its size, in its own pixels; below it another canvas is only
/// a part, until <see cref="OverrideSorting"/> lifts it out of its place: then it is drawn and tapped where its layer and order say,
/// and the masks above it don't hold.
/// </summary>
public sealed class Canvas : UIPart, ICanvasLayer
{
    /// <summary>The interface shares the world's space. Without a camera the screen is this many units high, around the world's origin.</summary>
    public const float WorldHeight = 19.2f;

    internal static readonly List<Canvas> Roots = [];

    private string sortingLayer = "Default";
    private int order;
    private bool overrideSorting;
    private Vector2 referenceSize = new(1080, 1920);
    private float match;
    private Camera? camera;
    private bool isRoot;

    static Canvas() => Screen.Resized += static () =>
    {
        foreach (var canvas in Roots)
            canvas.Fit();
    };

    [Field("sortingLayer")]
    public string SortingLayer
    {
        get => sortingLayer;
        set
        {
            sortingLayer = value;
            LayerNumber = SortingLayers.Number(value);
            Redraw.Request();
        }
    }

    [Field("order")]
    public int Order
    {
        get => order;
        set => Redraw.Change(ref order, value);
    }

    [Field("overrideSorting")]
    public bool OverrideSorting
    {
        get => overrideSorting;
        set
        {
            overrideSorting = value;
            Register();
        }
    }

    /// <summary>The screen that the views are made for, in canvas pixels.</summary>
    [Field("referenceSize")]
    public Vector2 ReferenceSize
    {
        get => referenceSize;
        set
        {
            referenceSize = value;
            Fit();
        }
    }

    /// <summary>On a screen of another shape the canvas keeps the reference's width (0), its height (1) or a mixture.</summary>
    [Field("match")]
    public float Match
    {
        get => match;
        set
        {
            match = value;
            Fit();
        }
    }

    /// <summary>Shows the canvas with its effects, below all canvases without a camera. Only the outermost canvas has a say.</summary>
    [Field("camera")]
    public Camera? Camera
    {
        get => camera;
        set
        {
            Redraw.Change(ref camera, value);
            Fit();
        }
    }

    /// <summary>False: taps go through to what lies below.</summary>
    [Field("takesPointer")]
    public bool TakesPointer { get; set; } = true;

    /// <summary>Screen pixels for one of the canvas.</summary>
    public float ScaleFactor
    {
        get
        {
            var screen = ScreenSize(Outermost.camera);
            return MathF.Pow(2, float.Lerp(MathF.Log2(screen.X / referenceSize.X), MathF.Log2(screen.Y / referenceSize.Y), match));
        }
    }

    public Canvas Outermost
    {
        get
        {
            var found = this;
            for (var at = Object.Parent; at is not null; at = at.Parent)
                if (at.Get<Canvas>() is { } above)
                    found = above;
            return found;
        }
    }

    /// <summary>Drawn and tapped on its own, not as a part of the canvas above.</summary>
    internal bool IsSortedAlone => isRoot || overrideSorting;

    internal int LayerNumber { get; private set; }

    /// <summary>From the world to pixels of the screen, for the outermost canvas.</summary>
    internal Matrix3x2 ToScreen => ScreenMatrix(camera);

    Camera? ICanvasLayer.Camera => Outermost.camera is { } shown && shown.Alive() ? shown : null;

    int ICanvasLayer.SortingLayer => LayerNumber;

    /// <summary>Where a point of the world is on the screen for the canvas that the object belongs to; without one, as if it had no camera.</summary>
    public static Vector2 WorldToScreen(SceneObject part, Vector2 world) => Vector2.Transform(world, ScreenMatrix(CameraOf(part)));

    public static Vector2 ScreenToWorld(SceneObject part, Vector2 screen) =>
        Matrix3x2.Invert(ScreenMatrix(CameraOf(part)), out var inverse) ? Vector2.Transform(screen, inverse) : Vector2.Zero;

    public Vector2 WorldToScreen(Vector2 world) => WorldToScreen(Object, world);

    public Vector2 ScreenToWorld(Vector2 screen) => ScreenToWorld(Object, screen);

    void ICanvasLayer.Paint(Painter painter)
    {
        var alpha = this.Alive() ? CanvasPainter.AlphaAbove(Object) : 0;
        if (alpha <= 0)
            return;
        painter.Push((Object.Parent?.WorldMatrix ?? Matrix3x2.Identity) * ScreenMatrix(Outermost.camera));
        if (alpha < 1)
            painter.PushAlpha(alpha);
        CanvasPainter.Paint(Object, painter, isTop: true);
    }

    protected internal override void OnEnable() => Register();

    protected internal override void OnDisable() => Register();

    protected internal override void OnParentChanged() => Register();

    /// <summary>Canvases of a camera go where it goes.</summary>
    internal static void FollowCameras()
    {
        foreach (var canvas in Roots)
            if (canvas.camera.Alive())
                canvas.Fit();
    }

    private static Matrix3x2 ScreenMatrix(Camera? camera)
    {
        if (camera.Alive())
            return camera.WorldToScreenMatrix;
        var scale = Screen.Height / WorldHeight;
        return new Matrix3x2(scale, 0, 0, scale, Screen.Width / 2f, Screen.Height / 2f);
    }

    private static Vector2 ScreenSize(Camera? camera) =>
        camera.Alive() ? new Vector2(camera.PixelWidth, camera.PixelHeight) : new Vector2(Screen.Width, Screen.Height);

    private static Camera? CameraOf(SceneObject part) => part.GetInParents<Canvas>()?.Outermost.camera;

    private void Register()
    {
        if (Object is null)
            return;
        var wasRoot = isRoot;
        isRoot = Object.Parent?.GetInParents<Canvas>() is null;
        if (ActiveAndEnabled && IsSortedAlone)
            CanvasLayers.Add(this);
        else
            CanvasLayers.Remove(this);

        Roots.Remove(this);
        if (ActiveAndEnabled && isRoot)
        {
            Roots.Add(this);
            Fit();
        }
        else if (wasRoot && !isRoot)
            Object.LocalScale = Vector2.One;
    }

    /// <summary>As large as the screen: all canvases of one camera cover the same part of the world, each in its own pixels.</summary>
    private void Fit()
    {
        // A copy gets its values before it has its place: what will be a part keeps its own size.
        if (!isRoot || !ActiveAndEnabled)
            return;
        var size = ScreenSize(camera) / ScaleFactor;
        Box.Size = size;
        Box.Pivot = new Vector2(0.5f, 0.5f);
        var isShown = camera.Alive();
        Object.LocalScale = new Vector2((isShown ? 2 * camera!.Size : WorldHeight) / size.Y);
        Object.LocalAngle = isShown ? camera!.Object.WorldAngle : 0;
        Object.Position = isShown ? camera!.Object.Position with { Z = Object.Position.Z } : Vector3.Zero;
    }
}
