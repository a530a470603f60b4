using System.Numerics;

namespace Fablet.Engine;

/// <summary>Walks a canvas to draw it and, in the opposite order, to find what the pointer meets.</summary>
internal static class CanvasPainter
{
    /// <summary>Of a pixel: an edge may fall short by this much and still cover it, since sizes are sums.</summary>
    private const float Hair = 0.01f;

    /// <summary>What lies below this graphic isn't painted. Null once the painting has reached it.</summary>
    private static Graphic? cover;

    private static readonly HashSet<SceneObject> WayToCover = [];

    /// <summary>A canvas that is drawn on its own still fades and hides with what it stands in.</summary>
    public static float AlphaAbove(SceneObject target)
    {
        var alpha = 1f;
        for (var at = target.Parent; at is not null; at = at.Parent)
            foreach (var component in at.ComponentList)
                switch (component)
                {
                    case Canvas { Enabled: false }:
                        return 0;
                    case CanvasGroup { Enabled: true } group:
                        alpha *= group.Alpha;
                        break;
                }
        return alpha;
    }

    /// <summary>
    /// Looks for a page in front of all cameras that hides everything below it in this area of the screen. Then the next painting of the
    /// canvases begins with it.
    /// </summary>
    public static bool BeginAtCover(in Rect area)
    {
        (cover, var layers) = (null, CanvasLayers.BackToFront());
        for (var i = layers.Count - 1; i >= 0 && cover is null; i--)
            if (layers[i] is Canvas { ActiveAndEnabled: true } canvas && layers[i].Camera is null && AlphaAbove(canvas.Object) >= 1)
                cover = FindCover(canvas.Object, canvas.Outermost.ToScreen, area, isTop: true);
        WayToCover.Clear();
        for (var at = cover?.Object; at is not null; at = at.Parent)
            WayToCover.Add(at);
        return cover is not null;
    }

    private static Graphic? FindCover(SceneObject at, in Matrix3x2 toScreen, in Rect area, bool isTop = false)
    {
        if (!isTop && StandsAlone(at))
            return null;
        foreach (var component in at.ComponentList)
            if (component is UIPart { Enabled: true, LeavesWhole: false })
                return null;
        for (var i = at.ChildList.Count - 1; i >= 0; i--)
            if (at.ChildList[i] is { ActiveSelf: true } child && FindCover(child, toScreen, area) is { } found)
                return found;
        foreach (var component in at.ComponentList)
            if (component is Graphic { Enabled: true, IsOpaque: true } graphic && Hides(graphic, at.WorldMatrix * toScreen, area))
                return graphic;
        return null;
    }

    private static bool Hides(Graphic graphic, in Matrix3x2 place, in Rect area)
    {
        if (MathF.Abs(place.M12) + MathF.Abs(place.M21) > 1e-6f)
            return false;
        var seen = graphic.Box.Area.Transform(place);
        return seen.X <= area.X + Hair && seen.Y <= area.Y + Hair && seen.Right >= area.Right - Hair && seen.Top >= area.Top - Hair;
    }

    public static void Paint(SceneObject at, Painter painter, bool isTop = false)
    {
        if ((!isTop && StandsAlone(at)) || (cover is not null && !WayToCover.Contains(at)))
            return;
        painter.Push(at.LocalMatrix);
        var pushes = 1;
        var isHidden = false;
        foreach (var component in at.ComponentList)
            if (component is UIPart { Enabled: true } part)
            {
                var more = part.Enter(painter);
                isHidden |= more == UIPart.Hidden;
                pushes += Math.Max(0, more);
            }
        if (!isHidden)
        {
            foreach (var component in at.ComponentList)
                if (component is UIPart { Enabled: true } part && (cover is null || cover == part))
                {
                    cover = null;
                    Paint(part, painter);
                }
            foreach (var child in at.ChildList)
                if (child.ActiveSelf)
                    Paint(child, painter);
            if (Focus.ShowsRing && Focus.Current!.Object == at)
                Focus.PaintRing(painter);
        }
        while (pushes-- > 0)
            painter.Pop();
    }

    private static void Paint(UIPart part, Painter painter)
    {
        var mark = painter.Mark();
        try
        {
            if (part is Graphic graphic)
            {
                var extent = graphic.Extent;
                graphic.Painted = extent.Transform(painter.Transform);
                if (painter.Canvas.QuickReject(extent.FlippedY()))
                    return;
                if (graphic.Hole.Radius > 0)
                    painter.PushHole(graphic.Hole.Center, graphic.Hole.Radius);
            }
            part.Paint(painter);
            painter.Return(mark);
        }
        catch (Exception exception)
        {
            // Off, or the log would fill with one line a frame.
            Log.Exception(exception, part);
            painter.Return(mark);
            part.Enabled = false;
        }
    }

    /// <summary>Fades the object with all below it by one push: as one picture when parts of it overlap.</summary>
    public static void PushFade(SceneObject target, Painter painter, float alpha)
    {
        Rect? extent = null;
        var layers = 0;
        Measure(target, Matrix3x2.Identity, ref extent, ref layers);
        if (layers > 1)
            painter.PushFade(alpha, extent!.Value);
        else
            painter.PushAlpha(alpha);
    }

    private static void Measure(SceneObject at, in Matrix3x2 toTarget, ref Rect? extent, ref int layers)
    {
        foreach (var component in at.ComponentList)
            if (component is Graphic { Enabled: true } graphic)
            {
                var own = graphic.Extent.Transform(toTarget);
                extent = extent is { } others ? Rect.FromCorners(Vector2.Min(others.Min, own.Min), Vector2.Max(others.Max, own.Max)) : own;
                layers += graphic.Layers;
            }
        foreach (var child in at.ChildList)
            if (child.ActiveSelf && !StandsAlone(child))
                Measure(child, child.LocalMatrix * toTarget, ref extent, ref layers);
    }

    /// <summary>The topmost object that takes the pointer at a point of the screen.</summary>
    public static SceneObject? HitTest(Vector2 screen)
    {
        if (HitTest(screen, null) is { } onTop)
            return onTop;
        var cameras = Camera.InOrder();
        for (var i = cameras.Count - 1; i >= 0; i--)
            if (cameras[i].Target is null && HitTest(screen, cameras[i]) is { } hit)
                return hit;
        return null;
    }

    private static SceneObject? HitTest(Vector2 screen, Camera? camera)
    {
        var layers = CanvasLayers.BackToFront();
        for (var i = layers.Count - 1; i >= 0; i--)
            if (layers[i] is Canvas { TakesPointer: true, ActiveAndEnabled: true } canvas && layers[i].Camera == camera
                && FindHit(canvas.Object, canvas.ScreenToWorld(screen), isTop: true) is { } hit)
                return hit;
        return null;
    }

    private static SceneObject? FindHit(SceneObject at, Vector2 world, bool isTop = false)
    {
        // Scaled to nothing it has no place that the pointer could be at.
        if ((!isTop && StandsAlone(at)) || !Matrix3x2.Invert(at.WorldMatrix, out var toLocal))
            return null;
        var local = Vector2.Transform(world, toLocal);
        foreach (var component in at.ComponentList)
            if (component is UIPart { Enabled: true } part && !part.LetsPointerIn(local))
                return null;
        for (var i = at.ChildList.Count - 1; i >= 0; i--)
            if (at.ChildList[i] is { ActiveSelf: true } child && FindHit(child, world) is { } hit)
                return hit;
        foreach (var component in at.ComponentList)
            if (component is UIPart { Enabled: true } part && part.StopsPointerAt(local))
                return IsReachable(at) ? at : null;
        return null;
    }

    /// <summary>No group above switches the pointer off.</summary>
    private static bool IsReachable(SceneObject target)
    {
        for (var at = target; at is not null; at = at.Parent)
        {
            var isLast = false;
            foreach (var component in at.ComponentList)
                switch (component)
                {
                    case CanvasGroup { Enabled: true } group:
                        if (!group.BlocksPointer)
                            return false;
                        isLast |= group.IgnoreParentGroups;
                        break;
                    case Canvas { OverrideSorting: true }:
                        isLast = true;
                        break;
                }
            if (isLast)
                return true;
        }
        return true;
    }

    private static bool StandsAlone(SceneObject at)
    {
        foreach (var component in at.ComponentList)
            if (component is Canvas canvas)
                return !canvas.Enabled || canvas.IsSortedAlone;
        return false;
    }
}
