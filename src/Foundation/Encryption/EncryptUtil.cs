using System.Security.Cryptography;
using System.Text;

namespace Quorvel.CoreUtil;

/// <summary>AES-256 with key and start vector made from a password. Errors (a wrong password among them) reach the caller.</summary>
public static class EncryptUtil
{
    private const int Iterations = 1000;

    /// <summary>The eight bytes that both sides mix into the password; from the settings, since the program has no secrets of its own.</summary>
    public static byte[] Salt { get; set; } = new byte[8];

    public static byte[] AES_Encrypt(byte[] bytesToBeEncrypted, byte[] passwordBytes)
    {
        using var aes = Make(passwordBytes, out var start);
        return aes.EncryptCbc(bytesToBeEncrypted, start);
    }

    public static byte[] AES_Decrypt(byte[] bytesToBeDecrypted, byte[] passwordBytes)
    {
        using var aes = Make(passwordBytes, out var start);
        return aes.DecryptCbc(bytesToBeDecrypted, start);
    }

    public static byte[] Encrypt(byte[] input, string password) => AES_Encrypt(input, Hash(password));

    public static byte[] Decrypt(byte[] input, string password) => AES_Decrypt(input, Hash(password));

    /// <summary>Base64.</summary>
    public static string EncryptText(string input, string password) => Convert.ToBase64String(Encrypt(Encoding.UTF8.GetBytes(input), password));

    public static string DecryptText(string input, string password) => Encoding.UTF8.GetString(Decrypt(Convert.FromBase64String(input), password));

    private static byte[] Hash(string password) => SHA256.HashData(Encoding.UTF8.GetBytes(password));

    private static Aes Make(byte[] passwordBytes, out byte[] start)
    {
        var derived = Rfc2898DeriveBytes.Pbkdf2(passwordBytes, Salt, Iterations, HashAlgorithmName.SHA1, 48);
        start = derived[32..];
        var aes = Aes.Create();
        aes.Key = derived[..32];
        return aes;
    }
}
