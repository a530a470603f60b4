/*
 * Hands a mesh with its texture and colour to the painter, and asks for a redraw of its object
 * only when a setter brings a different value.
 */
namespace Fablet.Engine;

public sealed class MeshRenderer : Renderer
{
    private Mesh? mesh;
    private Texture? texture;

    public Mesh? Mesh
    {
        get => mesh;
        set => Redraw.Change(ref mesh, value, Object);
    }

    /// <summary>Null: the material's "_MainTex", or plain colour.</summary>
    public Texture? Texture
    {
        get => texture;
        set => Redraw.Change(ref texture, value, Object);
    }

    public override Rect Bounds => mesh?.Bounds ?? default;

    internal override void Paint(Painter painter)
    {
        // DrawMesh takes no material, so the material's colour is multiplied in here.
        if (mesh is not null)
            painter.DrawMesh(mesh, texture ?? Material?.GetTexture("_MainTex"), Material is null ? Color : Color * Material.Color);
    }
}
