using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

public enum CameraClear
{
    /// <summary>Fills its picture with <see cref="Camera.Background"/>, over all that cameras before it drew.</summary>
    Color,

    /// <summary>Keeps what is there and draws on top.</summary>
    Depth,

    Nothing,
}

/// <summary>
/// Shows the part of the world around its object. Its angle turns the view. Cameras draw in the order of their depth, those with a
/// target texture before all others.
/// </summary>
public sealed class Camera : Component
{
    private static readonly List<Camera> Active = [];
    private readonly List<CameraEffect> effects = [];
    private float size = 9.6f;
    private float depth;
    private int layerMask = ~0;
    private CameraClear clear;
    private Color background = Color.Black;
    private RenderTexture? target;
    private Rect? bounds;
    private Vector2 jolt;

    /// <summary>Half the height of the view in units.</summary>
    [Field("size")]
    public float Size
    {
        get => size;
        set => Redraw.Change(ref size, value);
    }

    /// <summary>The higher one draws later, so on top.</summary>
    [Field("depth")]
    public float Depth
    {
        get => depth;
        set => Redraw.Change(ref depth, value);
    }

    /// <summary>One bit for each of the <see cref="Layers"/> that it shows.</summary>
    [Field("layerMask")]
    public int LayerMask
    {
        get => layerMask;
        set => Redraw.Change(ref layerMask, value);
    }

    /// <summary>The first camera of a picture always starts it anew.</summary>
    [Field("clear")]
    public CameraClear Clear
    {
        get => clear;
        set => Redraw.Change(ref clear, value);
    }

    [Field("background")]
    public Color Background
    {
        get => background;
        set => Redraw.Change(ref background, value);
    }

    /// <summary>The part of the world beyond which it never looks: at an edge it shows what lies inside. Null: no limit.</summary>
    public Rect? Bounds
    {
        get => bounds;
        set => Redraw.Change(ref bounds, value);
    }

    /// <summary>How far it looks away from its object while something shakes it, in units. Whoever moves the object needn't know.</summary>
    public Vector2 Jolt
    {
        get => jolt;
        set => Redraw.Change(ref jolt, value);
    }

    /// <summary>Null: the screen.</summary>
    public RenderTexture? Target
    {
        get => target;
        set => Redraw.Change(ref target, value);
    }

    /// <summary>Run in this order over all that the picture shows so far, cameras below included.</summary>
    public IReadOnlyList<CameraEffect> Effects => effects;

    public int PixelWidth => target?.Width ?? Screen.Width;

    public int PixelHeight => target?.Height ?? Screen.Height;

    /// <summary>From the world to pixels of this camera's picture, origin bottom left.</summary>
    public Matrix3x2 WorldToScreenMatrix
    {
        get
        {
            var matrix = Matrix3x2.CreateTranslation(-Middle);
            if (Object.WorldAngle is var angle and not 0)
                matrix *= Matrix3x2.CreateRotation(-angle * MathF.PI / 180);
            matrix *= Matrix3x2.CreateScale(PixelHeight / (2 * Math.Max(size, 1e-6f)));
            matrix.M31 += PixelWidth / 2f;
            matrix.M32 += PixelHeight / 2f;
            return matrix;
        }
    }

    /// <summary>What it sees, in units; with a turned camera the upright rectangle around it.</summary>
    public Rect View
    {
        get
        {
            Matrix3x2.Invert(WorldToScreenMatrix, out var inverse);
            return new Rect(0, 0, PixelWidth, PixelHeight).Transform(inverse);
        }
    }

    /// <summary>The point of the world that shows in the middle.</summary>
    private Vector2 Middle
    {
        get
        {
            var place = new Vector2(Object.Position.X, Object.Position.Y) + jolt;
            if (bounds is not { } area)
                return place;
            var room = Vector2.Max(Vector2.Zero, area.Size / 2 - size * new Vector2((float)PixelWidth / PixelHeight, 1));
            return Vector2.Clamp(place, area.Center - room, area.Center + room);
        }
    }

    public Vector2 WorldToScreen(Vector2 world) => Vector2.Transform(world, WorldToScreenMatrix);

    public Vector2 ScreenToWorld(Vector2 screen)
    {
        Matrix3x2.Invert(WorldToScreenMatrix, out var inverse);
        return Vector2.Transform(screen, inverse);
    }

    public void AddEffect(CameraEffect effect)
    {
        effects.Add(effect);
        Redraw.Request();
    }

    public void RemoveEffect(CameraEffect effect)
    {
        effects.Remove(effect);
        Redraw.Request();
    }

    /// <summary>Draws now, once, also while the camera is off: a still of the scene.</summary>
    public void RenderTo(RenderTexture texture)
    {
        var usual = target;
        target = texture;
        try { FramePainter.DrawOnce(this, texture); }
        finally { target = usual; }
    }

    protected internal override void OnEnable()
    {
        Active.Add(this);
        Redraw.Request();
    }

    protected internal override void OnDisable()
    {
        Active.Remove(this);
        Redraw.Request();
    }

    /// <summary>An effect mixes its picture with what lies around: then no part can be drawn by itself.</summary>
    internal static bool AnyEffect()
    {
        foreach (var camera in Active)
            if (camera.target is null)
                foreach (var effect in camera.effects)
                    if (effect is { IsActive: true, LeavesPicture: false })
                        return true;
        return false;
    }

    /// <summary>Behind a page that hides the picture, nobody misses what the screen's cameras would draw.</summary>
    internal static bool CanAllWait()
    {
        foreach (var camera in Active)
            if (camera.target is null)
                foreach (var effect in camera.effects)
                    if (effect is { IsActive: true, CanWait: false })
                        return false;
        return true;
    }

    /// <summary>An effect of this or a later camera looks at all that it shows.</summary>
    internal bool IsWatched()
    {
        foreach (var camera in Active)
            if (camera.target is null && (camera == this || IsAfter(camera, this)))
                foreach (var effect in camera.effects)
                    if (effect.IsActive)
                        return true;
        return false;
    }

    /// <summary>Where the screen's cameras show it, in pixels of the screen. False if a texture or an effect shows it as well.</summary>
    internal static bool TryFindOnScreen(Renderer renderer, out Rect area)
    {
        area = default;
        foreach (var camera in Active)
        {
            if ((camera.layerMask & 1 << renderer.Object.Layer) == 0)
                continue;
            if (camera.target is not null || camera.IsWatched())
                return false;
            area = area.Union(renderer.Bounds.Transform(renderer.Object.WorldMatrix * camera.WorldToScreenMatrix));
        }
        return true;
    }

    /// <summary>The camera that draws next onto the same picture. Null if there is none, or if it first covers the picture with its colour.</summary>
    internal Camera? Above()
    {
        Camera? next = null;
        foreach (var camera in Active)
            if (camera != this && camera.target == target && camera.Alive() && IsAfter(camera, this) && (next is null || IsAfter(next, camera)))
                next = camera;
        return next is { clear: not CameraClear.Color } ? next : null;
    }

    /// <summary>Draws only what stands in the world, also smaller than its own picture.</summary>
    internal void DrawThings(RenderTexture texture)
    {
        var usual = target;
        target = texture;
        try
        {
            var canvas = texture.BeginDrawing().Canvas;
            canvas.Clear(SKColors.Transparent);
            FramePainter.DrawThings(this, canvas, new SKRectI(0, 0, texture.Width, texture.Height));
        }
        finally { target = usual; }
    }

    /// <summary>The live ones in drawing order.</summary>
    internal static List<Camera> InOrder()
    {
        for (var i = 1; i < Active.Count; i++)
            for (var at = i; at > 0 && IsAfter(Active[at - 1], Active[at]); at--)
                (Active[at], Active[at - 1]) = (Active[at - 1], Active[at]);
        return Active;
    }

    private static bool IsAfter(Camera a, Camera b) =>
        a.target is null == b.target is null ? a.depth > b.depth : a.target is null;
}
