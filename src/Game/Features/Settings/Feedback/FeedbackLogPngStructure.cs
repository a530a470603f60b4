using System.Buffers.Binary;
using System.IO.Hashing;
using System.Text;
using static Quorvel.FeedbackSystem.FeedbackLogPngWriter;

namespace Quorvel.FeedbackSystem;

/// <summary>What a package tells without its key.</summary>
public sealed class FeedbackLogPngStructure
{
    private const int MaximumHeaderLength = 4096, FullSlice = 262144, TrailerLength = 53, TagLength = 32, KeyIdLength = 16, IvLength = 16;

    public DateTime SnapshotUtc { get; set; }
    public string KeyId { get; set; } = "";
    public byte KeyWrapAlgorithmId { get; set; }
    public int WrappedKeyLength { get; set; }
    public int DataChunkCount { get; set; }
    public long CiphertextLength { get; set; }
    public int HmacLength { get; set; }
    public long FileLength { get; set; }

    /// <summary>Every length, number and check sum is right. The seal isn't looked at: that takes the key.</summary>
    /// <exception cref="InvalidDataException">It is no package, or a damaged one.</exception>
    internal static FeedbackLogPngStructure ValidateStructure(Stream file)
    {
        var found = new FeedbackLogPngStructure { FileLength = file.Length };
        Require(ReadExactly(file, 8, "PNG signature").AsSpan().SequenceEqual(PngSignature), "PNG signature is invalid.");
        Require(ReadChunk(file, IhdrType, 13, 13).AsSpan().SequenceEqual(IhdrData), "PNG IHDR is not the expected 1x1 RGBA image.");
        Require(ReadChunk(file, IdatType, 13, 13).AsSpan().SequenceEqual(IdatData), "PNG IDAT payload is not the expected fixed image.");
        found.ReadHeader(ReadChunk(file, HeaderType, 30, MaximumHeaderLength));
        var lastSlice = FullSlice;
        while (true)
        {
            var (type, length) = ReadChunkHead(file);
            if (type.SequenceEqual(TrailerType))
            {
                found.CheckTrailer(ReadChunkData(file, type, length, TrailerLength, TrailerLength));
                break;
            }
            Require(type.SequenceEqual(DataType), "Expected qlOd or qlOt PNG chunk.");
            Require(length is >= 5 and <= FullSlice + 4, "qlOd chunk length is invalid.");
            Require(lastSlice == FullSlice, "Only the last qlOd chunk may be shorter than 256 KiB.");
            var number = BinaryPrimitives.ReadUInt32BigEndian(ReadChunkData(file, type, length, 5, FullSlice + 4));
            Require(number == found.DataChunkCount, "qlOd sequence is not contiguous.");
            lastSlice = length - 4;
            found.DataChunkCount++;
            found.CiphertextLength += lastSlice;
        }
        ReadChunk(file, IendType, 0, 0);
        Require(file.ReadByte() < 0, "Unexpected bytes follow PNG IEND.");
        return found;
    }

    private void ReadHeader(ReadOnlySpan<byte> header)
    {
        Require(header.StartsWith(HeaderMagic), "qlOh magic is invalid.");
        Require(BinaryPrimitives.ReadUInt16BigEndian(header[8..]) == 1, "Unsupported qlOh version.");
        Require(BinaryPrimitives.ReadUInt16BigEndian(header[10..]) == 0, "Unsupported qlOh flags.");
        var time = BinaryPrimitives.ReadInt64BigEndian(header[12..]);
        Require(time >= 0, "Snapshot timestamp precedes Unix epoch.");
        Require(time <= (DateTime.MaxValue - DateTime.UnixEpoch).TotalMilliseconds, "Snapshot timestamp is out of range.");
        SnapshotUtc = DateTime.UnixEpoch.AddMilliseconds(time);
        KeyWrapAlgorithmId = header[20];
        Require(KeyWrapAlgorithmId is FeedbackLogPngPackage.KeyWrapRsaOaepSha256 or FeedbackLogPngPackage.KeyWrapRsaOaepSha1, "Unsupported RSA key-wrap algorithm.");
        Require(header[21] == 1, "Unsupported content cipher.");
        Require(header[22] == 1, "Unsupported authentication algorithm.");
        Require(header[23] == 1, "Unsupported compression algorithm.");
        Require(header[24] == 1, "Unsupported archive algorithm.");
        Require(header[25] == IvLength, "Invalid AES IV length.");
        Require(BinaryPrimitives.ReadUInt16BigEndian(header[26..]) == KeyIdLength, "KeyId must contain 16 lowercase hex characters.");
        WrappedKeyLength = BinaryPrimitives.ReadUInt16BigEndian(header[28..]);
        Require(WrappedKeyLength is >= 256 and <= 1024, "Wrapped RSA key length is outside the supported range.");
        var wanted = 30 + KeyIdLength + WrappedKeyLength + IvLength;
        Require(header.Length >= wanted, "Binary field is truncated.");
        Require(header.Length == wanted, "Unexpected trailing binary field data.");
        KeyId = Encoding.ASCII.GetString(header.Slice(30, KeyIdLength));
        Require(KeyId.All(char.IsAsciiHexDigitLower), "KeyId is not lowercase hexadecimal.");
    }

    private void CheckTrailer(ReadOnlySpan<byte> trailer)
    {
        Require(trailer.StartsWith(TrailerMagic), "qlOt magic is invalid.");
        var (count, length) = (BinaryPrimitives.ReadUInt32BigEndian(trailer[8..]), BinaryPrimitives.ReadUInt64BigEndian(trailer[12..]));
        Require(count <= int.MaxValue, "qlOt chunk count is too large.");
        Require(length <= long.MaxValue, "qlOt ciphertext length is too large.");
        HmacLength = trailer[20];
        Require(HmacLength == TagLength, "qlOt HMAC length is invalid.");
        Require(DataChunkCount > 0, "PNG contains no encrypted log ciphertext.");
        Require(CiphertextLength % 16 == 0, "AES-CBC ciphertext length is not block aligned.");
        Require(count == DataChunkCount && length == (ulong)CiphertextLength, "qlOt totals do not match the qlOd chunks.");
    }

    private static byte[] ReadChunk(Stream file, ReadOnlySpan<byte> wanted, int shortest, int longest)
    {
        var (type, length) = ReadChunkHead(file);
        Require(type.SequenceEqual(wanted), $"Unexpected PNG chunk type; expected {Encoding.ASCII.GetString(wanted)}.");
        return ReadChunkData(file, type, length, shortest, longest);
    }

    private static (byte[] Type, int Length) ReadChunkHead(Stream file)
    {
        var head = ReadExactly(file, 8, "PNG chunk header");
        var length = BinaryPrimitives.ReadInt32BigEndian(head);
        Require(length >= 0, "PNG chunk is too large.");
        var type = head[4..];
        Require(type.All(static letter => char.IsAsciiLetter((char)letter)), "PNG chunk type contains a non-letter.");
        return (type, length);
    }

    private static byte[] ReadChunkData(Stream file, byte[] type, int length, int shortest, int longest)
    {
        Require(length >= shortest && length <= longest, "PNG chunk length is invalid.");
        var data = ReadExactly(file, length, "PNG chunk data");
        var sum = new Crc32();
        sum.Append(type);
        sum.Append(data);
        Require(BinaryPrimitives.ReadUInt32BigEndian(ReadExactly(file, 4, "PNG chunk CRC")) == sum.GetCurrentHashAsUInt32(), "PNG chunk CRC32 mismatch.");
        return data;
    }

    private static byte[] ReadExactly(Stream file, int length, string what)
    {
        var data = new byte[length];
        Require(file.ReadAtLeast(data, length, throwOnEndOfStream: false) == length, what + " is truncated.");
        return data;
    }

    private static void Require(bool isRight, string message)
    {
        if (!isRight)
            throw new InvalidDataException(message);
    }
}
