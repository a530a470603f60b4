using System.IO.Hashing;

public static class DigestUtility
{
    /// <summary>32 lower-case hexadecimal digits; null for null.</summary>
    [return: System.Diagnostics.CodeAnalysis.NotNullIfNotNull(nameof(content))]
    public static string? MD5(byte[]? content) => content is null ? null : Convert.ToHexStringLower(System.Security.Cryptography.MD5.HashData(content));

    /// <summary>Reads the file as a stream, so its size costs no memory.</summary>
    public static string Md5File(string filePath)
    {
        using var file = File.OpenRead(filePath);
        return Convert.ToHexStringLower(System.Security.Cryptography.MD5.HashData(file));
    }
}

public static class HashUtil
{
    /// <summary>xxHash32 of the first bytes.</summary>
    public static uint CalculateHash(byte[] buf, int len, uint seed) => XxHash32.HashToUInt32(buf.AsSpan(0, len), unchecked((int)seed));
}
