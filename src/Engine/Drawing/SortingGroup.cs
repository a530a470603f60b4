namespace Fablet.Engine;

/// <summary>Everything below this object is drawn together: nothing from outside comes between its parts.</summary>
public sealed class SortingGroup : Component
{
    private int order;
    private float alpha = 1;

    /// <summary>Grows whenever a group comes or goes, so that renderers look for theirs again.</summary>
    internal static int Version { get; private set; }

    /// <summary>Before z: the higher one is on top.</summary>
    [Field("order")]
    public int Order
    {
        get => order;
        set => Redraw.Change(ref order, value, Object);
    }

    /// <summary>How strongly the whole shows, as one picture: where parts overlap, the lower ones don't shine through.</summary>
    [Field("alpha")]
    public float Alpha
    {
        get => alpha;
        set => Redraw.Change(ref alpha, Math.Clamp(value, 0, 1), Object);
    }

    protected internal override void OnEnable() => Regroup();

    protected internal override void OnDisable() => Regroup();

    private void Regroup()
    {
        Version++;
        Redraw.Request(Object);
    }
}
