namespace Fablet.Engine;

/// <summary>
/// Sprites that belong together, by name. Where views, records and clips want a sprite, they can name one of an atlas by the atlas's tag:
/// "UI#UserIcon/default". The atlas is asked for only then.
/// </summary>
public sealed class SpriteAtlas : EngineObject
{
    private readonly Dictionary<string, StoredPicture> stored;
    private readonly Dictionary<string, Sprite> sprites = [];

    static SpriteAtlas() => GameLoop.OnReset(static () => (Requested, Registered) = (null, null));

    private SpriteAtlas(Dictionary<string, StoredPicture> stored) => this.stored = stored;

    /// <summary>Somebody needs the atlas of a tag. The program calls back at once, with null when there is none.</summary>
    public static event Action<string, Action<SpriteAtlas?>>? Requested;

    /// <summary>A requested atlas has come.</summary>
    public static event Action<SpriteAtlas>? Registered;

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

    /// <summary>Takes "UI#UserIcon/default" apart. False for an asset's path.</summary>
    public static bool IsTagged(string name, out string tag, out string sprite)
    {
        (tag, sprite) = ("", name);
        if (!name.Contains('#') || name.LastIndexOf('/') is not (> 0 and var end))
            return false;
        (tag, sprite) = (name[..end], name[(end + 1)..]);
        return true;
    }

    internal static Sprite? Find(string tag, string sprite)
    {
        SpriteAtlas? atlas = null;
        Requested?.Invoke(tag, answer => atlas = answer);
        if (atlas is not null)
            Registered?.Invoke(atlas);
        return atlas?.GetSprite(sprite);
    }

    /// <param name="bytes">As <see cref="Pack"/> made them.</param>
    public static SpriteAtlas Read(byte[] bytes)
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
