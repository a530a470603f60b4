using System.Text;
using Quorvel.CoreUtil;
using Quorvel.MiniJSON;
using Server.Util;
using VantorUtils;

namespace Fablet.GameTests.Foundation;

public sealed class HelperTests
{
    [Fact]
    public void TheGeneratorDrawsTheKnownRow()
    {
        var generator = new LCG();
        Assert.Equal([12345u, 3554416254u, 2802067423u, 3596950572u, 229283573u], Enumerable.Range(0, 5).Select(_ => generator.NextUInt()));
        generator.InitState(0, 230538014);
        Assert.Equal(0u, generator.NextUInt());
        generator = new LCG();
        Assert.Equal([5, 7, 6], Enumerable.Range(0, 3).Select(_ => RandomUtility.RollInt(generator, 0, 10)));
    }

    [Theory]
    [InlineData("first.last+tag@mail.example.org", true)]
    [InlineData("FIRST@EXAMPLE.ORG", true)]
    [InlineData("\"quoted name\"@example.org", true)]
    [InlineData("first@nodot", false)]
    [InlineData("two..dots@example.org", false)]
    [InlineData("a@bbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbbb.org.org1", false)]
    public void EmailAddressesAreChecked(string address, bool valid) => Assert.Equal(valid, RegexUtil.MatchEmail(address));

    [Fact]
    public void BrokenInputIsAnsweredAndNotThrown()
    {
        Assert.Null(Json.Deserialize("{\"a\":"));
        Assert.Null(Json.Deserialize(@"[""\ud800""]"));
        Assert.False(Fablet.Engine.Color.TryParse("#F4B74", out _));
        Assert.False(Base64Util.IsBase64("QUJ D"));
        Assert.False(Base64Util.IsBase64("QUJDR"));
        Assert.True(Base64Util.IsBase64("data:image/png;base64,QUJD", out var bytes));
        Assert.Equal("ABC"u8, bytes);
        var packed = ZipUtil.GZipCompress(new byte[1 << 20]);
        Assert.Throws<InvalidDataException>(() => ZipUtil.GZipDecompress(packed, maxBytes: 1000));
        Assert.Throws<InvalidDataException>(() => ZipUtil.GZipDecompress(packed[..^9]));
    }

    [Fact]
    public void DigestsAndCiphersMatchWhatOthersWrite()
    {
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", DigestUtility.MD5("abc"u8.ToArray()));
        Assert.Equal(0x02CC5D05u, HashUtil.CalculateHash([1, 2], 0, 0));
        Assert.Equal("secret é", EncryptUtil.DecryptText(EncryptUtil.EncryptText("secret é", "word"), "word"));
        var data = Encoding.ASCII.GetBytes("twenty-one characters");
        Assert.Equal(data, SimpleEncryptUtil.Decrypt(SimpleEncryptUtil.Encrypt(data)));
        Assert.Equal(data[4] ^ SimpleEncryptUtil.DefaultKey, SimpleEncryptUtil.Encrypt(data, 4, 2)![0]);
    }

    [Theory]
    [InlineData(0, 16)]
    [InlineData(6, 16)]
    [InlineData(7, 24)]
    [InlineData(22, 32)]
    public void TheBlockCipherHidesTheLengthAndNoticesDamage(int length, int cipherLength)
    {
        var key = "sixteen byte key"u8.ToArray();
        var plain = Enumerable.Range(1, length).Select(i => (byte)i).ToArray();
        var (cipher, back) = (new byte[cipherLength], new byte[length]);
        Assert.Equal(cipherLength, TeaEncryption.Encrypt(plain, key, cipher));
        Assert.True(TeaEncryption.Decrypt(cipher, key, back, out var read));
        Assert.Equal(length, read);
        Assert.Equal(plain, back);
        cipher[^1] ^= 1;
        Assert.False(TeaEncryption.Decrypt(cipher, key, back, out _));
    }

    [Theory]
    [InlineData(7, 1, 3, 1)]
    [InlineData(0, 1, 3, 3)]
    [InlineData(9, 4, 4, 4)]
    [InlineData(-5, 3, 1, 1)]
    public void NumbersWrapRoundWithinTheirBounds(int value, int min, int max, int wrapped) => Assert.Equal(wrapped, MathUtil.Round(value, min, max));
}
