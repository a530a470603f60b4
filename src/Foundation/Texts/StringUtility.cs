/*
 * Small string helpers without state; prefix and suffix tests compare ordinally, so culture plays
 * no part and case counts, and the Custom pair only forwards to them.
 */
using System.Diagnostics.CodeAnalysis;

public static class StringUtility
{
    public static bool IsNullOrEmpty([NotNullWhen(false)] string? s) => string.IsNullOrEmpty(s);

    public static bool BeginsWith(string left, string right) => left.StartsWith(right, StringComparison.Ordinal);

    public static bool FinishesWith(string left, string right) => left.EndsWith(right, StringComparison.Ordinal);

    public static bool CustomStartsWith(string a, string b) => BeginsWith(a, b);

    public static bool CustomEndsWith(string a, string b) => FinishesWith(a, b);

    [return: NotNullIfNotNull(nameof(str))]
    public static string? RemoveWhitespaces(string? str) => str is null ? null : string.Concat(str.Where(letter => !char.IsWhiteSpace(letter)));

    /// <summary>Authored texts hold their line breaks as a backslash and an n.</summary>
    [return: NotNullIfNotNull(nameof(a))]
    public static string? LineEndingFix(string? a) => a?.Replace("\\n", "\n", StringComparison.Ordinal);

    /// <summary>True when something was cut off.</summary>
    public static bool Truncate(string? src, int length, out string? dst)
    {
        dst = src;
        // Text that already fits comes back whole: "abc" with length 3 answers false and leaves
        // dst as "abc".
        if (string.IsNullOrEmpty(src) || length >= src.Length)
            return false;
        // "abcd" with length 2 gives "ab". The length counts UTF-16 units and must not be
        // negative, or the slice throws.
        dst = src[..length];
        return true;
    }
}
