namespace Fablet.Engine;

/// <summary>Base of graphics that are made of triangles. The mesh is made anew after the rectangle changed or <see cref="MarkMeshChanged"/>.</summary>
public abstract class MeshGraphic : Graphic
{
    private Mesh? mesh;
    private Rect builtFor;
    private Texture? texture;

    [Field("texture")]
    public Texture? Texture
    {
        get => texture;
        set => Change(ref texture, value);
    }

    public void MarkMeshChanged()
    {
        mesh = null;
        Redraw.Request();
    }

    /// <param name="area">The rectangle, with the pivot as origin.</param>
    protected abstract Mesh Build(Rect area);

    internal override void Paint(Painter painter)
    {
        var area = Box.Area;
        if (mesh is null || builtFor != area)
            (mesh, builtFor) = (Build(area), area);
        painter.DrawMesh(mesh, texture, Tint);
    }
}
