using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>A text in its rectangle.</summary>
public sealed class Label : Graphic, ILayoutSource
{
    private static readonly SKTypeface Face = SKTypeface.FromFamilyName("Noto Sans") ?? SKTypeface.Default;
    private string text = "";
    private float size = 34;
    private Alignment align = Alignment.Center;
    private List<string>? lines;
    private float linesWidth;

    [Field("text")]
    public string Text
    {
        get => text;
        set => ChangeText(ref text, value ?? "");
    }

    [Field("size")]
    public float Size
    {
        get => size;
        set => ChangeText(ref size, value);
    }

    [Field("align")]
    public Alignment Align
    {
        get => align;
        set => Change(ref align, value);
    }

    /// <summary>Shows tags as they are.</summary>
    [Field("plain")]
    public bool IsPlain { get; set; }

    [Field("wraps")]
    public bool Wraps { get; set; } = true;

    /// <summary>Moves the text under the rectangle, which then cuts it off.</summary>
    internal Vector2 Scroll { get; set; }

    private float LineHeight => size * 1.45f;

    internal Rect CaretAt(int index)
    {
        using var font = new SKFont(Face, size);
        var x = Box.Area.X + font.MeasureText(text[..Math.Min(index, text.Length)]);
        return new Rect(x + Scroll.X, Box.Area.Center.Y - LineHeight / 2, 0, LineHeight);
    }

    internal int IndexAt(Vector2 local)
    {
        using var font = new SKFont(Face, size);
        return font.BreakText(text, Math.Max(0, local.X - Scroll.X - Box.Area.X + size / 4));
    }

    internal IEnumerable<Rect> AreasOf(int from, int to)
    {
        var start = CaretAt(from);
        yield return start with { Width = CaretAt(to).X - start.X };
    }

    public LengthWish Measure(int axis)
    {
        if (axis == 1)
            return new LengthWish(-1, Break(Box.Width).Count * LineHeight, -1);
        using var font = new SKFont(Face, size);
        return new LengthWish(-1, text.Split('\n').Max(line => font.MeasureText(line)) + 1, -1);
    }

    internal override void Paint(Painter painter)
    {
        var area = Box.Area;
        using var font = new SKFont(Face, size) { Edging = SKFontEdging.Antialias, Subpixel = true };
        var broken = Break(area.Width);
        var y = area.Top - (area.Height - broken.Count * LineHeight) * ((int)align / 3) / 2f;
        foreach (var line in broken)
        {
            var x = area.X + (area.Width - font.MeasureText(line)) * ((int)align % 3) / 2f;
            painter.Canvas.DrawText(line, x + Scroll.X, -(y - LineHeight / 2 - size * 0.35f), SKTextAlign.Left, font, painter.PaintOf(Tint));
            y -= LineHeight;
        }
    }

    private List<string> Break(float width)
    {
        if (lines is not null && linesWidth == width)
            return lines;
        using var font = new SKFont(Face, size);
        lines = [];
        linesWidth = width;
        if (!Wraps)
            width = float.PositiveInfinity;
        foreach (var paragraph in text.Split('\n'))
        {
            var line = "";
            foreach (var word in paragraph.Split(' '))
            {
                var longer = line.Length == 0 ? word : line + " " + word;
                if (line.Length > 0 && font.MeasureText(longer) > width)
                {
                    lines.Add(line);
                    longer = word;
                }
                line = longer;
            }
            lines.Add(line);
        }
        return lines;
    }

    private void ChangeText<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        lines = null;
        Redraw.Request();
        if (Object is not null)
            Layout.MarkForRebuild(Box);
    }
}
