using System.Security.Cryptography;
using System.Text;
using Quorvel.CoreUtil;

namespace VantorUtils;

/// <summary>AES over texts, each block by itself: equal pieces of a text stay recognisable. For reading what others wrote that way.</summary>
public static class AESEncryption
{
    /// <summary>The key of the forms that name none.</summary>
    public static string Key => EncryptionSettings.Key;

    public static string Encrypt(string data) => Encrypt(data, Key);

    public static string Decrypt(string data) => Decrypt(data, Key);

    /// <summary>Base64.</summary>
    public static string Encrypt(string data, string key)
    {
        using var aes = Make(key);
        return Convert.ToBase64String(aes.EncryptEcb(Encoding.UTF8.GetBytes(data), PaddingMode.PKCS7));
    }

    public static string Decrypt(string data, string key)
    {
        using var aes = Make(key);
        return Encoding.UTF8.GetString(aes.DecryptEcb(Convert.FromBase64String(data), PaddingMode.PKCS7));
    }

    /// <summary>The first 32 bytes of the key's text, filled up with blanks.</summary>
    private static Aes Make(string key)
    {
        var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(key.PadRight(32))[..32];
        return aes;
    }
}
