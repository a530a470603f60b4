using System.Buffers.Binary;
using System.Numerics;
using System.Security.Cryptography;

namespace Quorvel.FeedbackSystem;

/// <summary>Reads the server's key for logs: PEM, or its Base64 alone. What isn't exactly one RSA key of a sound size is refused.</summary>
internal static class FeedbackPublicKey
{
    private const int MinimumRsaBits = 2048, MaximumRsaBits = 8192, LongestBase64 = 32768, MaximumSpkiLength = 16384;
    private const string Begin = "-----BEGIN PUBLIC KEY-----", End = "-----END PUBLIC KEY-----";
    private const byte IntegerTag = 0x02, BitStringTag = 0x03, NullTag = 0x05, NameTag = 0x06, SequenceTag = 0x30;

    private static readonly byte[] RsaEncryptionOid = [0x2A, 0x86, 0x48, 0x86, 0xF7, 0x0D, 0x01, 0x01, 0x01];

    /// <returns>The key, and the id by which the server knows it.</returns>
    /// <exception cref="InvalidDataException">The message says what is wrong.</exception>
    public static (RSA Key, string Id) Parse(string? text)
    {
        var der = DecodeSubjectPublicKeyInfo(text);
        ReadOnlySpan<byte> rest = der;
        var info = Read(ref rest, SequenceTag);
        RequireEnd(rest);
        var algorithm = Read(ref info, SequenceTag);
        Require(Read(ref algorithm, NameTag).SequenceEqual(RsaEncryptionOid), "SPKI algorithm is not rsaEncryption.");
        Require(algorithm.IsEmpty || algorithm.SequenceEqual((ReadOnlySpan<byte>)[NullTag, 0]), "SPKI rsaEncryption parameters are invalid.");
        var bits = Read(ref info, BitStringTag);
        RequireEnd(info);
        Require(bits.Length >= 2 && bits[0] == 0, "SPKI public key BIT STRING is invalid.");
        bits = bits[1..];
        var key = Read(ref bits, SequenceTag);
        RequireEnd(bits);
        var (modulus, exponent) = (ReadPositive(ref key, "RSA modulus"), ReadPositive(ref key, "RSA exponent"));
        RequireEnd(key);
        var size = modulus.Length * 8 - BitOperations.LeadingZeroCount(modulus[0]) + 24;
        Require(size is >= MinimumRsaBits and <= MaximumRsaBits, $"RSA key size must be between {MinimumRsaBits} and {MaximumRsaBits} bits.");
        Require(exponent.Length <= 4, "RSA public exponent is too large.");
        Require(exponent[^1] % 2 == 1 && (exponent.Length > 1 || exponent[0] > 2), "RSA public exponent is invalid.");
        return (RSA.Create(new RSAParameters { Modulus = modulus, Exponent = exponent }), Convert.ToHexStringLower(SHA256.HashData(der).AsSpan(0, 8)));
    }

    private static byte[] DecodeSubjectPublicKeyInfo(string? text)
    {
        text = text?.Trim() ?? "";
        Require(text.Length > 0, "Public key is empty.");
        var (begins, ends) = (text.StartsWith(Begin, StringComparison.Ordinal), text.EndsWith(End, StringComparison.Ordinal));
        Require(begins == ends, "PEM PUBLIC KEY header/footer is incomplete.");
        if (begins)
            text = text[Begin.Length..^End.Length];
        Require(!text.Contains("-----"), "Only a PEM PUBLIC KEY (SPKI) is supported.");
        text = string.Concat(text.Where(static letter => !char.IsWhiteSpace(letter)));
        Require(text.Length is > 0 and <= LongestBase64, "SPKI Base64 length is invalid.");
        var der = Convert.FromBase64String(text);
        Require(der.Length is > 0 and <= MaximumSpkiLength, "SPKI DER length is invalid.");
        return der;
    }

    /// <summary>The content of the next value, which is taken off.</summary>
    private static ReadOnlySpan<byte> Read(ref ReadOnlySpan<byte> data, byte tag)
    {
        Require(data.Length > 0 && data[0] == tag, "Unexpected DER tag.");
        Require(data.Length > 1, "DER length is missing.");
        var (length, start) = ((uint)data[1], 2);
        if (length >= 0x80)
        {
            var count = (int)length - 0x80;
            Require(count is >= 1 and <= 4 && data.Length >= 2 + count, "DER length encoding is invalid.");
            Require(data[2] != 0, "DER length is not minimally encoded.");
            Span<byte> number = stackalloc byte[4];
            data.Slice(2, count).CopyTo(number[(4 - count)..]);
            (length, start) = (BinaryPrimitives.ReadUInt32BigEndian(number), 2 + count);
            Require(length is >= 0x80 and <= int.MaxValue, "DER length is invalid.");
        }
        Require(length <= data.Length - start, "DER value is truncated.");
        var content = data.Slice(start, (int)length);
        data = data[(start + (int)length)..];
        return content;
    }

    private static byte[] ReadPositive(ref ReadOnlySpan<byte> data, string name)
    {
        var number = Read(ref data, IntegerTag);
        Require(number.Length > 0, name + " is empty.");
        Require(number[0] < 0x80, name + " is negative.");
        Require(number.Length == 1 || number[0] != 0 || number[1] >= 0x80, name + " has a non-minimal DER encoding.");
        Require(number.ContainsAnyExcept((byte)0), name + " is zero.");
        return number[(number[0] == 0 ? 1 : 0)..].ToArray();
    }

    private static void RequireEnd(ReadOnlySpan<byte> data) => Require(data.IsEmpty, "Unexpected trailing DER data.");

    private static void Require(bool isRight, string message)
    {
        if (!isRight)
            throw new InvalidDataException(message);
    }
}
