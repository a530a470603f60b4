using System.IO.Hashing;

namespace Fablet.Engine;

/// <param name="ClassName">For records and tables: the class that they fill.</param>
public readonly record struct BundleItem(AssetKind Kind, string Name, string ClassName, byte[] Bytes);

/// <summary>Writes what <see cref="Bundle"/> reads. The same items give the same bytes.</summary>
public static class BundleWriter
{
    /// <param name="name">Stands in the file, so that no two bundles are ever the same.</param>
    /// <exception cref="ArgumentException">Two items have the same type and, but for capitals, the same name.</exception>
    public static byte[] Write(string name, IReadOnlyList<BundleItem> items, out uint crc)
    {
        if (items.GroupBy(static item => (item.Kind, item.ClassName, item.Name.ToLowerInvariant())).FirstOrDefault(static group => group.Count() > 1) is { } twice)
            throw new ArgumentException($"Two assets are called \"{twice.First().Name}\".");

        var contents = Contents(name, items, 0).Length;
        var bytes = new MemoryStream(contents + items.Sum(static item => item.Bytes.Length));
        bytes.Write(Contents(name, items, contents));
        foreach (var item in items)
            bytes.Write(item.Bytes);
        crc = Crc32.HashToUInt32(bytes.GetBuffer().AsSpan(0, (int)bytes.Length));
        return bytes.ToArray();
    }

    private static byte[] Contents(string name, IReadOnlyList<BundleItem> items, int length)
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(Bundle.Magic);
        writer.Write(checked((int)(length + items.Sum(static item => (long)item.Bytes.Length))));
        writer.Write(name);
        writer.Write(items.Count);
        var start = length;
        foreach (var item in items)
        {
            writer.Write((byte)item.Kind);
            writer.Write(item.Name);
            writer.Write(item.ClassName);
            writer.Write(start);
            writer.Write(item.Bytes.Length);
            start += item.Bytes.Length;
        }
        return stream.ToArray();
    }
}
