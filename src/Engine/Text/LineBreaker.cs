using System.Globalization;

namespace Fablet.Engine;

/// <summary>A line before it has a place.</summary>
/// <param name="End">The index behind the last character that isn't a space.</param>
/// <param name="Next">Where the next line begins.</param>
/// <param name="Seen">How far the text was read to decide on this line: what follows doesn't matter to it.</param>
/// <param name="IsSplit">It ends inside a word too long for any line.</param>
internal readonly record struct BrokenLine(
    int Start, int End, int Next, int Seen, float Width, float Ascent, float Descent, bool IsSplit = false);

/// <summary>Cuts a text into lines, one after the other.</summary>
/// <param name="start">Where a line begins; earlier ones are left out.</param>
internal sealed class LineBreaker(RichText rich, TextStyle style, float scale, float width, int start = 0)
{
    // Sums of rounded widths must not push a text out of the width that it was measured with.
    private const float Tolerance = 0.01f;

    /// <summary>A word beyond this is measured piece by piece: nearly always the first is too long for the line already.</summary>
    private const int LongWord = 256;

    private readonly string text = rich.Text;
    private readonly float room = style.Wraps ? width + Tolerance : float.PositiveInfinity;
    private int at = start;
    private bool isDone;
    private float ascent, descent;

    // Of the word that the last line was cut in.
    private int splitWordEnd, splitWordNext;

    private int spanIndex = -1;
    private TextSpan span;
    private float spanAscent, spanDescent;

    /// <summary>The format of the character that was entered last, with its fonts and its size.</summary>
    public TextFormat Format => span.Format;

    public FontSet Fonts { get; private set; } = null!;

    public float Size { get; private set; }

    public float Spacing => style.LetterSpacing * scale;

    public bool Next(out BrokenLine line)
    {
        line = default;
        if (isDone)
            return false;
        int start = at, end = at;
        float advance = 0, visible = 0;
        ascent = descent = 0;
        while (true)
        {
            if (at == text.Length || text[at] == '\n')
            {
                if (at == start)
                {
                    Enter(at);
                    TakeHeight();
                }
                isDone = at == text.Length;
                var next = isDone ? at : at + 1;
                // The end of the text is seen too: with more behind it the line could go on.
                line = new BrokenLine(start, end, next, at + 1, visible, ascent, descent);
                at = next;
                return true;
            }

            var (wordEnd, wordNext) = (splitWordEnd, splitWordNext);
            if (at >= wordEnd)
                wordNext = TextBreaks.Next(text, at, out wordEnd);
            float lineAscent = ascent, lineDescent = descent;
            var wordWidth = MeasureWord(at, wordEnd, room - advance, out var measuredEnd);
            if (advance + wordWidth > room && wordEnd > at)
            {
                // To know where a word ends takes a look at what follows.
                var seen = wordNext + 2;
                if (at > start)
                {
                    line = new BrokenLine(start, end, at, seen, visible, lineAscent, lineDescent);
                    return true;
                }
                var cut = Fit(start, measuredEnd, width, out var used);
                if (cut < wordEnd)
                {
                    (splitWordEnd, splitWordNext) = (wordEnd, wordNext);
                    at = cut;
                    line = new BrokenLine(start, cut, cut, seen, used, ascent, descent, IsSplit: true);
                    return true;
                }
            }
            if (wordEnd > at)
            {
                visible = advance + wordWidth;
                end = wordEnd;
            }
            advance += wordWidth + Measure(wordEnd, wordNext);
            at = wordNext;
        }
    }

    /// <summary>How far whole characters reach into the room, but at least one.</summary>
    public int Fit(int from, int to, float room, out float used)
    {
        used = 0;
        var end = from;
        while (end < to)
        {
            Enter(end);
            var (start, stop, before) = (end, Math.Min(to, span.End), used);
            var word = Format.Picture is null ? Shape(start, stop) : null;
            while (end < stop)
            {
                var next = end + StringInfo.GetNextTextElementLength(text.AsSpan(end, stop - end));
                while (next < stop
                    && (word!.Clusters[next - start] == word.Clusters[next - start - 1] || TextBreaks.StaysBehind(text[next])))
                    next++;
                var longer = before + (word?.StartOf(next - start, Size, Spacing) ?? Measure(start, stop));
                if (end > from && longer > room + Tolerance)
                    return end;
                used = longer;
                end = next;
            }
        }
        return end;
    }

    /// <summary>Makes the span around a character the current one.</summary>
    /// <returns>Where it ends.</returns>
    public int Enter(int index)
    {
        if (spanIndex >= 0 && index >= span.Start && index < span.End)
            return span.End;
        var spans = rich.Spans;
        spanIndex = Math.Max(spanIndex, 0);
        while (spanIndex > 0 && spans[spanIndex].Start > index)
            spanIndex--;
        while (spanIndex < spans.Count - 1 && spans[spanIndex].End <= index)
            spanIndex++;
        span = spans[spanIndex];

        var joins = style.LetterSpacing == 0 && Format.Effect is null;
        Fonts = FontBook.Find(style.Font, style.Bold || Format.Bold, style.Italic || Format.Italic, joins);
        Size = (Format.Size > 0 ? Format.Size : style.Size) * scale;
        var half = style.FullLineHeight / style.Size * Size / 2;
        if (Format.Picture is { } picture)
            half = Math.Max(half, InlinePicture.Of(picture).Height * Size / 2);
        var middle = Fonts.CapHeight * Size / 2;
        spanAscent = half + middle;
        spanDescent = half - middle;
        return span.End;
    }

    /// <summary>Shapes characters of the current span.</summary>
    public ShapedWord Shape(int from, int to)
    {
        var isWide = false;
        for (var at = from; at < to && !isWide; at++)
            isWide = text[at] > 0x7F && TextBreaks.IsWideAmongEastAsian(text[at]) && IsAmongEastAsian(at);
        return Fonts.Shape(text.AsSpan(from, to - from), isWide);
    }

    /// <summary>Whether the nearest character that tells is East Asian.</summary>
    private bool IsAmongEastAsian(int index)
    {
        var before = index - 1;
        while (before >= 0 && TextBreaks.IsWideAmongEastAsian(text[before]))
            before--;
        if (before >= 0 && TextBreaks.IsEastAsian(text[before]))
            return true;
        var after = index + 1;
        while (after < text.Length && TextBreaks.IsWideAmongEastAsian(text[after]))
            after++;
        return after < text.Length && TextBreaks.IsEastAsian(text[after]);
    }

    /// <summary>A long word is measured no further than until it is too wide.</summary>
    private float MeasureWord(int from, int to, float room, out int end)
    {
        var sum = 0f;
        for (end = from; to - end > LongWord;)
        {
            var next = end + LongWord;
            while (next < to && !StartsCharacter(next))
                next++;
            sum += Measure(end, next);
            end = next;
            if (sum > room)
                return sum;
        }
        end = to;
        return Measure(from, to);
    }

    private bool StartsCharacter(int index) => !char.IsLowSurrogate(text[index]) && !TextBreaks.StaysBehind(text[index])
        && !TextBreaks.IsMark(text, index) && char.GetUnicodeCategory(text[index]) != UnicodeCategory.Format;

    private float Measure(int from, int to)
    {
        var sum = 0f;
        while (from < to)
        {
            var end = Math.Min(to, Enter(from));
            TakeHeight();
            if (Format.Picture is { } picture)
                sum += InlinePicture.Of(picture).Width * Size + Spacing;
            else
            {
                var word = Shape(from, end);
                sum += word.Width * Size + word.ClusterCount * Spacing;
            }
            from = end;
        }
        return sum;
    }

    private void TakeHeight()
    {
        ascent = Math.Max(ascent, spanAscent);
        descent = Math.Max(descent, spanDescent);
    }
}
