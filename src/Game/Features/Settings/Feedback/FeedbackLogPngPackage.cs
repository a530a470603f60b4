using System.Buffers.Binary;
using System.Globalization;
using System.IO.Compression;
using System.IO.Hashing;
using System.Security.Cryptography;
using System.Text;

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

    private const int AesKeyLength = 32, HmacKeyLength = 32, IvLength = 16, CopyBufferSize = 65536, CiphertextChunkSize = 262144;
    private const string TemporaryFilePrefix = "feedback-log-", TemporaryFileSuffix = ".png", TemporaryFolder = "FeedbackUploadTemp";

    internal static readonly byte[] PngSignature = [0x89, 0x50, 0x4E, 0x47, 0x0D, 0x0A, 0x1A, 0x0A];
    internal static readonly byte[] IhdrData = [0, 0, 0, 1, 0, 0, 0, 1, 8, 6, 0, 0, 0];
    internal static readonly byte[] IdatData = [0x08, 0x1D, 0x63, 0xF8, 0xCF, 0xC0, 0xF0, 0x1F, 0x00, 0x05, 0x80, 0x02, 0x3F];

    private readonly Lock gate = new();
    private bool deleted;

    private FeedbackLogPngPackage(string filePath, DateTime snapshotUtc, string keyId, long length) =>
        (FilePath, SnapshotUtc, KeyId, Length) = (filePath, snapshotUtc, keyId, length);

    /// <summary>Goes into the seal before everything else, so that no other message can pass for a package.</summary>
    public static ReadOnlySpan<byte> HmacDomain => "Fablet feedback log, version one\0"u8;

    public string FilePath { get; }

    public DateTime SnapshotUtc { get; }

    /// <summary>Tells the server which of its keys opens it.</summary>
    public string KeyId { get; }

    public long Length { get; }

    public int IncludedLogCount => 1;

    public byte KeyWrapAlgorithmId => KeyWrapRsaOaepSha256;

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
            (packages, error) = (null, $"{fault.GetType().Name}: {fault.Message}");
            return false;
        }
    }

    /// <summary>Whether the file is a whole package. Needs no key and unlocks nothing.</summary>
    public static bool TryValidateStructure(string filePath, out FeedbackLogPngStructure? structure, out string? error)
    {
        try
        {
            using var file = new FileStream(filePath, FileMode.Open, FileAccess.Read, FileShare.ReadWrite, CopyBufferSize, FileOptions.SequentialScan);
            (structure, error) = (FeedbackLogPngStructure.Read(file), null);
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
        var secrets = RandomNumberGenerator.GetBytes(AesKeyLength + HmacKeyLength);
        var path = "";
        try
        {
            var iv = RandomNumberGenerator.GetBytes(IvLength);
            var header = Header(now, keyId, rsa.Encrypt(secrets, RSAEncryptionPadding.OaepSHA256), iv);
            path = Path.Combine(Tidied(folder ?? Path.Combine(Path.GetDirectoryName(log.FilePath)!, TemporaryFolder), now),
                TemporaryFilePrefix + now.ToString("yyyyMMdd'T'HHmmssfff'Z'", CultureInfo.InvariantCulture) + "-" + Guid.NewGuid().ToString("N") + TemporaryFileSuffix);
            using (var file = new FileStream(path, FileMode.CreateNew, FileAccess.Write, FileShare.Read, CopyBufferSize, FileOptions.SequentialScan))
            {
                file.Write(PngSignature);
                WriteChunk(file, "IHDR"u8, IhdrData);
                WriteChunk(file, "IDAT"u8, IdatData);
                WriteChunk(file, "qlOh"u8, header);
                using var seal = IncrementalHash.CreateHMAC(HashAlgorithmName.SHA256, secrets.AsSpan(AesKeyLength));
                seal.AppendData(HmacDomain);
                seal.AppendData(header);
                using var aes = Aes.Create();
                aes.Key = secrets[..AesKeyLength];
                aes.IV = iv;
                using var chunks = new ChunkStream(file, seal);
                using (var locked = new CryptoStream(chunks, aes.CreateEncryptor(), CryptoStreamMode.Write, leaveOpen: true))
                using (var packed = new GZipStream(locked, CompressionLevel.Optimal))
                    WriteArchive(packed, log, now);
                chunks.Complete();
            }
            return new(path, now, keyId, new FileInfo(path).Length);
        }
        catch
        {
            if (path.Length > 0)
                File.Delete(path);
            throw;
        }
        finally
        {
            CryptographicOperations.ZeroMemory(secrets);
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
            throw new InvalidDataException("Invalid feedback log public key: " + fault.Message);
        }
    }

    private static string Tidied(string folder, DateTime now)
    {
        foreach (var old in Directory.CreateDirectory(folder).EnumerateFiles(TemporaryFilePrefix + "*" + TemporaryFileSuffix).Where(file => file.LastWriteTimeUtc < now.AddDays(-1)))
            try
            {
                old.Delete();
            }
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
            {
                // Somebody looks at it; the next package tries again.
            }
        return folder;
    }

    private static byte[] Header(DateTime now, string keyId, byte[] wrappedKey, byte[] iv)
    {
        using var header = new MemoryStream();
        header.Write("QLOGPNG1"u8);
        header.Write([0, 1, 0, 0]);
        header.Write(Big(Milliseconds(now)));
        // Key wrap, cipher, seal, compression, archive.
        header.Write([KeyWrapRsaOaepSha256, 1, 1, 1, 1, IvLength]);
        header.Write(Big((ushort)keyId.Length));
        header.Write(Big((ushort)wrappedKey.Length));
        header.Write(Encoding.ASCII.GetBytes(keyId));
        header.Write(wrappedKey);
        header.Write(iv);
        return header.ToArray();
    }

    private static void WriteArchive(Stream archive, LogFileSnapshot log, DateTime now)
    {
        var name = Encoding.UTF8.GetBytes(log.FileName);
        archive.Write("QLOGARC1"u8);
        archive.Write(Big(Milliseconds(now)));
        archive.WriteByte(1);
        archive.Write(Big((ushort)name.Length));
        archive.Write(name);
        archive.Write(Big(log.Length));
        using var source = new FileStream(log.FilePath, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        if (source.Length < log.Length)
            throw new InvalidDataException("A snapshotted log file became shorter before packaging.");
        using var sum = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        var buffer = new byte[CopyBufferSize];
        // The game goes on writing to it: what came after the snapshot stays out.
        for (var left = log.Length; left > 0;)
        {
            var read = source.Read(buffer, 0, (int)Math.Min(left, buffer.Length));
            if (read == 0)
                throw new InvalidDataException("A snapshotted log file ended unexpectedly.");
            archive.Write(buffer, 0, read);
            sum.AppendData(buffer, 0, read);
            left -= read;
        }
        archive.Write(sum.GetHashAndReset());
    }

    private static void WriteChunk(Stream file, ReadOnlySpan<byte> type, params ReadOnlySpan<byte> data)
    {
        if (file.Position + data.Length + 12 > MaximumPackageBytes)
            throw new InvalidDataException("Encrypted feedback log PNG exceeds the 8 MiB limit.");
        var sum = new Crc32();
        sum.Append(type);
        sum.Append(data);
        file.Write(Big(data.Length));
        file.Write(type);
        file.Write(data);
        file.Write(Big((int)sum.GetCurrentHashAsUInt32()));
    }

    private static long Milliseconds(DateTime time) => (long)(time - DateTime.UnixEpoch).TotalMilliseconds;

    private static byte[] Big(long value)
    {
        var bytes = new byte[8];
        BinaryPrimitives.WriteInt64BigEndian(bytes, value);
        return bytes;
    }

    private static byte[] Big(int value) => Big((long)value)[4..];

    private static byte[] Big(ushort value) => Big((long)value)[6..];

    /// <summary>Cuts what is locked into chunks and seals it on the way.</summary>
    private sealed class ChunkStream(Stream file, IncrementalHash seal) : Stream
    {
        /// <summary>The chunk's number, then its content.</summary>
        private readonly byte[] chunk = new byte[4 + CiphertextChunkSize];

        private int filled, count;
        private long total;

        public override bool CanRead => false;
        public override bool CanSeek => false;
        public override bool CanWrite => true;
        public override long Length => throw new NotSupportedException();
        public override long Position { get => throw new NotSupportedException(); set => throw new NotSupportedException(); }

        public override void Write(byte[] buffer, int offset, int count) => Write(buffer.AsSpan(offset, count));

        public override void Write(ReadOnlySpan<byte> bytes)
        {
            seal.AppendData(bytes);
            while (bytes.Length > 0)
            {
                var part = bytes[..Math.Min(bytes.Length, CiphertextChunkSize - filled)];
                part.CopyTo(chunk.AsSpan(4 + filled));
                filled += part.Length;
                bytes = bytes[part.Length..];
                if (filled == CiphertextChunkSize)
                    WriteOut();
            }
        }

        public void Complete()
        {
            if (filled > 0)
                WriteOut();
            WriteChunk(file, "qlOt"u8, [.. "QLOGEND1"u8, .. Big(count), .. Big(total), 32, .. seal.GetHashAndReset()]);
            WriteChunk(file, "IEND"u8);
        }

        public override void Flush() { }

        public override int Read(byte[] buffer, int offset, int count) => throw new NotSupportedException();

        public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();

        public override void SetLength(long value) => throw new NotSupportedException();

        private void WriteOut()
        {
            BinaryPrimitives.WriteInt32BigEndian(chunk, count++);
            WriteChunk(file, "qlOd"u8, chunk.AsSpan(0, 4 + filled));
            total += filled;
            filled = 0;
        }
    }
}
