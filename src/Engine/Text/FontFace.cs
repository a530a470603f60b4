/*
 * Wraps a typeface for the two libraries that need it: AtSize gives Skia fonts for drawing, Shaper
 * a HarfBuzz font for placing glyphs. Both come from the same typeface, so the glyph numbers found
 * by shaping fit the drawing.
 */
using HarfBuzzSharp;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Fablet.Engine;

/// <summary>One font file as it is drawn. Weight and slant that it lacks are imitated.</summary>
internal sealed class FontFace
{
    /// <summary>
    /// Negative leans to the right, as y grows downwards.
    /// </summary>
    private const float Slant = -0.2f;
    private readonly SKTypeface typeface;
    private readonly bool embolden, slants;
    private readonly Dictionary<float, SKFont> fonts = [];
    private readonly SKFont any;
    private Font? shaper;

    public FontFace(SKTypeface typeface, bool bold, bool italic)
    {
        this.typeface = typeface;
        embolden = bold && typeface.FontWeight < (int)SKFontStyleWeight.SemiBold;
        slants = italic && typeface.FontSlant == SKFontStyleSlant.Upright;
        UnitsPerEm = typeface.UnitsPerEm > 0 ? typeface.UnitsPerEm : 1000;
        // Needs the fields above, which AtSize reads. The capitals are measured at size 100, hence
        // the division.
        any = AtSize(100);
        CapHeight = any.Metrics.CapHeight is > 0 and var height ? height / 100 : 0.7f;
    }

    public int UnitsPerEm { get; }

    /// <summary>Of a text of size 1.</summary>
    public float CapHeight { get; }

    public Font Shaper => shaper ??= MakeShaper();

    public bool Has(int codepoint) => any.ContainsGlyph(codepoint);

    /// <summary>Unhinted, so that a text keeps its widths at any scale.</summary>
    public SKFont AtSize(float size)
    {
        if (fonts.TryGetValue(size, out var font))
            return font;
        // Dropped but not disposed, since callers may still hold some of them.
        if (fonts.Count > 100)
            fonts.Clear();
        return fonts[size] = new SKFont(typeface, size, 1, slants ? Slant : 0)
        {
            Embolden = embolden,
            Edging = SKFontEdging.Antialias,
            Hinting = SKFontHinting.None,
            Subpixel = true,
            LinearMetrics = true,
        };
    }

    private Font MakeShaper()
    {
        using var data = typeface.OpenStream(out var index).ToHarfBuzzBlob();
        using var face = new Face(data, index) { UnitsPerEm = UnitsPerEm };
        var made = new Font(face);
        // Positions come out in font units: with 1000 units per em, an advance of 500 is half the
        // text size.
        made.SetScale(UnitsPerEm, UnitsPerEm);
        made.SetFunctionsOpenType();
        return made;
    }
}
