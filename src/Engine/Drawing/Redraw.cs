using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>
/// A frame is drawn only when something asked for it since the last one, and only where it changed: what says which object changed costs
/// the area of that object, all else the whole picture.
/// </summary>
public static class Redraw
{
    /// <summary>So many small changes are a large one.</summary>
    private const int MostParts = 64;

    /// <summary>Beyond this share of the screen the whole picture is as quick.</summary>
    private const float LargestShare = 0.7f;

    /// <summary>Pixels that are drawn as quickly as it takes to begin another area.</summary>
    private const float CostOfArea = 30_000;

    private const int MostAreas = 8;

    private static readonly List<(SceneObject Object, Rect? Area)> Parts = [];
    private static readonly List<Rect> Areas = [];

    internal static bool IsNeeded => IsWhole || Parts.Count > 0;

    /// <summary>Nothing has moved or changed on the screen in this frame and the one before: who watches where things are need not look again.</summary>
    public static bool IsStill => !IsNeeded && Time.FrameCount > lastChange + 1;

    private static bool IsWhole { get; set; } = true;

    private static int lastChange;

    public static void Request()
    {
        IsWhole = true;
        Parts.Clear();
    }

    /// <summary>Only the object and what stands below it look different or stand elsewhere.</summary>
    public static void Request(SceneObject changed)
    {
        if (!IsWhole && (Parts.Count == 0 || Parts[^1] != (changed, null)))
            Add((changed, null));
    }

    /// <summary>Only this area of a graphic looks different, in the object's own space.</summary>
    internal static void Request(Graphic graphic, Rect area)
    {
        if (!IsWhole)
            Add((graphic.Object, area));
    }

    /// <summary>Sets the field, and asks only if that makes a difference.</summary>
    /// <param name="changed">What looks different by it; null: perhaps everything.</param>
    internal static void Change<T>(ref T field, T value, SceneObject? changed = null)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (changed is null)
            Request();
        else
            Request(changed);
    }

    /// <summary>Answers the areas to draw anew, in pixels of the screen with y down, and begins to collect for the next frame. Null: everything.</summary>
    internal static SKRectI[]? Take()
    {
        var area = IsWhole || Camera.AnyEffect() ? null : Measure();
        (IsWhole, lastChange) = (false, Time.FrameCount);
        Parts.Clear();
        return area;
    }

    private static void Add((SceneObject, Rect?) part)
    {
        if (Parts.Count < MostParts)
            Parts.Add(part);
        else
            Request();
    }

    private static SKRectI[]? Measure()
    {
        Areas.Clear();
        var changed = new ChangedAreas();
        foreach (var (part, area) in Parts)
            if (part.Alive() && !(area is { } known ? changed.Add(part, known) : changed.Add(part)))
                return null;
        // A pressed button stands a little lower than its place, and soft edges reach into the next pixel.
        var margin = Selectable.PressDepth * Screen.Height / Canvas.WorldHeight / 100 + 2;
        var screen = new SKRectI(0, 0, Screen.Width, Screen.Height);
        var found = new List<SKRectI>(Areas.Count);
        foreach (var area in Areas)
            if (SKRectI.Intersect(screen, new SKRectI(
                (int)MathF.Floor(area.X - margin), (int)MathF.Floor(Screen.Height - area.Top - margin),
                (int)MathF.Ceiling(area.Right + margin), (int)MathF.Ceiling(Screen.Height - area.Y + margin))) is { IsEmpty: false } seen)
                found.Add(seen);
        return found.Sum(static area => (float)area.Width * area.Height) > LargestShare * Screen.Width * Screen.Height ? null : [.. found];
    }

    /// <summary>Where the changed parts of the interface and the world were in the last picture and where they are now.</summary>
    private readonly struct ChangedAreas
    {
        /// <summary>False if more changes with the object than what it shows itself.</summary>
        public bool Add(SceneObject changed)
        {
            if (Focus.ShowsRing)
                return false;
            if (PlaceOf(changed) is { } place)
                return Walk(changed, place);
            return changed.GetInParents<Canvas>() is null ? WalkWorld(changed) : !ShowsSomething(changed);
        }

        public bool Add(SceneObject changed, Rect area)
        {
            if (PlaceOf(changed) is not { } place)
                return false;
            Add(area.Transform(place));
            return true;
        }

        /// <summary>From the object's own space to the screen; null for what no canvas of the screen shows, or not only there.</summary>
        private static Matrix3x2? PlaceOf(SceneObject part)
        {
            if (part.GetInParents<Canvas>()?.Outermost is not { } canvas)
                return null;
            if (canvas.Camera is { } camera && camera.Alive() && (camera.Target is not null || camera.IsWatched()))
                return null;
            return part.WorldMatrix * canvas.ToScreen;
        }

        private static bool ShowsSomething(SceneObject at)
        {
            foreach (var component in at.ComponentList)
                if (component is Renderer or Camera or UIPart)
                    return true;
            foreach (var child in at.ChildList)
                if (child.ActiveSelf && ShowsSomething(child))
                    return true;
            return false;
        }

        private bool Walk(SceneObject at, in Matrix3x2 toScreen)
        {
            foreach (var component in at.ComponentList)
                if (component is Graphic graphic)
                {
                    Add(graphic.Painted);
                    if (!graphic.Enabled)
                        continue;
                    graphic.Painted = graphic.Extent.Transform(toScreen);
                    Add(graphic.Painted);
                }
                else if (component is Renderer or Camera)
                    return false;
            foreach (var child in at.ChildList)
                if (child.ActiveSelf && !Walk(child, child.LocalMatrix * toScreen))
                    return false;
            return true;
        }

        private bool WalkWorld(SceneObject at)
        {
            foreach (var component in at.ComponentList)
                if (component is Renderer renderer)
                {
                    Add(renderer.Painted);
                    renderer.Painted = default;
                    // Also what has just gone: a texture or an effect still shows it.
                    if (!Camera.TryFindOnScreen(renderer, out var places))
                        return false;
                    if (renderer.ActiveAndEnabled)
                        Add(renderer.Painted = places);
                }
                else if (component is Camera or UIPart)
                    return false;
            foreach (var child in at.ChildList)
                if (child.ActiveSelf && !WalkWorld(child))
                    return false;
            return true;
        }

        private void Add(in Rect area)
        {
            if (!area.Overlaps(new Rect(0, 0, Screen.Width, Screen.Height)))
                return;
            // With the area beside which it costs least, or by itself when that is cheaper.
            var (best, leastCost) = (-1, Areas.Count < MostAreas ? CostOfArea : float.MaxValue);
            for (var i = 0; i < Areas.Count; i++)
                if (SizeOf(Areas[i].Union(area)) - SizeOf(Areas[i]) - SizeOf(area) is var cost && cost < leastCost)
                    (best, leastCost) = (i, cost);
            if (best < 0)
                Areas.Add(area);
            else
                Areas[best] = Areas[best].Union(area);
        }

        private static float SizeOf(in Rect area) => area.Width * area.Height;
    }
}
