using System.Security.Cryptography;
using System.Text;

namespace Quorvel.CoreUtil;

/// <summary>AES-256 with key and start vector made from a password. Errors (a wrong password among them) reach the caller.</summary>
public static class EncryptUtil
{
    private const int Iterations = 1000;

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

    /// <summary>With the bytes of the set password as they are: the forms with a text hash them first, so neither reads what the other has written.</summary>
    public static byte[] AES_Encrypt(byte[] bytesToBeEncrypted) => AES_Encrypt(bytesToBeEncrypted, GetKeyBytes());

    public static byte[] AES_Decrypt(byte[] bytesToBeDecrypted) => AES_Decrypt(bytesToBeDecrypted, GetKeyBytes());

    public static byte[] Encrypt(byte[] input, string password) => AES_Encrypt(input, Hash(password));

    public static byte[] Decrypt(byte[] input, string password) => AES_Decrypt(input, Hash(password));

    public static byte[] Encrypt(byte[] input) => Encrypt(input, GetRabbitHole());

    public static byte[] Decrypt(byte[] input) => Decrypt(input, GetRabbitHole());

    /// <summary>Base64.</summary>
    public static string EncryptText(string input, string password) => Convert.ToBase64String(Encrypt(Encoding.UTF8.GetBytes(input), password));

    public static string DecryptText(string input, string password) => Encoding.UTF8.GetString(Decrypt(Convert.FromBase64String(input), password));

    public static string EncryptText(string input) => EncryptText(input, GetRabbitHole());

    public static string DecryptText(string input) => DecryptText(input, GetRabbitHole());

    /// <summary>The password of the forms that name none.</summary>
    public static string GetRabbitHole() => EncryptionSettings.Password;

    public static byte[] GetKeyBytes() => Encoding.UTF8.GetBytes(GetRabbitHole());

    private static byte[] Hash(string password) => SHA256.HashData(Encoding.UTF8.GetBytes(password));

    private static Aes Make(byte[] passwordBytes, out byte[] start)
    {
        var derived = Rfc2898DeriveBytes.Pbkdf2(passwordBytes, EncryptionSettings.Salt, Iterations, HashAlgorithmName.SHA1, 48);
        start = derived[32..];
        var aes = Aes.Create();
        aes.Key = derived[..32];
        return aes;
    }
}
