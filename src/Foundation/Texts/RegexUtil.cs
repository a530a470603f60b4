/*
 * Checks e-mail addresses and URLs with patterns generated at build time, and wraps Regex for
 * patterns of the caller's own. The e-mail pattern is put together from the constants below, local
 * part first, then the domain's labels.
 */
using System.Text.RegularExpressions;

/// <summary>Checks of what players type.</summary>
public static partial class RegexUtil
{
    private const int MaxEmailAddressLength = 64;

    // Letters beyond ASCII that addresses may hold.
    private const string Wide = @"\u00A0-\uD7FF\uF900-\uFDCF\uFDF0-\uFFEF";
    private const string Atom = @"([a-z]|\d|[!#\$%&'\*\+\-\/=\?\^_`{\|}~]|[" + Wide + "])+";
    private const string Fold = @"(((\x20|\x09)*(\x0d\x0a))?(\x20|\x09)+)?";
    private const string Quoted = @"(\x22)(" + Fold + @"(([\x01-\x08\x0b\x0c\x0e-\x1f\x7f]|\x21|[\x23-\x5b]|[\x5d-\x7e]|[" + Wide
        + @"])|(\\([\x01-\x09\x0b\x0c\x0d-\x7f]|[" + Wide + "]))))*" + Fold + @"(\x22)";
    private const string Inside = @"([a-z]|\d|-|\.|_|~|[" + Wide + "])*";
    /// <summary>
    /// One letter or digit, or several characters with a letter or digit at both ends: "a-b" fits,
    /// "-a" does not.
    /// </summary>
    private const string Label = @"(([a-z]|\d|[" + Wide + @"])|(([a-z]|\d|[" + Wide + "])" + Inside + @"([a-z]|\d|[" + Wide + "])))";
    private const string LastLabel = "(([a-z]|[" + Wide + "])|(([a-z]|[" + Wide + "])" + Inside + "([a-z]|[" + Wide + "])))";
    private const string Email = "^((" + Atom + @"(\." + Atom + ")*)|(" + Quoted + "))@(" + Label + @"\.)+" + LastLabel + @"\.?$";

    // Nested repetitions: a text made for it would keep the pattern busy for minutes.
    private const int PatienceMilliseconds = 250;

    public static bool MatchEmail(string? email)
    {
        if (string.IsNullOrEmpty(email) || email.Length > MaxEmailAddressLength)
            return false;
        // Running out of time counts as no match, so the caller never sees the exception.
        try { return EmailRegex().IsMatch(email); }
        catch (RegexMatchTimeoutException) { return false; }
    }

    public static bool MatchUrl(string? url) => !string.IsNullOrEmpty(url) && UrlRegex().IsMatch(url);

    /// <summary>
    /// Pattern first, text second, the reverse of Regex's own order; a malformed pattern throws.
    /// </summary>
    public static bool IsMatch(string reg, string str) => Regex.IsMatch(str, reg);

    public static Match GetMatch(string reg, string str) => Regex.Match(str, reg);

    public static MatchCollection GetMatchs(string reg, string str) => Regex.Matches(str, reg);

    [GeneratedRegex(Email, RegexOptions.IgnoreCase | RegexOptions.ExplicitCapture, PatienceMilliseconds)]
    private static partial Regex EmailRegex();

    /// <summary>
    /// Case counts here, unlike in the e-mail pattern.
    /// </summary>
    [GeneratedRegex(@"^((https|http|ftp|rtsp|mms)?:\/\/)[^\s]+")]
    private static partial Regex UrlRegex();
}
