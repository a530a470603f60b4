using System.Collections.Concurrent;
using MessagePack;
using MessagePack.Formatters;
using MessagePack.Resolvers;

namespace Server.Models;

/// <summary>Finds the formatters that tools/WireCode has written. Types that are in no record have that of the package.</summary>
public sealed class WireResolver : IFormatterResolver
{
    public static readonly WireResolver Instance = new();

    private static readonly ConcurrentQueue<Func<Type, object?>> Makers = [];

    public IMessagePackFormatter<T>? GetFormatter<T>() => Known<T>.Formatter;

    /// <summary>Each project with records calls this as soon as it is loaded.</summary>
    /// <param name="make">Answers null for types that the project doesn't know.</param>
    public static void Register(Func<Type, object?> make) => Makers.Enqueue(make);

    private static object Make(Type type)
    {
        foreach (var make in Makers)
        {
            if (make(type) is { } formatter)
                return formatter;
        }

        // The game's settings have maps that are in no record.
        return type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Dictionary<,>)
            ? Activator.CreateInstance(typeof(MapFormatter<,>).MakeGenericType(type.GenericTypeArguments))!
            : StandardResolver.Instance.GetFormatterDynamic(type)!;
    }

    /// <summary>One formatter per type, made when it is first needed.</summary>
    public static class Known<T>
    {
        public static readonly IMessagePackFormatter<T> Formatter = (IMessagePackFormatter<T>)Make(typeof(T));
    }
}
