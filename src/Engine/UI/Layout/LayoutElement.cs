namespace Fablet.Engine;

/// <summary>Wishes that go before those of the object's content. Below 0: none.</summary>
public sealed class LayoutElement : LayoutPart, ILayoutSource
{
    private bool ignoreLayout;
    private float minWidth = -1, minHeight = -1, preferredWidth = -1, preferredHeight = -1, flexibleWidth = -1, flexibleHeight = -1;

    /// <summary>The group above leaves the object where it is and counts no place for it.</summary>
    [Field("ignoreLayout")]
    public bool IgnoreLayout
    {
        get => ignoreLayout;
        set => Change(ref ignoreLayout, value);
    }

    [Field("minWidth")]
    public float MinWidth
    {
        get => minWidth;
        set => Change(ref minWidth, value);
    }

    [Field("minHeight")]
    public float MinHeight
    {
        get => minHeight;
        set => Change(ref minHeight, value);
    }

    [Field("preferredWidth")]
    public float PreferredWidth
    {
        get => preferredWidth;
        set => Change(ref preferredWidth, value);
    }

    [Field("preferredHeight")]
    public float PreferredHeight
    {
        get => preferredHeight;
        set => Change(ref preferredHeight, value);
    }

    /// <summary>Its share of what is left over, against the shares of the others.</summary>
    [Field("flexibleWidth")]
    public float FlexibleWidth
    {
        get => flexibleWidth;
        set => Change(ref flexibleWidth, value);
    }

    [Field("flexibleHeight")]
    public float FlexibleHeight
    {
        get => flexibleHeight;
        set => Change(ref flexibleHeight, value);
    }

    public int LayoutPriority => 1;

    public LengthWish Measure(int axis) => axis == 0
        ? new LengthWish(minWidth, preferredWidth, flexibleWidth)
        : new LengthWish(minHeight, preferredHeight, flexibleHeight);
}
