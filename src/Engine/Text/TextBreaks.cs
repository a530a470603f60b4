using System.Globalization;

namespace Fablet.Engine;

/// <summary>
/// Where lines may end: behind spaces and hyphens, and between the characters of scripts that write without spaces.
/// </summary>
internal static class TextBreaks
{
    /// <summary>Can't begin a line.</summary>
    private const string Closing =
        ".,;:!?)]}%…‥·°′″’”»›" +
        "、。，．：；！？）］｝」』】〉》〕〗〙〛〞〟｠｣､｡％‰℃￠々〻ー゛゜ゝゞヽヾ・—―–～〜" +
        "ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶㇰㇱㇲㇳㇴㇵㇶㇷㇸㇹㇺㇻㇼㇽㇾㇿ";

    /// <summary>Can't end a line.</summary>
    private const string Opening = "([{¿¡“‘„‚«‹（［｛「『【〈《〔〖〘〚〝｟｢￥＄￡";

    private static readonly bool[] IsClosing = Table(Closing), IsOpening = Table(Opening);

    /// <summary>The next part that no line end may cut.</summary>
    /// <param name="wordEnd">Where the spaces behind it begin; they never begin a line.</param>
    /// <returns>Where the part after it begins. A line feed always ends the part and stays outside.</returns>
    public static int Next(ReadOnlySpan<char> text, int start, out int wordEnd)
    {
        var at = start;
        while (at < text.Length && text[at] != '\n')
        {
            if (IsSpace(text[at]))
            {
                var spaces = at;
                while (at < text.Length && IsSpace(text[at]))
                    at++;
                if (at < text.Length && text[at] != '\n' && StaysWithSpace(text, spaces, at))
                    continue;
                wordEnd = spaces;
                return at;
            }
            var next = at + (char.IsHighSurrogate(text[at]) && at + 1 < text.Length && char.IsLowSurrogate(text[at + 1]) ? 2 : 1);
            if (next < text.Length && CanBreak(text, start, at, next))
            {
                wordEnd = next;
                return next;
            }
            at = next;
        }
        wordEnd = at;
        return at;
    }

    /// <summary>Can't stand at a line's beginning.</summary>
    public static bool StaysBehind(char character) => IsClosing[character];

    /// <summary>Kana, Chinese characters, their punctuation and Korean syllables.</summary>
    public static bool IsEastAsian(char character) => character
        is >= '\u2E80' and <= '\uA4CF' or >= '\uAC00' and <= '\uD7A3' or >= '\uF900' and <= '\uFAFF'
        or >= '\uFE30' and <= '\uFE4F' or >= '\uFF00' and <= '\uFFEF' or >= '\uD840' and <= '\uD8BF';

    /// <summary>These marks have one form in Chinese texts and another elsewhere.</summary>
    public static bool IsWideAmongEastAsian(char character) => character is '“' or '”' or '‘' or '’' or '…' or '—' or '·';

    private static bool IsSpace(char character) => character is ' ' or '\t' or '\u3000' or '\u1680' or '\u205F'
        or >= '\u2000' and <= '\u200B' and not '\u2007';

    private static bool CanBreak(ReadOnlySpan<char> text, int start, int at, int next)
    {
        char left = text[at], right = text[next];
        // The quick way out for nearly everything.
        if (char.IsAsciiLetterOrDigit(left) && right < 0x80)
            return false;
        if (right == '\n' || IsSpace(right) || IsClosing[right] || IsOpening[left]
            || IsGlue(left) || IsGlue(right) || IsMark(text, next))
            return false;
        if (IsEastAsian(left) || IsEastAsian(right) || IsPicture(left) || IsPicture(right))
            return true;
        if (left is not ('-' or '‐' or '–' or '—') || !(char.IsLetter(right) || IsOpening[right]))
            return false;
        while (at > start && text[at] == left)
            at--;
        if (left is '–' or '—' || IsOpening[right])
            return char.IsLetter(text[at]);
        // "e-mail" and "dit-il" stay whole: one or two letters make no line's end or beginning.
        return at > start && next + 2 < text.Length && char.IsLetter(text[at]) && char.IsLetter(text[at - 1])
            && char.IsLetter(text[next + 1]) && char.IsLetter(text[next + 2]);
    }

    /// <summary>French sets spaces inside its quotes, before its marks, and in numbers: « Vraiment ? 1 260 pour 9,99 € ? »</summary>
    private static bool StaysWithSpace(ReadOnlySpan<char> text, int spaces, int next)
    {
        var after = next + 1 < text.Length ? text[next + 1] : ' ';
        if (text[next] is '!' or '?' or ':' or ';' or '»' && !char.IsLetterOrDigit(after))
            return true;
        if (spaces == 0)
            return false;
        if (char.IsAsciiDigit(text[spaces - 1]))
            return text[next] is '%' or '€' or '£' or '$' || IsThousands(text[next..]);
        if (text[spaces - 1] != '«')
            return false;
        // Behind a word the mark closes »a German quote«.
        var before = spaces > 1 ? text[spaces - 2] : ' ';
        return !char.IsLetterOrDigit(before) && before is not ('.' or ',' or '!' or '?' or '…');
    }

    private static bool IsThousands(ReadOnlySpan<char> text) =>
        text.Length >= 3 && char.IsAsciiDigit(text[0]) && char.IsAsciiDigit(text[1]) && char.IsAsciiDigit(text[2]) && !(text.Length > 3 && char.IsLetterOrDigit(text[3]));

    /// <summary>The text has letters of a script that runs from right to left.</summary>
    public static bool HasLettersFromTheRight(ReadOnlySpan<char> text) =>
        text.ContainsAnyInRange('\u0590', '\u08FF') || text.ContainsAnyInRange('\uFB1D', '\uFDFF') || text.ContainsAnyInRange('\uFE70', '\uFEFE');

    /// <summary>The text's first letter is of such a script.</summary>
    public static bool RunsFromTheRight(ReadOnlySpan<char> text)
    {
        foreach (var character in text)
            if (HasLettersFromTheRight([character]))
                return true;
            else if (char.IsLetterOrDigit(character))
                return false;
        return false;
    }

    /// <summary>Emoji count.</summary>
    private static bool IsPicture(char character) => character is RichText.PictureCharacter or >= '\uD83C' and <= '\uD83E';

    private static bool IsGlue(char character) =>
        character is '\u00A0' or '\u202F' or '\u2007' or '\u2060' or '\u200D' or '\uFEFF';

    /// <summary>Belongs to the character before it.</summary>
    public static bool IsMark(ReadOnlySpan<char> text, int at)
    {
        var character = text[at];
        if (character < 0x300)
            return false;
        if (character is >= '\uFE00' and <= '\uFE0F')
            return true;
        // Skin tones, and the second half of a flag.
        if (character == '\uD83C' && at + 1 < text.Length)
            return text[at + 1] is >= '\uDFFB' and <= '\uDFFF' or >= '\uDDE6' and <= '\uDDFF';
        return char.GetUnicodeCategory(character)
            is UnicodeCategory.NonSpacingMark or UnicodeCategory.SpacingCombiningMark or UnicodeCategory.EnclosingMark;
    }

    private static bool[] Table(string characters)
    {
        var table = new bool[char.MaxValue + 1];
        foreach (var character in characters)
            table[character] = true;
        return table;
    }
}
