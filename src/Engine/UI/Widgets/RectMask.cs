using System.Numerics;

namespace Fablet.Engine;

/// <summary>Shows its object and all below only inside the rectangle; taps outside don't reach them.</summary>
public sealed class RectMask : UIPart
{
    private Corners radius;

    [Field("radius")]
    public Corners Radius
    {
        get => radius;
        set => Redraw.Change(ref radius, value);
    }

    internal override bool LeavesWhole => false;

    internal override int Enter(Painter painter)
    {
        painter.PushClip(Box.Area);
        if (radius.Largest > 0)
            radius.Clip(painter.Canvas, Box.Area.FlippedY());
        return 1;
    }

    internal override bool LetsPointerIn(Vector2 local) => Box.Area.Contains(local);
}
