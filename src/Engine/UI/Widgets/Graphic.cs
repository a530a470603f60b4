using System.Numerics;

namespace Fablet.Engine;

/// <summary>Something visible that fills its rectangle. Alpha is apart from the colour: setting one leaves the other.</summary>
public abstract class Graphic : UIPart
{
    private Color color = Color.White;
    private float alpha = 1;
    private Material? material;
    private (Vector2 Center, float Radius) hole;

    [Field("color")]
    public Color Color
    {
        get => color;
        set => Change(ref color, value);
    }

    [Field("alpha")]
    public float Alpha
    {
        get => alpha;
        set => Change(ref alpha, value);
    }

    /// <summary>Shared with all that use it: take a <see cref="Material.Copy"/> for values of one's own. Null: drawn plainly.</summary>
    [Field("material")]
    public Material? Material
    {
        get => material;
        set
        {
            material = value;
            Redraw.Request();
        }
    }

    /// <summary>A round part that isn't drawn, in the object's own space. It takes the pointer like the rest.</summary>
    public (Vector2 Center, float Radius) Hole
    {
        get => hole;
        set => Change(ref hole, value);
    }

    /// <summary>Stops the pointer, also when it is invisible or nothing listens. False: taps go through.</summary>
    [Field("takesPointer")]
    public bool TakesPointer { get; set; } = true;

    /// <summary>Colour with alpha: what is drawn.</summary>
    protected Color Tint => color.WithAlpha(color.A * alpha);

    /// <summary>All that it may paint, in the object's own space: shadows reach beyond the rectangle.</summary>
    internal virtual Rect Extent => Box.Area;

    /// <summary>Where it stood in the last picture, in pixels of the screen.</summary>
    internal Rect Painted { get; set; }

    /// <summary>Fills its rectangle so that nothing shines through.</summary>
    internal virtual bool IsOpaque => false;

    /// <summary>How many coats of paint lie on each other.</summary>
    internal virtual int Layers => 1;

    /// <summary>Whether the pointer meets the graphic at a point of the object's own space.</summary>
    protected internal virtual bool Contains(Vector2 local) => Box.Area.Contains(local);

    internal override bool StopsPointerAt(Vector2 local) => TakesPointer && Contains(local);

    protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (Object is not null)
            Redraw.Request(Object);
    }
}
