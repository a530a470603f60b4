using System.Globalization;
using System.Security.Cryptography;

namespace Quorvel.FeedbackSystem;

/// <summary>
/// A log file on its way to the makers: locked for the server's key and wrapped in a picture of one pixel. The file goes with <see cref="Dispose"/>;
/// what a killed program left behind goes a day later. Any thread.
/// </summary>
public sealed class FeedbackLogPngPackage : IDisposable
{
    /// <summary>How the keys of a package are locked. The second is for systems that can't do the first.</summary>
    public const byte KeyWrapRsaOaepSha256 = 1, KeyWrapRsaOaepSha1 = 2;

    public const int MaximumPackageBytes = 8 << 20;

    internal const int CopyBufferSize = 65536;

    private const string TemporaryFilePrefix = "feedback-log-", TemporaryFileSuffix = ".png", TemporaryFolder = "FeedbackUploadTemp";

    private readonly Lock gate = new();
    private bool deleted;

    private FeedbackLogPngPackage(string filePath, DateTime snapshotUtc, string keyId, long length, byte keyWrap) =>
        (FilePath, SnapshotUtc, KeyId, Length, KeyWrapAlgorithmId) = (filePath, snapshotUtc, keyId, length, keyWrap);

    /// <summary>Goes into the seal before everything else, so that no other message can pass for a package.</summary>
    public static ReadOnlySpan<byte> HmacDomain => "Fablet feedback log, version one\0"u8;

    public string FilePath { get; }

    public DateTime SnapshotUtc { get; }

    /// <summary>Tells the server which of its keys opens it.</summary>
    public string KeyId { get; }

    public long Length { get; }

    public int IncludedLogCount => 1;

    public byte KeyWrapAlgorithmId { get; }

    /// <summary>One for each log file of today and yesterday, the newest first. All or none.</summary>
    /// <param name="maxCount">0 or less: no limit.</param>
    public static bool TryCreateAll(string? feedbackLogPublicKey, int maxCount, out FeedbackLogPngPackage[]? packages, out string? error) =>
        TryCreateAll(feedbackLogPublicKey, null, maxCount, out packages, out error);

    /// <param name="temporaryDirectory">Null: a folder beside the logs.</param>
    /// <param name="maxCount">0 or less: no limit.</param>
    public static bool TryCreateAll(string? feedbackLogPublicKey, string? temporaryDirectory, int maxCount, out FeedbackLogPngPackage[]? packages, out string? error)
    {
        var made = new List<FeedbackLogPngPackage>();
        try
        {
            var logs = LogUtil.CaptureRecentUtcLogFileSnapshots(out var now).Where(static log => log.Length > 0);
            foreach (var log in maxCount >= 1 ? logs.Take(maxCount) : logs)
                made.Add(Create(log, feedbackLogPublicKey, temporaryDirectory, now));
            (packages, error) = ([.. made], null);
            return true;
        }
        catch (Exception fault)
        {
            made.ForEach(static package => package.Dispose());
            (packages, error) = (null, fault is KeyException ? fault.Message : $"{fault.GetType().Name}: {fault.Message}");
            return false;
        }
    }

    /// <summary>Whether the file is a whole package. Needs no key and unlocks nothing.</summary>
    public static bool TryValidateStructure(string filePath, out FeedbackLogPngStructure? structure, out string? error)
    {
        try
        {
            using var file = new FileStream(filePath, FileMode.Open, FileAccess.Read, FileShare.ReadWrite, CopyBufferSize, FileOptions.SequentialScan);
            (structure, error) = (FeedbackLogPngStructure.ValidateStructure(file), null);
            return true;
        }
        catch (Exception fault)
        {
            (structure, error) = (null, $"{fault.GetType().Name}: {fault.Message}");
            return false;
        }
    }

    public void Dispose() => TryDelete();

    /// <summary>False: the file is still there; a later call tries again.</summary>
    public bool TryDelete()
    {
        lock (gate)
            try
            {
                if (!deleted)
                    File.Delete(FilePath);
                return deleted = true;
            }
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
            {
                return false;
            }
    }

    private static FeedbackLogPngPackage Create(LogFileSnapshot log, string? publicKey, string? folder, DateTime now)
    {
        var (key, keyId) = ReadKey(publicKey);
        using var rsa = key;
        var path = Path.Combine(Tidied(folder ?? Path.Combine(Path.GetDirectoryName(log.FilePath)!, TemporaryFolder), now),
            TemporaryFilePrefix + now.ToString("yyyyMMdd'T'HHmmssfff'Z'", CultureInfo.InvariantCulture) + "-" + Guid.NewGuid().ToString("N") + TemporaryFileSuffix);
        try
        {
            // Of a day on which much was logged only the newest part fits.
            for (var length = log.Length; ; length /= 2)
                try
                {
                    byte keyWrap;
                    using (var file = new FileStream(path, FileMode.Create, FileAccess.Write, FileShare.Read, CopyBufferSize, FileOptions.SequentialScan))
                        keyWrap = FeedbackLogPngWriter.Write(file, log, length, rsa, keyId, now);
                    return new(path, now, keyId, new FileInfo(path).Length, keyWrap);
                }
                catch (FeedbackLogPngWriter.FullException) when (length > 1)
                {
                }
        }
        catch
        {
            File.Delete(path);
            throw;
        }
    }

    private static (RSA Key, string Id) ReadKey(string? publicKey)
    {
        try
        {
            return FeedbackPublicKey.Parse(publicKey);
        }
        catch (Exception fault) when (fault is InvalidDataException or FormatException or CryptographicException)
        {
            throw new KeyException(fault.Message);
        }
    }

    private static string Tidied(string folder, DateTime now)
    {
        var packages = Directory.CreateDirectory(folder).EnumerateFiles(TemporaryFilePrefix + "*" + TemporaryFileSuffix);
        foreach (var old in packages.Where(file => file.LastWriteTimeUtc < now.AddDays(-1)))
            try
            {
                old.Delete();
            }
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
            {
                // Somebody has the file open; the next package tries again.
            }
        return folder;
    }

    /// <summary>The server's key is at fault, not this device.</summary>
    private sealed class KeyException(string reason) : Exception("Invalid feedback log public key: " + reason);
}
