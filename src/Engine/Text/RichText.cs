using System.Globalization;
using System.Text;

namespace Fablet.Engine;

/// <summary>How a part of a text differs from the rest.</summary>
/// <param name="Size">0: the style's.</param>
/// <param name="Picture">The name of the picture that stands for this one character.</param>
public sealed record TextFormat(
    bool Bold = false, bool Italic = false, float Size = 0, TextColor? Color = null,
    string? Link = null, string? Effect = null, string? Picture = null)
{
    public static readonly TextFormat Plain = new();
}

/// <param name="End">The index behind the last character.</param>
public readonly record struct TextSpan(int Start, int End, TextFormat Format);

/// <summary>
/// A text with its tags read. Up to their closing tag or the end go &lt;b&gt;, &lt;i&gt;, &lt;color=red&gt; or
/// &lt;color=#B3362F&gt;, &lt;size=30&gt;, &lt;link=id&gt; and &lt;effect=name&gt;; alone stand &lt;br&gt; and
/// &lt;sprite name=id&gt;. A closing tag without an opening one vanishes: texts are cut into pages between the two. Any other tag is
/// shown as it stands.
/// </summary>
public sealed class RichText
{
    /// <summary>Stands for a picture.</summary>
    public const char PictureCharacter = '\uFFFC';

    /// <summary>Invisible; behind a "&lt;" it says that no tag begins here.</summary>
    private const char Joiner = '\u2060';

    private RichText(string text, IReadOnlyList<TextSpan> spans)
    {
        Text = text;
        Spans = spans;
    }

    /// <summary>What the reader sees. Characters are counted in this text.</summary>
    public string Text { get; }

    /// <summary>Cover the text without gaps, in order.</summary>
    public IReadOnlyList<TextSpan> Spans { get; }

    /// <summary>Makes a text from players or the network safe to put between tags: it shows as it was written.</summary>
    public static string Escape(string text) => text.Replace("<", "<" + Joiner);

    public static RichText Plain(string text) => new(text, [new TextSpan(0, text.Length, TextFormat.Plain)]);

    public static RichText Parse(string text) =>
        text.Contains('<') || text.Contains('\r') ? new Parser().Parse(text, int.MaxValue) : Plain(text);

    /// <summary>Reads only until so many characters show.</summary>
    /// <param name="seen">Texts that share so many characters, tags included, have the same start.</param>
    internal static RichText ParseStart(string text, int enough, out int seen)
    {
        var parser = new Parser();
        var start = parser.Parse(text, enough);
        seen = parser.Seen;
        return start;
    }

    /// <summary>The same with a part replaced. The new text looks like what stood at the start of the part.</summary>
    internal RichText Replace(int from, int to, string with)
    {
        var spans = new List<TextSpan>();
        var shift = from + with.Length - to;
        var isPlaced = false;
        foreach (var span in Spans)
        {
            if (span.Start < from)
                spans.Add(span with { End = Math.Min(span.End, from) });
            if (!isPlaced && span.End >= from)
            {
                spans.Add(new TextSpan(from, from + with.Length, span.Format with { Picture = null }));
                isPlaced = true;
            }
            if (span.End > to)
                spans.Add(new TextSpan(Math.Max(span.Start, to) + shift, span.End + shift, span.Format));
        }
        return new RichText(string.Concat(Text.AsSpan(0, from), with, Text.AsSpan(to)), spans);
    }

    /// <summary>
    /// How many characters at the start are the same and look the same. Stops at a picture, whose size may change.
    /// </summary>
    internal int CountSharedStart(RichText other)
    {
        if (this == other)
            return Text.IndexOf(PictureCharacter) is >= 0 and var picture ? picture : Text.Length;
        var shared = Text.AsSpan().CommonPrefixLength(other.Text);
        for (var i = 0; i < Spans.Count && Spans[i].Start < shared; i++)
        {
            if (i == other.Spans.Count || Spans[i].Format.Picture is not null || Spans[i].Format != other.Spans[i].Format)
                return Math.Min(shared, Spans[i].Start);
            if (Spans[i].End != other.Spans[i].End)
                return Math.Min(shared, Math.Min(Spans[i].End, other.Spans[i].End));
        }
        return shared;
    }

    private sealed class Parser
    {
        private readonly StringBuilder shown = new();
        private readonly List<TextSpan> spans = [];
        private readonly Stack<TextColor> colors = new();
        private readonly Stack<float> sizes = new();
        private readonly Stack<string> links = new(), effects = new();
        private int bold, italic, spanStart;
        private TextFormat format = TextFormat.Plain;

        public int Seen { get; private set; }

        public RichText Parse(string text, int enough)
        {
            var at = 0;
            while (at < text.Length && shown.Length < enough)
            {
                var next = text.AsSpan(at).IndexOfAny('<', '\r');
                if (next < 0)
                    next = text.Length - at;
                next = Math.Min(next, enough - shown.Length);
                shown.Append(text, at, next);
                at += next;
                Seen = Math.Max(Seen, at + 2);
                if (at == text.Length || shown.Length == enough)
                    break;
                if (text[at] == '\r')
                {
                    at++;
                    if (at == text.Length || text[at] != '\n')
                        shown.Append('\n');
                    continue;
                }
                var length = text.AsSpan(at).IndexOf('>') + 1;
                Seen = Math.Max(Seen, length > 0 ? at + length : text.Length + 1);
                if (length > 2 && TakesTag(text.AsSpan(at + 1, length - 2)))
                {
                    at += length;
                    continue;
                }
                shown.Append('<');
                at++;
                if (at < text.Length && text[at] == Joiner)
                    at++;
            }
            CloseSpan();
            if (spans.Count == 0)
                spans.Add(new TextSpan(0, 0, format));
            return new RichText(shown.ToString(), spans);
        }

        private bool TakesTag(ReadOnlySpan<char> tag)
        {
            if (tag[0] == '/')
                return Closes(tag[1..]);
            var nameLength = tag.IndexOfAny('=', ' ');
            var name = nameLength < 0 ? tag : tag[..nameLength];
            var value = nameLength < 0 ? default : tag[(nameLength + 1)..].Trim();
            Span<char> lower = stackalloc char[6];
            if (name.Length > lower.Length)
                return false;
            name.ToLowerInvariant(lower);
            switch (lower[..name.Length])
            {
                case "b" when nameLength < 0:
                    bold++;
                    break;
                case "i" when nameLength < 0:
                    italic++;
                    break;
                case "br" when value.IsEmpty || value is "/":
                case "br/":
                    shown.Append('\n');
                    return true;
                case "color" when TextColor.TryParse(Unquote(value), out var color):
                    colors.Push(color);
                    break;
                case "size" when TryReadSize(value, out var size):
                    sizes.Push(size);
                    break;
                case "link" when !value.IsEmpty:
                    links.Push(Unquote(value));
                    break;
                case "effect" when !value.IsEmpty:
                    effects.Push(Unquote(value));
                    break;
                case "sprite" when nameLength > 0 && PictureName(value, isShort: tag[nameLength] == '=') is { Length: > 0 } picture:
                    CloseSpan();
                    shown.Append(PictureCharacter);
                    var around = format;
                    format = format with { Picture = picture };
                    CloseSpan();
                    format = around;
                    return true;
                default:
                    return false;
            }
            ChangeFormat();
            return true;
        }

        private bool Closes(ReadOnlySpan<char> name)
        {
            Span<char> lower = stackalloc char[6];
            if (name.Length > lower.Length)
                return false;
            name.ToLowerInvariant(lower);
            switch (lower[..name.Length])
            {
                case "b":
                    bold = Math.Max(0, bold - 1);
                    break;
                case "i":
                    italic = Math.Max(0, italic - 1);
                    break;
                case "color":
                    colors.TryPop(out _);
                    break;
                case "size":
                    sizes.TryPop(out _);
                    break;
                case "link":
                    links.TryPop(out _);
                    break;
                case "effect":
                    effects.TryPop(out _);
                    break;
                default:
                    return false;
            }
            ChangeFormat();
            return true;
        }

        private void ChangeFormat()
        {
            CloseSpan();
            format = new TextFormat(
                bold > 0,
                italic > 0,
                sizes.TryPeek(out var size) ? size : 0,
                colors.TryPeek(out var color) ? color : null,
                links.TryPeek(out var link) ? link : null,
                effects.TryPeek(out var effect) ? effect : null);
        }

        private void CloseSpan()
        {
            if (shown.Length > spanStart)
                spans.Add(new TextSpan(spanStart, shown.Length, format));
            spanStart = shown.Length;
        }

        private static bool TryReadSize(ReadOnlySpan<char> value, out float size) =>
            float.TryParse(Unquote(value), NumberStyles.Float, CultureInfo.InvariantCulture, out size) && size is >= 1 and <= 1000;

        private static string PictureName(ReadOnlySpan<char> value, bool isShort)
        {
            if (!isShort && value.StartsWith("name"))
            {
                value = value["name".Length..].TrimStart();
                isShort = value.StartsWith("=");
                value = isShort ? value[1..] : value;
            }
            return isShort ? Unquote(value) : "";
        }

        private static string Unquote(ReadOnlySpan<char> value)
        {
            value = value.Trim();
            return (value.Length > 1 && value[0] is '"' or '\'' && value[^1] == value[0] ? value[1..^1] : value).ToString();
        }
    }
}
