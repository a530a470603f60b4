/*
 * Forwards each call unchanged to the EncryptUtil method of the same name and parameters and keeps
 * no state, so key derivation, formats and exceptions are decided there alone.
 */
using Quorvel.CoreUtil;

/// <summary>The older names of <see cref="EncryptUtil"/>: what one writes, the other reads.</summary>
public static class EncryptUtility
{
    public static byte[] AES_Encrypt(byte[] bytesToBeEncrypted, byte[] passwordBytes) => EncryptUtil.AES_Encrypt(bytesToBeEncrypted, passwordBytes);

    public static byte[] AES_Decrypt(byte[] bytesToBeDecrypted, byte[] passwordBytes) => EncryptUtil.AES_Decrypt(bytesToBeDecrypted, passwordBytes);

    /// <summary>
    /// Takes the password from EncryptionSettings, which throws an InvalidOperationException while
    /// none is set.
    /// </summary>
    public static byte[] AES_Encrypt(byte[] bytesToBeEncrypted) => EncryptUtil.AES_Encrypt(bytesToBeEncrypted);

    public static byte[] AES_Decrypt(byte[] bytesToBeDecrypted) => EncryptUtil.AES_Decrypt(bytesToBeDecrypted);

    public static string EncryptText(string input, string password) => EncryptUtil.EncryptText(input, password);

    /// <summary>
    /// Base64 is decoded before the key is derived, so a text that isn't Base64 throws a
    /// FormatException.
    /// </summary>
    public static string DecryptText(string input, string password) => EncryptUtil.DecryptText(input, password);

    public static string EncryptText(string input) => EncryptUtil.EncryptText(input);

    public static string DecryptText(string input) => EncryptUtil.DecryptText(input);

    public static string GetRabbitHole() => EncryptUtil.GetRabbitHole();

    public static byte[] GetKeyBytes() => EncryptUtil.GetKeyBytes();
}
