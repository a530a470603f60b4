using System.Globalization;

namespace Fablet.Engine;

/// <summary>A line before it has a place.</summary>
/// <param name="End">The index behind the last character that isn't a space.</param>
/// <param name="Next">Where the next line begins.</param>
/// <param name="IsSplit">It ends inside a word too long for any line.</param>
internal readonly record struct BrokenLine(int Start, int End, int Next, float Width, float Ascent, float Descent, bool IsSplit);

/// <summary>Cuts a text into lines, one after the other.</summary>
internal sealed class LineBreaker(RichText rich, TextStyle style, float scale, float width)
{
    // Sums of rounded widths must not push a text out of the width that it was measured with.
    private const float Tolerance = 0.01f;
    private readonly string text = rich.Text;
    private int at, span;
    private bool isDone;
    private FontSet? fonts;
    private int fontsSpan = -1;
    private float ascent, descent;

    public float Scale => scale;

    public bool Next(out BrokenLine line)
    {
        line = default;
        if (isDone)
            return false;
        var start = at;
        int end = start;
        float advance = 0, visible = 0;
        ascent = descent = 0;
        while (true)
        {
            if (at == text.Length || text[at] == '\n')
            {
                isDone = at == text.Length;
                if (start == at)
                    TakeHeight(SpanAt(Math.Min(at, Math.Max(0, text.Length - 1))));
                line = new BrokenLine(start, end, isDone ? at : ++at, visible, ascent, descent, false);
                return true;
            }

            var next = TextBreaks.Next(text, at, out var wordEnd);
            float lineAscent = ascent, lineDescent = descent;
            var wordWidth = Measure(at, wordEnd);
            if (style.Wraps && advance + wordWidth > width + Tolerance && wordEnd > at)
            {
                if (at > start)
                {
                    line = new BrokenLine(start, end, at, visible, lineAscent, lineDescent, false);
                    return true;
                }
                var cut = Fit(start, wordEnd, width, out var used);
                if (cut < wordEnd)
                {
                    at = cut;
                    line = new BrokenLine(start, cut, cut, used, ascent, descent, true);
                    return true;
                }
            }
            if (wordEnd > at)
            {
                visible = advance + wordWidth;
                end = wordEnd;
            }
            advance += wordWidth + Measure(wordEnd, next);
            at = next;
        }
    }

    /// <summary>How far whole characters reach into the room, but at least one.</summary>
    public int Fit(int from, int to, float room, out float used)
    {
        used = 0;
        var end = from;
        while (end < to)
        {
            var current = SpanAt(end);
            var start = end;
            var stop = Math.Min(to, current.End);
            var word = current.Format.Picture is null ? FontsOfCurrent(current).Shape(text.AsSpan(start, stop - start)) : null;
            var before = used;
            while (end < stop)
            {
                var next = end + StringInfo.GetNextTextElementLength(text.AsSpan(end, stop - end));
                while (word is not null && next < stop && word.Clusters[next - start] == word.Clusters[next - start - 1])
                    next++;
                var longer = before + (word?.StartOf(next - start, SizeOf(current.Format), style.LetterSpacing * scale) ?? WidthOf(current, start, stop));
                if (end > from && longer > room + Tolerance)
                    return end;
                used = longer;
                end = next;
            }
        }
        return end;
    }

    /// <summary>Shapes a part of a line piece by piece, each within one span.</summary>
    public float Measure(int from, int to)
    {
        var sum = 0f;
        while (from < to)
        {
            var current = SpanAt(from);
            var end = Math.Min(to, current.End);
            sum += WidthOf(current, from, end);
            TakeHeight(current);
            from = end;
        }
        return sum;
    }

    public float SizeOf(TextFormat format) => (format.Size > 0 ? format.Size : style.Size) * scale;

    public FontSet FontsOf(TextFormat format) => FontBook.Find(style.Font, style.Bold || format.Bold, style.Italic || format.Italic);

    public TextSpan SpanAt(int index)
    {
        while (span > 0 && rich.Spans[span].Start > index)
            span--;
        while (span < rich.Spans.Count - 1 && rich.Spans[span].End <= index)
            span++;
        return rich.Spans[span];
    }

    private float WidthOf(in TextSpan current, int from, int to)
    {
        if (current.Format.Picture is { } picture)
            return InlinePicture.Of(picture).Width * SizeOf(current.Format) + style.LetterSpacing * scale;
        var word = FontsOfCurrent(current).Shape(text.AsSpan(from, to - from));
        return word.Width * SizeOf(current.Format) + word.ClusterCount * style.LetterSpacing * scale;
    }

    private void TakeHeight(in TextSpan current)
    {
        var size = SizeOf(current.Format);
        var half = style.FullLineHeight / style.Size * size / 2;
        var middle = FontsOfCurrent(current).CapHeight * size / 2;
        if (current.Format.Picture is { } picture)
            half = Math.Max(half, InlinePicture.Of(picture).Height * size / 2);
        ascent = Math.Max(ascent, half + middle);
        descent = Math.Max(descent, half - middle);
    }

    private FontSet FontsOfCurrent(in TextSpan current)
    {
        if (fontsSpan == span && fonts is not null)
            return fonts;
        fontsSpan = span;
        return fonts = FontsOf(current.Format);
    }
}
