namespace Fablet.Engine;

/// <summary>
/// Something that cameras see. Drawn in this order: by <see cref="SortingGroup"/>, then by <see cref="Order"/>, then from far (large z) to near,
/// then as the objects stand in the scene.
/// </summary>
public abstract class Renderer : Component
{
    private static readonly List<Renderer> Active = [];
    private SortingGroup? group;
    private int groupVersion = -1;
    private int paintedInPass;
    private Color color = Color.White;
    private int order;
    private Material? material;

    [Field("color")]
    public Color Color
    {
        get => color;
        set => Redraw.Change(ref color, value, Object);
    }

    public float Alpha
    {
        get => color.A;
        set => Color = color.WithAlpha(value);
    }

    [Field("order")]
    public int Order
    {
        get => order;
        set => Redraw.Change(ref order, value, Object);
    }

    /// <summary>Often shared, so that a whole figure fades by one value.</summary>
    [Field("material")]
    public Material? Material
    {
        get => material;
        set => Redraw.Change(ref material, value, Object);
    }

    /// <summary>The nearest group above, as of the last sorting.</summary>
    internal SortingGroup? Group => group;

    /// <summary>Where the screen's cameras showed it in the last picture, in pixels.</summary>
    internal Rect Painted { get; set; }

    /// <summary>In the object's own units.</summary>
    public abstract Rect Bounds { get; }

    /// <summary>Several cameras may show it in one picture.</summary>
    internal void NotePainted(in Rect area, int pass)
    {
        Painted = paintedInPass == pass ? Painted.Union(area) : area;
        paintedInPass = pass;
    }

    /// <summary>The painter stands in the object's own space.</summary>
    internal abstract void Paint(Painter painter);

    protected internal override void OnEnable()
    {
        Active.Add(this);
        groupVersion = -1;
        Redraw.Request(Object);
    }

    protected internal override void OnDisable()
    {
        Active.Remove(this);
        Redraw.Request(Object);
    }

    protected internal override void OnParentChanged() => groupVersion = -1;

    /// <summary>All live ones from back to front. The list stays sorted between frames, so this is one walk as long as nothing changes places.</summary>
    internal static List<Renderer> InOrder()
    {
        foreach (var renderer in Active)
            renderer.FindGroup();
        for (var i = 1; i < Active.Count; i++)
        {
            var renderer = Active[i];
            var at = i;
            for (; at > 0 && Compare(Active[at - 1], renderer) > 0; at--)
                Active[at] = Active[at - 1];
            Active[at] = renderer;
        }
        return Active;
    }

    private void FindGroup()
    {
        if (groupVersion == SortingGroup.Version)
            return;
        groupVersion = SortingGroup.Version;
        group = null;
        for (var at = Object; at is not null && group is null; at = at.Parent)
            if (at.Get<SortingGroup>() is { ActiveAndEnabled: true } found)
                group = found;
    }

    private static int Compare(Renderer a, Renderer b)
    {
        if (a.group != b.group)
        {
            var (placeA, placeB) = (a.group?.Object ?? a.Object, b.group?.Object ?? b.Object);
            return CompareKeys(a.group?.Order ?? a.order, b.group?.Order ?? b.order, placeA, placeB);
        }
        return CompareKeys(a.order, b.order, a.Object, b.Object);
    }

    private static int CompareKeys(int orderA, int orderB, SceneObject a, SceneObject b)
    {
        if (orderA != orderB)
            return orderA.CompareTo(orderB);
        var byDistance = b.WorldZ.CompareTo(a.WorldZ);
        return byDistance != 0 ? byDistance : CompareInScene(a, b);
    }

    private static int CompareInScene(SceneObject a, SceneObject b)
    {
        if (a == b)
            return 0;
        var (depthA, depthB) = (Depth(a), Depth(b));
        var (atA, atB) = (a, b);
        for (var i = depthB; i < depthA; i++)
            atA = atA.Parent!;
        for (var i = depthA; i < depthB; i++)
            atB = atB.Parent!;
        if (atA == atB)
            return depthA.CompareTo(depthB);
        while (atA.Parent != atB.Parent)
            (atA, atB) = (atA.Parent!, atB.Parent!);
        var siblings = atA.Parent?.Children ?? Scenes.AllRoots();
        for (var i = 0; i < siblings.Count; i++)
            if (siblings[i] == atA)
                return -1;
            else if (siblings[i] == atB)
                return 1;
        return 0;
    }

    private static int Depth(SceneObject at)
    {
        var depth = 0;
        for (; at.Parent is not null; at = at.Parent)
            depth++;
        return depth;
    }
}
