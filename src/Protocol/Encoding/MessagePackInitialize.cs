using System.Reflection;
using MessagePack;
using MessagePack.Formatters;
using MessagePack.Resolvers;

namespace Server.Models;

/// <summary>Makes the protocol's encoding the default of the whole process. Any thread, any number of times.</summary>
public static class MessagePackInitialize
{
    /// <summary>The deepest document nests 13 levels; more can only be damage or malice.</summary>
    private const int MaxDepth = 64;

    public static MessagePackSerializerOptions Options { get; } = MessagePackSerializerOptions.Standard
        .WithResolver(CompositeResolver.Create(WireResolver.Instance, StandardResolver.Instance))
        .WithSecurity(MessagePackSecurity.TrustedData.WithMaximumObjectGraphDepth(MaxDepth));

    public static void Initialize() => MessagePackSerializer.DefaultOptions = Options;

    private sealed class WireResolver : IFormatterResolver
    {
        public static readonly WireResolver Instance = new();

        public IMessagePackFormatter<T>? GetFormatter<T>() => Cache<T>.Formatter;

        private static class Cache<T>
        {
            public static readonly IMessagePackFormatter<T>? Formatter =
                typeof(T).IsDefined(typeof(WireRecordAttribute), inherit: false) ? Make(typeof(RecordFormatter<>))
                : typeof(T).IsDefined(typeof(WireUnionAttribute), inherit: false) ? Make(typeof(UnionFormatter<>))
                : null;

            private static IMessagePackFormatter<T> Make(Type formatter) =>
                (IMessagePackFormatter<T>)Activator.CreateInstance(formatter.MakeGenericType(typeof(T)))!;
        }
    }
}
