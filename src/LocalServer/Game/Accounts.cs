using System.Security.Cryptography;
using System.Text;

namespace Fablet.LocalServer;

/// <summary>Players, the ways by which they are reached, and their sessions.</summary>
internal sealed class Accounts(Database database, Catalogue catalogue, Instructions instructions, SignIns signIns, PlayerSettings settings, TimeProvider clock)
{
    /// <summary>By which the game adds up an invitation code.</summary>
    private const string CodeDigits = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";

    private const int LongestName = 128;

    /// <summary>What a reader leaves in a story of a hundred chapters has a tenth of this size.</summary>
    private const int LargestStory = 2 << 20;

    /// <summary>
    /// By token: what the server has handed out in place of the device's own copy; "" is the player's document. With the next call of the
    /// session the device has taken that over, and from then on its own copy counts.
    /// </summary>
    private readonly Dictionary<string, List<string>> handedOver = [];

    /// <summary>By player, as far as somebody has looked at them.</summary>
    private readonly Dictionary<int, (string Name, string Avatar, string Frame)> faces = [];

    /// <summary>What the running call has confirmed by coming.</summary>
    private (string Token, List<string> Codes)? confirmed;

    /// <summary>What the server owns of a player: ids, balances, identities, invitations. The modules that the game owns are not in it.</summary>
    public SimplePlayerModel Read(int player) =>
        Database.Decode<SimplePlayerModel>(database.Find<byte[]>("SELECT account FROM players WHERE id = $1", player) ?? throw new Refusal(ECode.AccountNotExist));

    public void Write(int player, SimplePlayerModel account) =>
        database.Run("UPDATE players SET account = $2 WHERE id = $1", player, Database.Encode(account));

    /// <summary>The modules that the game uploaded last; empty before the first upload, and when they can't be read any more: the game has its own copy.</summary>
    public SimplePlayerModel ReadDocument(int player) =>
        Database.TryDecode<SimplePlayerModel>(database.Find<byte[]>("SELECT document FROM players WHERE id = $1", player)) ?? new();

    /// <summary>
    /// Damage may have cost players their place here, but not the way to it. They get a new purse under their old number, by which
    /// the game on their device finds all that they have read.
    /// </summary>
    public void BringBack()
    {
        const string lost = "player NOT IN (SELECT id FROM players)";
        database.Run($"DELETE FROM sessions WHERE {lost}");
        foreach (var player in database.List(static row => row.GetInt32(0), $"SELECT DISTINCT player FROM identities WHERE {lost}"))
            Create(new(), player);
    }

    /// <summary>A module of somebody whom another player looks at. Null also for bytes that are no module: they are nobody else's trouble.</summary>
    public T? ReadModule<T>(int player, Func<SimplePlayerModel, byte[]?> module) where T : class => Database.TryDecode<T>(module(ReadDocument(player)));

    /// <summary>What others see beside a player's words. Null: there is no such player any more.</summary>
    public (string Name, string Avatar, string Frame)? FaceOf(int player)
    {
        if (faces.TryGetValue(player, out var face))
            return face;
        if (database.Find<int>("SELECT count(*) FROM players WHERE id = $1", player) == 0)
            return null;
        var profile = ReadModule<ProfileModule>(player, static document => document.ProfileModule);
        var name = Shown(profile?.Nickname) is { Length: > 0 } nickname ? nickname : $"User_{player}";
        return faces[player] = (name, Shown(profile?.Avatar) ?? "0", Shown(profile?.AvatarFrame) ?? "0");
    }

    /// <summary>What others are shown of a player. A longer text, which all of them would have to carry, counts as none.</summary>
    public static string? Shown(string? text) => text is { Length: <= LongestName } ? text : null;

    /// <summary>Any page in a browser can send to this machine. Only who has logged in knows the token.</summary>
    public Caller Identify(RequestModel request)
    {
        if (request.CommonData?.Token is not { Length: > 0 } token)
            throw new Refusal(ECode.EmptyToken);
        var callers = database.List(static row => new Caller(row.GetInt32(0), row.GetString(1)), "SELECT player, device FROM sessions WHERE token = $1", token);
        if (callers is not [var caller])
            throw new Refusal(ECode.InvalidToken);
        if (caller.Player != request.UserId)
            throw new Refusal(ECode.InconsistentToken);
        if (handedOver.Remove(token, out var codes))
        {
            confirmed = (token, codes);
            foreach (var code in codes)
                TakeOver(caller, code);
        }
        return caller;
    }

    /// <summary>The running call has come to its end, with or without effect.</summary>
    public void End(bool isRolledBack)
    {
        if (isRolledBack && confirmed is { } call)
            handedOver[call.Token] = call.Codes;
        confirmed = null;
    }

    public void HandOver(RequestModel request, string code)
    {
        if (request.CommonData?.Token is not { } token)
            return;
        if (!handedOver.TryGetValue(token, out var codes))
            handedOver.Add(token, codes = []);
        codes.Add(code);
    }

    public (RpLoginModel Reply, string Token) LogIn(RequestModel request, RqLoginModel login)
    {
        var name = CheckIdentity(login.LoginType, login.LoginId, login.SocialData);
        var player = FindPlayer(login.LoginType, login.LoginId!);
        if (player == 0)
        {
            player = Create(request);
            Bind(player, login.LoginType, login.LoginId!, login.SocialData, name);
        }
        return Open(player, login.LoginType, request);
    }

    public (RpLoginWithIDTokenModel Reply, string Token) LogIn(RequestModel request, RqLoginWithIDTokenModel login)
    {
        if (string.IsNullOrWhiteSpace(login.IDToken))
            throw new Refusal(ECode.IDTokenParseError);
        var player = FindPlayer(login);
        if (player == 0 || database.Find<int>("SELECT count(*) FROM identities WHERE player = $1 AND type = $2", player, (int)login.LoginType) == 0)
            throw new Refusal(ECode.IDTokenInconsistent);
        if (login.LoginType == ELoginType.Device && DeviceOf(request) is { Length: > 0 } device && FindPlayer(ELoginType.Device, device) == 0)
            // The device has lost its id and comes by its token this once.
            Bind(player, ELoginType.Device, device, null, null);
        var (reply, token) = Open(player, login.LoginType, request);
        return (new()
        {
            UserId = reply.UserId,
            PlayerData = reply.PlayerData,
            IsTodayFirstLogin = reply.IsTodayFirstLogin,
            IsFirstLogin = reply.IsFirstLogin,
            Instructions = reply.Instructions,
            overrideByServerData = reply.OverrideByServerData,
            IDToken = reply.IDToken,
        }, token);
    }

    /// <summary>From now on the account elsewhere leads to the player, too.</summary>
    public RpBindAccountModel Bind(Caller caller, RqBindAccountModel request)
    {
        var name = CheckIdentity(request.LoginType, request.LoginId, request.SocialData);
        var owner = FindPlayer(request.LoginType, request.LoginId!);
        if (owner != 0 && owner != caller.Player)
            throw new Refusal(ECode.BoundToAnotherAccount);
        if (owner == 0 && database.Find<int>("SELECT count(*) FROM identities WHERE player = $1 AND type = $2", caller.Player, (int)request.LoginType) > 0)
            throw new Refusal(request.LoginType switch
            {
                ELoginType.Facebook => ECode.AlreadyBoundFacebook,
                ELoginType.Google => ECode.AlreadyBoundGoogle,
                ELoginType.Apple => ECode.AlreadyBoundApple,
                _ => ECode.InconsistentLoginId,
            });
        var identity = Bind(caller.Player, request.LoginType, request.LoginId!, request.SocialData, name);
        return new() { UserId = caller.Player, LoginType = request.LoginType, SocialData = identity };
    }

    /// <summary>Takes what the game owns. Balances, identities and invitations stay as they are here.</summary>
    public RpSyncPlayerModel Upload(Caller caller, RqSyncPlayerModel request)
    {
        if (request.Player is { } player)
        {
            var account = Read(caller.Player);
            account.LatestSyncTime = clock.GetUtcNow().ToUnixTimeMilliseconds();
            account.LatestSyncDeviceId = caller.Device;
            Write(caller.Player, account);
            database.Run("UPDATE players SET document = $2 WHERE id = $1", caller.Player, Database.Encode(CopyModules(player, new())));
            faces.Remove(caller.Player);
        }
        if (request.StoryDetails?.Values.Any(static detail => detail?.Length > LargestStory) == true)
            throw new Refusal(ECode.NullRequestData);
        foreach (var (code, detail) in request.StoryDetails ?? [])
            // Nothing is no newer reading, and nobody reads what isn't a story.
            if (detail is not null && catalogue.Has(code))
                database.Run("INSERT OR REPLACE INTO stories VALUES ($1, $2, $3, $4)", caller.Player, code, detail, caller.Device);
        return new();
    }

    public RpUserStoryDetailsModel GetStories(RequestModel call, Caller caller, RqUserStoryDetailsModel request)
    {
        var reply = new RpUserStoryDetailsModel { Codes = [], StoryDetails = [], OverrideByServerData = [] };
        foreach (var code in request.Codes ?? [])
        {
            var found = database.List(static row => (Detail: row.GetFieldValue<byte[]>(0), Device: row.GetString(1)),
                "SELECT detail, device FROM stories WHERE player = $1 AND code = $2", caller.Player, code);
            // Games can't go on with a damaged record, and have their own.
            if (found is [var read] && Database.TryDecode<DetailStoryData>(read.Detail) is null)
                found.Clear();
            var isElsewhereNewer = found is [var story] && story.Device != caller.Device;
            if (isElsewhereNewer)
                HandOver(call, code);
            reply.Codes.Add(code);
            reply.StoryDetails.Add(found is [var known] ? known.Detail : null);
            reply.OverrideByServerData.Add(isElsewhereNewer);
        }
        return reply;
    }

    /// <param name="request">Must say in so many words that the player wants the account removed.</param>
    public void CheckConsent(RqCleanupAccountModel request)
    {
        if (!settings.DeletionConsent.Contains(request.ConsentText?.Trim() ?? "", StringComparer.OrdinalIgnoreCase))
            throw new Refusal(ECode.AccountDeletionConsentError);
    }

    /// <summary>Orders stay: a receipt must not pay for a second account.</summary>
    public void Delete(int player)
    {
        database.Run("DELETE FROM players WHERE id = $1", player);
        faces.Remove(player);
        database.Run("DELETE FROM invitees WHERE inviter = $1", player);
        foreach (var table in (string[])["identities", "sessions", "stories", "grants", "cards", "answers", "mails", "invitees", "codes", "instructions"])
            database.Run($"DELETE FROM {table} WHERE player = $1", player);
        // Logins are nobody's calls yet, but their answers have the whole player in them.
        database.Run("DELETE FROM answers WHERE player = 0 AND kind LIKE 'RqLogin%'");
    }

    public string Adopt(SimplePlayerModel player)
    {
        var token = NewToken();
        (player.InvitationModule ??= new()).Code = NewInvitationCode();
        database.Run("INSERT INTO players (id, account, id_token, invitation, last_login) VALUES ($1, $2, $3, $4, 0)",
            player.UserId, Database.Encode(player), NewToken(), player.InvitationModule.Code);
        database.Run("INSERT INTO sessions VALUES ($1, $2, '')", token, player.UserId);
        return token;
    }

    private void TakeOver(Caller caller, string code)
    {
        if (code.Length > 0)
        {
            database.Run("UPDATE stories SET device = $3 WHERE player = $1 AND code = $2", caller.Player, code, caller.Device);
            return;
        }
        var account = Read(caller.Player);
        account.LatestSyncDeviceId = caller.Device;
        Write(caller.Player, account);
    }

    private (RpLoginModel Reply, string Token) Open(int player, ELoginType type, RequestModel request)
    {
        var now = clock.GetUtcNow();
        var device = DeviceOf(request);
        var lastLogin = DateTimeOffset.FromUnixTimeMilliseconds(database.Find<long>("SELECT last_login FROM players WHERE id = $1", player));
        var account = Read(player);
        account.CurDeviceInfo = request.CommonData?.Device;
        account.AppVersion = request.CommonData?.AppVersion ?? account.AppVersion;
        // The machine's clock was ahead and has been put right: nobody waits for years for a ticket.
        account.AssetModule.LatestTicketRecoveryTime = Math.Min(account.AssetModule.LatestTicketRecoveryTime, now.ToUnixTimeSeconds());
        if (type != ELoginType.Device)
        {
            // Now the game is known to know of the account elsewhere, and another player may begin on the device. Done with the binding, a lost
            // answer would cost all that was played.
            database.Run("DELETE FROM identities WHERE player = $1 AND type = $2", player, (int)ELoginType.Device);
            account.SocialModule.Device = null;
        }
        Write(player, account);
        database.Run("UPDATE players SET last_login = $2 WHERE id = $1", player, now.ToUnixTimeMilliseconds());

        // One device at a time: the other has to log in again. Before it uploads anything, it takes over what is done here.
        var token = NewToken();
        database.Run("DELETE FROM sessions WHERE player = $1", player);
        database.Run("INSERT INTO sessions VALUES ($1, $2, $3)", token, player, device);

        var hasSynced = account.LatestSyncTime > 0;
        var isElsewhereNewer = hasSynced && account.LatestSyncDeviceId != device;
        if (isElsewhereNewer)
            handedOver[token] = [""];
        return (new()
        {
            UserId = player,
            PlayerData = CopyModules(ReadDocument(player), account),
            IsTodayFirstLogin = lastLogin.UtcDateTime.Date != now.UtcDateTime.Date,
            // Until something was uploaded: the reply to an earlier login may never have arrived.
            IsFirstLogin = !hasSynced,
            Instructions = instructions.For(player),
            OverrideByServerData = isElsewhereNewer,
            IDToken = database.Find<string>("SELECT id_token FROM players WHERE id = $1", player),
        }, token);
    }

    /// <param name="id">Null: the next free one.</param>
    private int Create(RequestModel request, int? id = null)
    {
        var now = clock.GetUtcNow();
        var account = new SimplePlayerModel
        {
            DeviceInfo = request.CommonData?.Device,
            RegisterTime = now.ToUnixTimeMilliseconds(),
            RegisterAppVersion = request.CommonData?.AppVersion ?? new(),
            AssetModule = new()
            {
                Diamond = settings.Diamonds,
                Ticket = settings.Tickets,
                Coin = settings.Coins,
                LatestTicketRecoveryTime = now.ToUnixTimeSeconds(),
            },
        };
        account.InvitationModule.Code = NewInvitationCode();
        database.Run("INSERT INTO players (id, account, id_token, invitation, last_login) VALUES ($1, x'', $2, $3, 0)", id, NewToken(), account.InvitationModule.Code);
        account.UserId = database.Find<int>("SELECT last_insert_rowid()");
        Write(account.UserId, account);
        return account.UserId;
    }

    private string NewInvitationCode()
    {
        while (true)
        {
            // The first letter is free, and the last one proves those between.
            var code = RandomNumberGenerator.GetString(CodeDigits, 9);
            code += CodeDigits[code.Skip(1).Sum(static letter => CodeDigits.IndexOf(letter)) % CodeDigits.Length];
            if (database.Find<int>("SELECT count(*) FROM players WHERE invitation = $1", code) == 0)
                return code;
        }
    }

    /// <summary>Whom a login leads to that proves itself. 0: nobody, as for any other call.</summary>
    public int FindPlayer(RequestModelBase login)
    {
        switch (login)
        {
            case RqLoginModel { LoginType: var type, LoginId: var id, SocialData: var identity }:
                CheckIdentity(type, id, identity);
                return FindPlayer(type, id!);
            case RqLoginWithIDTokenModel { IDToken: { } token }:
                return database.Find<int>("SELECT id FROM players WHERE id_token = $1", token);
            default:
                return 0;
        }
    }

    /// <summary>0: nobody.</summary>
    public int FindPlayer(ELoginType type, string loginId) =>
        database.Find<int>("SELECT player FROM identities WHERE type = $1 AND login_id = $2", (int)type, loginId);

    private ISocialData? Bind(int player, ELoginType type, string loginId, ISocialData? identity, string? name)
    {
        database.Run("INSERT OR REPLACE INTO identities VALUES ($1, $2, $3)", (int)type, loginId, player);
        var account = Read(player);
        var social = account.SocialModule;
        // As the provider knows the player. Its tokens open more than this game: they are not kept.
        switch (identity)
        {
            case FacebookData facebook:
                (facebook.FacebookId, facebook.Nickname) = (loginId, name);
                (facebook.AccessToken, facebook.AuthToken) = (null, null);
                social.Facebook = facebook;
                break;
            case GoogleData google:
                (google.GoogleId, google.DisplayName) = (loginId, name);
                (google.AuthCode, google.IdToken) = (null, null);
                social.Google = google;
                break;
            case AppleData apple:
                (apple.AppleId, apple.FullName) = (loginId, name);
                (apple.IdentifyToken, apple.AuthorizationCode) = (null, null);
                social.Apple = apple;
                break;
            case null when type == ELoginType.Device:
                social.Device = new() { DeviceId = loginId };
                break;
        }
        Write(player, account);
        return identity;
    }

    /// <summary>A device is known by its id, which only it has. For anybody else the provider's own token must vouch.</summary>
    /// <returns>The name that the player has at the provider.</returns>
    private string? CheckIdentity(ELoginType type, string? loginId, ISocialData? identity)
    {
        if (type is not (ELoginType.Device or ELoginType.Facebook or ELoginType.Google or ELoginType.Apple))
            throw new Refusal(ECode.UnavailableSocial);
        var account = signIns.Read(type, (type, identity) switch
        {
            (ELoginType.Facebook, FacebookData facebook) => facebook.AccessToken,
            (ELoginType.Google, GoogleData google) => google.IdToken,
            (ELoginType.Apple, AppleData apple) => TextOf(apple.IdentifyToken),
            _ => null,
        });
        var known = type != ELoginType.Device ? account?.Id : identity switch
        {
            null => loginId,
            DeviceData device => device.DeviceId,
            _ => null,
        };
        if (string.IsNullOrWhiteSpace(loginId) || known != loginId)
            throw new Refusal(ECode.InconsistentLoginId);
        return account?.Name;
    }

    private static string? TextOf(string? base64)
    {
        var bytes = new byte[base64?.Length ?? 0];
        return Convert.TryFromBase64String(base64 ?? "", bytes, out var length) ? Encoding.UTF8.GetString(bytes, 0, length) : null;
    }

    private static SimplePlayerModel CopyModules(SimplePlayerModel from, SimplePlayerModel to)
    {
        to.ProfileModule = from.ProfileModule;
        to.StoryModule = from.StoryModule;
        to.TaskModule = from.TaskModule;
        to.EventModule = from.EventModule;
        to.PaymentModule = from.PaymentModule;
        to.LifecycleModule = from.LifecycleModule;
        to.SimpleStoryModule = from.SimpleStoryModule;
        return to;
    }

    private static string DeviceOf(RequestModel request) => request.CommonData?.Device is { } device ? device.FixedDeviceId ?? device.DeviceId ?? "" : "";

    private static string NewToken() => Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(24));
}
