using SkiaSharp;

namespace Fablet.Engine;

/// <param name="End">The index behind the last character that isn't a space.</param>
/// <param name="Baseline">Distance from the top of the text.</param>
public readonly record struct TextLine(int Start, int End, float X, float Top, float Width, float Height, float Baseline);

/// <param name="End">The index behind its last character.</param>
public readonly record struct TextLink(string Id, int Start, int End);

/// <summary>The room that a text takes.</summary>
public readonly record struct TextSize(float Width, float Height, int Lines);

/// <summary>How a text is drawn this time.</summary>
/// <param name="Color">Of all that no tag colours; its alpha is everybody's.</param>
public readonly record struct TextPaint(Color Color)
{
    /// <summary>How many characters show, for a typewriter.</summary>
    public int Reveal { get; init; } = int.MaxValue;

    /// <summary>Seconds since the effects began.</summary>
    public float Time { get; init; }

    /// <summary>Multiplies every colour, those of tags and pictures too.</summary>
    public Color Tint { get; init; } = Color.White;
}

/// <summary>
/// A text cut into lines and ready to be drawn again and again. Places count from the upper left corner of its area, y down.
/// Characters are counted in <see cref="Text"/>. Main thread only.
/// </summary>
public sealed partial class TextLayout
{
    private readonly List<TextLine> lines = [];
    private readonly List<Run> runs = [];
    private readonly List<Picture> pictures = [];
    private readonly RichText rich;
    private List<TextLink>? links;

    /// <summary>Where each character begins in its line, and where the text ends.</summary>
    private readonly float[] starts;

    private TextLayout(RichText rich, TextStyle style, float width, float scale)
    {
        var broken = new List<BrokenLine>();
        Size = Break(ref rich, style, width, scale, broken);
        this.rich = rich;
        FontSize = style.Size * scale;
        starts = new float[Text.Length + 1];
        Arrange(broken, style, float.IsFinite(width) ? width : Size.Width, scale);
    }

    /// <summary>What the reader sees, without tags.</summary>
    public string Text => rich.Text;

    public IReadOnlyList<TextLine> Lines => lines;

    /// <summary>As the text has them, from its beginning on.</summary>
    public IReadOnlyList<TextLink> Links => links ??= FindLinks();

    public TextSize Size { get; }

    /// <summary>Smaller than the style's when the text had to shrink.</summary>
    public float FontSize { get; }

    /// <summary>Some of it still moves this many seconds after the effects began, so it has to be drawn anew.</summary>
    public bool IsMoving(float time) => runs.Exists(run => run.Effect?.IsOver(time, run.Glyphs.Count) == false);

    /// <param name="height">Only matters to a style that can shrink.</param>
    public static TextLayout Create(
        string text, TextStyle style, float width = float.PositiveInfinity, float height = float.PositiveInfinity)
    {
        var rich = Read(text, style);
        return new TextLayout(rich, style, width, ScaleToFit(rich, style, width, height));
    }

    /// <summary>As large as the layout would be, but nothing is made ready for drawing.</summary>
    public static TextSize Measure(
        string text, TextStyle style, float width = float.PositiveInfinity, float height = float.PositiveInfinity)
    {
        var rich = Read(text, style);
        return Break(ref rich, style, width, ScaleToFit(rich, style, width, height), []);
    }

    /// <summary>The quickest way to learn whether a text fits.</summary>
    /// <param name="atMost">Stops counting when there are more than these, and answers one more.</param>
    public static int CountLines(string text, TextStyle style, float width, int atMost = int.MaxValue - 1) =>
        LineCounter.Count(text, style, width, atMost);

    /// <summary>The place before a character, without width.</summary>
    public SKRect CaretAt(int index)
    {
        index = Math.Clamp(index, 0, Text.Length);
        var line = lines[RowOf(index)];
        return SKRect.Create(starts[index], line.Top, 0, line.Height);
    }

    /// <summary>The character boundary nearest to a point.</summary>
    public int IndexAt(float x, float y)
    {
        var row = 0;
        while (row < lines.Count - 1 && y >= lines[row].Top + lines[row].Height)
            row++;
        var end = row < lines.Count - 1 ? lines[row].End : Text.Length;
        var nearest = lines[row].Start;
        for (var at = nearest; at <= end; at++)
            if (DistanceTo(at) < DistanceTo(nearest) && !(at < Text.Length && char.IsLowSurrogate(Text[at])))
                nearest = at;
        return nearest;

        float DistanceTo(int index) => Math.Abs(EndingAt(row, index) - x);
    }

    /// <summary>The id of the link at a point; null if there is none.</summary>
    public string? LinkAt(float x, float y)
    {
        foreach (var link in Links)
            foreach (var area in AreasOf(link.Start, link.End))
                if (area.Contains(x, y))
                    return link.Id;
        return null;
    }

    /// <summary>The rectangles that cover some characters, one for each line.</summary>
    public IEnumerable<SKRect> AreasOf(int from, int to)
    {
        for (var row = 0; row < lines.Count; row++)
        {
            var line = lines[row];
            var start = Math.Max(from, line.Start);
            var end = Math.Min(to, row < lines.Count - 1 ? line.End : Text.Length);
            if (start < end)
                yield return new SKRect(starts[start], line.Top, EndingAt(row, end), line.Top + line.Height);
        }
    }

    private List<TextLink> FindLinks()
    {
        var found = new List<TextLink>();
        foreach (var span in rich.Spans)
            if (span.Format.Link is { } id)
                // A part in bold or another colour doesn't end it.
                if (found is [.., var last] && last.Id == id && last.End == span.Start)
                    found[^1] = last with { End = span.End };
                else
                    found.Add(new TextLink(id, span.Start, span.End));
        return found;
    }

    private int RowOf(int index)
    {
        var row = lines.Count - 1;
        while (row > 0 && lines[row].Start > index)
            row--;
        return row;
    }

    /// <summary>Where the characters before the index end in this line: the index itself may already stand in the next.</summary>
    private float EndingAt(int row, int index) =>
        index == lines[row].End && index > lines[row].Start ? lines[row].X + lines[row].Width : starts[index];

    private static RichText Read(string text, TextStyle style) => style.IsPlain ? RichText.Plain(text) : RichText.Parse(text);

    /// <summary>The largest whole size at which the text fits its area without cutting a word.</summary>
    private static float ScaleToFit(RichText rich, TextStyle style, float width, float height)
    {
        if (style.MinSize <= 0 || style.MinSize >= style.Size || Fits(1))
            return 1;
        int small = (int)MathF.Ceiling(style.MinSize), large = (int)MathF.Ceiling(style.Size);
        while (large - small > 1)
        {
            var middle = (small + large) / 2;
            if (Fits(middle / style.Size))
                small = middle;
            else
                large = middle;
        }
        return small / style.Size;

        bool Fits(float scale)
        {
            var breaker = new LineBreaker(rich, style, scale, width);
            var count = 0;
            var used = 0f;
            while (breaker.Next(out var line))
            {
                used += line.Ascent + line.Descent;
                count++;
                if (line.IsSplit || line.Width > width + 0.01f || used > height + 0.01f || style.MaxLines > 0 && count > style.MaxLines)
                    return false;
            }
            return true;
        }
    }

    private static TextSize Break(ref RichText rich, TextStyle style, float width, float scale, List<BrokenLine> lines)
    {
        var isWhole = BreakAll(rich);
        if (style.Ellipsis && !isWhole)
            rich = Shorten(rich, lines.Count - 1, rich.Text.Length);
        if (style.Ellipsis && !style.Wraps)
            for (var row = lines.Count - 1; row >= 0; row--)
                if (lines[row].Width > width)
                    rich = Shorten(rich, row, lines[row].End);
        if (style.IsBalanced && isWhole && lines.Count > 1 && float.IsFinite(width))
            Balance(rich);

        float widest = 0, height = 0;
        foreach (var line in lines)
        {
            widest = Math.Max(widest, line.Width);
            height += line.Ascent + line.Descent;
        }
        return new TextSize(widest, height, lines.Count);

        bool BreakAll(RichText text)
        {
            lines.Clear();
            var breaker = new LineBreaker(text, style, scale, width);
            while (breaker.Next(out var line))
            {
                if (style.MaxLines > 0 && lines.Count == style.MaxLines)
                    return false;
                lines.Add(line);
            }
            return true;
        }

        void Balance(RichText text)
        {
            var count = lines.Count;
            // The narrowest room that takes no further line.
            var (tooNarrow, enough) = (width / 2, width);
            while (enough - tooNarrow > style.Size * scale / 4)
            {
                width = (tooNarrow + enough) / 2;
                if (BreakAll(text) && lines.Count == count && !lines.Exists(static line => line.IsSplit))
                    enough = width;
                else
                    tooNarrow = width;
            }
            width = enough;
            BreakAll(text);
        }

        RichText Shorten(RichText whole, int row, int to)
        {
            var line = lines[row];
            var breaker = new LineBreaker(whole, style, scale, width);
            // How wide the dots are depends on what they follow, so try.
            for (var room = width; ; room -= style.Size * scale / 4)
            {
                var end = breaker.Fit(line.Start, line.End, room, out _);
                while (end > line.Start && whole.Text[end - 1] is ' ' or ',' or ';' or ':' or '.' or '…' or '，' or '、' or '。')
                    end--;
                var shortened = whole.Replace(end, to, "…");
                // The dots may even have moved up to the word before.
                var fits = BreakAll(shortened) && lines[Math.Min(row, lines.Count - 1)].Width <= width;
                if (fits || room <= 0)
                    return shortened;
            }
        }
    }
}
