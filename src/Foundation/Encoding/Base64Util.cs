using System.Diagnostics.CodeAnalysis;

namespace Server.Util;

public static class Base64Util
{
    public static bool IsBase64(string? base64Str) => IsBase64(base64Str, out _);

    /// <summary>Of a text with a comma only what follows the first one counts, up to the next: data addresses carry their kind before it.</summary>
    public static bool IsBase64(string? base64Str, [NotNullWhen(true)] out byte[]? bytes)
    {
        bytes = null;
        if (string.IsNullOrEmpty(base64Str))
            return false;
        var pieces = base64Str.Split(',');
        var text = pieces.Length > 1 ? pieces[1] : base64Str;
        // The decoder would skip white space.
        if (text.Length % 4 != 0 || text.Any(char.IsWhiteSpace))
            return false;
        var decoded = new byte[text.Length / 4 * 3];
        if (!Convert.TryFromBase64String(text, decoded, out var length))
            return false;
        bytes = decoded[..length];
        return true;
    }
}
