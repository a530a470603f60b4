/*
 * Encrypts bytes of any length by laying them into a frame and running that through a chained
 * 64-bit block cipher. The frame holds one byte with the pad count, the pad, two salt bytes, the
 * plain bytes and seven zeros. Encrypt builds it in the output buffer and enciphers it there;
 * Decrypt learns from the first block where the plain bytes lie and checks the zeros at the end.
 * Both use the block methods that the ECB forms call directly.
 */
using System.Buffers.Binary;

namespace VantorUtils;

/// <summary>A small block cipher with a frame that hides the length. The key has 16 bytes; a call allocates nothing.</summary>
public static class TeaEncryption
{
    private const int SALT_LEN = 2;
    private const int ZERO_LEN = 7;
    private const uint DELTA = 0x9E3779B9;
    private const int ROUNDS = 16;

    /// <summary>The length of the cipher text for so many bytes.</summary>
    public static int GetEncryptLength(int length) => (length + 1 + SALT_LEN + ZERO_LEN + 7) / 8 * 8;

    /// <returns>The number of bytes written.</returns>
    public static int Encrypt(ReadOnlySpan<byte> plain, ReadOnlySpan<byte> key, Span<byte> output)
    {
        var length = GetEncryptLength(plain.Length);
        var frame = output[..length];
        // Also sets the seven closing zeros that Decrypt checks. It runs before the copy, so plain
        // must not overlap output.
        frame.Clear();
        // Between 0 and 7: 5 plain bytes give a frame of 16 and a pad of 1, 7 give 24 and 7.
        var pad = length - plain.Length - 1 - SALT_LEN - ZERO_LEN;
        frame[0] = (byte)pad;
        plain.CopyTo(frame[(1 + pad + SALT_LEN)..]);

        ulong lastMixed = 0, lastCipher = 0;
        for (var at = 0; at < length; at += 8)
        {
            // Each block is XORed with the previous cipher block before the cipher and with the
            // previous mixed value after it; Decrypt tracks the same two values to undo this.
            var mixed = BinaryPrimitives.ReadUInt64BigEndian(frame[at..]) ^ lastCipher;
            lastCipher = EncryptBlock(mixed, key) ^ lastMixed;
            lastMixed = mixed;
            BinaryPrimitives.WriteUInt64BigEndian(frame[at..], lastCipher);
        }
        return length;
    }

    /// <returns>False for damaged data, for a wrong key and when the plain text has no room.</returns>
    public static bool Decrypt(ReadOnlySpan<byte> cipher, ReadOnlySpan<byte> key, Span<byte> output, out int length)
    {
        length = 0;
        if (cipher.Length < 16 || cipher.Length % 8 != 0)
            return false;
        Span<byte> block = stackalloc byte[8];
        ulong lastMixed = 0, lastCipher = 0;
        var start = 0;
        for (var at = 0; at < cipher.Length; at += 8)
        {
            var current = BinaryPrimitives.ReadUInt64BigEndian(cipher[at..]);
            lastMixed = DecryptBlock(current ^ lastMixed, key);
            BinaryPrimitives.WriteUInt64BigEndian(block, lastMixed ^ lastCipher);
            lastCipher = current;
            if (at == 0)
            {
                var pad = block[0] & 7;
                start = 1 + pad + SALT_LEN;
                length = cipher.Length - start - ZERO_LEN;
                // A pad of 7 in a 16-byte text would leave -1 plain bytes.
                if (length < 0 || length > output.Length)
                    return false;
            }
            // Pad and salt are skipped. Plain bytes are written before the zeros are checked, so
            // output counts only when the result is true.
            for (var i = 0; i < 8; i++)
                if (at + i >= start + length)
                {
                    if (block[i] != 0)
                        return false;
                }
                else if (at + i >= start)
                    output[at + i - start] = block[i];
        }
        return true;
    }

    /// <summary>One block of eight bytes by itself, without frame or chain.</summary>
    public static void TeaEncryptECB(ReadOnlySpan<byte> block, ReadOnlySpan<byte> key, Span<byte> output) =>
        BinaryPrimitives.WriteUInt64BigEndian(output, EncryptBlock(BinaryPrimitives.ReadUInt64BigEndian(block), key));

    public static void TeaDecryptECB(ReadOnlySpan<byte> block, ReadOnlySpan<byte> key, Span<byte> output) =>
        BinaryPrimitives.WriteUInt64BigEndian(output, DecryptBlock(BinaryPrimitives.ReadUInt64BigEndian(block), key));

    private static ulong EncryptBlock(ulong block, ReadOnlySpan<byte> key)
    {
        var (left, right) = ((uint)(block >> 32), (uint)block);
        uint sum = 0;
        for (var i = 0; i < ROUNDS; i++)
        {
            sum += DELTA;
            left += Mix(right, sum, key, 0);
            right += Mix(left, sum, key, 2);
        }
        return (ulong)left << 32 | right;
    }

    private static ulong DecryptBlock(ulong block, ReadOnlySpan<byte> key)
    {
        var (left, right) = ((uint)(block >> 32), (uint)block);
        // The sum that encryption ends with, 0xE3779B90 after wrapping to 32 bits; the rounds
        // count it back to 0.
        var sum = unchecked(DELTA * ROUNDS);
        for (var i = 0; i < ROUNDS; i++)
        {
            // Encryption changed right last, using the new left, so right has to be undone first.
            right -= Mix(left, sum, key, 2);
            left -= Mix(right, sum, key, 0);
            sum -= DELTA;
        }
        return (ulong)left << 32 | right;
    }

    private static uint Mix(uint half, uint sum, ReadOnlySpan<byte> key, int word) =>
        ((half << 4) + Word(key, word)) ^ (half + sum) ^ ((half >> 5) + Word(key, word + 1));

    /// <summary>
    /// A key under 16 bytes throws; bytes past the sixteenth are not read.
    /// </summary>
    private static uint Word(ReadOnlySpan<byte> key, int word) => BinaryPrimitives.ReadUInt32BigEndian(key[(word * 4)..]);
}
