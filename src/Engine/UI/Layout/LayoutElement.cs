namespace Fablet.Engine;

/// <summary>Wishes that go before those of the object's content. Below 0: none.</summary>
public sealed class LayoutElement : UIPart, ILayoutSource
{
    private bool ignoreLayout;
    private float minWidth = -1, minHeight = -1, preferredWidth = -1, preferredHeight = -1, flexibleWidth = -1, flexibleHeight = -1;

    /// <summary>The group above leaves the object where it is and counts no place for it.</summary>
    [Field("ignoreLayout")]
    public bool IgnoreLayout
    {
        get => ignoreLayout;
        set
        {
            ignoreLayout = value;
            Mark();
        }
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

    protected internal override void OnEnable() => Mark();

    protected internal override void OnDisable() => Mark();

    private void Change(ref float field, float value)
    {
        if (field == value)
            return;
        field = value;
        Mark();
    }

    private void Mark()
    {
        if (Object is not null)
            Layout.MarkForRebuild(Box);
    }
}
