namespace Fablet.Engine;

/// <summary>Sprites that belong together, by name.</summary>
public sealed class SpriteAtlas : EngineObject
{
    private readonly Dictionary<string, byte[]> stored;
    private readonly Dictionary<string, Sprite> sprites = [];

    internal SpriteAtlas(Dictionary<string, byte[]> stored) => this.stored = stored;

    public IReadOnlyCollection<string> Names => stored.Keys;

    /// <summary>The same sprite every time; null when there is none of that name.</summary>
    public Sprite? GetSprite(string name)
    {
        if (sprites.TryGetValue(name, out var known))
            return known;
        return stored.TryGetValue(name, out var picture) ? sprites[name] = StoredPicture.Read(picture).ToSprite(name) : null;
    }
}
