using System.Security.Cryptography;
using System.Text;

namespace Tamberly.Beaconry.Core;

/// <summary>Bytes as a line of text: version, content and its hash, so that a damaged one is never taken for whole.</summary>
internal static class PushRecordText
{
    private const char Separator = '|';
    private const int HashLength = 64;

    public static string Encode(string version, byte[] payload) =>
        version + Separator + Convert.ToBase64String(payload) + Separator + HashOf(payload);

    /// <summary>Null: it isn't such a record.</summary>
    public static byte[]? Decode(string version, string text, int maximumLength)
    {
        if (text.Length > maximumLength || text.Split(Separator) is not [var first, { Length: > 0 } content, { Length: HashLength } hash]
            || first != version || content.Any(char.IsWhiteSpace))
            return null;
        byte[] payload;
        try
        {
            payload = Convert.FromBase64String(content);
        }
        catch (FormatException)
        {
            return null;
        }
        return CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(HashOf(payload)), Encoding.UTF8.GetBytes(hash)) ? payload : null;
    }

    private static string HashOf(byte[] payload) => Convert.ToHexStringLower(SHA256.HashData(payload));
}
