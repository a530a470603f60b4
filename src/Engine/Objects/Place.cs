using System.Numerics;

namespace Fablet.Engine;

/// <summary>Where an object stands in the world: what re-parenting keeps.</summary>
public readonly record struct Place(Vector3 Position, float Angle, Vector2 Scale)
{
    internal bool IsSet => Scale != default || Position != default;
}

/// <summary>Position, angle and scale. 100 pixels = 1 unit, y up; z only orders what is drawn (smaller is nearer).</summary>
public sealed partial class SceneObject
{
    private Vector3 localPosition;
    private float localAngle;
    private Vector2 localScale = Vector2.One;
    private Matrix3x2 worldMatrix;
    private float worldZ;
    private bool isWorldStale = true;
    private UIRect? rect;

    /// <summary>The object's rectangle in the interface. All below a canvas have one; any other object gets one by this.</summary>
    public UIRect Box => rect ?? Add<UIRect>();

    internal UIRect? BoxOrNull => rect;

    /// <summary>For parts of the interface: the rectangle's pivot, from the parent's pivot, in canvas pixels.</summary>
    public Vector3 LocalPosition
    {
        get
        {
            rect?.Resolve();
            return localPosition;
        }
        set
        {
            if (LocalPosition == value)
                return;
            localPosition = value;
            rect?.TakePosition(new Vector2(value.X, value.Y));
            MarkMoved();
        }
    }

    /// <summary>Degrees, counter-clockwise.</summary>
    public float LocalAngle
    {
        get => localAngle;
        set
        {
            if (localAngle == value)
                return;
            localAngle = value;
            MarkMoved();
        }
    }

    /// <summary>A negative x mirrors.</summary>
    public Vector2 LocalScale
    {
        get => localScale;
        set
        {
            if (localScale == value)
                return;
            localScale = value;
            MarkMoved();
        }
    }

    public Matrix3x2 LocalMatrix
    {
        get
        {
            rect?.Resolve();
            var matrix = Matrix3x2.CreateScale(localScale);
            if (localAngle != 0)
                matrix *= Matrix3x2.CreateRotation(localAngle * MathF.PI / 180);
            matrix.M31 = localPosition.X;
            matrix.M32 = localPosition.Y;
            return matrix;
        }
    }

    public Matrix3x2 WorldMatrix
    {
        get
        {
            if (isWorldStale)
            {
                worldMatrix = Parent is null ? LocalMatrix : LocalMatrix * Parent.WorldMatrix;
                worldZ = localPosition.Z + (Parent?.WorldZ ?? 0);
                isWorldStale = false;
            }
            return worldMatrix;
        }
    }

    public float WorldZ
    {
        get
        {
            _ = WorldMatrix;
            return worldZ;
        }
    }

    public Vector3 Position
    {
        get => new(WorldMatrix.M31, WorldMatrix.M32, worldZ);
        set
        {
            if (Parent is null)
            {
                LocalPosition = value;
                return;
            }
            var inParent = Parent.ToLocal(new Vector2(value.X, value.Y));
            LocalPosition = new Vector3(inParent, value.Z - Parent.WorldZ);
        }
    }

    public Vector2 WorldScale
    {
        get
        {
            var scale = localScale;
            for (var at = Parent; at is not null; at = at.Parent)
                scale *= at.localScale;
            return scale;
        }
    }

    public float WorldAngle
    {
        get
        {
            var angle = localAngle;
            for (var at = Parent; at is not null; at = at.Parent)
                angle += at.localAngle;
            return angle;
        }
    }

    internal Place WorldPlace
    {
        get => new(Position, WorldAngle, WorldScale);
        set
        {
            var above = Parent?.WorldScale ?? Vector2.One;
            LocalScale = new Vector2(above.X == 0 ? value.Scale.X : value.Scale.X / above.X, above.Y == 0 ? value.Scale.Y : value.Scale.Y / above.Y);
            LocalAngle = value.Angle - (Parent?.WorldAngle ?? 0);
            Position = value.Position;
        }
    }

    /// <summary>A point of this object's own space, in the world.</summary>
    public Vector2 ToWorld(Vector2 local) => Vector2.Transform(local, WorldMatrix);

    /// <summary>A point of the world in this object's own space; the object's origin while it is scaled to nothing.</summary>
    public Vector2 ToLocal(Vector2 world) =>
        Matrix3x2.Invert(WorldMatrix, out var inverse) ? Vector2.Transform(world, inverse) : Vector2.Zero;

    /// <summary>This object or one above it moved: the world places below are worked out anew when asked for.</summary>
    internal void MarkMoved()
    {
        Redraw.Request(this);
        MarkStale();
    }

    private void MarkStale()
    {
        // Whoever is stale already has only stale ones below.
        if (isWorldStale)
            return;
        isWorldStale = true;
        foreach (var child in children)
            child.MarkStale();
    }

    /// <summary>The rectangle changed: its own place and all rectangles below are worked out anew when asked for.</summary>
    internal void MarkResized()
    {
        Redraw.Request(this);
        MarkRectsStale();
    }

    private void TakeRect(UIRect newRect)
    {
        rect = newRect;
        if (localPosition is not { X: 0, Y: 0 })
            newRect.TakePosition(new Vector2(localPosition.X, localPosition.Y));
        newRect.IsStale = false;
        MarkRectsStale();
    }

    internal void PlaceByRect(Vector2 position)
    {
        localPosition.X = position.X;
        localPosition.Y = position.Y;
    }

    private void MarkRectsStale()
    {
        if (rect is null)
        {
            MarkStale();
            return;
        }
        // As with places: whoever is stale already has only stale ones below.
        if (rect.IsStale)
            return;
        rect.IsStale = true;
        isWorldStale = true;
        foreach (var child in children)
            child.MarkRectsStale();
    }

    /// <summary>Children or components came, went or changed places.</summary>
    internal void MarkChanged()
    {
        Redraw.Request();
        MarkForLayout();
    }

    /// <summary>Children take or leave room.</summary>
    internal void MarkForLayout()
    {
        if (rect is not null)
            Layout.MarkForRebuild(rect);
    }
}
