using System.Numerics;

namespace Fablet.Engine;

/// <summary>
/// A rectangle of the interface. Anchors are shares of the parent's rectangle (0…1 from its bottom left), everything else is canvas pixels, y up.
/// Size and place are worked out when they are read, so they hold already in the call that made the object.
/// </summary>
public sealed class UIRect : Component
{
    private static readonly Vector2 Middle = new(0.5f, 0.5f);
    private Vector2 anchorMin = Middle, anchorMax = Middle, pivot = Middle, anchoredPosition, sizeDelta = new(100, 100);
    private Vector2 size, shift;

    internal bool IsStale = true;
    internal LayoutState Layout = new();

    [Field("anchorMin")]
    public Vector2 AnchorMin
    {
        get => anchorMin;
        set => Change(ref anchorMin, value);
    }

    [Field("anchorMax")]
    public Vector2 AnchorMax
    {
        get => anchorMax;
        set => Change(ref anchorMax, value);
    }

    /// <summary>The point that <see cref="AnchoredPosition"/> places and about which the rectangle turns and scales.</summary>
    [Field("pivot")]
    public Vector2 Pivot
    {
        get => pivot;
        set => Change(ref pivot, value);
    }

    /// <summary>The pivot's place, from the same share of the rectangle between the anchors.</summary>
    [Field("anchoredPosition")]
    public Vector2 AnchoredPosition
    {
        get => anchoredPosition;
        set
        {
            if (anchoredPosition == value)
                return;
            anchoredPosition = value;
            if (Object is null)
                return;
            if (!IsStale)
                Object.PlaceByRect(PositionInParent());
            Object.MarkMoved();
        }
    }

    /// <summary>Moves the rectangle away from where it belongs, for a while: animations do, and layouts never notice.</summary>
    internal Vector2 Shift
    {
        get => shift;
        set
        {
            if (shift == value)
                return;
            shift = value;
            if (!IsStale)
                Object.PlaceByRect(PositionInParent());
            Object.MarkMoved();
        }
    }

    /// <summary>What the rectangle has more than the one between its anchors: the size itself when the anchors are one point.</summary>
    [Field("sizeDelta")]
    public Vector2 SizeDelta
    {
        get => sizeDelta;
        set => Change(ref sizeDelta, value);
    }

    /// <summary>The lower left corner, from the lower left anchor.</summary>
    public Vector2 OffsetMin
    {
        get => anchoredPosition - sizeDelta * pivot;
        set => SetOffsets(value, OffsetMax);
    }

    /// <summary>The upper right corner, from the upper right anchor: negative is inside.</summary>
    public Vector2 OffsetMax
    {
        get => anchoredPosition + sizeDelta * (Vector2.One - pivot);
        set => SetOffsets(OffsetMin, value);
    }

    /// <summary>Setting it keeps anchors, pivot and <see cref="AnchoredPosition"/>.</summary>
    public Vector2 Size
    {
        get
        {
            Resolve();
            return size;
        }
        set => SizeDelta = value - ParentSize * (anchorMax - anchorMin);
    }

    public float Width
    {
        get => Size.X;
        set => SizeDelta = sizeDelta with { X = value - ParentSize.X * (anchorMax.X - anchorMin.X) };
    }

    public float Height
    {
        get => Size.Y;
        set => SizeDelta = sizeDelta with { Y = value - ParentSize.Y * (anchorMax.Y - anchorMin.Y) };
    }

    /// <summary>The rectangle in its object's own space, where the pivot is the origin.</summary>
    public Rect Area
    {
        get
        {
            Resolve();
            return new Rect(-size.X * pivot.X, -size.Y * pivot.Y, size.X, size.Y);
        }
    }

    /// <summary>The rectangle that this one is laid out in; null when the parent has none.</summary>
    public UIRect? Parent => Object.Parent?.BoxOrNull;

    private Vector2 ParentSize => Object is null ? Vector2.Zero : Parent?.Size ?? Vector2.Zero;

    /// <summary>Four points: bottom left, top left, top right, bottom right.</summary>
    public void GetWorldCorners(Span<Vector2> corners)
    {
        var area = Area;
        corners[0] = Object.ToWorld(area.Min);
        corners[1] = Object.ToWorld(new Vector2(area.X, area.Top));
        corners[2] = Object.ToWorld(area.Max);
        corners[3] = Object.ToWorld(new Vector2(area.Right, area.Y));
    }

    public Vector2[] GetWorldCorners()
    {
        var corners = new Vector2[4];
        GetWorldCorners(corners);
        return corners;
    }

    /// <summary>A point of the screen in this rectangle's own space.</summary>
    public Vector2 FromScreen(Vector2 screen) => Object.ToLocal(Canvas.ScreenToWorld(Object, screen));

    /// <summary>A point of this rectangle's own space on the screen.</summary>
    public Vector2 ToScreen(Vector2 local) => Canvas.WorldToScreen(Object, Object.ToWorld(local));

    /// <summary>The upright rectangle around this one, in another's own space.</summary>
    public Rect AreaIn(UIRect other) => Matrix3x2.Invert(other.Object.WorldMatrix, out var inverse)
        ? Area.Transform(Object.WorldMatrix * inverse)
        : default;

    /// <summary>Covers the parent but for a margin on each side.</summary>
    public void Stretch(float left = 0, float right = 0, float top = 0, float bottom = 0) =>
        Place(new Placement { Left = left, Right = right, Top = top, Bottom = bottom });

    /// <summary>
    /// Two opposite distances stretch the rectangle, one ties it to that edge, none centres it. A width or height that is not given stays.
    /// </summary>
    public void Place(in Placement place)
    {
        var x = PlaceAxis(place.Left, place.Right, place.Width ?? Width, place.CenterX, pivot.X);
        var y = PlaceAxis(place.Bottom, place.Top, place.Height ?? Height, place.CenterY, pivot.Y);
        anchorMin = new Vector2(x.Min, y.Min);
        anchorMax = new Vector2(x.Max, y.Max);
        anchoredPosition = new Vector2(x.Position, y.Position);
        sizeDelta = new Vector2(x.Delta, y.Delta);
        MarkResized();
    }

    /// <summary>What <see cref="Place"/> was told.</summary>
    internal Placement Placement
    {
        get
        {
            var (low, high) = (OffsetMin, -OffsetMax);
            var middle = (low - high) / 2;
            return new Placement
            {
                Left = anchorMin.X == 0 ? low.X : null, Right = anchorMax.X == 1 ? high.X : null,
                Bottom = anchorMin.Y == 0 ? low.Y : null, Top = anchorMax.Y == 1 ? high.Y : null,
                Width = anchorMin.X == anchorMax.X ? sizeDelta.X : null, Height = anchorMin.Y == anchorMax.Y ? sizeDelta.Y : null,
                CenterX = anchorMin.X == 0.5f ? middle.X : null, CenterY = anchorMin.Y == 0.5f ? middle.Y : null,
            };
        }
    }

    private static (float Min, float Max, float Position, float Delta) PlaceAxis(float? low, float? high, float length, float? center, float pivot) =>
        (low, high) switch
        {
            ({ } from, { } to) => (0, 1, float.Lerp(from, -to, pivot), -from - to),
            ({ } from, null) => (0, 0, from + length * pivot, length),
            (null, { } to) => (1, 1, -to - length * (1 - pivot), length),
            _ => (0.5f, 0.5f, (center ?? 0) + length * (pivot - 0.5f), length),
        };

    internal void Resolve()
    {
        if (!IsStale)
            return;
        size = ParentSize * (anchorMax - anchorMin) + sizeDelta;
        IsStale = false;
        Object.PlaceByRect(PositionInParent());
    }

    /// <summary>The object was placed by its local position: the anchored one follows.</summary>
    internal void TakePosition(Vector2 position) => anchoredPosition = position - AnchorPoint();

    /// <summary>A layout group places the rectangle from the parent's upper left corner. What lies above is not told: it is being laid out.</summary>
    internal void PlaceByLayout(int axis, float start, float length)
    {
        if (anchorMin != anchorMax || anchorMin != Vector2.UnitY)
        {
            var old = Size;
            var corner = Object.LocalPosition;
            anchorMin = anchorMax = Vector2.UnitY;
            sizeDelta = old;
            anchoredPosition = new Vector2(corner.X, corner.Y) - AnchorPoint() - shift;
        }
        var (newPosition, newSize) = (anchoredPosition, sizeDelta);
        newSize[axis] = length;
        newPosition[axis] = axis == 0 ? start + length * pivot.X : -start - length * (1 - pivot.Y);
        if (newPosition == anchoredPosition && newSize == sizeDelta)
            return;
        anchoredPosition = newPosition;
        sizeDelta = newSize;
        Object.MarkResized();
    }

    internal void ResizeByLayout(int axis, float length)
    {
        var growth = length - ParentSize[axis] * (anchorMax[axis] - anchorMin[axis]) - sizeDelta[axis];
        if (growth == 0)
            return;
        sizeDelta[axis] += growth;
        anchoredPosition[axis] += growth * (pivot[axis] - SteadyShare(axis));
        Object.MarkResized();
    }

    /// <summary>
    /// The share that stays in place when the content decides the size: the pivot, but with the pivot left in the middle a rectangle
    /// that is tied to an edge grows away from it.
    /// </summary>
    internal float SteadyShare(int axis) => pivot[axis] == 0.5f && anchorMin[axis] == anchorMax[axis] ? anchorMin[axis] : pivot[axis];

    private Vector2 PositionInParent() => AnchorPoint() + anchoredPosition + shift;

    private Vector2 AnchorPoint()
    {
        if (Parent is not { } parent)
            return Vector2.Zero;
        var share = anchorMin + (anchorMax - anchorMin) * pivot;
        return (share - parent.pivot) * parent.Size;
    }

    private void SetOffsets(Vector2 min, Vector2 max)
    {
        var (newSize, newPosition) = (max - min, min + (max - min) * pivot);
        if (newSize == sizeDelta && newPosition == anchoredPosition)
            return;
        sizeDelta = newSize;
        anchoredPosition = newPosition;
        MarkResized();
    }

    private void Change(ref Vector2 field, Vector2 value)
    {
        if (field == value)
            return;
        field = value;
        MarkResized();
    }

    private void MarkResized()
    {
        // Before it joins an object there is nobody to tell.
        if (Object is null)
            return;
        Object.MarkResized();
        Engine.Layout.MarkForRebuild(this);
    }
}

/// <summary>How templates place a rectangle: distances to the parent's edges, size, distance between the centres.</summary>
public record struct Placement
{
    public float? Left, Right, Top, Bottom, Width, Height, CenterX, CenterY;
}
