namespace Fablet.Engine;

/// <summary>Base of parts that sizes and places depend on: whatever changes in them has their rectangle laid out anew.</summary>
public abstract class LayoutPart : UIPart
{
    protected internal override void OnEnable() => Mark();

    protected internal override void OnDisable() => Mark();

    protected void Change<T>(ref T field, T value) where T : struct
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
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
