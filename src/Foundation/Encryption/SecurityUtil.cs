/*
 * Shortens the hexadecimal MD5 digests of DigestUtility, and XORs bytes or whole files with the
 * UTF-8 bytes of a key.
 */
using System.Text;

/// <summary>Short digests and a repeating-key scramble that protects nothing.</summary>
public static class SecurityUtil
{
    /// <param name="size">So many digits; all 32 for 0.</param>
    public static string Md5(byte[] data, int size = 0) => Cut(DigestUtility.MD5(data), size);

    public static string Md5File(string filePath, int size = 0) => Cut(DigestUtility.Md5File(filePath), size);

    public static byte[] Xor(byte[] data, string key)
    {
        var keyBytes = Encoding.UTF8.GetBytes(key);
        if (keyBytes.Length == 0)
            throw new ArgumentException("The key must not be empty.", nameof(key));
        var result = new byte[data.Length];
        // The key starts over at its end: with three key bytes, data byte 4 meets key byte 1. A
        // second pass restores the data.
        for (var i = 0; i < data.Length; i++)
            result[i] = (byte)(data[i] ^ keyBytes[i % keyBytes.Length]);
        return result;
    }

    public static void XorFile(string srcFilePath, string dstFilePath, string key) =>
        SafeFile.Replace(dstFilePath, Xor(File.ReadAllBytes(srcFilePath), key));

    /// <summary>
    /// A size of 8 keeps the first 8 digits; one above 32 throws.
    /// </summary>
    private static string Cut(string digest, int size) => size > 0 ? digest[..size] : digest;
}
