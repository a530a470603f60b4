using System.Buffers.Binary;
using System.IO.Compression;
using System.IO.Hashing;
using System.Security.Cryptography;
using System.Text;

namespace Quorvel.FeedbackSystem;

/// <summary>Writes the picture around a locked log: what a chunk holds, and in which order they come.</summary>
internal static class FeedbackLogPngWriter
{
    private const ushort FormatVersion = 1, FormatFlags = 0;

    // What the header says of the locked part.
    private const byte ContentCipherAes256CbcPkcs7 = 1, AuthenticationHmacSha256 = 1, CompressionGZip = 1, ArchiveV1 = 1;

    private const int AesKeyLength = 32, HmacKeyLength = 32, IvLength = 16, CiphertextChunkSize = 262144;

    internal static ReadOnlySpan<byte> IhdrType => "IHDR"u8;
    internal static ReadOnlySpan<byte> IdatType => "IDAT"u8;
    internal static ReadOnlySpan<byte> HeaderType => "qlOh"u8;
    internal static ReadOnlySpan<byte> DataType => "qlOd"u8;
    internal static ReadOnlySpan<byte> TrailerType => "qlOt"u8;
    internal static ReadOnlySpan<byte> IendType => "IEND"u8;

    internal static ReadOnlySpan<byte> HeaderMagic => "QLOGPNG1"u8;
    internal static ReadOnlySpan<byte> TrailerMagic => "QLOGEND1"u8;
    private static ReadOnlySpan<byte> ArchiveMagic => "QLOGARC1"u8;

    internal static readonly byte[] PngSignature = [0x89, 0x50, 0x4E, 0x47, 0x0D, 0x0A, 0x1A, 0x0A];
    internal static readonly byte[] IhdrData = [0, 0, 0, 1, 0, 0, 0, 1, 8, 6, 0, 0, 0];
    internal static readonly byte[] IdatData = [0x08, 0x1D, 0x63, 0xF8, 0xCF, 0xC0, 0xF0, 0x1F, 0x00, 0x05, 0x80, 0x02, 0x3F];

    /// <param name="length">The log's last bytes that come along.</param>
    /// <param name="rsa">Locks the keys of this package, which are never used again.</param>
    /// <returns>How the keys were locked.</returns>
    public static byte Write(Stream file, LogFileSnapshot log, long length, RSA rsa, string keyId, DateTime now)
    {
        var secrets = RandomNumberGenerator.GetBytes(AesKeyLength + HmacKeyLength);
        var (key, iv) = (secrets[..AesKeyLength], RandomNumberGenerator.GetBytes(IvLength));
        try
        {
            var (wrappedKey, keyWrap) = WrapKey(rsa, secrets);
            var header = BuildHeader(now, keyId, keyWrap, wrappedKey, iv);
            file.Write(PngSignature);
            WriteChunk(file, IhdrType, IhdrData);
            WriteChunk(file, IdatType, IdatData);
            WriteChunk(file, HeaderType, header);
            using var seal = IncrementalHash.CreateHMAC(HashAlgorithmName.SHA256, secrets.AsSpan(AesKeyLength));
            seal.AppendData(FeedbackLogPngPackage.HmacDomain);
            seal.AppendData(header);
            using var aes = Aes.Create();
            aes.Key = key;
            aes.IV = iv;
            using var chunks = new CiphertextChunkStream(file, seal);
            using (var locked = new CryptoStream(chunks, aes.CreateEncryptor(), CryptoStreamMode.Write, leaveOpen: true))
            using (var packed = new GZipStream(locked, CompressionLevel.Optimal))
                WriteArchive(packed, log, length, now);
            chunks.Complete();
            return keyWrap;
        }
        finally
        {
            CryptographicOperations.ZeroMemory(secrets);
            CryptographicOperations.ZeroMemory(key);
            CryptographicOperations.ZeroMemory(iv);
        }
    }

    internal static (byte[] WrappedKey, byte Algorithm) WrapKey(RSA rsa, byte[] secrets)
    {
        try
        {
            return (rsa.Encrypt(secrets, RSAEncryptionPadding.OaepSHA256), FeedbackLogPngPackage.KeyWrapRsaOaepSha256);
        }
        catch (Exception fault) when (fault is NotSupportedException or CryptographicException)
        {
            return (rsa.Encrypt(secrets, RSAEncryptionPadding.OaepSHA1), FeedbackLogPngPackage.KeyWrapRsaOaepSha1);
        }
    }

    private static byte[] BuildHeader(DateTime now, string keyId, byte keyWrap, byte[] wrappedKey, byte[] iv)
    {
        using var header = new MemoryStream();
        header.Write(HeaderMagic);
        header.Write(Big(FormatVersion));
        header.Write(Big(FormatFlags));
        header.Write(Big(ToUnixMilliseconds(now)));
        header.Write([keyWrap, ContentCipherAes256CbcPkcs7, AuthenticationHmacSha256, CompressionGZip, ArchiveV1, IvLength]);
        header.Write(Big((ushort)keyId.Length));
        header.Write(Big((ushort)wrappedKey.Length));
        header.Write(Encoding.ASCII.GetBytes(keyId));
        header.Write(wrappedKey);
        header.Write(iv);
        return header.ToArray();
    }

    private static void WriteArchive(Stream archive, LogFileSnapshot log, long length, DateTime now)
    {
        var name = Encoding.UTF8.GetBytes(log.FileName);
        archive.Write(ArchiveMagic);
        archive.Write(Big(ToUnixMilliseconds(now)));
        archive.WriteByte(1);
        archive.Write(Big((ushort)name.Length));
        archive.Write(name);
        archive.Write(Big(length));
        using var source = new FileStream(log.FilePath, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        if (source.Length < log.Length)
            throw new InvalidDataException("A snapshotted log file became shorter before packaging.");
        source.Position = log.Length - length;
        using var sum = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        var buffer = new byte[FeedbackLogPngPackage.CopyBufferSize];
        // The game goes on writing to the log: what came after the snapshot stays out.
        for (var left = length; left > 0;)
        {
            var read = source.Read(buffer, 0, (int)Math.Min(left, buffer.Length));
            if (read == 0)
                throw new InvalidDataException("A snapshotted log file ended unexpectedly.");
            archive.Write(buffer, 0, read);
            sum.AppendData(buffer, 0, read);
            left -= read;
        }
        CryptographicOperations.ZeroMemory(buffer);
        archive.Write(sum.GetHashAndReset());
    }

    private static void WriteChunk(Stream file, ReadOnlySpan<byte> type, params ReadOnlySpan<byte> data)
    {
        if (file.Position + data.Length + 12 > FeedbackLogPngPackage.MaximumPackageBytes)
            throw new FullException();
        var sum = new Crc32();
        sum.Append(type);
        sum.Append(data);
        file.Write(Big(data.Length));
        file.Write(type);
        file.Write(data);
        file.Write(Big((int)sum.GetCurrentHashAsUInt32()));
    }

    private static long ToUnixMilliseconds(DateTime time) => (long)(time - DateTime.UnixEpoch).TotalMilliseconds;

    private static byte[] Big(long value)
    {
        var bytes = new byte[8];
        BinaryPrimitives.WriteInt64BigEndian(bytes, value);
        return bytes;
    }

    private static byte[] Big(int value) => Big((long)value)[4..];

    private static byte[] Big(ushort value) => Big((long)value)[6..];

    internal sealed class FullException() : Exception("Encrypted feedback log PNG exceeds the 8 MiB limit.");

    /// <summary>Cuts what is locked into chunks and seals it on the way.</summary>
    private sealed class CiphertextChunkStream(Stream file, IncrementalHash seal) : Stream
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
            WriteChunk(file, TrailerType, [.. TrailerMagic, .. Big(count), .. Big(total), 32, .. seal.GetHashAndReset()]);
            WriteChunk(file, IendType);
        }

        public override void Flush() { }

        public override int Read(byte[] buffer, int offset, int count) => throw new NotSupportedException();

        public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();

        public override void SetLength(long value) => throw new NotSupportedException();

        private void WriteOut()
        {
            BinaryPrimitives.WriteInt32BigEndian(chunk, count++);
            WriteChunk(file, DataType, chunk.AsSpan(0, 4 + filled));
            total += filled;
            filled = 0;
        }
    }
}
