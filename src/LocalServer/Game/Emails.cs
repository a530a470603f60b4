using System.Security.Cryptography;
using System.Text.RegularExpressions;

namespace Fablet.LocalServer;

/// <summary>Binds players' addresses. No mail leaves this machine: the letters lie in the folder "outbox".</summary>
/// <param name="onSent">Hears of each letter: its address and its text.</param>
internal sealed partial class Emails(Database database, Accounts accounts, string folder, TimeProvider clock, Action<string, string> onSent)
{
    private const string Letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";

    private static readonly TimeSpan BetweenCodes = TimeSpan.FromMinutes(1), CodeLasts = TimeSpan.FromMinutes(15);

    private string Outbox => Path.Combine(folder, "outbox");

    public static bool IsAddress(string text) => text.Length <= 254 && Address().IsMatch(text);

    public RpUserEmailSendCodeModel SendCode(Caller caller, RqUserEmailSendCodeModel request)
    {
        var now = clock.GetUtcNow();
        if (request.Email is not { } address || !IsAddress(address))
            throw new Refusal(ECode.InvalidUserEmail);
        if (accounts.FindPlayer(ELoginType.Email, Key(address)) != 0)
            throw new Refusal(ECode.AlreadyBoundEmail);
        var sinceLast = now - DateTimeOffset.FromUnixTimeMilliseconds(database.Find<long>("SELECT time FROM codes WHERE player = $1", caller.Player));
        // Less than nothing when the machine's clock was ahead.
        if (sinceLast >= TimeSpan.Zero && sinceLast < BetweenCodes)
            throw new Refusal(ECode.SendEmailTooFrequently);
        var code = RandomNumberGenerator.GetString(Letters, 6);
        database.Run("INSERT OR REPLACE INTO codes VALUES ($1, $2, $3, $4)", caller.Player, address, code, now.ToUnixTimeMilliseconds());
        PrivateFile.MakeFolder(Outbox);
        var body = request.BodyFormat?.Contains("{0}") == true ? request.BodyFormat.Replace("{0}", code) : $"{request.BodyFormat}\n\n{code}";
        PrivateFile.Append(Path.Combine(Outbox, $"{now.ToUnixTimeMilliseconds()}-{caller.Player}.txt"), $"To: {address}\nSubject: {request.Subject}\n\n{body}\n");
        onSent(address, body);
        return new();
    }

    public RpUserEmailBindModel Bind(Caller caller, RqUserEmailBindModel request)
    {
        var account = accounts.Read(caller.Player);
        // Asked once more, as the answer has been lost.
        if (account.SocialModule.Email is { } bound && bound.Email == request.Email)
            return new() { EmailData = bound };
        var sent = database.List(static row => (Address: row.GetString(0), Code: row.GetString(1), Time: row.GetInt64(2)),
            "SELECT address, code, time FROM codes WHERE player = $1", caller.Player);
        if (sent is not [var letter])
            throw new Refusal(ECode.WrongPlayer);
        if (letter.Address != request.Email)
            throw new Refusal(ECode.WrongEmail);
        if (letter.Code != request.Code || letter.Time < (clock.GetUtcNow() - CodeLasts).ToUnixTimeMilliseconds())
            throw new Refusal(ECode.WrongEmailVerifyCode);
        if (accounts.FindPlayer(ELoginType.Email, Key(letter.Address)) != 0)
            throw new Refusal(ECode.AlreadyBoundEmail);
        database.Run("DELETE FROM codes WHERE player = $1", caller.Player);
        database.Run("DELETE FROM identities WHERE player = $1 AND type = $2", caller.Player, (int)ELoginType.Email);
        database.Run("INSERT INTO identities VALUES ($1, $2, $3)", (int)ELoginType.Email, Key(letter.Address), caller.Player);
        account.SocialModule.Email = new() { Email = letter.Address, LastSendTime = letter.Time };
        accounts.Write(caller.Player, account);
        return new() { EmailData = account.SocialModule.Email };
    }

    public void Forget(int player)
    {
        if (Directory.Exists(Outbox))
            foreach (var letter in Directory.EnumerateFiles(Outbox, $"*-{player}.txt"))
                File.Delete(letter);
    }

    /// <summary>One letter box, however it is spelt.</summary>
    private static string Key(string address) => address.ToLowerInvariant();

    [GeneratedRegex(@"^[^\s@<>,;]+@[^\s@<>,;]+\.[^\s@<>,;.]+$", RegexOptions.NonBacktracking)]
    private static partial Regex Address();
}
