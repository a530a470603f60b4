namespace Fablet.Engine;

/// <summary>Several wrapped sprites as one asset.</summary>
public sealed class SpriteWrapperManifest(SpriteWrapper[] wrappers) : EngineObject
{
    public SpriteWrapper[] wrappers { get; } = wrappers;
}
