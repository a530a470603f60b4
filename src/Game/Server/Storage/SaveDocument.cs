using MessagePack;
using Server.Models;

namespace Quorvel.UserData;

/// <summary>The content of a save file: named values of many kinds. Those that nobody asks for stay as they are.</summary>
public sealed class SaveDocument
{
    private readonly Dictionary<string, byte[]> values;

    public SaveDocument() => values = [];

    private SaveDocument(Dictionary<string, byte[]> values) => this.values = values;

    /// <summary>Damaged bytes are an <see cref="InvalidDataException"/>.</summary>
    public SaveDocument(byte[] bytes)
    {
        try
        {
            values = MessagePackSerializer.Deserialize<Dictionary<string, byte[]>>(bytes, MessagePackInitialize.Options) ?? [];
        }
        catch (MessagePackSerializationException exception)
        {
            throw new InvalidDataException("These bytes are no save document.", exception);
        }
    }

    public bool Has(string key) => values.ContainsKey(key);

    /// <param name="value">Kept, not copied.</param>
    public void Put(string key, byte[] value) => values[key] = value;

    public void Put<T>(string key, T value) => values[key] = MessagePackSerializer.Serialize(value, MessagePackInitialize.Options);

    /// <summary>Bytes that were put in as such; empty when missing.</summary>
    public byte[] GetBytes(string key) => values.GetValueOrDefault(key) ?? [];

    /// <summary>A value of another kind counts as missing.</summary>
    public T Get<T>(string key, T fallback)
    {
        if (!values.TryGetValue(key, out var bytes))
            return fallback;
        try
        {
            return MessagePackSerializer.Deserialize<T>(bytes, MessagePackInitialize.Options);
        }
        catch (MessagePackSerializationException exception)
        {
            LogUtil.Error($"[SaveDocument] The value of {key} is no {typeof(T).Name}: {exception.Message}");
            return fallback;
        }
    }

    /// <summary>Later changes of this document don't reach the copy.</summary>
    public SaveDocument Copy() => new(new Dictionary<string, byte[]>(values));

    public byte[] ToBytes() => MessagePackSerializer.Serialize(values, MessagePackInitialize.Options);
}
