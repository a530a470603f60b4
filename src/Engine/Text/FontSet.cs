/*
 * Turns text into placed glyphs, measured for a text of size 1. Shape answers from its cache or
 * has the text cut into parts that one face can draw, each of which HarfBuzz shapes; the parts are
 * then joined along one running x. FaceOf chooses the face for each text element and remembers its
 * finds by codepoint. The language is read on construction, so a set is valid only until FontBook
 * forgets it.
 */
using System.Globalization;
using System.Text;
using HarfBuzzSharp;
using Buffer = HarfBuzzSharp.Buffer;

namespace Fablet.Engine;

/// <summary>
/// A font of one weight and slant with those that help out where it lacks a character. Keeps the words that it has shaped.
/// </summary>
internal sealed class FontSet
{
    private const int MostWords = 20_000;
    /// <summary>
    /// Shared by all sets and refilled for each part, so only one thread may shape at a time.
    /// </summary>
    private static readonly Buffer Shaping = new();
    private static readonly Feature[] NoLigatures = [Feature.Parse("-liga"), Feature.Parse("-clig")];
    private readonly bool bold, italic;
    private readonly Feature[] features;
    private readonly FontFace main;
    /// <summary>
    /// Looked up only once a character needs them, as many texts get by with the main face.
    /// </summary>
    private readonly Lazy<List<FontFace>> others, eastAsian;
    private readonly Dictionary<int, FontFace?> helpers = [];
    private readonly Dictionary<string, ShapedWord> words = [], wideWords = [];

    public FontSet(string[] families, bool bold, bool italic, bool joins)
    {
        this.bold = bold;
        this.italic = italic;
        features = joins ? [] : NoLigatures;
        main = Existing(families).FirstOrDefault() ?? FontBook.Default(bold, italic);
        others = new(() => [.. Existing(families).Skip(1)]);

        var region = FontBook.Language switch
        {
            "zh-Hant" or "zh-TW" => "TC",
            "zh-HK" => "HK",
            "ja" => "JP",
            "ko" => "KR",
            _ => "SC",
        };
        // The kindred style comes first: for "Noto Serif" and region JP, "Noto Serif CJK JP" is
        // tried before "Noto Sans CJK JP".
        string[] styles = families[0].Contains("Serif") ? ["Serif", "Sans"] : ["Sans", "Serif"];
        eastAsian = new(() => [.. Existing(styles.Select(style => $"Noto {style} CJK {region}"))]);
    }

    public float CapHeight => main.CapHeight;

    /// <summary>Shapes a part of a line that has no tag inside.</summary>
    /// <param name="isWide">Its quotes, dots and dashes are those of Chinese, as wide as a character.</param>
    public ShapedWord Shape(ReadOnlySpan<char> text, bool isWide)
    {
        if (text.IsEmpty)
            return ShapedWord.Empty;
        // The same text can need other faces when wide, so the two kinds must not share entries.
        var known = isWide ? wideWords : words;
        if (known.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(text, out var word))
            return word;
        if (known.Count >= MostWords)
            known.Clear();
        var copy = text.ToString();
        return known[copy] = ShapeAnew(copy, isWide);
    }

    private ShapedWord ShapeAnew(string text, bool isWide)
    {
        var glyphs = new List<ShapedGlyph>(text.Length);
        // For each UTF-16 unit of the text: the x at which it ends, and below, the number of its
        // cluster.
        var ends = new float[text.Length];
        var clusters = new int[text.Length];
        var x = 0f;
        var cluster = 0;
        var start = 0;
        var parts = new List<(FontFace Face, int From, int To)>();
        FontFace? face = null;
        for (var at = 0; at < text.Length;)
        {
            // A letter and its combining marks are one element, so they are never split between
            // two faces.
            var length = StringInfo.GetNextTextElementLength(text.AsSpan(at));
            var next = FaceOf(text.AsSpan(at, length), isWide);
            // Compares references, which works because FontBook hands out the same object for the
            // same family and style.
            if (face is not null && next != face)
            {
                parts.Add((face, start, at));
                start = at;
            }
            face = next;
            at += length;
        }
        // The face is set by now, since Shape turns empty text away.
        parts.Add((face!, start, text.Length));
        // A full stop after an Arabic word stands left of it.
        if (TextBreaks.RunsFromTheRight(text))
            parts.Reverse();
        foreach (var part in parts)
            ShapePart(part.Face, text, part.From, part.To);
        return new ShapedWord([.. glyphs], ends, clusters);

        void ShapePart(FontFace face, string text, int from, int to)
        {
            Shaping.ClearContents();
            // HarfBuzz gets the whole text as context, and its cluster values are indexes into
            // that text, not into the part.
            Shaping.AddUtf16(text.AsSpan(), from, to - from);
            Shaping.GuessSegmentProperties();
            face.Shaper.Shape(Shaping, features);
            var infos = Shaping.GetGlyphInfoSpan();
            var positions = Shaping.GetGlyphPositionSpan();
            var scale = 1f / face.UnitsPerEm;
            // Scripts that run from the right come out with their last cluster first.
            var isReversed = Shaping.Direction == Direction.RightToLeft;
            for (var i = 0; i < infos.Length;)
            {
                var character = (int)infos[i].Cluster;
                var clusterStart = x;
                var first = i;
                for (; i < infos.Length && infos[i].Cluster == character; i++)
                {
                    var position = positions[i];
                    // HarfBuzz counts y upwards and drawing counts it downwards, hence the minus.
                    glyphs.Add(new ShapedGlyph(
                        face, (ushort)infos[i].Codepoint, x + position.XOffset * scale, -position.YOffset * scale, character, cluster));
                    x += position.XAdvance * scale;
                }
                // A cluster reaches to the start of the next one in the text, which from the right
                // is the glyph before. With clusters 2, 1, 0, the one at 1 ends at 2, and the one
                // at 2 ends where the part does.
                var next = isReversed ? first - 1 : i;
                var end = next >= 0 && next < infos.Length ? (int)infos[next].Cluster : to;
                for (var at = character; at < end; at++)
                {
                    // Characters that share a cluster share its width evenly: an "ffi" in one
                    // glyph 0.9 wide, starting at 0, ends at 0.3, 0.6 and 0.9.
                    ends[at] = clusterStart + (x - clusterStart) * (at - character + 1) / (end - character);
                    clusters[at] = cluster;
                }
                cluster++;
            }
        }
    }

    private FontFace FaceOf(ReadOnlySpan<char> character, bool isWide)
    {
        Rune.DecodeFromUtf16(character, out var first, out var length);
        if (isWide && TextBreaks.IsWideAmongEastAsian(character[0]) && eastAsian.Value.Count > 0)
            return eastAsian.Value[0];
        // Text fonts have some of them, too, as plain outlines.
        if ((first.Value >= 0x1F000 || character.Contains('\uFE0F')) && FontBook.Emoji is { } emoji && emoji.Has(first.Value))
            return emoji;
        var face = FaceOf(first.Value) ?? main;
        // Looks at the marks after the first character. If the face lacks one, another face takes
        // the whole element, but only if it has the first character as well.
        while (length < character.Length)
        {
            Rune.DecodeFromUtf16(character[length..], out var mark, out var more);
            length += more;
            if (!IsInvisible(mark) && !face.Has(mark.Value) && FaceOf(mark.Value) is { } other && other.Has(first.Value))
                return other;
        }
        return face;
    }

    /// <summary>Null: no font has it, and the main one shows its box.</summary>
    private FontFace? FaceOf(int codepoint)
    {
        // ASCII stays with the main face without a search, even where that lacks the character.
        if (codepoint < 0x80)
            return main;
        if (helpers.TryGetValue(codepoint, out var face))
            return face;
        // Invisible characters need no glyph, so they don't call for a helper. For the rest the
        // order counts: East Asian fonts go first from 0x2E80 on, so that the language decides the
        // form, and the system's own choice comes last.
        if (main.Has(codepoint) || IsInvisible(new Rune(codepoint)))
            face = main;
        else
            face = (codepoint >= 0x2E80 ? eastAsian.Value.Find(face => face.Has(codepoint)) : null)
                ?? others.Value.Find(face => face.Has(codepoint)) ?? FontBook.FaceWith(codepoint, bold, italic);
        // Null is kept too, so a fruitless search isn't repeated.
        return helpers[codepoint] = face;
    }

    private IEnumerable<FontFace> Existing(IEnumerable<string> families) =>
        families.Select(family => FontBook.Face(family, bold, italic)).OfType<FontFace>();

    /// <summary>
    /// Variation selectors are named by range because Unicode classes them as marks, not as format
    /// characters.
    /// </summary>
    private static bool IsInvisible(Rune rune) =>
        rune.Value is >= 0xFE00 and <= 0xFE0F || Rune.GetUnicodeCategory(rune) is UnicodeCategory.Format or UnicodeCategory.Control;
}
