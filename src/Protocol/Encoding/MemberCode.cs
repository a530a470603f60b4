/*
 * Builds the expression trees that write a member's name, write its value and read the value back.
 * Write and Read choose by the same table, so both directions agree on the encoding: scalars and
 * enums over them become direct calls, other types calls to the formatter in WireResolver.Known.
 */
using System.Linq.Expressions;
using System.Text;
using MessagePack;
using MessagePack.Formatters;

namespace Server.Models;

/// <summary>The code that a record's formatter is compiled from: scalars go straight to writer and reader, the rest through its formatter.</summary>
internal static class MemberCode
{
    /// <summary>
    /// An enum over a type missing here, such as short, goes through the formatter of the enum
    /// itself.
    /// </summary>
    private static readonly Dictionary<Type, string> ScalarReaders = new()
    {
        [typeof(bool)] = nameof(MessagePackReader.ReadBoolean),
        [typeof(byte)] = nameof(MessagePackReader.ReadByte),
        [typeof(int)] = nameof(MessagePackReader.ReadInt32),
        [typeof(uint)] = nameof(MessagePackReader.ReadUInt32),
        [typeof(long)] = nameof(MessagePackReader.ReadInt64),
        [typeof(ulong)] = nameof(MessagePackReader.ReadUInt64),
        [typeof(string)] = nameof(MessagePackReader.ReadString),
    };

    /// <summary>
    /// Coin becomes a4 43 6f 69 6e. At 32 bytes the header would be c0, which means nil.
    /// </summary>
    public static Expression WriteName(Expression writer, string name)
    {
        // Names are shorter than 32 bytes: one byte of header.
        byte[] encoded = [(byte)(0xa0 + Encoding.UTF8.GetByteCount(name)), .. Encoding.UTF8.GetBytes(name)];
        return Expression.Call(typeof(MemberCode), nameof(WriteBytes), null, writer, Expression.Constant(encoded));
    }

    /// <summary>
    /// Converting an enum to its underlying number also picks the matching Write overload.
    /// </summary>
    public static Expression Write(Expression writer, Expression value, Expression options)
    {
        var scalar = ScalarOf(value.Type);
        return ScalarReaders.ContainsKey(scalar)
            ? Expression.Call(writer, nameof(MessagePackWriter.Write), null, Expression.Convert(value, scalar))
            : Expression.Call(FormatterOf(value.Type), nameof(IMessagePackFormatter<>.Serialize), null, writer, value, options);
    }

    public static Expression Read(Expression reader, Type type, Expression options) =>
        ScalarReaders.TryGetValue(ScalarOf(type), out var read)
            ? Expression.Convert(Expression.Call(reader, read, null), type)
            : Expression.Call(FormatterOf(type), nameof(IMessagePackFormatter<>.Deserialize), null, reader, options);

    private static void WriteBytes(ref MessagePackWriter writer, byte[] bytes) => writer.WriteRaw(bytes);

    private static Type ScalarOf(Type type) => type.IsEnum ? Enum.GetUnderlyingType(type) : type;

    /// <summary>
    /// Only names the static field, so building a tree makes no formatter yet.
    /// </summary>
    private static Expression FormatterOf(Type type) =>
        Expression.Field(null, typeof(WireResolver.Known<>).MakeGenericType(type), nameof(WireResolver.Known<>.Formatter));
}
