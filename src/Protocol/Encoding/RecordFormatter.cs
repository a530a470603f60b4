using System.Linq.Expressions;
using System.Reflection;
using System.Text;
using MessagePack;
using MessagePack.Formatters;
using MessagePack.Internal;

namespace Server.Models;

/// <summary>Writes a record as a map from member names, always whole; reads what it knows and skips the rest.</summary>
internal sealed class RecordFormatter<T> : IMessagePackFormatter<T?> where T : class
{
    private delegate void WriteMembers(ref MessagePackWriter writer, T record, MessagePackSerializerOptions options);

    private delegate void ReadMember(ref MessagePackReader reader, T record, int index, MessagePackSerializerOptions options);

    private readonly byte[][] names;
    private readonly Func<T> make = Expression.Lambda<Func<T>>(Expression.New(typeof(T))).Compile();
    private readonly WriteMembers write;
    private readonly ReadMember read;

    public RecordFormatter()
    {
        var members = MembersOf(typeof(T)).ToArray();
        names = [.. members.Select(member => Encoding.UTF8.GetBytes(member.Name))];
        write = CompileWriter(members);
        read = CompileReader(members);
    }

    public void Serialize(ref MessagePackWriter writer, T? value, MessagePackSerializerOptions options)
    {
        if (value is null)
        {
            writer.WriteNil();
            return;
        }

        writer.WriteMapHeader(names.Length);
        write(ref writer, value, options);
    }

    public T? Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        if (reader.TryReadNil())
            return null;

        var record = make();
        if (names.Length == 0)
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

            read(ref reader, record, index, options);
            next = index + 1;
        }

        reader.Depth--;
        return record;
    }

    private static IEnumerable<FieldInfo> MembersOf(Type type)
    {
        var inherited = type.BaseType is { } above && above != typeof(object) ? MembersOf(above) : [];
        return inherited.Concat(type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly)
            .Where(field => !field.IsDefined(typeof(OffWireAttribute)))
            .OrderBy(field => field.MetadataToken));
    }

    /// <summary>Senders keep the order of the members, so the next one is the first guess.</summary>
    private int IndexOf(ReadOnlySpan<byte> name, int next)
    {
        if (next < names.Length && name.SequenceEqual(names[next]))
            return next;

        for (var i = 0; i < names.Length; i++)
        {
            if (name.SequenceEqual(names[i]))
                return i;
        }

        return -1;
    }

    private static WriteMembers CompileWriter(FieldInfo[] members)
    {
        var writer = Expression.Parameter(typeof(MessagePackWriter).MakeByRefType());
        var record = Expression.Parameter(typeof(T));
        var options = Expression.Parameter(typeof(MessagePackSerializerOptions));
        var steps = members.SelectMany(member => new[]
        {
            MemberCode.WriteName(writer, member.Name),
            MemberCode.Write(writer, Expression.Field(record, member), options),
        });
        return Expression.Lambda<WriteMembers>(Expression.Block(typeof(void), [.. steps, Expression.Empty()]), writer, record, options).Compile();
    }

    private static ReadMember CompileReader(FieldInfo[] members)
    {
        var reader = Expression.Parameter(typeof(MessagePackReader).MakeByRefType());
        var record = Expression.Parameter(typeof(T));
        var index = Expression.Parameter(typeof(int));
        var options = Expression.Parameter(typeof(MessagePackSerializerOptions));
        var cases = members.Select((member, i) => Expression.SwitchCase(
            Expression.Block(typeof(void), Expression.Assign(Expression.Field(record, member), MemberCode.Read(reader, member.FieldType, options))),
            Expression.Constant(i))).ToArray();
        Expression body = cases.Length == 0 ? Expression.Empty() : Expression.Switch(typeof(void), index, null, null, cases);
        return Expression.Lambda<ReadMember>(body, reader, record, index, options).Compile();
    }
}
