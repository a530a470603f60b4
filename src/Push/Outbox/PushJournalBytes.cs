/*
 * Turns the journal's primitives into bytes in a growing buffer, and such bytes back into values.
 * The format has no field names or tags, so the codec must read in exactly the order and widths it
 * wrote. Strings carry their byte count in front, nullable numbers and times a marker byte. The
 * reader checks counts and markers before it uses them, and reports bad ones with exceptions the
 * codec turns into corruption.
 */
using System.Buffers.Binary;
using System.Security.Cryptography;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>Writes the journal's primitives, little-endian. Leaves nothing of what it held in memory.</summary>
internal sealed class PushJournalWriter : IDisposable
{
    private byte[] buffer = new byte[4096];

    public int Length { get; private set; }

    /// <summary>
    /// A view of the current buffer: growth zeroes that buffer and takes another, so use the view
    /// before the next write.
    /// </summary>
    public ReadOnlySpan<byte> Written => buffer.AsSpan(0, Length);

    /// <summary>
    /// Counts the bytes as written at once, so the caller must fill the whole span, and before the
    /// next Take.
    /// </summary>
    private Span<byte> Take(int count)
    {
        if (count > buffer.Length - Length)
        {
            // Doubles, or takes what is needed if that is more: with 4000 bytes held and 5000 to
            // come, 9000 instead of 8192. Overflow throws instead of wrapping to a small size.
            var larger = new byte[Math.Max(checked(buffer.Length * 2), checked(Length + count))];
            Written.CopyTo(larger);
            CryptographicOperations.ZeroMemory(buffer);
            buffer = larger;
        }
        var taken = buffer.AsSpan(Length, count);
        Length += count;
        return taken;
    }

    public void Write(ReadOnlySpan<byte> bytes) => bytes.CopyTo(Take(bytes.Length));

    public void Write(int value) => BinaryPrimitives.WriteInt32LittleEndian(Take(4), value);

    public void Write(long value) => BinaryPrimitives.WriteInt64LittleEndian(Take(8), value);

    public void WriteString(string? value, int maximumUtf8Bytes, bool mayBeAbsent = false)
    {
        if (value is null)
        {
            if (!mayBeAbsent)
                throw new InvalidOperationException("A required outbox string is missing.");
            // Length -1 stands for null, so that it stays distinct from an empty string, which has
            // length 0.
            Write(-1);
            return;
        }
        // The bound counts encoded bytes, not characters: "é" takes two.
        var count = PushOutboxValidation.StrictUtf8.GetByteCount(value);
        if (count > maximumUtf8Bytes)
            throw new InvalidOperationException("An outbox string exceeds its storage bound.");
        Write(count);
        PushOutboxValidation.StrictUtf8.GetBytes(value, Take(count));
    }

    public void WriteTimestamp(DateTimeOffset value)
    {
        // Ticks of the local clock plus the offset in minutes, ten bytes in all, so the offset
        // survives as well as the instant.
        Write(value.Ticks);
        BinaryPrimitives.WriteInt16LittleEndian(Take(2), (short)value.TotalOffsetMinutes);
    }

    public void WriteNullableTimestamp(DateTimeOffset? value)
    {
        Take(1)[0] = value.HasValue ? (byte)1 : (byte)0;
        if (value.HasValue)
            WriteTimestamp(value.Value);
    }

    public void WriteNullableInt64(long? value)
    {
        Take(1)[0] = value.HasValue ? (byte)1 : (byte)0;
        if (value.HasValue)
            Write(value.Value);
    }

    /// <summary>
    /// The copy isn't covered by Dispose; wiping it is up to whoever receives it.
    /// </summary>
    public byte[] ToArray() => Written.ToArray();

    public void Dispose() => CryptographicOperations.ZeroMemory(buffer);
}

/// <summary>Reads what <see cref="PushJournalWriter"/> wrote, trusting none of it.</summary>
internal ref struct PushJournalReader(ReadOnlySpan<byte> bytes)
{
    private readonly ReadOnlySpan<byte> bytes = bytes;
    private int position;

    public readonly int Remaining => bytes.Length - position;

    public ReadOnlySpan<byte> ReadExact(int count)
    {
        // Counts must not be negative; ReadNullableString and the codec check stored lengths
        // before they come here.
        if (count > Remaining)
            throw new EndOfStreamException("The outbox journal ended unexpectedly.");
        position += count;
        return bytes.Slice(position - count, count);
    }

    public int ReadInt32() => BinaryPrimitives.ReadInt32LittleEndian(ReadExact(4));

    public long ReadInt64() => BinaryPrimitives.ReadInt64LittleEndian(ReadExact(8));

    public string ReadString(int maximumUtf8Bytes) => ReadNullableString(maximumUtf8Bytes, mayBeAbsent: false)!;

    public string? ReadNullableString(int maximumUtf8Bytes, bool mayBeAbsent = true)
    {
        var length = ReadInt32();
        if (length == -1 && mayBeAbsent)
            return null;
        // Also catches -1 where a string is required.
        if (length < 0 || length > maximumUtf8Bytes)
            throw new InvalidDataException("Invalid outbox string length.");
        try
        {
            return PushOutboxValidation.GetString(ReadExact(length));
        }
        catch (System.Text.DecoderFallbackException exception)
        {
            throw new InvalidDataException("Invalid outbox UTF-8.", exception);
        }
    }

    public DateTimeOffset ReadTimestamp()
    {
        var ticks = ReadInt64();
        var offsetMinutes = BinaryPrimitives.ReadInt16LittleEndian(ReadExact(2));
        // 840 minutes are the 14 hours DateTimeOffset allows. Ticks out of range make its
        // constructor throw an ArgumentException, which the codec treats as damage.
        if (offsetMinutes is < -840 or > 840)
            throw new InvalidDataException("Invalid outbox timestamp offset.");
        return new DateTimeOffset(ticks, TimeSpan.FromMinutes(offsetMinutes));
    }

    private bool ReadMarker(string sentence) => ReadExact(1)[0] switch
    {
        0 => false,
        1 => true,
        _ => throw new InvalidDataException(sentence),
    };

    public DateTimeOffset? ReadNullableTimestamp() =>
        ReadMarker("Invalid nullable outbox timestamp marker.") ? ReadTimestamp() : null;

    public long? ReadNullableInt64() => ReadMarker("Invalid nullable outbox integer marker.") ? ReadInt64() : null;
}
