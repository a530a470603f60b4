using System.Numerics;

/// <summary>Lets the picture of a sprite run through its frame without end.</summary>
public sealed class SpriteUVMove : Component
{
    /// <summary>Whole pictures a second.</summary>
    [Field] private Vector2 uvSpeed;

    private Material? material;

    protected override void OnEnable()
    {
        if (Get<Renderer>() is { } renderer)
            renderer.Material = material = renderer.Material?.Copy() ?? new Material();
    }

    protected override void OnUpdate()
    {
        if (material is null)
            return;
        var offset = material.TextureOffset + uvSpeed * Time.Delta;
        material.TextureOffset = new Vector2(offset.X - MathF.Floor(offset.X), offset.Y - MathF.Floor(offset.Y));
    }

    protected override void OnDisable() => material = null;
}
