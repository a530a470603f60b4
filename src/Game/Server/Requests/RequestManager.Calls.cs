using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Request;
using Server.Models.Response;

namespace Server;

// What all named calls share.
public sealed partial class RequestManager
{
    /// <summary>The ids of changes that this run has sent and that wait for their answer.</summary>
    private readonly HashSet<string> changesUnderWay = [];

    /// <summary>
    /// Sends the request before it returns; one that makes a change goes out as soon as the change is noted on the disk.
    /// A reply without the expected record is a failure: whoever asked has nothing to go on with.
    /// </summary>
    /// <param name="userId">The player who is logged in unless given.</param>
    /// <param name="path">For requests that are sent to two places.</param>
    /// <param name="change">
    /// Names what a second call would do again, or be refused for. If the answer is lost, or the program ends before it comes, the next call for
    /// the same change repeats this one.
    /// </param>
    private Routine? Call<T>(RequestModelBase body, Action<T>? onSuccess, Action<EErrorType, ResponseModel?, string?>? onFailed,
        int timeout = DEFAULT_TIMEOUT, int retries = DEFAULT_RETRY_TIMES, int? userId = null, string? path = null,
        bool inTurn = false, bool endless = false, bool keepsSession = false, string? change = null) where T : ResponseModelBase
    {
        var envelope = GetRequestModel();
        envelope.UserId = userId ?? envelope.UserId;
        envelope.Data = body;
        var config = HttpRequest.MakeRequestConfig(path ?? CallPaths.Of(body), envelope, useGZip: true, timeout, retries);
        (config.InTurn, config.KeepsSession) = (inTurn, keepsSession);
        if (change is not null)
            config.Id = BeginChange(NameOf(envelope.UserId, config.Path, change));
        return StartRoutine(endless ? DoEndlessRequest(config, Succeed, Fail) : DoRequest(config, Succeed, Fail));

        void Fail(EErrorType kind, ResponseModel? answer, string? text)
        {
            // A server that isn't ready doesn't tell what became of an earlier attempt.
            var isAnswered = answer is { ReturnCode: not ECode.ServerNotReady };
            EndChange(config.Id, isAnswered);
            if (inTurn && !isAnswered)
                PlayerDataManager.Instance.DoubtBalances();
            onFailed?.Invoke(kind, answer, text);
        }

        void Succeed(ResponseModelBase? reply)
        {
            if (reply is T answer)
            {
                EndChange(config.Id, isAnswered: true);
                try
                {
                    onSuccess?.Invoke(answer);
                }
                finally
                {
                    // The note of the change is gone. What the player got for it is saved in the same frame, so the disk gets both or neither.
                    if (change is not null)
                        PlayerDataManager.Instance.SaveLocal();
                }
                return;
            }
            var fault = $"[RequestManager] {config.Path} was answered with {reply?.GetType().Name ?? "nothing"}.";
            LogUtil.Error(fault);
            Fail(EErrorType.Unknown, null, fault);
        }
    }

    /// <summary>The player has asked for such a change and never heard how it ended. The change may be paid already: only the server knows.</summary>
    /// <param name="change">The first words of the change's name; empty for any of this kind.</param>
    public bool MayBeDone<T>(string change = "") where T : RequestModelBase, new()
    {
        var name = NameOf(PlayerDataManager.Instance.UserId, CallPaths.Of(new T()), change).TrimEnd() + ' ';
        return UserDataManager.Instance.OpenChanges.Values.Any(open => $"{open} ".StartsWith(name, StringComparison.Ordinal));
    }

    /// <summary>The player's changes that were never answered, and for which no call is under way.</summary>
    /// <param name="change">The first words of their names.</param>
    /// <returns>Their ids, and what follows these words in their names.</returns>
    private List<(string Id, string Words)> FindUnanswered(string path, string change)
    {
        var name = NameOf(PlayerDataManager.Instance.UserId, path, change) + ' ';
        return [.. UserDataManager.Instance.OpenChanges
            .Where(open => open.Value.StartsWith(name, StringComparison.Ordinal) && !changesUnderWay.Contains(open.Key))
            .Select(open => (open.Key, open.Value[name.Length..]))];
    }

    private static string NameOf(int userId, string path, string change) => $"{userId} {path} {change}";

    /// <returns>The id for the call: that of an equal change which was never answered, else a new one.</returns>
    private string BeginChange(string change)
    {
        var settings = UserDataManager.Instance;
        var unanswered = settings.OpenChanges.FirstOrDefault(open => open.Value == change && !changesUnderWay.Contains(open.Key)).Key;
        var id = unanswered ?? settings.OpenChange(change);
        changesUnderWay.Add(id);
        return id;
    }

    private void EndChange(string? id, bool isAnswered)
    {
        if (id is not null && changesUnderWay.Remove(id) && isAnswered)
            UserDataManager.Instance.CloseChange(id);
    }

    /// <summary>Answered with all balances.</summary>
    private void CallForBalances<T>(RequestModelBase body, Action<T>? onSuccess, Action? onFailed,
        int timeout = DEFAULT_TIMEOUT, int retries = DEFAULT_RETRY_TIMES, string? change = null) where T : ResponseModelBase =>
        Call(body, onSuccess, Warned(onFailed), timeout, retries, inTurn: true, change: change);

    /// <summary>For a gift: when the server refuses, the player hears that it is still there.</summary>
    /// <param name="isAwaited">He takes it himself, and so he hears of a missing connection, too.</param>
    private void CallForGift<T>(RequestModelBase body, Action<T>? onSuccess, Action? onFailed,
        int timeout = DEFAULT_TIMEOUT, int retries = DEFAULT_RETRY_TIMES, string? change = null, bool isAwaited = true) where T : ResponseModelBase =>
        Call(body, onSuccess, (kind, answer, text) =>
        {
            if (kind == EErrorType.Unknown)
                UITipCache.Instance.AddTipsDict("GIFT_REFUSED");
            (isAwaited ? Warned(onFailed) : Quiet(onFailed))(kind, answer, text);
        }, timeout, retries, inTurn: true, change: change);

    private static Action<EErrorType, ResponseModel?, string?> Quiet(Action? onFailed) => (_, _, _) => onFailed?.Invoke();

    /// <summary>The general warning, unless whoever asked has something to say himself.</summary>
    private static Action<EErrorType, ResponseModel?, string?> Warned(Action? onFailed) => (kind, answer, _) =>
    {
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        var opened = WindowManager.OpenedCount;
        onFailed?.Invoke();
        if (WindowManager.OpenedCount != opened)
            return;
        // After a lost answer the counter may still show more than there is.
        if (CodeOf(answer) == ECode.NotEnoughDiamonds)
            UITipCache.Instance.AddTipsDict("TIPS_NOT_ENOUGTH_DIAMOND");
        else
            WarnOfNetwork(kind);
    };

    /// <param name="existObj">Belongs to the view that asked: once this object is gone nobody needs a warning.</param>
    private static Action<EErrorType, ResponseModel?, string?> WarnedWhileAlive(EngineObject? existObj, Action<string?>? onFailed) => (kind, _, text) =>
    {
        if (existObj.Alive())
            NetworkErrorWarning(kind);
        onFailed?.Invoke(text);
    };

    /// <summary>Somebody may have deleted the comment while it still showed here.</summary>
    private static Action<EErrorType, ResponseModel?, string?> WarnedOfComment(EngineObject? existObj, Action<string?>? onFailed) => (kind, answer, text) =>
    {
        if (existObj.Alive() && CodeOf(answer) is ECode.CommentError or ECode.DeleteMyCommentFailed)
            UITipCache.Instance.AddTipsDict("COMMENT_GONE");
        WarnedWhileAlive(existObj, onFailed)(kind, answer, text);
    };

    private static ECode CodeOf(ResponseModel? answer) => answer?.ReturnCode ?? ECode.None;
}
