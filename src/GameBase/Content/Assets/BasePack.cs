using System.Text;
using Quorvel.CoreUtil;

namespace Quorvel.Assets;

/// <summary>The bundles that came with the program, one behind the other in one file: the md5 of each, its length, and itself, scrambled.</summary>
internal sealed class BasePack
{
    public const string PackPath = "ResourcesAsset/LocalBase.bin", ManifestPath = "ResourcesAsset/AssetManifest.json";

    private readonly Dictionary<string, (string File, long Offset, long Length)> places = [];

    private BasePack() { }

    /// <exception cref="IOException">The file is missing or cut off.</exception>
    public static BasePack Read(string file)
    {
        var pack = new BasePack();
        using var stream = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete, 1);
        while (ReadHeader(stream) is var (md5, length))
        {
            if (length > stream.Length - stream.Position)
                throw new EndOfStreamException("the base pack is cut off");
            pack.places[md5] = (file, stream.Position, length);
            stream.Position += length;
        }
        return pack;
    }

    /// <summary>The bundles of a content host as one pack: each lies in a file of its own.</summary>
    /// <param name="folder">Holds the regions.</param>
    public static BasePack OfHost(string folder, IEnumerable<BundleInfo> bundles)
    {
        var pack = new BasePack();
        foreach (var bundle in bundles)
            pack.places[bundle.md5] = (Path.Combine(folder, bundle.region, $"{bundle.path}_{bundle.md5}"), 0, bundle.eSize);
        return pack;
    }

    /// <summary>What stands before each bundle. Null at the end, and for a header that the end cuts off.</summary>
    /// <exception cref="InvalidDataException">These are no headers.</exception>
    public static (string Md5, int Length)? ReadHeader(Stream stream)
    {
        using var reader = new BinaryReader(stream, Encoding.UTF8, leaveOpen: true);
        try
        {
            var (md5, length) = (reader.ReadString(), reader.ReadInt32());
            return length >= 0 ? (md5, length) : throw new InvalidDataException("the base pack is damaged");
        }
        catch (EndOfStreamException)
        {
            return null;
        }
        catch (FormatException fault)
        {
            throw new InvalidDataException("the base pack is damaged", fault);
        }
    }

    public bool Contains(string md5) => places.ContainsKey(md5);

    /// <summary>Read where it lies. Null with a log line when it is damaged.</summary>
    public Bundle? Open(string md5)
    {
        var (file, offset, length) = places[md5];
        return Bundle.LoadPacked(file, offset, length, SimpleEncryptUtil.DefaultKey);
    }
}
