using System.Collections.Concurrent;
using MessagePack;
using MessagePack.Formatters;
using MessagePack.Resolvers;

namespace Server.Models;

/// <summary>
/// Finds the formatters that tools/WireCode has written; numbers, texts and the like have those of the package. Nothing is made by reflection:
/// the game that players start can't.
/// </summary>
public sealed class GeneratedResolver : IFormatterResolver
{
    public static readonly GeneratedResolver Instance = new();

    private static readonly ConcurrentQueue<Func<Type, object?>> Makers = [];

    public IMessagePackFormatter<T>? GetFormatter<T>() => FormatterCache<T>.Formatter;

    /// <summary>Each project with records calls this as soon as it is loaded.</summary>
    /// <param name="make">Answers null for types that the project doesn't know.</param>
    public static void Register(Func<Type, object?> make) => Makers.Enqueue(make);

    private static IMessagePackFormatter<T> Make<T>()
    {
        foreach (var make in Makers)
        {
            if (make(typeof(T)) is { } formatter)
                return (IMessagePackFormatter<T>)formatter;
        }

        return BuiltinResolver.Instance.GetFormatter<T>() ?? throw new MessagePackSerializationException($"{typeof(T)} is neither a record nor a member of one.");
    }

    /// <summary>One formatter per type, made when it is first needed.</summary>
    public static class FormatterCache<T>
    {
        public static readonly IMessagePackFormatter<T> Formatter = Make<T>();
    }
}
