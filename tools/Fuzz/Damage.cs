namespace Fablet.Fuzz;

/// <summary>Damages encoded records the way that broken senders and malicious ones do.</summary>
public sealed class Damage(Random random)
{
    // Headers that announce the most, every kind of number at its ends, and the one byte that means nothing.
    private static readonly byte[][] Tokens =
    [
        [0xdf, 0x7f, 0xff, 0xff, 0xff], [0xdd, 0x7f, 0xff, 0xff, 0xff], [0xdb, 0x7f, 0xff, 0xff, 0xff], [0xc6, 0x7f, 0xff, 0xff, 0xff],
        [0xde, 0x00, 0xff], [0xdc, 0x00, 0xff], [0xd9, 0xff], [0xdf, 0xff, 0xff, 0xff, 0xff],
        [0xce, 0xff, 0xff, 0xff, 0xff], [0xd2, 0x80, 0, 0, 0], [0xcf, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff],
        [0xd3, 0x80, 0, 0, 0, 0, 0, 0, 0], [0xcb, 0x7f, 0xf8, 0, 0, 0, 0, 0, 0], [0xc0], [0xc1], [0xc3], [0x80], [0x90], [0xa0], [0x92], [0x81], [0xd4, 0x01, 0x00],
        // For texts.
        [.. "null"u8], [.. "null,"u8], [.. "{}"u8], [.. "[]"u8], [.. "\"\""u8], [.. "-1"u8], [.. "1e999"u8], [.. "/../"u8], [.. "\\u0000"u8], [.. "\\ud800"u8],
    ];

    public byte[] Apply(byte[] record)
    {
        var bytes = new List<byte>(record);
        for (var changes = random.Next(1, 5); changes > 0; changes--)
        {
            var at = random.Next(bytes.Count + 1);
            var rest = bytes.Count - at;
            switch (random.Next(6))
            {
                case 0 when rest > 0:
                    bytes[at] ^= (byte)(1 << random.Next(8));
                    break;
                case 1 when rest > 0:
                    bytes[at] = (byte)random.Next(256);
                    break;
                case 2:
                    bytes.InsertRange(at, Tokens[random.Next(Tokens.Length)]);
                    break;
                case 3 when rest > 0:
                    bytes.RemoveAt(at);
                    bytes.InsertRange(at, Tokens[random.Next(Tokens.Length)]);
                    break;
                case 4:
                    // A part of the record once more, somewhere else.
                    bytes.InsertRange(random.Next(bytes.Count + 1), bytes.GetRange(at, random.Next(rest + 1)));
                    break;
                case 5 when random.Next(4) == 0:
                    bytes.RemoveRange(at, rest);
                    break;
            }
        }

        return [.. bytes];
    }
}
