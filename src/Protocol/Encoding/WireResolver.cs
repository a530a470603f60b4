using MessagePack;
using MessagePack.Formatters;
using MessagePack.Resolvers;

namespace Server.Models;

/// <summary>Gives records and unions their own formatters, and every other type that of the package.</summary>
internal sealed class WireResolver : IFormatterResolver
{
    public static readonly WireResolver Instance = new();

    public IMessagePackFormatter<T>? GetFormatter<T>() => Known<T>.Formatter;

    /// <summary>One formatter per type, made when it is first needed.</summary>
    public static class Known<T>
    {
        public static readonly IMessagePackFormatter<T>? Formatter =
            typeof(T).IsDefined(typeof(WireRecordAttribute), inherit: false) ? Make(typeof(RecordFormatter<>))
            : typeof(T).IsDefined(typeof(WireUnionAttribute), inherit: false) ? Make(typeof(UnionFormatter<>))
            : typeof(T).IsGenericType && typeof(T).GetGenericTypeDefinition() == typeof(Dictionary<,>) ? Make(typeof(MapFormatter<,>))
            : StandardResolver.Instance.GetFormatter<T>();

        private static IMessagePackFormatter<T> Make(Type formatter) =>
            (IMessagePackFormatter<T>)Activator.CreateInstance(formatter.MakeGenericType(typeof(T).IsGenericType ? typeof(T).GetGenericArguments() : [typeof(T)]))!;
    }
}
