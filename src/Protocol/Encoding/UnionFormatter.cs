/*
 * Maps between a record's runtime type and its wire number through two dictionaries that With
 * fills together. Serialize looks up by type and Deserialize by number; both hand over to a Body,
 * which knows the concrete record and calls its formatter. The dictionaries have no lock, so
 * finish the With calls before the formatter is shared.
 */
using MessagePack;
using MessagePack.Formatters;

namespace Server.Models;

/// <summary>Writes one of several records as its number and its body. Unknown numbers and unlisted records become null.</summary>
public sealed class UnionFormatter<TBase> : IMessagePackFormatter<TBase?> where TBase : class
{
    private readonly Dictionary<Type, (int Key, Body Body)> byType = [];
    private readonly Dictionary<int, Body> byKey = [];

    /// <summary>Adds a record that the value can be, with its number on the wire.</summary>
    public UnionFormatter<TBase> With<TRecord>(int key) where TRecord : class, TBase
    {
        // One body serves both directions. Add throws when a type or number is registered twice.
        var body = new Body<TRecord>();
        byType.Add(typeof(TRecord), (key, body));
        byKey.Add(key, body);
        return this;
    }

    public void Serialize(ref MessagePackWriter writer, TBase? value, MessagePackSerializerOptions options)
    {
        // The lookup takes the exact runtime type: an instance of a class derived from a listed
        // record is written as nil.
        if (value is null || !byType.TryGetValue(value.GetType(), out var entry))
        {
            writer.WriteNil();
            return;
        }
        writer.WriteArrayHeader(2);
        // The number always takes five bytes: peers compare them.
        writer.WriteInt32(entry.Key);
        entry.Body.Write(ref writer, value, options);
    }

    public TBase? Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        if (reader.TryReadNil())
            return null;
        if (reader.ReadArrayHeader() != 2)
            throw new MessagePackSerializationException($"Invalid Union data was detected. Type:global::{typeof(TBase).FullName}");
        // Counts this level against the depth limit; the decrement below must match it, or later
        // siblings would seem deeper.
        options.Security.DepthStep(ref reader);
        TBase? value = null;
        // Either branch consumes the body, so the reader ends behind the pair even for an unknown
        // number.
        if (byKey.TryGetValue(reader.ReadInt32(), out var body))
            value = body.Read(ref reader, options);
        else
            reader.Skip();
        reader.Depth--;
        return value;
    }

    private abstract class Body
    {
        public abstract void Write(ref MessagePackWriter writer, TBase value, MessagePackSerializerOptions options);

        public abstract TBase? Read(ref MessagePackReader reader, MessagePackSerializerOptions options);
    }

    private sealed class Body<TRecord> : Body where TRecord : class, TBase
    {
        public override void Write(ref MessagePackWriter writer, TBase value, MessagePackSerializerOptions options) =>
            GeneratedResolver.FormatterCache<TRecord>.Formatter.Serialize(ref writer, (TRecord)value, options);

        public override TBase? Read(ref MessagePackReader reader, MessagePackSerializerOptions options) =>
            GeneratedResolver.FormatterCache<TRecord>.Formatter.Deserialize(ref reader, options);
    }
}
