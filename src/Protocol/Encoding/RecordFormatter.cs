using System.Text;
using MessagePack;
using MessagePack.Formatters;
using MessagePack.Internal;

namespace Server.Models;

/// <summary>
/// Writes a record as a map from member names, always whole but for what is sent only if it is set; reads what it knows and
/// skips the rest. tools/WireCode derives a class from it for each record.
/// </summary>
public abstract class RecordFormatter<T>(params string[] members) : IMessagePackFormatter<T?> where T : class
{
    /// <summary>As they are sent. Names are shorter than 32 bytes: one byte of header.</summary>
    protected readonly byte[][] Names = Array.ConvertAll(members, name => (byte[])[(byte)(0xa0 + name.Length), .. Encoding.UTF8.GetBytes(name)]);

    public void Serialize(ref MessagePackWriter writer, T? value, MessagePackSerializerOptions options)
    {
        if (value is null)
        {
            writer.WriteNil();
            return;
        }

        writer.WriteMapHeader(Names.Length - CountLeftOut(value));
        WriteMembers(ref writer, value, options);
    }

    public T? Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        if (reader.TryReadNil())
            return null;

        var record = Make();
        if (Names.Length == 0)
        {
            reader.Skip();
            return record;
        }

        options.Security.DepthStep(ref reader);
        var next = 0;
        for (var left = reader.ReadMapHeader(); left > 0; left--)
        {
            // A nil key has no bytes and so matches no member.
            var index = IndexOf(CodeGenHelpers.ReadStringSpan(ref reader), next);
            if (index < 0)
            {
                reader.Skip();
                continue;
            }

            ReadMember(ref reader, record, index, options);
            next = index + 1;
        }

        reader.Depth--;
        return record;
    }

    protected abstract T Make();

    /// <summary>Members that are sent only if they are set, and are not.</summary>
    protected abstract int CountLeftOut(T record);

    protected abstract void WriteMembers(ref MessagePackWriter writer, T record, MessagePackSerializerOptions options);

    protected abstract void ReadMember(ref MessagePackReader reader, T record, int index, MessagePackSerializerOptions options);

    /// <summary>Senders keep the order of the members, so the next one is the first guess.</summary>
    private int IndexOf(ReadOnlySpan<byte> name, int next)
    {
        if (next < Names.Length && name.SequenceEqual(Names[next].AsSpan(1)))
            return next;

        for (var i = 0; i < Names.Length; i++)
        {
            if (name.SequenceEqual(Names[i].AsSpan(1)))
                return i;
        }

        return -1;
    }
}
