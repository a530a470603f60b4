using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Finds the system's fonts. A name that labels use is a role, such as <see cref="Serif"/>, or a font family.</summary>
public static class FontBook
{
    public const string Serif = "Serif";
    public const string Sans = "Sans";

    private static readonly Dictionary<string, string[]> Roles = new()
    {
        [Serif] = ["Noto Serif", "Source Serif 4", "Georgia", "Times New Roman", "DejaVu Serif", "Liberation Serif"],
        [Sans] = ["Noto Sans", "Source Sans 3", "Segoe UI", "Helvetica Neue", "Arial", "DejaVu Sans", "Liberation Sans"],
    };

    private static readonly string[] EmojiFamilies = ["Noto Color Emoji", "Apple Color Emoji", "Segoe UI Emoji"];
    private static readonly Dictionary<(string Font, bool Bold, bool Italic, bool Joins), FontSet> Sets = [];
    private static readonly Dictionary<(string Family, bool Bold, bool Italic), FontFace?> Faces = [];
    private static string language = "";

    /// <summary>
    /// Such as "zh-Hant". Chinese and Japanese write the same characters a little differently. Texts that are laid out already
    /// keep their look.
    /// </summary>
    public static string Language
    {
        get => language;
        set
        {
            if (language == value)
                return;
            language = value;
            Forget();
        }
    }

    /// <summary>
    /// Lets a role use the first of these families that the system has; the others help out with missing characters.
    /// </summary>
    public static void Define(string role, params string[] families)
    {
        Roles[role] = families;
        Forget();
    }

    public static bool Has(string font) => Roles.ContainsKey(font) || Face(font, false, false) is not null;

    /// <param name="joins">Whether letters may melt together, as in "ffi".</param>
    internal static FontSet Find(string font, bool bold, bool italic, bool joins = true)
    {
        if (Sets.TryGetValue((font, bold, italic, joins), out var set))
            return set;
        if (!Has(font))
        {
            Log.Warning($"[FontBook] There is no font \"{font}\"; its texts use {Sans}.");
            set = Find(Sans, bold, italic, joins);
        }
        else
        {
            var families = Roles.GetValueOrDefault(font) ?? [font, .. Roles[font.Contains("Serif") ? Serif : Sans]];
            set = new FontSet(families, bold, italic, joins);
        }
        return Sets[(font, bold, italic, joins)] = set;
    }

    internal static FontFace? Face(string family, bool bold, bool italic)
    {
        if (Faces.TryGetValue((family, bold, italic), out var face))
            return face;
        var typeface = SKFontManager.Default.MatchFamily(family, StyleOf(bold, italic));
        return Faces[(family, bold, italic)] = typeface is null ? null : new FontFace(typeface, bold, italic);
    }

    /// <summary>Null if the system has no font of coloured emoji.</summary>
    internal static FontFace? Emoji => EmojiFamilies.Select(family => Face(family, false, false)).FirstOrDefault(face => face is not null);

    /// <summary>Any font of the system that has the character; null if none has it.</summary>
    internal static FontFace? FaceWith(int codepoint, bool bold, bool italic)
    {
        var found = SKFontManager.Default.MatchCharacter(null, StyleOf(bold, italic), [language], codepoint);
        if (found is null)
            return null;
        var family = found.FamilyName;
        // Some systems hide the family of their helpers.
        if (Face(family, bold, italic) is not { } face)
            return Faces[(family, bold, italic)] = new FontFace(found, bold, italic);
        // Fancy letters are often only in one weight.
        return face.Has(codepoint) ? face : Face(family, found.IsBold, found.IsItalic);
    }

    /// <summary>For a system without any font that a role knows.</summary>
    internal static FontFace Default(bool bold, bool italic) => new(SKTypeface.Default, bold, italic);

    private static void Forget()
    {
        Sets.Clear();
        LineCounter.Forget();
    }

    private static SKFontStyle StyleOf(bool bold, bool italic) => new(
        bold ? SKFontStyleWeight.Bold : SKFontStyleWeight.Normal,
        SKFontStyleWidth.Normal,
        italic ? SKFontStyleSlant.Italic : SKFontStyleSlant.Upright);
}
