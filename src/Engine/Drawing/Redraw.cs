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

    private static readonly List<(SceneObject Object, Rect? Area)> Parts = [];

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
    internal static void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Request();
    }

    /// <summary>Answers what to draw anew, in pixels of the screen with y down, and begins to collect for the next frame. Null: everything.</summary>
    internal static SKRectI? Take()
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

    private static SKRectI? Measure()
    {
        var changed = new ChangedArea();
        foreach (var (part, area) in Parts)
            if (part.Alive() && !(area is { } known ? changed.Add(part, known) : changed.Add(part)))
                return null;
        if (changed.IsEmpty)
            return SKRectI.Empty;

        // A pressed button stands a little lower than its place, and soft edges reach into the next pixel.
        var margin = Selectable.PressDepth * Screen.Height / Canvas.WorldHeight / 100 + 2;
        var found = SKRectI.Intersect(new SKRectI(0, 0, Screen.Width, Screen.Height), new SKRectI(
            (int)MathF.Floor(changed.Min.X - margin), (int)MathF.Floor(Screen.Height - changed.Max.Y - margin),
            (int)MathF.Ceiling(changed.Max.X + margin), (int)MathF.Ceiling(Screen.Height - changed.Min.Y + margin)));
        return (float)found.Width * found.Height > LargestShare * Screen.Width * Screen.Height ? null : found;
    }

    /// <summary>Where the changed parts of the interface were in the last picture and where they are now.</summary>
    private struct ChangedArea()
    {
        public Vector2 Min { get; private set; } = new(float.MaxValue);

        public Vector2 Max { get; private set; } = new(float.MinValue);

        public readonly bool IsEmpty => Min.X > Max.X;

        /// <summary>False if more than the interface changes with the object.</summary>
        public bool Add(SceneObject changed)
        {
            if (Focus.ShowsRing)
                return false;
            var place = PlaceOf(changed);
            return place is null ? !ShowsSomething(changed) : Walk(changed, place.Value);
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
            if (part.GetInParents<Canvas>()?.Outermost is not { } canvas || canvas.Camera is { } camera && camera.Alive() && (camera.Target is not null || camera.IsWatched()))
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

        private void Add(in Rect area)
        {
            if (area.Width <= 0 || area.Height <= 0)
                return;
            Min = Vector2.Min(Min, area.Min);
            Max = Vector2.Max(Max, area.Max);
        }
    }
}
