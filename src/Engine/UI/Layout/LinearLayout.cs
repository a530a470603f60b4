namespace Fablet.Engine;

/// <summary>Children side by side, from left to right.</summary>
public sealed class HorizontalLayout : LinearLayout
{
    protected override int MainAxis => 0;
}

/// <summary>Children one below the other, from the top.</summary>
public sealed class VerticalLayout : LinearLayout
{
    protected override int MainAxis => 1;
}

public abstract class LinearLayout : LayoutGroup
{
    private float spacing;
    private bool controlWidth = true, controlHeight = true, expandWidth, expandHeight;

    [Field("spacing")]
    public float Spacing
    {
        get => spacing;
        set => Change(ref spacing, value);
    }

    /// <summary>Children get the width they ask for. Those that ask for none, such as plain pictures, keep their own.</summary>
    [Field("controlWidth")]
    public bool ControlWidth
    {
        get => controlWidth;
        set => Change(ref controlWidth, value);
    }

    [Field("controlHeight")]
    public bool ControlHeight
    {
        get => controlHeight;
        set => Change(ref controlHeight, value);
    }

    /// <summary>Children share the whole width: by growing if it is controlled, else by standing apart.</summary>
    [Field("expandWidth")]
    public bool ExpandWidth
    {
        get => expandWidth;
        set => Change(ref expandWidth, value);
    }

    [Field("expandHeight")]
    public bool ExpandHeight
    {
        get => expandHeight;
        set => Change(ref expandHeight, value);
    }

    protected abstract int MainAxis { get; }

    public override LengthWish Measure(int axis)
    {
        float min = 0, preferred = 0, flexible = 0;
        var members = CollectMembers();
        foreach (var member in members)
        {
            var wish = WishOf(member, axis);
            if (axis == MainAxis)
            {
                min += wish.Min;
                preferred += wish.Preferred;
                flexible += wish.Flexible;
            }
            else
            {
                min = Math.Max(min, wish.Min);
                preferred = Math.Max(preferred, wish.Preferred);
                flexible = Math.Max(flexible, wish.Flexible);
            }
        }
        var frame = PaddingOf(axis) + (axis == MainAxis ? spacing * Math.Max(0, members.Count - 1) : 0);
        return new LengthWish(min + frame, preferred + frame, flexible);
    }

    public override void Arrange(int axis)
    {
        if (axis == MainAxis)
            ArrangeInRow(axis);
        else
            ArrangeAcross(axis);
    }

    private void ArrangeAcross(int axis)
    {
        var room = Box.Size[axis] - PaddingOf(axis);
        foreach (var member in CollectMembers())
        {
            var wish = WishOf(member, axis);
            var length = Math.Max(wish.Min, wish.Flexible > 0 ? room : Math.Min(room, wish.Preferred));
            Place(member, axis, StartOf(axis, length), length);
        }
    }

    private void ArrangeInRow(int axis)
    {
        var total = Measure(axis);
        var members = CollectMembers();
        var length = Box.Size[axis];
        var at = StartOf(axis, total.Preferred - PaddingOf(axis));
        var growth = 0f;
        if (length <= total.Preferred)
            at = StartOf(axis, length - PaddingOf(axis));
        else if (total.Flexible > 0)
        {
            at = StartOf(axis, length - PaddingOf(axis));
            growth = (length - total.Preferred) / total.Flexible;
        }
        // Too little room: all shrink towards their least length in the same measure.
        var squeeze = total.Preferred > total.Min ? Math.Clamp((length - total.Min) / (total.Preferred - total.Min), 0, 1) : 1;
        foreach (var member in members)
        {
            var wish = WishOf(member, axis);
            var share = float.Lerp(wish.Min, wish.Preferred, squeeze) + wish.Flexible * growth;
            Place(member, axis, at, share);
            at += share + spacing;
        }
    }

    private void Place(UIRect member, int axis, float start, float length)
    {
        if (IsControlled(member, axis))
        {
            member.PlaceByLayout(axis, start, length);
            return;
        }
        var own = member.Size[axis];
        member.PlaceByLayout(axis, start + (length - own) * ShareOf(axis), own);
    }

    private bool IsControlled(UIRect member, int axis) =>
        (axis == 0 ? controlWidth : controlHeight) && (Expands(axis) || Layout.WishOf(member, axis) is { Preferred: >= 0 } or { Flexible: > 0 });

    private bool Expands(int axis) => axis == 0 ? expandWidth : expandHeight;

    private LengthWish WishOf(UIRect member, int axis)
    {
        var isSizedHere = axis == 0 ? controlWidth : controlHeight;
        var (min, preferred, flexible) = isSizedHere ? Layout.WishOf(member, axis) : LengthWish.None;
        if (Expands(axis))
            flexible = Math.Max(1, flexible);
        if (preferred < 0)
            min = preferred = isSizedHere && flexible > 0 ? 0 : Layout.OwnLength(member, axis);
        return new LengthWish(Math.Max(0, min), preferred, Math.Max(0, flexible));
    }
}
