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
    public static void ExtractMissingBundles(Stream stream, IReadOnlyDictionary<string, BundleWriteTarget> md5ToTarget, Action<long>? onBundle = null, CancellationToken stop = default)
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
                Take(stream, length, isWanted ? md5 : null, isWanted ? md5ToTarget[md5] : default, stop);
                bytesRead += length;
                if (isWanted)
                    onBundle?.Invoke(bytesRead);
            }
            if (missing.Count > 0)
                throw new InvalidDataException("LocalBase.bin does not contain all missing bundles.");
            foreach (var target in md5ToTarget.Values)
                File.Move(target.TempFullPath, target.FinalFullPath, overwrite: true);
            LogUtil.InformationThreadSafe($"[LocalBaseBinExtractor] Direct extract complete. completedTargetCount={md5ToTarget.Count}");
        }
        catch
        {
            foreach (var target in md5ToTarget.Values)
                TryDeleteTempFile(target.TempFullPath);
            throw;
        }
    }

    /// <param name="md5">Null: the bundle is skipped.</param>
    private static void Take(Stream stream, int length, string? md5, BundleWriteTarget target, CancellationToken stop)
    {
        using var digester = IncrementalHash.CreateHash(HashAlgorithmName.MD5);
        using var file = md5 is null ? Stream.Null : CreateFile(target.TempFullPath);
        var block = new byte[BufferSize];
        for (var left = length; left > 0;)
        {
            stop.ThrowIfCancellationRequested();
            var count = stream.Read(block, 0, Math.Min(block.Length, left));
            if (count == 0)
                throw new InvalidDataException(md5 is null ? $"Unexpected EOF while skipping {length} bytes." : $"Unexpected EOF while extracting `{target.FinalFullPath}`.");
            left -= count;
            if (md5 is null)
                continue;
            SimpleEncryptUtil.Xor(block.AsSpan(0, count));
            digester.AppendData(block, 0, count);
            file.Write(block, 0, count);
        }
        if (md5 is not null && Convert.ToHexStringLower(digester.GetHashAndReset()) != md5)
            throw new InvalidDataException($"LocalBase.bin is damaged: `{target.FinalFullPath}` would be wrong.");
    }

    private static FileStream CreateFile(string path)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        return new FileStream(path, FileMode.Create, FileAccess.Write, FileShare.None, 0);
    }

    private static void TryDeleteTempFile(string path)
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
