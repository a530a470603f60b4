namespace Fablet.Engine;

/// <summary>Sprites that belong together, by name.</summary>
public sealed class SpriteAtlas : EngineObject
{
    private readonly Dictionary<string, StoredPicture> stored;
    private readonly Dictionary<string, Sprite> sprites = [];

    private SpriteAtlas(Dictionary<string, StoredPicture> stored) => this.stored = stored;

    public IReadOnlyCollection<string> Names => stored.Keys;

    /// <param name="pictures">Each as <see cref="StoredPicture"/> writes it.</param>
    public static byte[] Pack(IEnumerable<(string Name, byte[] Picture)> pictures)
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        foreach (var (name, picture) in pictures)
        {
            writer.Write(name);
            writer.Write(picture.Length);
            writer.Write(picture);
        }
        return stream.ToArray();
    }

    internal static SpriteAtlas Read(byte[] bytes)
    {
        using var reader = new BinaryReader(new MemoryStream(bytes));
        var pictures = new Dictionary<string, StoredPicture>();
        while (reader.BaseStream.Position < bytes.Length)
            // Room is made for as many as the file claims: never more than it has itself.
            pictures[reader.ReadString()] = StoredPicture.Read(reader.ReadBytes(Math.Min(reader.ReadInt32(), bytes.Length)));
        return new SpriteAtlas(pictures);
    }

    /// <summary>The same sprite every time; null when there is none of that name.</summary>
    public Sprite? GetSprite(string name)
    {
        if (sprites.TryGetValue(name, out var known))
            return known;
        return stored.TryGetValue(name, out var picture) ? sprites[name] = picture.ToSprite(name) : null;
    }
}
