using System.Security.Cryptography;
using Quorvel.CoreUtil;

namespace Quorvel.Assets;

/// <summary>
/// Takes bundles out of the base pack. All appear in their places when each has been proven right, or none does; a stopped or failed
/// extraction leaves no temporary files.
/// </summary>
public static class LocalBaseBinExtractor
{
    private const int BufferSize = 65536;

    private delegate void BlockReader(Span<byte> block);

    public readonly record struct BundleWriteTarget(string FinalFullPath, string TempFullPath);

    /// <summary>The bundles that still have to be taken out: all of them at the first start, later those that have gone missing.</summary>
    public static Dictionary<string, BundleWriteTarget> FindMissingBundles(AssetManifest manifest) => manifest.Bundles
        .Where(static bundle => !PersistentFileUtil.Exists(bundle.RelativePath))
        .Select(static bundle => (bundle.md5, Path: PersistentFileUtil.GetFullPath(bundle.RelativePath))).DistinctBy(static bundle => bundle.md5)
        .ToDictionary(static bundle => bundle.md5, static bundle => new BundleWriteTarget(bundle.Path, bundle.Path + ".extracting"));

    /// <summary>Any thread.</summary>
    /// <param name="md5ToTarget">The md5 of each wanted bundle, and where it goes.</param>
    /// <param name="onBundle">Called with the bytes read so far when a bundle is out.</param>
    /// <exception cref="InvalidDataException">The pack is damaged or lacks a bundle.</exception>
    /// <exception cref="IOException">A file can't be written.</exception>
    public static void ExtractMissingBundles(
        Stream stream, IReadOnlyDictionary<string, BundleWriteTarget> md5ToTarget, Action<long>? onBundle = null, CancellationToken stop = default)
    {
        if (md5ToTarget.Count == 0)
            return;
        LogUtil.InformationThreadSafe($"[LocalBaseBinExtractor] Direct extract begin. targetCount={md5ToTarget.Count}");
        try
        {
            var missing = new HashSet<string>(md5ToTarget.Keys);
            var bytesRead = 0L;
            while (missing.Count > 0 && BasePack.ReadHeader(stream) is var (md5, length))
            {
                var isWanted = missing.Remove(md5);
                if (isWanted)
                    WriteBundleToTempFile(stream, length, md5, md5ToTarget[md5], stop);
                else
                    SkipExactly(stream, length, stop);
                bytesRead += length;
                if (isWanted)
                    onBundle?.Invoke(bytesRead);
            }
            if (missing.Count > 0)
                throw new InvalidDataException("LocalBase.bin does not contain all missing bundles.");
            foreach (var target in md5ToTarget.Values)
                MoveTempFileToFinalPath(target);
            LogUtil.InformationThreadSafe($"[LocalBaseBinExtractor] Direct extract complete. completedTargetCount={md5ToTarget.Count}");
        }
        catch (Exception fault)
        {
            if (fault is not OperationCanceledException)
                LogUtil.ErrorThreadSafe("[LocalBaseBinExtractor] Direct extract failed.");
            CleanupTempFiles(md5ToTarget.Values);
            throw;
        }
    }

    /// <exception cref="InvalidDataException">The bundle is cut off or damaged.</exception>
    public static void WriteBundleToTempFile(Stream stream, int length, string md5, BundleWriteTarget target, CancellationToken stop = default)
    {
        using var digester = IncrementalHash.CreateHash(HashAlgorithmName.MD5);
        using var file = CreateFile(target.TempFullPath);
        ReadExactly(stream, length, $"extracting `{target.FinalFullPath}`", block =>
        {
            SimpleEncryptUtil.Xor(block);
            digester.AppendData(block);
            file.Write(block);
        }, stop);
        if (Convert.ToHexStringLower(digester.GetHashAndReset()) != md5)
            throw new InvalidDataException($"LocalBase.bin is damaged: `{target.FinalFullPath}` would be wrong.");
    }

    public static void MoveTempFileToFinalPath(BundleWriteTarget target) => File.Move(target.TempFullPath, target.FinalFullPath, overwrite: true);

    public static void CleanupTempFiles(IEnumerable<BundleWriteTarget> targets)
    {
        foreach (var target in targets)
            TryDeleteTempFile(target.TempFullPath);
    }

    public static void SkipExactly(Stream stream, int count, CancellationToken stop = default) =>
        ReadExactly(stream, count, $"skipping {count} bytes", static _ => { }, stop);

    private static void ReadExactly(Stream stream, int length, string doing, BlockReader read, CancellationToken stop)
    {
        var block = new byte[BufferSize];
        for (var left = length; left > 0;)
        {
            stop.ThrowIfCancellationRequested();
            var count = stream.Read(block, 0, Math.Min(block.Length, left));
            if (count == 0)
                throw new InvalidDataException($"Unexpected EOF while {doing}.");
            left -= count;
            read(block.AsSpan(0, count));
        }
    }

    private static FileStream CreateFile(string path)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        return new FileStream(path, FileMode.Create, FileAccess.Write, FileShare.None, 0);
    }

    public static void TryDeleteTempFile(string path)
    {
        try
        {
            File.Delete(path);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            LogUtil.WarningThreadSafe($"[LocalBaseBinExtractor] Temp file cleanup failed. path={path} error={fault.Message}");
        }
    }
}
