namespace Fablet.Engine;

/// <summary>Everything below this object is drawn together: nothing from outside comes between its parts.</summary>
public sealed class SortingGroup : Component
{
    private int order;

    /// <summary>Grows whenever a group comes or goes, so that renderers look for theirs again.</summary>
    internal static int Version { get; private set; }

    /// <summary>Before z: the higher one is on top.</summary>
    [Field("order")]
    public int Order
    {
        get => order;
        set
        {
            order = value;
            Redraw.Request();
        }
    }

    protected internal override void OnEnable() => Regroup();

    protected internal override void OnDisable() => Regroup();

    private static void Regroup()
    {
        Version++;
        Redraw.Request();
    }
}
