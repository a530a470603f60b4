using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Text;

namespace Tamberly.Beaconry.FirebaseOrvane;

/// <summary>
/// Reads a message's envelope. Objects are dictionaries, arrays lists, numbers <see cref="long"/> or <see cref="double"/>. The server's answers
/// have a reader of their own, with other limits.
/// </summary>
internal static class FirebaseOrvaneJson
{
    public const int MaximumJsonLength = 65_536;
    public const int MaximumDepth = 32;

    public static bool TryParseObject(string? text, [NotNullWhen(true)] out Dictionary<string, object?>? root)
    {
        root = null;
        if (string.IsNullOrWhiteSpace(text) || text.Length > MaximumJsonLength)
            return false;
        try
        {
            root = Parse(text);
            return true;
        }
        catch (FormatException)
        {
            return false;
        }
    }

    /// <exception cref="FormatException">Says what is wrong, and where.</exception>
    internal static Dictionary<string, object?> Parse(string text) => new Parser(text).ReadRoot();

    public static string? GetString(Dictionary<string, object?>? map, string name) => map?.GetValueOrDefault(name) as string;

    public static bool GetBoolean(Dictionary<string, object?>? map, string name, bool fallback) =>
        map?.GetValueOrDefault(name) is bool value ? value : fallback;

    public static Dictionary<string, object?>? GetObject(Dictionary<string, object?>? map, string name) =>
        map?.GetValueOrDefault(name) as Dictionary<string, object?>;

    private sealed class Parser(string text)
    {
        private int position;

        private FormatException Fault(string message) =>
            new(string.Create(CultureInfo.InvariantCulture, $"{message} Offset: {position}."));

        public Dictionary<string, object?> ReadRoot()
        {
            SkipWhitespace();
            var root = ReadObject(0);
            SkipWhitespace();
            return position == text.Length ? root : throw Fault("Unexpected content after the root object.");
        }

        private void SkipWhitespace()
        {
            while (position < text.Length && text[position] is ' ' or '\t' or '\n' or '\r')
                position++;
        }

        private bool TryTake(char expected)
        {
            SkipWhitespace();
            if (position >= text.Length || text[position] != expected)
                return false;
            position++;
            SkipWhitespace();
            return true;
        }

        private void Expect(char expected)
        {
            if (!TryTake(expected))
                throw Fault($"Expected '{expected}'.");
        }

        private Dictionary<string, object?> ReadObject(int depth)
        {
            var members = new Dictionary<string, object?>(StringComparer.Ordinal);
            Expect('{');
            if (TryTake('}'))
                return members;
            while (true)
            {
                SkipWhitespace();
                if (position >= text.Length || text[position] != '"')
                    throw Fault("A JSON object property name was expected.");
                var name = ReadString();
                Expect(':');
                if (members.ContainsKey(name))
                    throw Fault("Duplicate JSON property.");
                members.Add(name, ReadValue(depth));
                if (TryTake('}'))
                    return members;
                Expect(',');
            }
        }

        private List<object?> ReadArray(int depth)
        {
            var items = new List<object?>();
            Expect('[');
            if (TryTake(']'))
                return items;
            while (true)
            {
                items.Add(ReadValue(depth));
                if (TryTake(']'))
                    return items;
                Expect(',');
            }
        }

        private object? ReadValue(int depth)
        {
            if (depth > MaximumDepth)
                throw Fault("JSON nesting is too deep.");
            SkipWhitespace();
            if (position >= text.Length)
                throw Fault("A JSON value was expected.");
            return text[position] switch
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

        private object? ReadLiteral(string literal, object? value)
        {
            if (string.CompareOrdinal(text, position, literal, 0, literal.Length) != 0)
                throw Fault("The JSON literal is invalid.");
            position += literal.Length;
            return value;
        }

        private string ReadString()
        {
            position++;
            var read = new StringBuilder();
            while (position < text.Length)
            {
                var unit = text[position++];
                if (unit == '"')
                    return read.ToString();
                if (unit < ' ')
                    throw Fault("Control characters must be escaped in JSON strings.");
                read.Append(unit == '\\' ? ReadEscape() : unit);
            }
            throw Fault("The JSON string is unterminated.");
        }

        private char ReadEscape()
        {
            if (position >= text.Length)
                throw Fault("A JSON escape sequence is incomplete.");
            return text[position++] switch
            {
                '"' => '"',
                '\\' => '\\',
                '/' => '/',
                'b' => '\b',
                'f' => '\f',
                'n' => '\n',
                'r' => '\r',
                't' => '\t',
                'u' => ReadUnicode(),
                _ => throw Fault("The JSON string contains an invalid escape sequence."),
            };
        }

        private char ReadUnicode()
        {
            if (text.Length - position < 4)
                throw Fault("A Unicode escape sequence is incomplete.");
            var unit = 0;
            for (var i = 0; i < 4; i++)
            {
                if (!char.IsAsciiHexDigit(text[position]))
                    throw Fault("A Unicode escape sequence contains a non-hex character.");
                unit = (unit << 4) + Convert.ToInt32(text[position++].ToString(), 16);
            }
            return (char)unit;
        }

        private object ReadNumber()
        {
            var start = position;
            if (text[position] == '-' && ++position >= text.Length)
                throw Fault("A JSON number is incomplete.");
            if (text[position] == '0')
                position++;
            else
                ReadDigits();
            if (position < text.Length && text[position] == '.')
            {
                position++;
                ReadDigits();
            }
            if (position < text.Length && text[position] is 'e' or 'E')
            {
                position++;
                if (position < text.Length && text[position] is '+' or '-')
                    position++;
                ReadDigits();
            }
            var literal = text.AsSpan(start..position);
            if (long.TryParse(literal, NumberStyles.Integer, CultureInfo.InvariantCulture, out var whole))
                return whole;
            return double.TryParse(literal, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) && double.IsFinite(number)
                ? number
                : throw Fault("The JSON number is invalid.");
        }

        private void ReadDigits()
        {
            if (position >= text.Length || !char.IsAsciiDigit(text[position]))
                throw Fault("A digit was expected.");
            while (position < text.Length && char.IsAsciiDigit(text[position]))
                position++;
        }
    }
}
