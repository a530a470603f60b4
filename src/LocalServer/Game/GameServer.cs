using System.IO.Compression;
using MessagePack;
using Server.Models;

namespace Fablet.LocalServer;

/// <summary>Answers the game's calls. Knows nothing of how they travel.</summary>
internal sealed class GameServer : IDisposable
{
    /// <summary>A feedback picture of 8 MiB as text, and some room.</summary>
    private const int MaxUnpackedSize = 24 << 20;

    private static readonly TimeSpan AnswersAreKept = TimeSpan.FromDays(1);

    private readonly Lock gate = new();
    private readonly Database database;
    private readonly TimeProvider clock;
    private readonly Accounts accounts;
    private readonly Money money;
    private readonly Catalogue catalogue;

    /// <param name="folder">For all that the server remembers.</param>
    /// <param name="versionInfo">Where the game finds this server and the content.</param>
    public GameServer(string folder, ServerSettings settings, VersionInfoModel versionInfo, TimeProvider clock, bool isDebug, Action<string> log)
    {
        this.clock = clock;
        database = Database.Open(Path.Combine(folder, "game.db"), log);
        accounts = new(database, settings.Players, clock);
        money = new(database, accounts, clock);
        catalogue = new(database, settings, versionInfo, clock, isDebug);
        database.Run("DELETE FROM answers WHERE time < $1", (clock.GetUtcNow() - AnswersAreKept).ToUnixTimeMilliseconds());
    }

    /// <summary>Any thread.</summary>
    /// <param name="body">An encoded and packed <see cref="RequestModel"/>.</param>
    /// <returns>An encoded and packed <see cref="ResponseModel"/>.</returns>
    public byte[] Answer(ReadOnlyMemory<byte> body) => Pack(Database.Encode(Answer(Read(body))));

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

    public void Dispose()
    {
        lock (gate)
            database.Dispose();
    }

    /// <summary>A game that missed the reply sends the same call again: it gets the same reply, and nothing happens twice.</summary>
    private ResponseModel? Repeat(RequestModel request) =>
        database.Find<byte[]>("SELECT reply FROM answers WHERE request = $1 AND player = $2 AND kind = $3", request.RequestId, request.UserId, request.Data!.GetType().Name)
            is { } reply ? Database.Decode<ResponseModel>(reply) : null;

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
        RqAddItemsModel request => money.Add(caller, request),
        RqStoryDiamondCostModel request => money.PayChoice(caller, request),
        RqCoinExchangeModel request => money.Exchange(caller, request),
        RqPVAnalyticsUploadModel request => catalogue.CountView(caller, request),
        // No game sends the others.
        _ => throw new Refusal(ECode.NullRequestData),
    };

    /// <summary>Null when the bytes are no request.</summary>
    private static RequestModel? Read(ReadOnlyMemory<byte> body)
    {
        try
        {
            return MessagePackSerializer.Deserialize<RequestModel?>(Unpack(body), MessagePackInitialize.Options);
        }
        catch (Exception fault) when (fault is InvalidDataException or MessagePackSerializationException)
        {
            return null;
        }
    }

    private static ReadOnlyMemory<byte> Unpack(ReadOnlyMemory<byte> packed)
    {
        using var source = new GZipStream(new MemoryStream(packed.ToArray()), CompressionMode.Decompress);
        var unpacked = new MemoryStream();
        Span<byte> buffer = stackalloc byte[16 << 10];
        while (source.Read(buffer) is > 0 and var count)
            if (unpacked.Length + count > MaxUnpackedSize)
                throw new InvalidDataException("A call is never so long.");
            else
                unpacked.Write(buffer[..count]);
        return unpacked.GetBuffer().AsMemory(0, (int)unpacked.Length);
    }

    private static byte[] Pack(byte[] reply)
    {
        var packed = new MemoryStream();
        using (var target = new GZipStream(packed, CompressionLevel.Fastest))
            target.Write(reply);
        return packed.ToArray();
    }
}
