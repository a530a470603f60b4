using System.Numerics;

namespace Fablet.Engine;

/// <summary>How something is drawn. Shared: all that use it follow its colour and values at once.</summary>
public sealed class Material : EngineObject
{
    private readonly Dictionary<string, Vector4> values = [];
    private readonly Dictionary<string, Texture?> textures = [];
    private Color color = Color.White;

    public Material(Shader? shader = null) => Shader = shader;

    /// <summary>Null: the plain picture times the colour.</summary>
    public Shader? Shader { get; }

    public Color Color
    {
        get => color;
        set => Redraw.Change(ref color, value);
    }

    public float Alpha
    {
        get => color.A;
        set => Color = color.WithAlpha(value);
    }

    public float GetFloat(string name) => GetVector(name).X;

    public void SetFloat(string name, float value) => SetVector(name, new Vector4(value, 0, 0, 0));

    public Vector4 GetVector(string name) => values.GetValueOrDefault(name);

    public void SetVector(string name, Vector4 value)
    {
        if (values.TryGetValue(name, out var old) && old == value)
            return;
        values[name] = value;
        Changed();
    }

    public Texture? GetTexture(string name) => textures.GetValueOrDefault(name);

    public void SetTexture(string name, Texture? texture)
    {
        if (textures.GetValueOrDefault(name) == texture)
            return;
        textures[name] = texture;
        Changed();
    }

    /// <summary>Shifts the picture of sprites, in whole pictures; what leaves on one side comes in on the other.</summary>
    public Vector2 TextureOffset
    {
        get => new(GetVector("_MainTexOffset").X, GetVector("_MainTexOffset").Y);
        set => SetVector("_MainTexOffset", new Vector4(value, 0, 0));
    }

    /// <summary>For an owner that wants values of its own.</summary>
    public Material Copy()
    {
        var copy = new Material(Shader) { Name = Name, color = color };
        foreach (var (name, value) in values)
            copy.values[name] = value;
        foreach (var (name, texture) in textures)
            copy.textures[name] = texture;
        return copy;
    }

    private static void Changed() => Redraw.Request();
}
