using MessagePack;
using MessagePack.Formatters;

namespace Server.Models;

/// <summary>
/// Maps make up most of a player's document. The package's own formatter calls another formatter for each number in
/// them; this one is compiled for the types at hand.
/// </summary>
public sealed class MapFormatter<TKey, TValue> : IMessagePackFormatter<Dictionary<TKey, TValue>?> where TKey : notnull
{
    /// <summary>A larger map grows as it is read: whoever only says that it is large costs no memory.</summary>
    private const int MostAtOnce = 4096;

    public void Serialize(ref MessagePackWriter writer, Dictionary<TKey, TValue>? value, MessagePackSerializerOptions options)
    {
        if (value is null)
        {
            writer.WriteNil();
            return;
        }

        writer.WriteMapHeader(value.Count);
        foreach (var (key, item) in value)
        {
            Write(ref writer, key, options);
            Write(ref writer, item, options);
        }
    }

    public Dictionary<TKey, TValue>? Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        if (reader.TryReadNil())
            return null;

        options.Security.DepthStep(ref reader);
        var count = reader.ReadMapHeader();
        var map = new Dictionary<TKey, TValue>(Math.Min(count, MostAtOnce), options.Security.GetEqualityComparer<TKey>());
        for (var i = 0; i < count; i++)
            map.Add(Read<TKey>(ref reader, options), Read<TValue>(ref reader, options));

        reader.Depth--;
        return map;
    }

    // The compiler keeps one branch of these tests for each kind of number.
    private static void Write<T>(ref MessagePackWriter writer, T value, MessagePackSerializerOptions options)
    {
        if (typeof(T) == typeof(int))
            writer.Write((int)(object)value!);
        else if (typeof(T) == typeof(bool))
            writer.Write((bool)(object)value!);
        else
            GeneratedResolver.FormatterCache<T>.Formatter.Serialize(ref writer, value, options);
    }

    private static T Read<T>(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        if (typeof(T) == typeof(int))
            return (T)(object)reader.ReadInt32();
        if (typeof(T) == typeof(bool))
            return (T)(object)reader.ReadBoolean();
        return GeneratedResolver.FormatterCache<T>.Formatter.Deserialize(ref reader, options);
    }
}
