using System.Collections;
using System.Globalization;
using System.Text;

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
    /// <exception cref="FormatException">Says what is wrong and at which character.</exception>
    public static object? Parse(string json, int maximumDepth = MaximumDepth)
    {
        ArgumentNullException.ThrowIfNull(json);
        if (json.Length > MaximumDocumentCharacters)
            throw new FormatException(TooLong);
        PushHttpValidation.EnsureWellFormedUtf16(json, nameof(json));
        return new Parser(json, maximumDepth).ReadDocument();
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

    private sealed class Parser(string json, int maximumDepth)
    {
        private int index;
        private int nodeCount;

        public object? ReadDocument()
        {
            SkipSpace();
            var value = ReadValue(0);
            SkipSpace();
            return index == json.Length ? value : throw Fault("Unexpected trailing JSON data.");
        }

        private FormatException Fault(string sentence) =>
            new(string.Create(CultureInfo.InvariantCulture, $"{sentence} Offset {index}."));

        private void SkipSpace()
        {
            while (index < json.Length && json[index] is ' ' or '\t' or '\n' or '\r')
                index++;
        }

        private void Require(char expected)
        {
            if (!TryTake(expected))
                throw Fault($"Expected '{expected}'.");
        }

        private bool TryTake(char wanted)
        {
            if (index >= json.Length || json[index] != wanted)
                return false;
            index++;
            return true;
        }

        private object? ReadValue(int depth)
        {
            if (depth > maximumDepth)
                throw Fault(TooDeep);
            if (++nodeCount > MaximumNodes)
                throw Fault(TooManyValues);
            if (index >= json.Length)
                throw Fault("Unexpected end of JSON.");
            return json[index] switch
            {
                '"' => ReadString(),
                '[' => ReadArray(depth + 1),
                '{' => ReadObject(depth + 1),
                't' => ReadLiteral("true", true),
                'f' => ReadLiteral("false", false),
                'n' => ReadLiteral("null", null),
                _ => ReadNumber(),
            };
        }

        private object? ReadLiteral(string word, object? value)
        {
            if (string.CompareOrdinal(json, index, word, 0, word.Length) != 0)
                throw Fault("An invalid JSON literal was found.");
            index += word.Length;
            return value;
        }

        private Dictionary<string, object?> ReadObject(int depth)
        {
            var members = new Dictionary<string, object?>(StringComparer.Ordinal);
            index++;
            SkipSpace();
            if (TryTake('}'))
                return members;
            while (true)
            {
                SkipSpace();
                if (index >= json.Length || json[index] != '"')
                    throw Fault("A JSON object property name must be a string.");
                var name = ReadString();
                if (members.ContainsKey(name))
                    throw Fault("Duplicate JSON object property names are not allowed.");
                SkipSpace();
                Require(':');
                SkipSpace();
                members.Add(name, ReadValue(depth));
                SkipSpace();
                if (TryTake('}'))
                    return members;
                Require(',');
            }
        }

        private List<object?> ReadArray(int depth)
        {
            var items = new List<object?>();
            index++;
            SkipSpace();
            if (TryTake(']'))
                return items;
            while (true)
            {
                SkipSpace();
                items.Add(ReadValue(depth));
                SkipSpace();
                if (TryTake(']'))
                    return items;
                Require(',');
            }
        }

        private string ReadString()
        {
            Require('"');
            StringBuilder? text = null;
            var start = index;
            while (true)
            {
                if (index >= json.Length)
                    throw Fault("An unterminated JSON string was found.");
                var unit = json[index++];
                if (unit == '"')
                {
                    var rest = json.AsSpan(start, index - 1 - start);
                    return text is null ? rest.ToString() : text.Append(rest).ToString();
                }
                if (unit == '\\')
                {
                    text ??= new StringBuilder();
                    text.Append(json, start, index - 1 - start);
                    ReadEscape(text);
                    start = index;
                }
                else if (unit < ' ')
                {
                    throw Fault("JSON strings cannot contain unescaped control characters.");
                }
                // Unescaped surrogates come in pairs: the whole text was checked before.
            }
        }

        private void ReadEscape(StringBuilder text)
        {
            if (index >= json.Length)
                throw Fault("An incomplete JSON escape was found.");
            var escape = json[index++];
            if (escape == 'u')
            {
                ReadUnicodeEscape(text);
                return;
            }
            text.Append(escape switch
            {
                '"' or '\\' or '/' => escape,
                'b' => '\b',
                'f' => '\f',
                'n' => '\n',
                'r' => '\r',
                't' => '\t',
                _ => throw Fault("An invalid JSON escape was found."),
            });
        }

        private void ReadUnicodeEscape(StringBuilder text)
        {
            const string unpaired = "A JSON unicode escape contains an unpaired surrogate.";
            var first = ReadHexUnit();
            text.Append(first);
            if (char.IsLowSurrogate(first))
                throw Fault(unpaired);
            if (!char.IsHighSurrogate(first))
                return;
            if (index + 1 >= json.Length || json[index] != '\\' || json[index + 1] != 'u')
                throw Fault(unpaired);
            index += 2;
            var second = ReadHexUnit();
            if (!char.IsLowSurrogate(second))
                throw Fault("A JSON unicode escape contains an invalid surrogate pair.");
            text.Append(second);
        }

        private char ReadHexUnit()
        {
            if (json.Length - index < 4)
                throw Fault("An incomplete JSON unicode escape was found.");
            var unit = 0;
            for (var i = 0; i < 4; i++)
            {
                var digit = json[index++];
                if (!char.IsAsciiHexDigit(digit))
                    throw Fault("A JSON unicode escape contains a non-hex character.");
                unit = (unit << 4) | (digit <= '9' ? digit - '0' : (digit | 0x20) - 'a' + 10);
            }
            return (char)unit;
        }

        private object ReadNumber()
        {
            var start = index;
            if (TryTake('-') && index >= json.Length)
                throw Fault("An incomplete JSON number was found.");
            if (TryTake('0'))
            {
                if (index < json.Length && char.IsDigit(json[index]))
                    throw Fault("JSON numbers cannot contain leading zeroes.");
            }
            else
            {
                TakeDigits();
            }
            var isInteger = true;
            if (TryTake('.'))
            {
                isInteger = false;
                TakeDigits();
            }
            if (TryTake('e') || TryTake('E'))
            {
                isInteger = false;
                if (!TryTake('+'))
                    TryTake('-');
                TakeDigits();
            }
            var number = json.AsSpan(start, index - start);
            if (number.Length > MaximumNumberLength)
                throw Fault("A JSON number is too long.");
            if (isInteger && long.TryParse(number, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var integer))
                return integer;
            if (double.TryParse(number, NumberStyles.Float, CultureInfo.InvariantCulture, out var real) && double.IsFinite(real))
                return real;
            throw Fault("An invalid or out-of-range JSON number was found.");
        }

        private void TakeDigits()
        {
            var start = index;
            while (index < json.Length && char.IsAsciiDigit(json[index]))
                index++;
            if (index == start)
                throw Fault("A JSON number is missing required digits.");
        }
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
