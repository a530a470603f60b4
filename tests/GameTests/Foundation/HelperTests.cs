using System.Text;
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.MiniJSON;
using Server.Util;
using VantorUtils;

namespace Fablet.GameTests;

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

    [Theory]
    [InlineData(" gbr ", "GB")]
    [InlineData("XXX", "")]
    [InlineData(" ", "")]
    [InlineData(null, "")]
    public void CountriesAreFoundByTheirLongerCode(string? alpha3, string alpha2) =>
        Assert.Equal((alpha2.Length > 0, alpha2), (CountryCodeConverter.TryToAlpha2(alpha3, out var found), found));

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

    /// <summary>Order numbers are larger than a fraction can tell apart.</summary>
    [Fact]
    public void WholeNumbersStayWhole() => Assert.Equal([9007199254740993L, 1.5, null], (List<object?>)Json.Deserialize("[9007199254740993, 1.5, null]")!);

    [Fact]
    public void DigestsAndCiphersMatchWhatOthersWrite()
    {
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", DigestUtility.MD5("abc"u8.ToArray()));
        Assert.Equal(0x02CC5D05u, HashUtil.CalculateHash([1, 2], 0, 0));
        var data = Encoding.ASCII.GetBytes("twenty-one characters");
        Assert.Equal(data, SimpleEncryptUtil.Decrypt(SimpleEncryptUtil.Encrypt(data)));
        Assert.Equal(data[4] ^ SimpleEncryptUtil.DefaultKey, SimpleEncryptUtil.Encrypt(data, 4, 2)![0]);
    }

    [Fact]
    public void ATextIsEncipheredWithTheSetKeyPasswordAndSalt()
    {
        (EncryptionSettings.Key, EncryptionSettings.Password, EncryptionSettings.Salt) = ("key", "word", [1, 2, 3, 4, 5, 6, 7, 8]);
        Assert.Equal("iEKoJxRvQ7C4yCqnsj7Kdw==", AESEncryption.Encrypt("secret é"));
        Assert.Equal("secret é", AESEncryption.Decrypt("iEKoJxRvQ7C4yCqnsj7Kdw=="));
        Assert.Equal("aOlabJ92YAvM6vwWnlkg0A==", EncryptUtil.EncryptText("secret é"));
        Assert.Equal("secret é", EncryptUtility.DecryptText("aOlabJ92YAvM6vwWnlkg0A=="));
        Assert.Equal("secret"u8, EncryptUtil.AES_Decrypt(EncryptUtil.AES_Encrypt("secret"u8.ToArray(), "word"u8.ToArray())));

        var block = new byte[8];
        TeaEncryption.TeaEncryptECB("eight by"u8, "sixteen byte key"u8, block);
        Assert.Equal("d4a435f1b8ac2f87", Convert.ToHexStringLower(block));
        TeaEncryption.TeaDecryptECB(block, "sixteen byte key"u8, block);
        Assert.Equal("eight by"u8, block);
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

    [Fact]
    public void CurvesAreMeasuredAndChoicesCounted()
    {
        Assert.Equal(2, MathUtility.GetArea(new Fablet.Engine.Curve((0, 2), (1, 2))), 0.0001);
        Assert.Equal(0.5, MathUtility.GetArea(new Fablet.Engine.Curve((0, 0), (1, 1))), 0.0001);
        Assert.Equal([4, -1, 4], [MathUtility.Repeat(7, 2, 3), MathUtility.Repeat(-1, 0, 5), MathUtility.Repeat(4, 1, 0)]);
        Assert.Equal([1, 0, 0, -1], new[] { 1e-30f, 0, float.NaN, -2 }.Select(MathUtility.Sign));
        Assert.Equal([1, 4, 6, 4, 1], Enumerable.Range(0, 5).Select(i => BezierUtility.BinomialCoefficient(i, 4)));
    }

    [Fact]
    public void FlagsTravelAsNumbers()
    {
        var bits = TypeUtility.ConvertIntArrayToBitArray([5, -1]);
        Assert.Equal([0, 2, 32], Enumerable.Range(0, 33).Where(i => bits[i]));
        bits.Length = 33;
        Assert.Equal([5, 1], TypeUtility.ConvertBitArrayToIntArray(bits));
        Assert.Null(TypeUtility.ConvertBitArrayToIntArray(null));
    }

    [Fact]
    public void FilesAreListedFolderByFolder()
    {
        var root = Directory.CreateTempSubdirectory("files").FullName;
        try
        {
            foreach (var file in (string[])["top", "a/first", "a/deep/second", "b/third"])
            {
                Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(root, file))!);
                File.WriteAllBytes(Path.Combine(root, file), []);
            }
            Directory.CreateDirectory(Path.Combine(root, "b", "empty"));
            var files = FileUtil.GetFiles(root).ConvertAll(file => Path.GetRelativePath(root, file).Replace('\\', '/'));
            Assert.Equal("top", files[0]);
            Assert.Equal(files.IndexOf("a/first") + 1, files.IndexOf("a/deep/second"));
            Assert.Equal(4, files.Count);
            Assert.InRange(DiskUtil.CheckBusySpace(root) + DiskUtil.CheckAvailableSpace(root), 1, DiskUtil.CheckTotalSpace(root));
        }
        finally { Directory.Delete(root, recursive: true); }
    }

    [Fact]
    public void TimersOnAnOwnClockRunInTheOrderOfTheirTimes()
    {
        var (worker, ran) = (new OrvaneTimerWorker(), new List<string>());
        worker.StartTimer(0, 2, () => ran.Add("late"));
        worker.StartTimer(0, 1, () => worker.StartTimer(1, 0, () => ran.Add("started by another")));
        worker.StartTimer(0, 1, () => ran.Add("early"));
        worker.StopTimer(worker.StartTimer(0, 1, () => ran.Add("stopped")));
        worker.Update(0.9f, 0.9f);
        Assert.Empty(ran);
        worker.Update(1.1f, 2);
        Assert.Equal(["early", "late"], ran);
        worker.Update(0, 2);
        Assert.Equal(["early", "late", "started by another"], ran);
    }

    [Fact]
    public void ListsComeBackFromXml()
    {
        var document = new System.Xml.XmlDocument();
        var root = document.AppendChild(document.CreateElement("Root"))!;
        XmlUtility.AppendList(root, "Places", [1, 2]);
        var (list, array) = (new List<int> { 9 }, new int[1]);
        XmlUtility.ReadList(root, "Places", list);
        XmlUtility.ReadList(root, "Places", array);
        Assert.Equal([1, 2], list);
        Assert.Equal([1], array);
        XmlUtility.AppendValue(root, "Open", true);
        XmlUtility.AppendValue(root, "Half", 0.5f);
        Assert.Equal((true, 0.5f, "0.5", 7), (XmlUtility.GetBoolValue(root, "Open", false), XmlUtility.GetFloatValue(root, "Half", 0),
            XmlUtility.GetStringValue(root, "Half", ""), XmlUtility.GetIntValue(root, "Half", 7)));
        Assert.Equal(7, XmlUtility.GetIntValue(root, "Missing", 7));
    }

    [Theory]
    [InlineData("iPhone10,1", true, true)]
    [InlineData("iPhone9,4", true, false)]
    [InlineData("iPad10,2", true, false)]
    [InlineData("iPad11,1", true, true)]
    [InlineData("Watch5,1", true, true)]
    [InlineData("iPhone12", false, true)]
    [InlineData("iPhone12,3,1", false, true)]
    [InlineData("iphone9,3", false, true)]
    [InlineData("", false, true)]
    public void PhoneModelsTellTheirAge(string model, bool isKnown, bool isFast)
    {
        Assert.Equal(isKnown, PlatformUtil.GetAppleDeviceModelNumber(model, out _, out _, out _));
        Assert.Equal(isFast, PlatformUtil.IsHighPerformanceAppleDevice(model));
    }
}
