/*
 * Turns records into bytes and back, field by field, without names or type marks, so a reader must
 * ask for the same fields in the same order as they were written. The reader treats its input as
 * possibly damaged: counts and text lengths are checked before use, and RequireEnd, called last,
 * finds leftover bytes. IsDamage tells the exceptions of bad content from others.
 */
using System.Text;

namespace Tamberly.Beaconry.Core;

internal sealed class PushRecordWriter : IDisposable
{
    private readonly MemoryStream stream = new();
    private readonly BinaryWriter writer;

    public PushRecordWriter() => writer = new BinaryWriter(stream, PushClientDesiredState.StrictUtf8);

    public void Write(int value) => writer.Write(value);

    public void Write(long value) => writer.Write(value);

    public void Write(bool value) => writer.Write(value);

    /// <summary>
    /// Keeps the instant but not the offset: 12:00 at +02:00 comes back as 10:00 at +00:00.
    /// </summary>
    public void Write(DateTimeOffset value) => writer.Write(value.UtcTicks);

    public void Write(string value) => writer.Write(value);

    /// <summary>An empty text counts as absent.</summary>
    public void WriteOptional(string? value)
    {
        var isPresent = !string.IsNullOrEmpty(value);
        writer.Write(isPresent);
        if (isPresent)
            writer.Write(value!);
    }

    public byte[] ToArray()
    {
        writer.Flush();
        return stream.ToArray();
    }

    public void Dispose() => writer.Dispose();
}

/// <summary>Refuses everything that no writer makes.</summary>
internal sealed class PushRecordReader(byte[] payload) : IDisposable
{
    /// <summary>
    /// The encoding given here has no effect on the reads below, since ReadText decodes its bytes
    /// itself.
    /// </summary>
    private readonly BinaryReader reader = new(new MemoryStream(payload), Encoding.UTF8);

    /// <summary>
    /// Too few bytes left raise EndOfStreamException, which is an IOException and so counts as
    /// damage.
    /// </summary>
    public int ReadInt() => reader.ReadInt32();

    public long ReadLong() => reader.ReadInt64();

    public bool ReadBool() => reader.ReadBoolean();

    public DateTimeOffset ReadTime() => new(reader.ReadInt64(), TimeSpan.Zero);

    public int ReadCount(int maximum)
    {
        var count = reader.ReadInt32();
        return count >= 0 && count <= maximum ? count : throw new FormatException("A count is out of range.");
    }

    /// <param name="maximumLength">In UTF-16 units.</param>
    public string ReadText(int maximumLength, bool mayBeEmpty = true)
    {
        // The prefix that BinaryWriter puts before a string counts bytes, not units. For a maximum
        // of 10 units, up to 30 bytes pass, and the check against what is left keeps a damaged
        // length from asking for a huge buffer.
        var length = reader.Read7BitEncodedInt();
        // A unit takes three bytes at most.
        if (length < 0 || length > maximumLength * 3L || length > reader.BaseStream.Length - reader.BaseStream.Position)
            throw new FormatException("A text is too long.");
        var text = PushClientDesiredState.StrictUtf8.GetString(reader.ReadBytes(length));
        // The byte check is only a rough one: with a maximum of 10, 30 ASCII bytes pass it but
        // decode to 30 units and are refused here.
        return text.Length <= maximumLength && (mayBeEmpty || text.Length > 0) ? text : throw new FormatException("A text has a wrong length.");
    }

    public string? ReadOptionalText(int maximumLength) => reader.ReadBoolean() ? ReadText(maximumLength) : null;

    public void RequireEnd()
    {
        if (reader.BaseStream.Position != reader.BaseStream.Length)
            throw new FormatException("Something follows the record.");
    }

    /// <summary>What damaged content can lead to, whatever reads it.</summary>
    public static bool IsDamage(Exception exception) =>
        exception is FormatException or ArgumentException or IOException or InvalidOperationException;

    public void Dispose() => reader.Dispose();
}
