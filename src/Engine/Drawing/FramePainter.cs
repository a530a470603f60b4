using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>What shows finished frames: a window.</summary>
internal interface IDisplay
{
    /// <param name="parts">What has changed since the last frame, in pixels of the screen with y down; null: everything.</param>
    void Show(SKRectI[]? parts);
}

/// <summary>Puts a frame together: cameras with a target texture, cameras of the screen by depth, then the canvases on top.</summary>
internal static class FramePainter
{
    private static readonly Painter Painter = new();
    private static int pass;

    static FramePainter() => GameLoop.OnReset(Reset);

    /// <summary>Null without a window: then a frame is drawn only for a picture of it.</summary>
    public static IDisplay? Display { get; set; }

    public static void DrawIfNeeded()
    {
        Surfaces.FreeUnused();
        PictureMemory.LetUnseenGo();
        if (!Redraw.IsNeeded || Display is null)
            return;
        // Before drawing, so that whoever asks meanwhile gets the next frame.
        var parts = Redraw.Take();
        if (parts is not { Length: 0 })
            Display.Show(parts);
    }

    /// <param name="area">Where the frame stands on the surface, as large as <see cref="Screen"/>.</param>
    /// <param name="parts">Of the surface: all else stays as it is. Null: the whole frame.</param>
    public static void Draw(SKSurface surface, SKRectI area, SKRectI[]? parts = null)
    {
        pass++;
        var cameras = Camera.InOrder();
        for (var i = 0; i < cameras.Count; i++)
            if (cameras[i].Alive() && cameras[i].Target is { } target)
                DrawToTexture(cameras[i], target);
        if (parts is null)
        {
            PictureMemory.BeginWholeFrame();
            DrawScreen(surface, area, area, isWhole: true);
            return;
        }
        foreach (var part in parts)
            DrawScreen(surface, area, part, isWhole: false);
    }

    private static void DrawScreen(SKSurface surface, SKRectI area, SKRectI part, bool isWhole)
    {
        var canvas = surface.Canvas;
        canvas.Save();
        canvas.ClipRect(area);
        canvas.ClipRect(part);
        canvas.Clear(SKColors.Black);
        var isHidden = Camera.CanAllWait() && CanvasPainter.BeginAtCover(new Rect(part.Left - area.Left, area.Bottom - part.Bottom, part.Width, part.Height));
        var cameras = Camera.InOrder();
        for (var i = 0; i < cameras.Count && !isHidden; i++)
            if (cameras[i].Alive() && cameras[i].Target is null)
                Draw(cameras[i], surface, area, isWhole);
        Painter.Attach(canvas, area);
        CanvasLayers.Paint(Painter, null);
        canvas.Restore();
    }

    public static void DrawOnce(Camera camera, RenderTexture texture)
    {
        pass++;
        DrawToTexture(camera, texture);
        // What the camera drew knows its place in the texture now, not on the screen.
        Redraw.Request();
    }

    /// <summary>The frame as it stands, apart from any window.</summary>
    public static SKImage Picture()
    {
        using var surface = Surfaces.Create(Screen.Width, Screen.Height);
        Draw(surface, new SKRectI(0, 0, Screen.Width, Screen.Height));
        // What has moved since the last frame forgot where the window still shows it.
        if (Redraw.IsNeeded)
            Redraw.Request();
        var picture = surface.Snapshot();
        if (!picture.IsTextureBacked)
            return picture;
        using (picture)
            return picture.ToRasterImage(ensurePixelData: true);
    }

    private static void DrawToTexture(Camera camera, RenderTexture texture)
    {
        var surface = texture.BeginDrawing();
        if (texture.LastPass != pass)
        {
            texture.LastPass = pass;
            surface.Canvas.Clear(SKColors.Transparent);
        }
        Draw(camera, surface, new SKRectI(0, 0, texture.Width, texture.Height), isWhole: true);
    }

    private static void Draw(Camera camera, SKSurface surface, SKRectI area, bool isWhole)
    {
        var canvas = surface.Canvas;
        if (camera.Clear == CameraClear.Color)
            canvas.Clear(camera.Background);
        DrawThings(camera, canvas, area);
        CanvasLayers.Paint(Painter, camera);
        if (isWhole)
            foreach (var effect in camera.Effects)
                if (effect.IsActive)
                    effect.Run(surface, area, camera);
    }

    /// <summary>What stands in the world, without the interface and effects.</summary>
    public static void DrawThings(Camera camera, SKCanvas canvas, SKRectI area)
    {
        Painter.Attach(canvas, area);
        Painter.Begin();
        var toScreen = camera.WorldToScreenMatrix;
        var clip = canvas.DeviceClipBounds;
        var screen = new Rect(clip.Left - area.Left, area.Bottom - clip.Bottom, clip.Width, clip.Height);
        var renderers = Renderer.InOrder();
        SortingGroup? fading = null;
        for (var i = 0; i < renderers.Count; i++)
        {
            var renderer = renderers[i];
            if (!IsSeen(camera, renderer) || renderer.Group is { Alpha: 0 })
                continue;
            var place = renderer.Object.WorldMatrix * toScreen;
            var extent = renderer.Bounds.Transform(place);
            if (camera.Target is null)
                renderer.NotePainted(extent, pass);
            if (!extent.Overlaps(screen))
                continue;
            if (fading != renderer.Group)
            {
                if (fading is not null)
                    Painter.Pop();
                fading = renderer.Group is { Alpha: < 1 } group ? group : null;
                if (fading is not null)
                {
                    Painter.Place(Matrix3x2.Identity);
                    var groupArea = AreaOfGroup(renderers, i, camera, toScreen, out var isApart);
                    // Lights that stand apart look the same without a picture of the group, which costs more than they do.
                    if (isApart)
                        Painter.PushAlpha(fading.Alpha);
                    else
                        Painter.PushFade(fading.Alpha, groupArea);
                }
            }
            Painter.Place(place);
            try
            {
                renderer.Paint(Painter);
            }
            catch (Exception exception)
            {
                // Off, or the log would fill with one line a frame.
                Log.Exception(exception, renderer);
                renderer.Enabled = false;
                i--;
            }
        }
        Painter.End();
    }

    private static bool IsSeen(Camera camera, Renderer renderer) => (camera.LayerMask & 1 << renderer.Object.Layer) != 0 && renderer.Alive();

    /// <param name="first">Of the group: the others follow it.</param>
    /// <param name="isApart">None of it lies on another part.</param>
    private static Rect AreaOfGroup(List<Renderer> renderers, int first, Camera camera, in Matrix3x2 toScreen, out bool isApart)
    {
        isApart = true;
        var whole = default(Rect);
        for (var i = first; i < renderers.Count && renderers[i].Group == renderers[first].Group; i++)
            if (IsSeen(camera, renderers[i]))
            {
                var area = renderers[i].Bounds.Transform(renderers[i].Object.WorldMatrix * toScreen);
                isApart &= whole == default || !whole.Overlaps(area);
                whole = whole.Union(area);
            }
        return Rect.FromCorners(whole.Min - Vector2.One, whole.Max + Vector2.One);
    }

    private static void Reset()
    {
        Surfaces.FreeAll();
        Redraw.Request();
    }
}
