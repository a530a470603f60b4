/*
 * Reads a table of contents from a stretch of a file, then makes each asset from its bytes when
 * somebody asks for it. The two static loaders open the file only while ReadContents fills the
 * entries; later reads open it anew from the kept path, offset and key. A request by type and name
 * picks an entry, whose bytes are fetched, unscrambled and handed to Read, which builds the object
 * by kind. Views, clips, records, tables and references reach other assets through AssetSource, so
 * its finder has to be set before they are loaded.
 */
using System.IO.Hashing;
using System.Text;
using System.Text.Json;

namespace Fablet.Engine;

/// <summary>
/// A file of assets, found by type and file name in lower case. Only the table of contents stays in memory; assets are read when they are
/// asked for, and asking again answers the same object as long as somebody holds it. Main thread.
/// </summary>
public sealed class Bundle : EngineObject
{
    /// <summary>"FBL1"</summary>
    internal const uint Magic = 0x314C4246;

    private readonly string path;
    /// <summary>
    /// Entry starts count from here, not from the beginning of the file.
    /// </summary>
    private readonly long offset;
    private readonly byte key;
    /// <summary>
    /// Entries of one name stay in the order of the table of contents, which decides between
    /// several that fit a type.
    /// </summary>
    private readonly Dictionary<string, List<Entry>> entries = [];
    private bool isUnloaded;

    private Bundle(string path, long offset, byte key)
    {
        this.path = path;
        this.offset = offset;
        this.key = key;
    }

    /// <summary>Null with one log line when the file is missing, damaged or cut off.</summary>
    /// <param name="crc">CRC-32 of all that stands behind the offset; 0 is not compared.</param>
    /// <param name="offset">Where the bundle begins in the file.</param>
    public static Bundle? Load(string path, uint crc = 0, long offset = 0)
    {
        try
        {
            using var stream = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete, 1 << 16);
            if (crc != 0)
            {
                stream.Position = offset;
                var hash = new Crc32();
                hash.Append(stream);
                if (hash.GetCurrentHashAsUInt32() != crc)
                    throw new InvalidDataException("its checksum is wrong");
            }
            // Hashing leaves the stream at its end, and without a checksum it still stands at 0,
            // so the header needs the position set in both cases.
            stream.Position = offset;
            var bundle = new Bundle(path, offset, 0);
            bundle.ReadContents(stream, stream.Length - offset);
            return bundle;
        }
        catch (Exception fault) when (fault is IOException or InvalidDataException or UnauthorizedAccessException or ArgumentException or FormatException)
        {
            Log.Error($"[Bundle] {path} can't be read: {fault.Message}");
            return null;
        }
    }

    /// <summary>One of many in a file, read where it lies. Null with one log line when it is damaged.</summary>
    /// <param name="key">Every byte is scrambled with it.</param>
    public static Bundle? LoadPacked(string path, long offset, long length, byte key)
    {
        try
        {
            // A buffer size of 1 turns off FileStream's own buffering, so it doesn't read ahead
            // into what lies behind the contents.
            using var stream = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete, 1);
            stream.Position = offset;
            var bundle = new Bundle(path, offset, key);
            bundle.ReadContents(new ScrambledStream(stream, key), length);
            return bundle;
        }
        catch (Exception fault) when (fault is IOException or InvalidDataException or UnauthorizedAccessException or FormatException)
        {
            Log.Error($"[Bundle] What lies at {offset} in {path} can't be read: {fault.Message}");
            return null;
        }
    }

    public T? Load<T>(string name) where T : EngineObject => (T?)Load(typeof(T), name);

    /// <summary>
    /// Asks the table of contents alone: true doesn't promise that the asset can be read.
    /// </summary>
    public bool Contains(AssetKind kind, string name) => entries.GetValueOrDefault(name.ToLowerInvariant())?.Exists(entry => entry.Kind == kind) == true;

    /// <summary>Null when the bundle has no asset of that name and type; one that can't be read is logged.</summary>
    public EngineObject? Load(Type type, string name)
    {
        if (isUnloaded || !entries.TryGetValue(name.ToLowerInvariant(), out var sameName))
            return null;
        // The first fitting entry decides: if it can't be read, the answer is null and later ones
        // aren't tried. Wrappers and textures have no kind of their own and are made from
        // pictures. Entries of an unknown class have no type and are passed over.
        foreach (var entry in sameName)
            if (type == typeof(SpriteWrapper) && entry.Kind == AssetKind.Picture)
                return Wrap(entry);
            else if (type == typeof(Texture) && entry.Kind == AssetKind.Picture)
                return (Load(entry) as Sprite)?.Texture;
            else if (entry.Type is { } made && type.IsAssignableFrom(made))
                return Load(entry);
        // Reached only when nothing under this name fits the type itself. A Sprite asked for where
        // only a Reference lies is thus loaded from the path which that reference holds.
        return sameName.Find(static entry => entry.Kind == AssetKind.Reference) is { } elsewhere ? (Load(elsewhere) as AssetReference)?.Get(type) : null;
    }

    /// <summary>Nothing more is loaded from here; objects already taken stay as they are.</summary>
    public void Unload() => isUnloaded = true;

    private SpriteWrapper? Wrap(Entry entry)
    {
        if (entry.Wrapper?.TryGetTarget(out var known) == true)
            return known;
        if (Load(entry) is not Sprite sprite)
            return null;
        var wrapper = new SpriteWrapper(sprite) { Name = entry.Name };
        entry.Wrapper = new WeakReference<SpriteWrapper>(wrapper);
        return wrapper;
    }

    /// <summary>
    /// An object that was collected or destroyed is read again, and the new one takes its place in
    /// the entry. A failed read leaves nothing behind, so the next request tries again.
    /// </summary>
    private EngineObject? Load(Entry entry)
    {
        if (entry.Loaded?.TryGetTarget(out var known) == true && known.Alive())
            return known;
        try
        {
            var bytes = new byte[entry.Length];
            using (var file = File.OpenHandle(path, share: FileShare.Read | FileShare.Delete))
                for (var done = 0; done < bytes.Length;)
                {
                    // A read may bring fewer bytes than asked for. With offset 4096, start 300 and
                    // 60 bytes done, the next one begins at 4456. An empty entry skips the loop.
                    var count = RandomAccess.Read(file, bytes.AsSpan(done), offset + entry.Start + done);
                    if (count == 0)
                        throw new EndOfStreamException("it is cut off");
                    done += count;
                }
            ScrambledStream.Turn(bytes, key);
            var faults = new List<string>();
            // Faults collected here cost only a warning and the asset is still returned; only an
            // exception makes the result null.
            var asset = Read(entry, bytes, faults);
            if (faults.Count > 0)
                Log.Warning($"[Bundle] {string.Join('\n', faults)}");
            // A template's root has a name of its own.
            if (asset is not SceneObject)
                asset.Name = entry.Name;
            entry.Loaded = new WeakReference<EngineObject>(asset);
            return asset;
        }
        catch (Exception fault) when (fault is IOException or InvalidDataException or UnauthorizedAccessException or JsonException or FormatException
            or ArgumentException or InvalidOperationException)
        {
            Log.Error($"[Bundle] {entry.Name} in {path} can't be read: {fault.Message}");
            return null;
        }
    }

    private static EngineObject Read(Entry entry, byte[] bytes, List<string> faults)
    {
        switch (entry.Kind)
        {
            case AssetKind.Picture:
                return StoredPicture.Read(bytes).ToSprite(entry.Name);
            case AssetKind.View:
                var template = ViewReader.Read(Encoding.UTF8.GetString(bytes), entry.Name, AssetSource.ViewContext(), out var viewFaults);
                faults.AddRange(viewFaults);
                return template;
            case AssetKind.Clips:
                var clips = AnimationParser.Parse(Encoding.UTF8.GetString(bytes), entry.Name, static path => AssetSource.Load(typeof(Sprite), path) as Sprite,
                    AssetSource.ViewContext().Styles, out var clipFaults);
                faults.AddRange(clipFaults);
                return clips;
            case AssetKind.Record:
                using (var json = JsonDocument.Parse(bytes))
                {
                    // The type can't be null here: records and tables are chosen only by a match
                    // on it.
                    var record = FieldPlan.Of(entry.Type!).New<EngineObject>();
                    RecordReader.Fill(record, json.RootElement, entry.Name, AssetSource.Load, faults);
                    return record;
                }
            case AssetKind.Table:
                return TableData.Read(bytes).Fill(entry.Type!, entry.Name, AssetSource.Load, faults);
            case AssetKind.Atlas:
                return SpriteAtlas.Read(bytes);
            case AssetKind.Reference:
                return new AssetReference(Encoding.UTF8.GetString(bytes));
            // Only Text gets here, since a kind without a type is never chosen for loading.
            default:
                return new TextAsset(bytes);
        }
    }

    /// <summary>
    /// The order of the reads is the file format. Disposing the reader closes the stream as well,
    /// so callers can't read on from it.
    /// </summary>
    private void ReadContents(Stream stream, long wholeLength)
    {
        using var reader = new BinaryReader(stream);
        if (reader.ReadUInt32() != Magic)
            throw new InvalidDataException("it is no bundle");
        var length = reader.ReadInt32();
        Name = reader.ReadString();
        var count = reader.ReadInt32();
        // For a whole file this is all that follows the offset: a bundle of 1000 bytes at offset
        // 200 needs a file of exactly 1200.
        if (length != wholeLength)
            throw new InvalidDataException("it is cut off");
        for (var i = 0; i < count; i++)
        {
            var entry = new Entry((AssetKind)reader.ReadByte(), reader.ReadString(), reader.ReadString(), reader.ReadInt32(), reader.ReadInt32());
            // Subtracting avoids an overflow: a start and a length of 2,000,000,000 each would add
            // up to a negative int and pass. The two tests for negative numbers must come first.
            if (entry.Start < 0 || entry.Length < 0 || entry.Start > length - entry.Length)
                throw new InvalidDataException($"{entry.Name} lies outside of it");
            var key = entry.Name.ToLowerInvariant();
            if (!entries.TryGetValue(key, out var sameName))
                entries.Add(key, sameName = []);
            sameName.Add(entry);
        }
    }

    private sealed record Entry(AssetKind Kind, string Name, string ClassName, int Start, int Length)
    {
        private Type? type;

        /// <summary>
        /// Held weakly, so the bundle itself keeps no asset in memory.
        /// </summary>
        public WeakReference<EngineObject>? Loaded;
        public WeakReference<SpriteWrapper>? Wrapper;

        /// <summary>
        /// Looked up at first use and then kept; a null result is looked up again each time.
        /// </summary>
        public Type? Type => type ??= Kind.TypeOf(ClassName);
    }
}
