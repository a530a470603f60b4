using System.Numerics;

namespace Fablet.Engine;

/// <summary>
/// A text in its rectangle. It can be measured at any time, shown or not. Its text may hold the tags of <see cref="RichText"/>;
/// what players wrote belongs into <see cref="RichText.Escape"/> or a label that is plain.
/// </summary>
public sealed class Label : Graphic, ILayoutSource
{
    private string text = "";
    private TextStyle style = new() { Align = TextAlign.Center };
    private Alignment align = Alignment.Center;
    private TextLayout? layout;
    private Vector2 layoutFor, scroll;
    private int reveal = int.MaxValue;
    private double effectsSince;

    [Field("text")]
    public string Text
    {
        get => text;
        set
        {
            value ??= "";
            if (text == value)
                return;
            text = value;
            effectsSince = Time.Now;
            MarkTextChanged();
        }
    }

    /// <summary>A role or family that <see cref="FontBook"/> knows.</summary>
    [Field("font")]
    public string Font
    {
        get => style.Font;
        set => Style = style with { Font = value };
    }

    [Field("size")]
    public float Size
    {
        get => style.Size;
        set => Style = style with { Size = value };
    }

    /// <summary>From baseline to baseline; 0: fitting to the size.</summary>
    [Field("lineHeight")]
    public float LineHeight
    {
        get => style.LineHeight;
        set => Style = style with { LineHeight = value };
    }

    [Field("bold")]
    public bool Bold
    {
        get => style.Bold;
        set => Style = style with { Bold = value };
    }

    [Field("italic")]
    public bool Italic
    {
        get => style.Italic;
        set => Style = style with { Italic = value };
    }

    [Field("letterSpacing")]
    public float LetterSpacing
    {
        get => style.LetterSpacing;
        set => Style = style with { LetterSpacing = value };
    }

    [Field("align")]
    public Alignment Align
    {
        get => align;
        set
        {
            align = value;
            Style = style;
            Redraw.Request();
        }
    }

    /// <summary>False: only the text's own line ends count.</summary>
    [Field("wraps")]
    public bool Wraps
    {
        get => style.Wraps;
        set => Style = style with { Wraps = value };
    }

    /// <summary>Lines about equally long, in place of full ones with a short one at the end.</summary>
    [Field("balanced")]
    public bool IsBalanced
    {
        get => style.IsBalanced;
        set => Style = style with { IsBalanced = value };
    }

    /// <summary>0: any number. What doesn't fit is left out.</summary>
    [Field("maxLines")]
    public int MaxLines
    {
        get => style.MaxLines;
        set => Style = style with { MaxLines = value };
    }

    /// <summary>Ends a text that was cut with "…".</summary>
    [Field("ellipsis")]
    public bool Ellipsis
    {
        get => style.Ellipsis;
        set => Style = style with { Ellipsis = value };
    }

    /// <summary>Above 0: a text too large for the rectangle shrinks, down to this size.</summary>
    [Field("minSize")]
    public float MinSize
    {
        get => style.MinSize;
        set => Style = style with { MinSize = value };
    }

    /// <summary>Shows tags as they are written.</summary>
    [Field("plain")]
    public bool IsPlain
    {
        get => style.IsPlain;
        set => Style = style with { IsPlain = value };
    }

    /// <summary>All of the above at once, but for <see cref="Align"/>, which stays.</summary>
    public TextStyle Style
    {
        get => style;
        set
        {
            value = value with { Align = (TextAlign)((int)align % 3) };
            if (style == value)
                return;
            style = value;
            MarkTextChanged();
        }
    }

    /// <summary>How many characters show, for a typewriter; the text is laid out whole.</summary>
    public int Reveal
    {
        get => reveal;
        set
        {
            if (reveal == value)
                return;
            var (from, to) = reveal < value ? (reveal, value) : (value, reveal);
            reveal = value;
            if (Object is null)
                return;
            if (layout is null)
            {
                Redraw.Request(Object);
                return;
            }
            // While a text is typed, only its new letters are drawn.
            foreach (var area in layout.AreasOf(from, to))
            {
                var place = FromText(area);
                var slack = style.Size / 2;
                Redraw.Request(this, new Rect(place.X - slack, place.Y - slack, place.Width + 2 * slack, place.Height + 2 * slack));
            }
        }
    }

    /// <summary>The text as it stands in the rectangle now.</summary>
    public TextLayout Layout
    {
        get
        {
            // Only a text that can shrink cares for the height.
            var room = new Vector2(Box.Width, style.MinSize > 0 ? Box.Height : float.PositiveInfinity);
            if (layout is null || layoutFor != room)
                (layout, layoutFor) = (TextLayout.Create(text, style, room.X, room.Y), room);
            return layout;
        }
    }

    public int LineCount => Layout.Lines.Count;

    internal override Rect Extent
    {
        get
        {
            var (area, size, slack) = (Box.Area, Layout.Size, style.Size);
            var (width, height) = (Math.Max(area.Width, size.Width) + slack, Math.Max(area.Height, size.Height) + slack);
            return new Rect(area.Center.X - width, area.Center.Y - height, 2 * width, 2 * height);
        }
    }

    /// <summary>The input that this label shows: it adds caret and marks, and the rectangle cuts the text off.</summary>
    internal TextInput? Editor { get; set; }

    /// <summary>Moves the text under the rectangle.</summary>
    internal Vector2 Scroll
    {
        get => scroll;
        set => Change(ref scroll, value);
    }

    /// <summary>The upper left corner of the text's own places.</summary>
    private Vector2 Origin
    {
        get
        {
            var area = Box.Area;
            return new Vector2(area.X, area.Top - (area.Height - Layout.Size.Height) * ((int)align / 3) / 2f) + scroll;
        }
    }

    /// <summary>How many lines another text would take here. Quick: meant for cutting long texts into pages.</summary>
    public int CountLines(string other, int atMost = int.MaxValue - 1) => TextLayout.CountLines(other, style, Box.Width, atMost);

    /// <summary>How high another text would be here.</summary>
    public float HeightOf(string other) => TextLayout.Measure(other, style, Box.Width).Height;

    /// <summary>The id of the link at a point of the screen; null if there is none.</summary>
    public string? LinkAt(Vector2 screen, Camera? camera = null)
    {
        var place = (camera.Alive() ? Object.ToLocal(camera.ScreenToWorld(screen)) : Box.FromScreen(screen)) - Origin;
        return Layout.LinkAt(place.X, -place.Y);
    }

    public LengthWish Measure(int axis)
    {
        if (axis == 0)
            // A hair more, so that rounding doesn't break a line that just fits.
            return new LengthWish(-1, MathF.Ceiling(TextLayout.Measure(text, style).Width) + 1, -1);
        return new LengthWish(-1, style.MinSize > 0 ? TextLayout.Measure(text, style, Box.Width).Height : Layout.Size.Height, -1);
    }

    internal Rect CaretAt(int index) => FromText(Layout.CaretAt(index));

    internal int IndexAt(Vector2 local)
    {
        var place = local - Origin;
        return Layout.IndexAt(place.X, -place.Y);
    }

    internal IEnumerable<Rect> AreasOf(int from, int to) => Layout.AreasOf(from, to).Select(FromText);

    internal override void Paint(Painter painter)
    {
        if (Tint.A <= 0)
            return;
        if (Editor is not null)
        {
            painter.PushClip(Box.Area);
            Editor.PaintMarks(painter);
        }
        if (text.Length > 0)
        {
            var origin = Origin;
            var time = (float)(Time.Now - effectsSince);
            Layout.Draw(painter.Canvas, origin.X, -origin.Y, new TextPaint(Tint) { Reveal = reveal, Time = time, Tint = painter.Tint });
            if (Layout.IsMoving(time) && !Input.IsIdle)
                Redraw.Request(Object);
        }
        if (Editor is not null)
            painter.Pop();
    }

    private Rect FromText(SkiaSharp.SKRect area)
    {
        var origin = Origin;
        return new Rect(origin.X + area.Left, origin.Y - area.Bottom, area.Width, area.Height);
    }

    private void MarkTextChanged()
    {
        layout = null;
        if (Object is null)
            return;
        Redraw.Request(Object);
        Engine.Layout.MarkForRebuild(Box);
    }
}
