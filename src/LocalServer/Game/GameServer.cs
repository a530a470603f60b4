using MessagePack;
using Server.Models;

namespace Fablet.LocalServer;

/// <summary>Answers the game's calls. Knows nothing of how they travel.</summary>
internal sealed class GameServer : IDisposable
{
    public const string DatabaseFile = "game.db";

    /// <summary>Bytes, unpacked. The largest has a picture of 8 MiB as text, for the makers.</summary>
    private const int LargestCall = 12 << 20;

    /// <summary>Bytes of a call, without the documents or the picture that it brings. The longest letter has half as many.</summary>
    private const int MostWords = 128 << 10;

    /// <summary>In a call, each entry of a list is one. Others wait while every story, mail or level is looked up, and nobody has so many.</summary>
    private const int MostValues = 10_000;

    /// <summary>Longer than a game goes on asking for a change whose answer it missed, which is three weeks.</summary>
    private static readonly TimeSpan AnswersAreKept = TimeSpan.FromDays(28);

    /// <summary>For answers that are many or long. What a later run may ask again, a choice or a gift, is known by its name for good.</summary>
    private static readonly TimeSpan PassingAnswersAreKept = TimeSpan.FromDays(1);

    private static readonly Type[] Passing =
    [
        typeof(RqLoginModel), typeof(RqLoginWithIDTokenModel), typeof(RqSyncPlayerModel), typeof(RqUserStoryDetailsModel), typeof(RqPVAnalyticsUploadModel),
        typeof(RqStoryDiamondCostModel), typeof(RqAddItemsModel),
    ];

    private readonly Lock gate = new();
    private readonly Database database;
    private readonly TimeProvider clock;
    private readonly SignIns signIns;
    private readonly Accounts accounts;
    private readonly Money money;
    private readonly Catalogue catalogue;
    private readonly Rewards rewards;
    private readonly Mails mails;
    private readonly DiamondCards cards;
    private readonly Comments comments;
    private readonly Invitations invitations;
    private readonly Purchases purchases;
    private readonly Feedback feedback;
    private readonly Emails emails;
    private readonly Instructions instructions;
    private readonly bool isDebug;

    /// <param name="folder">For all that the server remembers.</param>
    /// <param name="versionInfo">Where the game finds this server and the content.</param>
    /// <param name="onDamage">Hears of a damaged database, and whether its copy has stepped in.</param>
    public GameServer(
        string folder, ServerSettings settings, VersionInfoModel versionInfo, TimeProvider clock, bool isDebug, Action<string> log, Action<bool>? onDamage = null)
    {
        this.clock = clock;
        database = Database.Open(Path.Combine(folder, DatabaseFile), log, onDamage);
        this.isDebug = isDebug;
        instructions = new(database);
        signIns = new(folder, clock);
        catalogue = new(database, settings, versionInfo, clock, isDebug);
        accounts = new(database, catalogue, instructions, signIns, settings.Players, clock);
        money = new(database, accounts, clock);
        rewards = new(database, money, catalogue, settings.Players, clock);
        mails = new(database, money, settings.Players, clock);
        cards = new(database, accounts, money, mails, settings.Players, clock);
        comments = new(database, accounts, catalogue, clock);
        invitations = new(database, accounts, money, clock);
        purchases = new(database, folder, clock);
        feedback = new(database, folder, versionInfo.GameServer!.Url!, clock);
        emails = new(database, accounts, folder, clock, (address, text) => MailSent?.Invoke(address, text));
        Change((_, _) =>
        {
            accounts.BringBack();
            var now = clock.GetUtcNow();
            database.Run($"DELETE FROM answers WHERE time < $1 OR (time < $2 AND kind IN ('{string.Join("', '", Passing.Select(static kind => kind.Name))}'))",
                (now - AnswersAreKept).ToUnixTimeMilliseconds(), (now - PassingAnswersAreKept).ToUnixTimeMilliseconds());
        });
    }

    /// <summary>Hears of each mail to a player: its address and its text. Any thread.</summary>
    public Action<string, string>? MailSent { get; set; }

    /// <summary>Any thread.</summary>
    /// <param name="body">An encoded and packed <see cref="RequestModel"/>.</param>
    /// <returns>An encoded and packed <see cref="ResponseModel"/>.</returns>
    public byte[] Answer(ArraySegment<byte> body) => PackedCall.Pack(Database.Encode(Answer(Read(body))));

    public ResponseModel Answer(RequestModel? request)
    {
        if (request is not { RequestId.Length: > 0 })
            return new() { RequestId = request?.RequestId, ReturnCode = ECode.NullRequestModel };
        if (request.Data is null)
            return new() { RequestId = request.RequestId, ReturnCode = ECode.NullRequestData };
        lock (gate)
        {
            var isDone = false;
            database.Begin();
            try
            {
                var reply = Repeat(request) ?? AnswerAnew(request);
                database.Commit();
                isDone = true;
                if (database.HasChanges && request.Data is RqAddItemsModel or RqPurchaseVerifyModel or RqPurchaseSubscriptionModel or RqCleanupAccountModel)
                    // What was paid for must outlive the file itself, and who has left must not.
                    database.KeepCopy();
                return reply;
            }
            catch (Refusal refusal)
            {
                return new() { RequestId = request.RequestId, ReturnCode = refusal.Code, Error = refusal.Message };
            }
            finally
            {
                if (!isDone)
                    database.RollBack();
                accounts.End(isRolledBack: !isDone);
            }
        }
    }

    /// <summary>What the store of this machine puts beside a purchase, so that the server believes it.</summary>
    public string SignPurchase(string purchase) => purchases.Sign(purchase);

    public (string Id, string Token, DateTime Expires) SignIn(ELoginType provider, string name) => signIns.Make(provider, name);

    /// <summary>As if the store's own servers didn't answer.</summary>
    public bool IsStoreAway { set => purchases.IsStoreAway = value; }

    /// <summary>For developers: anything that no call of the game does.</summary>
    public void Change(Action<Instructions, Invitations> change)
    {
        lock (gate)
        {
            database.Begin();
            try
            {
                change(instructions, invitations);
                database.Commit();
            }
            catch
            {
                // With this change left open, the database would refuse every later call.
                database.RollBack();
                throw;
            }
        }
    }

    /// <summary>For tests: a player as a game has them, in place of the one with the same id.</summary>
    /// <returns>The token of a session.</returns>
    public string Adopt(SimplePlayerModel player)
    {
        lock (gate)
        {
            Forget(player.UserId);
            return accounts.Adopt(player);
        }
    }

    public void Dispose()
    {
        lock (gate)
            database.Dispose();
    }

    /// <summary>A game that missed the reply sends the same call again: it gets the same reply, and nothing happens twice.</summary>
    private ResponseModel? Repeat(RequestModel request)
    {
        var kept = database.Find<byte[]>("SELECT reply FROM answers WHERE request = $1 AND player = $2 AND kind = $3",
            request.RequestId, request.UserId, request.Data!.GetType().Name);
        if (kept is null)
            return null;
        var answer = Database.Decode<ResponseModel>(kept);
        // Logs have the ids of calls, and no such id may open an account by itself.
        var player = answer.Data switch { RpLoginModel login => login.UserId, RpLoginWithIDTokenModel login => login.UserId, _ => 0 };
        if (accounts.FindPlayer(request.Data) != player)
            return null;
        // Who has removed the account has no session any more, and the answer says nothing but that it is gone.
        if (request is { UserId: not 0, Data: not RqCleanupAccountModel })
            accounts.Identify(request);
        // The player may have tried again much later, when the balances were others.
        (answer.Data as IBalancesReply)?.Update(accounts.Read(request.UserId));
        return answer;
    }

    private ResponseModel AnswerAnew(RequestModel request)
    {
        string? token = null;
        ResponseModelBase reply;
        switch (request.Data)
        {
            case RqServerBaseInfoModel:
                reply = catalogue.Read();
                break;
            case RqLoginModel login:
                (reply, token) = accounts.LogIn(request, login);
                break;
            case RqLoginWithIDTokenModel login:
                (reply, token) = accounts.LogIn(request, login);
                break;
            case RqPrepareUploadModel or RqUploadFeedbackImageModel or RqSendFeedbackModel when request.UserId == 0:
                // Whoever can't get in may still say so.
                reply = AnswerPlayer(request, default);
                break;
            default:
                reply = AnswerPlayer(request, accounts.Identify(request));
                break;
        }
        var answer = new ResponseModel { RequestId = request.RequestId, Token = token, Data = reply };
        if (database.HasChanges && database.Run("INSERT OR IGNORE INTO answers VALUES ($1, $2, $3, $4, $5)",
            request.RequestId, request.UserId, request.Data!.GetType().Name, Database.Encode(answer), clock.GetUtcNow().ToUnixTimeMilliseconds()) == 0)
            // The id belongs to another call.
            throw new Refusal(ECode.NullRequestModel);
        return answer;
    }

    private ResponseModelBase AnswerPlayer(RequestModel call, Caller caller) => call.Data switch
    {
        RqSyncPlayerModel request => accounts.Upload(caller, request),
        RqUserStoryDetailsModel request => accounts.GetStories(call, caller, request),
        RqBindAccountModel request => accounts.Bind(caller, request),
        RqUpdateTicketModel request => money.Update(caller, request),
        RqUpdateDiamondModel request => money.Update(caller, request),
        RqUpdateCoinModel request => money.Update(caller, request),
        RqAddItemsModel { IsDiamondCard: true } request => cards.Buy(caller, request),
        RqAddItemsModel request => money.Add(caller, request),
        RqStoryDiamondCostModel request => money.PayChoice(caller, request),
        RqCoinExchangeModel request => money.Exchange(caller, request),
        RqPVAnalyticsUploadModel request => catalogue.CountView(caller, request),
        RqPurchaseVerifyModel request => purchases.Verify(caller, request),
        RqPurchaseSubscriptionModel request => purchases.Verify(caller, request),
        Rq1st7DaysRewardsModel request => rewards.Claim(caller, request),
        RqSpecial7DaysRewardsModel request => rewards.Claim(caller, request),
        RqReturn7DaysRewardsModel request => rewards.Claim(caller, request),
        RqReadingLicenseReward request => rewards.Claim(caller, request),
        RqReadingLicenseUpgrade request => rewards.Upgrade(caller, request),
        RqPurchasePlayerImageComponents request => rewards.Buy(caller, request),
        RqRedeemModel request => rewards.Redeem(caller, request),
        RqGetAllMailsModel => GetMails(caller),
        RqReadMailsModel request => mails.MarkRead(caller, request),
        RqDeleteMailsModel request => mails.Delete(caller, request),
        RqCollectMailRewardsModel request => mails.Collect(caller, request),
        RqTopicCommentSummariesModel request => comments.Summarize(caller, request),
        RqTopicCommentSummaryModel request => comments.Summarize(caller, request),
        RqTopicHotCommentsModel request => comments.GetHot(caller, request),
        RqTopicNewCommentsModel request => comments.GetNew(caller, request),
        RqCommentsModel request => comments.GetReplies(caller, request),
        RqMyCommentsModel => comments.GetOwn(caller),
        RqCommentOnTopicModel request => comments.Write(caller, request),
        RqCommentOnCommentModel request => comments.Write(caller, request),
        RqDeleteMyCommentModel request => comments.Delete(caller, request),
        RqTopicReactionModel request => comments.React(caller, request),
        RqCommentReactionModel request => comments.React(caller, request),
        RqTopicsWithReactionModel request => comments.GetTopics(caller, request),
        RqInvitationDetailModel => invitations.Get(caller),
        RqInviteeBonusModel request => invitations.Claim(call, caller, request),
        RqInviteeAmountBonusModel request => invitations.Claim(caller, request),
        RqInviteeTaskBonusModel request => invitations.Claim(caller, request),
        RqPrepareUploadModel => feedback.Prepare(),
        RqUploadFeedbackImageModel request => feedback.Upload(request),
        RqSendFeedbackModel request => feedback.Send(call, caller, request),
        RqUserEmailSendCodeModel request => emails.SendCode(caller, request),
        RqUserEmailBindModel request => emails.Bind(caller, request),
        RqInstructionModel => new RpInstructionModel { Instructions = instructions.For(caller.Player) },
        RqDeleteInstructionModel request => instructions.Close(caller, request),
        RqCleanupAccountModel request => Delete(caller, request),
        RqDeleteAccountModel when isDebug => DeleteForDeveloper(caller),
        // No game sends the others.
        _ => throw new Refusal(ECode.NullRequestData),
    };

    private RpGetAllMailsModel GetMails(Caller caller)
    {
        cards.Pay(caller.Player);
        return mails.GetAll(caller);
    }

    private RpCleanupAccountModel Delete(Caller caller, RqCleanupAccountModel request)
    {
        accounts.CheckConsent(request);
        Forget(caller.Player);
        return new();
    }

    private void Forget(int player)
    {
        comments.Forget(player);
        feedback.Forget(player);
        emails.Forget(player);
        accounts.Delete(player);
    }

    private RpDeleteAccountModel DeleteForDeveloper(Caller caller)
    {
        Forget(caller.Player);
        return new();
    }

    /// <summary>Null when the bytes are no request.</summary>
    private static RequestModel? Read(ArraySegment<byte> body)
    {
        try
        {
            if (PackedCall.SizeOf(body) > LargestCall)
                return null;
            var call = PackedCall.Unpack(body);
            var (words, values) = Measure(call);
            if (values > MostValues)
                return null;
            var request = MessagePackSerializer.Deserialize<RequestModel?>(call, MessagePackInitialize.Options);
            if (request?.Data is RqUploadFeedbackImageModel { ImageBase64: { } picture })
                words -= picture.Length;
            return words > MostWords ? null : request;
        }
        // Out of range: a text that says that it is longer than 2 GiB.
        catch (Exception fault) when (fault is InvalidDataException or MessagePackSerializationException or EndOfStreamException or ArgumentOutOfRangeException)
        {
            return null;
        }
    }

    private static (int Words, int Values) Measure(byte[] call)
    {
        var reader = new MessagePackReader(call);
        var (words, values) = (call.Length, 0);
        for (var left = 1L; left > 0; left--, values++)
            switch (reader.NextMessagePackType)
            {
                case MessagePackType.Array:
                    left += reader.ReadArrayHeader();
                    break;
                case MessagePackType.Map:
                    left += 2L * reader.ReadMapHeader();
                    break;
                case MessagePackType.Binary:
                    // What a game has saved counts only with its name.
                    words -= (int)reader.ReadBytes()!.Value.Length;
                    values--;
                    break;
                default:
                    reader.Skip();
                    break;
            }
        return (words, values);
    }
}
