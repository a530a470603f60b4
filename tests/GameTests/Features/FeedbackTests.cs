using System.Buffers.Binary;
using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;
using Fablet.Engine;
using Quorvel;
using Quorvel.FeedbackSystem;
using Quorvel.UI;

namespace Fablet.GameTests;

public sealed class FeedbackTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    public void Dispose() => screen.Dispose();

    [Fact]
    public void ALetterArrivesWithItsPictureAndALogThatOnlyTheMakersRead()
    {
        LogUtil.InitializeFileLogging();
        LogUtil.Error("The lamp went out");
        OpenPage();
        Assert.True(UIPopCommonFeedback.IsOpening);
        screen.Tap<UIPopCommonFeedback>("HelpTab");
        screen.Run(0.2f);
        screen.Tap(Scenes.FindFirst<UIHelpQuestionGroup>()!.Object);
        screen.Run(0.2f);
        screen.Save("feedback_help");
        screen.Tap<UIPopCommonFeedback>("WriteTab");
        screen.Run(0.2f);
        var form = OpenForm();
        var words = $"My lamp went out, {Guid.NewGuid()}";
        form.MessageInputField.Text = words;
        form.EmailInputField.Text = "nobody";
        screen.Tap<UIPopCommonFeedback>("Send");
        screen.Run(0.5f);
        screen.Tap<UIPopCommonWarningMin>("SingleOk");
        screen.Run(0.5f);

        // Not all that is called a picture is one.
        screen.World.Device.PickedPicture = Path.Combine(screen.World.Folder, "broken.png");
        File.WriteAllText(screen.World.Device.PickedPicture, "a lamp");
        screen.Tap<UIPopCommonFeedback>("Slot2");
        // Two lines need their time.
        screen.Run(3.8f);
        Assert.Contains("can’t come along", Scenes.FindFirst<UIPopCommonTip>()!.Object.GetInChildren<Label>()!.Text);
        screen.Run(1.5f);

        var picture = screen.World.Device.PickedPicture = Path.Combine(screen.World.Folder, "lamp.png");
        screen.World.Host.SavePicture(picture);
        screen.Tap<UIPopCommonFeedback>("Slot2");
        screen.Run(0.3f);
        form.EmailInputField.Text = "maren@fablet.example";
        screen.Save("feedback_form");
        Assert.Equal(words, form.MessageInputField.Text);
        // The first try fails. That isn't said any longer when the second has arrived.
        var server = GameServerAddress.Current;
        GameServerAddress.Current = "http://127.0.0.1:9";
        screen.Tap<UIPopCommonFeedback>("Send");
        screen.World.WaitUntil(static () => UITipCache.Instance.IsShowingTips);
        GameServerAddress.Current = server;
        screen.Run(0.5f);
        screen.Tap<UIPopCommonFeedback>("Send");
        screen.World.WaitUntil(static () => !UIPopCommonFeedback.IsOpening);
        screen.Run(0.6f);
        Assert.Contains("stays on this computer", Scenes.FindFirst<UIPopCommonTip>()!.Object.GetInChildren<Label>()!.Text);

        var files = Directory.EnumerateFiles(TestServer.DataFolder, "*", SearchOption.AllDirectories).Where(file => Path.GetFileName(Path.GetDirectoryName(file)) == "feedback")
            .Select(File.ReadAllBytes).ToList();
        Assert.Contains(files, file => file.SequenceEqual(File.ReadAllBytes(picture)));
        var key = File.ReadAllText(Directory.EnumerateFiles(TestServer.DataFolder, "feedback.pem", SearchOption.AllDirectories).Single());
        Assert.Contains(files, file => file.AsSpan().IndexOf("QLOGPNG1"u8) > 0 && Open(file, key).Contains("The lamp went out"));
        Assert.Empty(Directory.EnumerateFiles(LogUtil.LogDirectoryPath, "*.png", SearchOption.AllDirectories));
        LogUtil.ShutdownFileLogging();
    }

    /// <summary>Of a day on which much was logged.</summary>
    [Fact]
    public void OfALargeLogTheNewestPartComesAlong()
    {
        LogUtil.InitializeFileLogging();
        LogUtil.Error("The lamp went out");
        var log = LogUtil.CaptureRecentUtcLogFileSnapshots(out _).Single();
        using (var file = new FileStream(log.FilePath, FileMode.Append, FileAccess.Write, FileShare.ReadWrite))
        {
            file.Write(RandomNumberGenerator.GetBytes(9 << 20));
            file.Write("The sea is gone"u8);
        }
        using var rsa = RSA.Create(2048);
        Assert.True(FeedbackLogPngPackage.TryCreateAll(rsa.ExportSubjectPublicKeyInfoPem(), 1, out var packages, out var error), error);
        using var package = packages!.Single();
        Assert.True(FeedbackLogPngPackage.TryValidateStructure(package.FilePath, out _, out _));
        var text = Open(File.ReadAllBytes(package.FilePath), rsa.ExportPkcs8PrivateKeyPem());
        Assert.Equal((true, false), (text.Contains("The sea is gone"), text.Contains("The lamp went out")));
        LogUtil.ShutdownFileLogging();
    }

    [Fact]
    public void AHalfWrittenLetterWaitsForItsWriter()
    {
        OpenPage();
        OpenForm().MessageInputField.Text = "My lamp";
        screen.Tap<UIPopCommonFeedback>("Slot1");
        screen.Run(0.5f);
        Assert.Contains("no window for choosing files", Scenes.FindFirst<UIPopCommonTip>()!.Object.GetInChildren<Label>()!.Text);
        Assert.True(WindowManager.Instance!.TryGoBack());
        screen.Run(1);
        Assert.False(UIPopCommonFeedback.IsOpening);
        OpenPage();
        Assert.Equal("My lamp", OpenForm().MessageInputField.Text);
    }

    [Fact]
    public void AnyDamageToAPackageIsSeen()
    {
        LogUtil.InitializeFileLogging();
        LogUtil.Error("The lamp went out");
        using var rsa = RSA.Create(2048);
        Assert.True(FeedbackLogPngPackage.TryCreateAll(rsa.ExportSubjectPublicKeyInfoPem(), 1, out var packages, out _));
        using var package = Assert.Single(packages!);
        Assert.True(FeedbackLogPngPackage.TryValidateStructure(package.FilePath, out var found, out _));
        Assert.Equal((package.KeyId, package.Length, 256, 1), (found!.KeyId, found.FileLength, found.WrappedKeyLength, found.DataChunkCount));
        var file = File.ReadAllBytes(package.FilePath);
        for (var at = 0; at < file.Length; at += 11)
        {
            file[at] ^= 1;
            File.WriteAllBytes(package.FilePath, file);
            Assert.False(FeedbackLogPngPackage.TryValidateStructure(package.FilePath, out _, out _), $"byte {at}");
            file[at] ^= 1;
        }
        File.WriteAllBytes(package.FilePath, file[..^1]);
        Assert.False(FeedbackLogPngPackage.TryValidateStructure(package.FilePath, out _, out var error));
        Assert.Equal("InvalidDataException: PNG chunk CRC is truncated.", error);
        LogUtil.ShutdownFileLogging();
    }

    /// <summary>The logs must open for the makers alone, whatever the answer with their key was.</summary>
    [Fact]
    public void OnlyASoundKeyLocksTheLogs()
    {
        LogUtil.InitializeFileLogging();
        LogUtil.Error("The lamp went out");
        using var rsa = RSA.Create(2048);
        using var small = RSA.Create(1024);
        var der = rsa.ExportSubjectPublicKeyInfo();
        string IdOf(string key)
        {
            Assert.True(FeedbackLogPngPackage.TryCreateAll(key, 1, out var packages, out var error), error);
            using var package = packages!.Single();
            return package.KeyId;
        }
        Assert.Equal(IdOf(rsa.ExportSubjectPublicKeyInfoPem()), IdOf(Convert.ToBase64String(der)));
        foreach (var (key, reason) in (ReadOnlySpan<(string, string)>)
        [
            (" ", "Public key is empty."),
            ("nonsense", "Unexpected DER tag."),
            (rsa.ExportSubjectPublicKeyInfoPem()[..^30], "PEM PUBLIC KEY header/footer is incomplete."),
            (rsa.ExportRSAPublicKeyPem(), "Only a PEM PUBLIC KEY (SPKI) is supported."),
            (Convert.ToBase64String([.. der, 0]), "Unexpected trailing DER data."),
            (Convert.ToBase64String(der[..^9]), "DER value is truncated."),
            (small.ExportSubjectPublicKeyInfoPem(), "RSA key size must be between 2048 and 8192 bits."),
            (Convert.ToBase64String([.. der[..^1], 0]), "RSA public exponent is invalid."),
        ])
        {
            Assert.False(FeedbackLogPngPackage.TryCreateAll(key, 1, out _, out var error));
            Assert.Equal("Invalid feedback log public key: " + reason, error);
        }
        LogUtil.ShutdownFileLogging();
    }

    [Fact]
    public void ASystemWithoutTheNewerWayLocksTheKeysInTheOlderOne()
    {
        using var rsa = RSA.Create(2048);
        using var old = new OldRsa(rsa);
        var (locked, way) = FeedbackLogPngWriter.WrapKey(old, [1, 2, 3]);
        Assert.Equal(FeedbackLogPngPackage.KeyWrapRsaOaepSha1, way);
        Assert.Equal([1, 2, 3], rsa.Decrypt(locked, RSAEncryptionPadding.OaepSHA1));
    }

    private sealed class OldRsa(RSA rsa) : RSA
    {
        public override byte[] Encrypt(byte[] data, RSAEncryptionPadding padding) =>
            padding == RSAEncryptionPadding.OaepSHA1 ? rsa.Encrypt(data, padding) : throw new CryptographicException();

        public override RSAParameters ExportParameters(bool includePrivateParameters) => rsa.ExportParameters(includePrivateParameters);

        public override void ImportParameters(RSAParameters parameters) => rsa.ImportParameters(parameters);
    }

    private void OpenPage()
    {
        WindowManager.Instance!.LoadPanel<UIPopCommonFeedback>(nameof(UIPopCommonFeedback))!.Open();
        screen.Run(0.6f);
    }

    private UISendMessage OpenForm()
    {
        screen.Tap<UIPopCommonFeedback>("Problem1");
        screen.Run(3);
        screen.Save("feedback");
        screen.Tap(Scenes.FindFirst<UIQuestionGroup>()!.Object.FindDeep("ToForm")!);
        screen.Run(0.3f);
        return Scenes.FindFirst<UISendMessage>()!;
    }

    /// <summary>Reads a package as the makers do: checks the seal, unlocks, unpacks.</summary>
    private static string Open(byte[] file, string privateKey)
    {
        var (header, locked) = (Array.Empty<byte>(), new MemoryStream());
        var tag = Array.Empty<byte>();
        for (var at = 8; at < file.Length;)
        {
            var length = BinaryPrimitives.ReadInt32BigEndian(file.AsSpan(at));
            var data = file.AsSpan(at + 8, length);
            switch (Encoding.ASCII.GetString(file, at + 4, 4))
            {
                case "qlOh": header = data.ToArray(); break;
                case "qlOd": locked.Write(data[4..]); break;
                case "qlOt": tag = data[21..].ToArray(); break;
            }
            at += 12 + length;
        }
        using var rsa = RSA.Create();
        rsa.ImportFromPem(privateKey);
        var secrets = rsa.Decrypt(header[46..^16], RSAEncryptionPadding.OaepSHA256);
        Assert.Equal(tag, HMACSHA256.HashData(secrets[32..], (byte[])[.. FeedbackLogPngPackage.HmacDomain, .. header, .. locked.ToArray()]));
        using var aes = Aes.Create();
        aes.Key = secrets[..32];
        using var archive = new GZipStream(new MemoryStream(aes.DecryptCbc(locked.ToArray(), header[^16..])), CompressionMode.Decompress);
        using var text = new StreamReader(archive);
        return text.ReadToEnd();
    }
}
