using System.Text.RegularExpressions;

namespace Quorvel.UI;

/// <summary>
/// Makes what players wrote harmless to the page that shows it: tags are only letters, a text keeps to its own lines, and nothing towers over the
/// others' words.
/// </summary>
internal static partial class PlayerText
{
    public static string Show(string? text) => RichText.Escape(Towers().Replace(Breaks().Replace(text ?? "", " "), "$1"));

    /// <summary>Marks on one letter; no language needs more.</summary>
    [GeneratedRegex(@"(\p{M}{5})\p{M}+")]
    private static partial Regex Towers();

    /// <summary>Players have one line to write in.</summary>
    [GeneratedRegex(@"[\n-\r\u0085\u2028\u2029]+")]
    private static partial Regex Breaks();
}
