using System.Numerics;

namespace Fablet.Engine;

/// <summary>Where something stands in a larger rectangle.</summary>
public enum Alignment
{
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
}

/// <summary>Places the active children of its object. Destroyed and inactive ones and those that ignore the layout take no room.</summary>
public abstract class LayoutGroup : LayoutPart, ILayoutSource, ILayoutController
{
    private readonly List<UIRect> members = [];
    private Vector4 padding;
    private Alignment align;

    /// <summary>Left, top, right, bottom.</summary>
    [Field("padding")]
    public Vector4 Padding
    {
        get => padding;
        set => Change(ref padding, value);
    }

    [Field("align")]
    public Alignment Align
    {
        get => align;
        set => Change(ref align, value);
    }

    public abstract LengthWish Measure(int axis);

    public abstract void Arrange(int axis);

    /// <summary>What both sides of the padding take.</summary>
    protected float PaddingOf(int axis) => axis == 0 ? padding.X + padding.Z : padding.Y + padding.W;

    /// <summary>Where content of this length begins, from the left or the top.</summary>
    protected float StartOf(int axis, float contentLength)
    {
        var spare = Box.Size[axis] - contentLength - PaddingOf(axis);
        return (axis == 0 ? padding.X : padding.Y) + spare * ShareOf(axis);
    }

    /// <summary>0 at the left or top, 1 at the other end.</summary>
    protected float ShareOf(int axis) => (axis == 0 ? (int)align % 3 : (int)align / 3) / 2f;

    /// <summary>Good until the next call.</summary>
    protected List<UIRect> CollectMembers()
    {
        members.Clear();
        foreach (var child in Object.ChildList)
            if (child is { ActiveSelf: true, BoxOrNull: { } rect } && child.Get<LayoutElement>() is not { IgnoreLayout: true, Enabled: true })
                members.Add(rect);
        return members;
    }
}
