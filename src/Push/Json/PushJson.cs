using System.Collections;
using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// JSON that gives no room to a hostile or damaged body: no duplicate names, no lone surrogates, nothing behind the end, and limits on
/// depth, values and length. What it writes is always the same text for the same value, since stored bodies are sent again.
/// </summary>
/// <remarks>
/// Read values are null, bool, long, double (always finite), string, <see cref="IReadOnlyList{T}"/> and
/// <see cref="IReadOnlyDictionary{TKey,TValue}"/> with ordinal keys.
/// </remarks>
public static class PushJson
{
    /// <summary>The root is at depth 0.</summary>
    public const int MaximumDepth = 64;
    public const int MaximumNodes = 100_000;
    public const int MaximumDocumentCharacters = 1_048_576;

    private const int MaximumNumberLength = 128;
    private const string TooDeep = "JSON nesting exceeds the supported depth.";
    private const string TooManyValues = "JSON contains too many values.";
    private const string TooLong = "JSON exceeds the supported document length.";

    /// <param name="maximumDepth">Of values; the root is at depth 0.</param>
    /// <exception cref="FormatException">Says what is wrong and where.</exception>
    public static object? Parse(string json, int maximumDepth = MaximumDepth)
    {
        ArgumentNullException.ThrowIfNull(json);
        if (json.Length > MaximumDocumentCharacters)
            throw new FormatException(TooLong);
        PushHttpValidation.EnsureWellFormedUtf16(json, nameof(json));
        var nodeCount = 0;
        try
        {
            using var document = JsonDocument.Parse(json, new JsonDocumentOptions { AllowDuplicateProperties = false, MaxDepth = maximumDepth + 1 });
            return Read(document.RootElement, 0);
        }
        // The latter for a text with half of a surrogate pair.
        catch (Exception fault) when (fault is JsonException or InvalidOperationException)
        {
            throw new FormatException(fault.Message, fault);
        }

        object? Read(JsonElement element, int depth)
        {
            if (depth > maximumDepth)
                throw new FormatException(TooDeep);
            if (++nodeCount > MaximumNodes)
                throw new FormatException(TooManyValues);
            return element.ValueKind switch
            {
                JsonValueKind.Object => element.EnumerateObject().ToDictionary(static member => member.Name, member => Read(member.Value, depth + 1), StringComparer.Ordinal),
                JsonValueKind.Array => element.EnumerateArray().Select(item => Read(item, depth + 1)).ToList(),
                JsonValueKind.String => element.GetString(),
                JsonValueKind.Number => ReadNumber(element),
                JsonValueKind.Null => null,
                var flag => flag == JsonValueKind.True,
            };
        }
    }

    /// <exception cref="FormatException">Also when the root is something else than an object.</exception>
    public static IReadOnlyDictionary<string, object?> ParseObject(string json) =>
        Parse(json) as IReadOnlyDictionary<string, object?> ?? throw new FormatException("The JSON root must be an object.");

    /// <summary>Compact, with the members of objects in ordinal order.</summary>
    /// <exception cref="ArgumentException">The value can't be written within the limits.</exception>
    public static string Serialize(object? value)
    {
        var writer = new WriterState();
        writer.Write(value, 0);
        return writer.ToString();
    }

    private static object ReadNumber(JsonElement element)
    {
        if (JsonMarshal.GetRawUtf8Value(element).Length > MaximumNumberLength)
            throw new FormatException("A JSON number is too long.");
        if (element.TryGetInt64(out var integer))
            return integer;
        return element.GetDouble() is var real && double.IsFinite(real) ? real : throw new FormatException("An out-of-range JSON number was found.");
    }

    private sealed class WriterState
    {
        private readonly StringBuilder output = new();
        private int nodeCount;

        public override string ToString() => output.ToString();

        private static ArgumentException Fault(string sentence) => new(sentence, "value");

        private void Append(char unit)
        {
            if (output.Length >= MaximumDocumentCharacters)
                throw Fault(TooLong);
            output.Append(unit);
        }

        private void Append(ReadOnlySpan<char> text)
        {
            if (text.Length > MaximumDocumentCharacters - output.Length)
                throw Fault(TooLong);
            output.Append(text);
        }

        public void Write(object? value, int depth)
        {
            if (depth > MaximumDepth)
                throw Fault(TooDeep);
            if (++nodeCount > MaximumNodes)
                throw Fault(TooManyValues);
            switch (value)
            {
                case null:
                    Append("null");
                    break;
                case bool flag:
                    Append(flag ? "true" : "false");
                    break;
                case string text:
                    WriteString(text);
                    break;
                case double or float:
                    if (!double.IsFinite(Convert.ToDouble(value, CultureInfo.InvariantCulture)))
                        throw Fault("JSON numbers must be finite.");
                    Append(((IFormattable)value).ToString(null, CultureInfo.InvariantCulture));
                    break;
                case sbyte or byte or short or ushort or int or uint or long or ulong or decimal:
                    Append(((IFormattable)value).ToString(null, CultureInfo.InvariantCulture));
                    break;
                case DateTimeOffset time:
                    WriteString(time.ToString("yyyy-MM-dd'T'HH:mm:ss.fffffffzzz", CultureInfo.InvariantCulture));
                    break;
                case Guid id:
                    WriteString(id.ToString("D"));
                    break;
                case IReadOnlyDictionary<string, object?> map:
                    WriteObject(map, depth);
                    break;
                case IReadOnlyDictionary<string, string> map:
                    WriteObject(map, depth);
                    break;
                case IDictionary<string, object?> map:
                    WriteObject(new DictionaryView<object?>(map), depth);
                    break;
                case IDictionary<string, string> map:
                    WriteObject(new DictionaryView<string>(map), depth);
                    break;
                case IEnumerable items:
                    WriteArray(items, depth);
                    break;
                default:
                    throw Fault($"Unsupported JSON value type: {value.GetType().Name}.");
            }
        }

        private void WriteObject<T>(IReadOnlyDictionary<string, T> map, int depth)
        {
            if (map.Count > MaximumNodes - nodeCount)
                throw Fault(TooManyValues);
            var names = map.Keys.ToArray();
            if (Array.IndexOf(names, null) >= 0)
                throw Fault("JSON object property names cannot be null.");
            Array.Sort(names, StringComparer.Ordinal);
            Append('{');
            for (var i = 0; i < names.Length; i++)
            {
                if (i > 0)
                    Append(',');
                WriteString(names[i]);
                Append(':');
                Write(map[names[i]], depth + 1);
            }
            Append('}');
        }

        private void WriteArray(IEnumerable items, int depth)
        {
            Append('[');
            var isFirst = true;
            foreach (var item in items)
            {
                if (!isFirst)
                    Append(',');
                isFirst = false;
                Write(item, depth + 1);
            }
            Append(']');
        }

        private void WriteString(string text)
        {
            PushHttpValidation.EnsureWellFormedUtf16(text, "value");
            Append('"');
            var start = 0;
            for (var i = 0; i < text.Length; i++)
            {
                var unit = text[i];
                if (unit is >= ' ' and not ('"' or '\\' or '\u2028' or '\u2029'))
                    continue;
                Append(text.AsSpan(start, i - start));
                start = i + 1;
                Append(unit switch
                {
                    '"' => "\\\"",
                    '\\' => "\\\\",
                    '\b' => "\\b",
                    '\t' => "\\t",
                    '\n' => "\\n",
                    '\f' => "\\f",
                    '\r' => "\\r",
                    _ => string.Create(CultureInfo.InvariantCulture, $"\\u{(int)unit:x4}"),
                });
            }
            Append(text.AsSpan(start));
            Append('"');
        }
    }

    /// <summary>Shows a map that can only be changed as one that can only be read. Copies nothing.</summary>
    private sealed class DictionaryView<T>(IDictionary<string, T> values) : IReadOnlyDictionary<string, T>
    {
        public T this[string key] => values[key];

        public IEnumerable<string> Keys => values.Keys;

        public IEnumerable<T> Values => values.Values;

        public int Count => values.Count;

        public bool ContainsKey(string key) => values.ContainsKey(key);

        public bool TryGetValue(string key, [System.Diagnostics.CodeAnalysis.MaybeNullWhen(false)] out T value) =>
            values.TryGetValue(key, out value);

        public IEnumerator<KeyValuePair<string, T>> GetEnumerator() => values.GetEnumerator();

        IEnumerator IEnumerable.GetEnumerator() => values.GetEnumerator();
    }
}
