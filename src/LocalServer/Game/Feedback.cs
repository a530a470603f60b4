using System.Security.Cryptography;
using System.Text;

namespace Fablet.LocalServer;

/// <summary>Letters from players to the makers, with pictures and locked logs. Also open to those who can't log in.</summary>
/// <param name="folder">The server's own.</param>
/// <param name="address">Of the server.</param>
internal sealed class Feedback(Database database, string folder, string address, TimeProvider clock)
{
    public const string FilesFolder = "feedback";

    private const int MaxFileSize = 8 << 20, MaxFiles = 20, MaxLogFiles = 7;

    /// <summary>Anybody on this machine may send letters: they must not fill its disk.</summary>
    private const int MaxFolderSize = 512 << 20, MaxTextLength = 20_000;

    private static readonly TimeSpan TicketLasts = TimeSpan.FromHours(1);

    private readonly Lazy<string> publicKey = new(() =>
    {
        using var rsa = RSA.Create();
        rsa.ImportFromPem(Encoding.ASCII.GetString(PrivateFile.ReadKey(Path.Combine(folder, "feedback.pem"), static () =>
        {
            using var made = RSA.Create(2048);
            return Encoding.ASCII.GetBytes(made.ExportPkcs8PrivateKeyPem());
        })));
        return rsa.ExportSubjectPublicKeyInfoPem();
    });

    public RpPrepareUploadModel Prepare()
    {
        database.Run("DELETE FROM tickets WHERE time < $1", (clock.GetUtcNow() - TicketLasts).ToUnixTimeMilliseconds());
        return new() { Token = NewTicket(MaxFiles), PublicKey = publicKey.Value, MaxLogFileCount = MaxLogFiles };
    }

    public RpUploadFeedbackImageModel Upload(RqUploadFeedbackImageModel request)
    {
        var left = database.Find<int>("SELECT files FROM tickets WHERE token = $1", request.Token);
        if (left == 0)
            throw new Refusal(ECode.NullRequestData);
        var file = new byte[(request.ImageBase64?.Length ?? 0) / 4 * 3 + 3];
        if (!Convert.TryFromBase64String(request.ImageBase64 ?? "", file, out var size) || size is 0 or > MaxFileSize)
            throw new Refusal(ECode.NullRequestData);
        if (new DirectoryInfo(Path.Combine(folder, FilesFolder)).EnumerateFiles().Sum(static known => known.Length) + size > MaxFolderSize)
            throw new Refusal(ECode.NullRequestData);
        database.Run("DELETE FROM tickets WHERE token = $1", request.Token);
        // Nobody guesses the name.
        var name = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));
        using (var stream = PrivateFile.Open(Path.Combine(folder, FilesFolder, name), FileMode.CreateNew))
            stream.Write(file, 0, size);
        return new() { Url = $"{address}/{FilesFolder}/{name}", Token = left > 1 ? NewTicket(left - 1) : null };
    }

    public RpSendFeedbackModel Send(RequestModel call, Caller caller, RqSendFeedbackModel request)
    {
        // The game puts a line of its own before the text.
        if (request.Content?.Split('\n', 2) is not [_, var text] || string.IsNullOrWhiteSpace(text))
            throw new Refusal(ECode.FeedbackContentTooShort);
        if (text.Length > MaxTextLength)
            throw new Refusal(ECode.NullRequestData);
        if (request.EmailAddress is { Length: > 0 } email && !Emails.IsAddress(email))
            throw new Refusal(ECode.InvalidFeedbackEmail);
        database.Run("INSERT INTO feedback (record) VALUES ($1)", Database.Encode(new FeedbackModel
        {
            TicketId = Guid.NewGuid().ToString(),
            Topic = request.Topic,
            DeviceId = call.CommonData?.Device?.FixedDeviceId,
            UserId = caller.Player,
            EmailAddress = request.EmailAddress,
            Content = request.Content,
            AppVersion = call.CommonData?.VersionString,
            Platform = call.CommonData?.Device?.Platform ?? default,
            Attachments = request.Attachments,
            PaymentAmount = request.PaymentAmount,
            CreateTime = clock.GetUtcNow().ToUnixTimeMilliseconds(),
        }));
        return new();
    }

    /// <summary>Letters go with the account, and the files that came with them.</summary>
    public void Forget(int player)
    {
        var letters = database.List(static row => (row.GetInt64(0), Database.Decode<FeedbackModel>(row.GetFieldValue<byte[]>(1))), "SELECT id, record FROM feedback");
        foreach (var (id, letter) in letters)
            if (letter.UserId == player)
            {
                database.Run("DELETE FROM feedback WHERE id = $1", id);
                foreach (var name in (letter.Attachments ?? []).Select(Path.GetFileName))
                    // These names come from the game: only one that this server has made up is the name of a file here.
                    if (name is { Length: 32 } && name.All(char.IsAsciiHexDigitLower))
                        File.Delete(Path.Combine(folder, FilesFolder, name));
            }
    }

    private string NewTicket(int files)
    {
        var token = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));
        database.Run("INSERT INTO tickets VALUES ($1, $2, $3)", token, files, clock.GetUtcNow().ToUnixTimeMilliseconds());
        return token;
    }
}
