namespace Fablet.Engine;

/// <summary>Stands in a bundle for an asset that lies elsewhere: two paths, one picture.</summary>
public sealed class AssetReference(string path) : EngineObject
{
    private EngineObject? asset;

    public string Path { get; } = path;

    /// <summary>Null when the other asset is missing.</summary>
    public EngineObject? Asset => Get(typeof(EngineObject));

    public EngineObject? Get(Type type) => asset.Alive() && type.IsInstanceOfType(asset) ? asset : asset = AssetSource.Load(type, Path);
}
