using System.Linq.Expressions;
using System.Reflection;
using System.Text;
using MessagePack;
using MessagePack.Formatters;

namespace Server.Models;

/// <summary>Writes a record as a map from member names, always whole; reads what it knows and skips the rest.</summary>
internal sealed class RecordFormatter<T> : IMessagePackFormatter<T?> where T : class
{
    private readonly Func<T> make = Expression.Lambda<Func<T>>(Expression.New(typeof(T))).Compile();
    private readonly Member[] members = [.. MembersOf(typeof(T)).Select(Member.Of)];

    public void Serialize(ref MessagePackWriter writer, T? value, MessagePackSerializerOptions options)
    {
        if (value is null)
        {
            writer.WriteNil();
            return;
        }
        writer.WriteMapHeader(members.Length);
        foreach (var member in members)
        {
            writer.WriteRaw(member.EncodedKey);
            member.Write(ref writer, value, options);
        }
    }

    public T? Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        if (reader.TryReadNil())
            return null;
        options.Security.DepthStep(ref reader);
        var record = make();
        if (members.Length == 0)
            reader.Skip();
        else
        {
            var next = 0;
            for (var left = reader.ReadMapHeader(); left > 0; left--)
            {
                if (reader.TryReadNil())
                    reader.Skip();
                else if (Find(ref reader, ref next) is { } member)
                    member.Read(ref reader, record, options);
                else
                    reader.Skip();
            }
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
    private Member? Find(ref MessagePackReader reader, ref int next)
    {
        if (!reader.TryReadStringSpan(out var key))
            key = Encoding.UTF8.GetBytes(reader.ReadString()!);
        for (var i = 0; i < members.Length; i++)
        {
            var at = next + i < members.Length ? next + i : next + i - members.Length;
            if (!key.SequenceEqual(members[at].Name))
                continue;
            next = at + 1 < members.Length ? at + 1 : 0;
            return members[at];
        }
        return null;
    }

    private abstract class Member(string name)
    {
        public readonly byte[] Name = Encoding.UTF8.GetBytes(name);

        /// <summary>Names are shorter than 32 bytes: one byte of header.</summary>
        public readonly byte[] EncodedKey = [(byte)(0xa0 + Encoding.UTF8.GetByteCount(name)), .. Encoding.UTF8.GetBytes(name)];

        public static Member Of(FieldInfo field) =>
            (Member)Activator.CreateInstance(typeof(Member<>).MakeGenericType(typeof(T), field.FieldType), field)!;

        public abstract void Write(ref MessagePackWriter writer, T record, MessagePackSerializerOptions options);

        public abstract void Read(ref MessagePackReader reader, T record, MessagePackSerializerOptions options);
    }

    private sealed class Member<TValue> : Member
    {
        private readonly Func<T, TValue> get;
        private readonly Action<T, TValue> set;
        private IMessagePackFormatter<TValue>? formatter;

        public Member(FieldInfo field) : base(field.Name)
        {
            var record = Expression.Parameter(typeof(T));
            var value = Expression.Parameter(typeof(TValue));
            get = Expression.Lambda<Func<T, TValue>>(Expression.Field(record, field), record).Compile();
            set = Expression.Lambda<Action<T, TValue>>(Expression.Assign(Expression.Field(record, field), value), record, value).Compile();
        }

        public override void Write(ref MessagePackWriter writer, T record, MessagePackSerializerOptions options) =>
            FormatterOf(options).Serialize(ref writer, get(record), options);

        public override void Read(ref MessagePackReader reader, T record, MessagePackSerializerOptions options) =>
            set(record, FormatterOf(options).Deserialize(ref reader, options));

        // Found at first use: records can hold each other.
        private IMessagePackFormatter<TValue> FormatterOf(MessagePackSerializerOptions options) =>
            formatter ??= options.Resolver.GetFormatterWithVerify<TValue>();
    }
}
