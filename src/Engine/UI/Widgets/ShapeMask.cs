using System.Numerics;

namespace Fablet.Engine;

/// <summary>Cuts all below to the shape of the object's own image: its sprite's, or the plain shape with its round corners.</summary>
public sealed class ShapeMask : UIPart
{
    private bool showsShape = true;

    /// <summary>False: the image only cuts and isn't drawn itself.</summary>
    [Field("showsShape")]
    public bool ShowsShape
    {
        get => showsShape;
        set => Redraw.Change(ref showsShape, value);
    }

    internal override bool LeavesWhole => false;

    internal override int Enter(Painter painter)
    {
        var image = Get<Image>();
        if (image?.Sprite is { } sprite)
            painter.PushMask(sprite, Box.Area);
        else
        {
            painter.PushClip(Box.Area);
            if (image?.Radius.Largest > 0)
                image.Radius.Clip(painter.Canvas, Box.Area.FlippedY());
        }
        return 1;
    }

    internal override bool LetsPointerIn(Vector2 local) => Box.Area.Contains(local);
}
