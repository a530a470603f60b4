namespace Fablet.Engine;

/// <summary>One sprite as an asset of its own kind, for those who collect assets rather than pictures.</summary>
public sealed class SpriteWrapper(Sprite sprite) : EngineObject
{
    public Sprite Sprite { get; } = sprite;
}
