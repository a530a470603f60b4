/*
 * Sends and fetches comments, reactions and invitation bonuses, with one request model per call
 * and no state kept here. Fetching comments and topics wraps the failure callback in Quiet, while
 * reacting, writing and deleting take the object they were asked from and pass it to
 * WarnedWhileAlive or WarnedOfComment. Writing, deleting and claiming also pass a change text
 * built from their own arguments. Pages of comments continue from values of the last one shown,
 * which the caller must keep.
 */
using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Request;
using Server.Models.Response;

namespace Server;

// Comments, likes and invited friends. A topic is a story, by its code.
public sealed partial class RequestManager
{
    public void GetTopicCommentSummary(string storyCode, Action<RpTopicCommentSummaryModel>? onSuccess, Action? onFailed) =>
        Call(new RqTopicCommentSummaryModel { Topic = storyCode }, onSuccess, Quiet(onFailed));

    /// <summary>Nothing to ask for fails at once.</summary>
    public void GetTopicCommentSummaries(List<string>? storyCodes, Action<RpTopicCommentSummariesModel>? onSuccess, Action? onFailed)
    {
        // Null and an empty list both end in onFailed, which then runs before this method returns,
        // so callers must be ready for it at once.
        if (storyCodes is { Count: > 0 })
            Call(new RqTopicCommentSummariesModel { Topics = storyCodes }, onSuccess, Quiet(onFailed));
        else
            onFailed?.Invoke();
    }

    /// <param name="likeAmount">Of the last comment shown; -1 for the first page.</param>
    /// <param name="createTime">Of the last comment shown; 0 for the first page.</param>
    /// <returns>The running call: stop it before asking for another page.</returns>
    public Routine? GetTopicHotComments(string storyCode, long likeAmount, long createTime, Action<RpTopicHotCommentsModel>? onSuccess, Action? onFailed) =>
        Call(new RqTopicHotCommentsModel { Topic = storyCode, LikeAmount = likeAmount, CreateTime = createTime }, onSuccess, Quiet(onFailed));

    /// <returns>The running call: stop it before asking for another page.</returns>
    public Routine? GetTopicNewComments(string storyCode, long createTime, Action<RpTopicNewCommentsModel>? onSuccess, Action? onFailed) =>
        Call(new RqTopicNewCommentsModel { Topic = storyCode, CreateTime = createTime }, onSuccess, Quiet(onFailed));

    /// <param name="includingMe">Asked from the player's own comments.</param>
    public void GetDetailComments(string commentId, long createTime, bool includingMe, Action<RpCommentsModel>? onSuccess, Action? onFailed) =>
        Call(new RqCommentsModel { CommentId = commentId, CreateTime = createTime, IncludingMe = includingMe }, onSuccess, Quiet(onFailed));

    public void GetMyComments(Action<RpMyCommentsModel>? onSuccess, Action? onFailed) => Call(new RqMyCommentsModel(), onSuccess, Quiet(onFailed));

    /// <summary>
    /// Finds the stories by one kind of reaction; TopicReaction is the call that sets it.
    /// </summary>
    public void GetTopicsWithReaction(ECommentReaction reaction, Action<RpTopicsWithReactionModel>? onSuccess, Action? onFailed) =>
        Call(new RqTopicsWithReactionModel { Reaction = reaction }, onSuccess, Quiet(onFailed));

    /// <summary>
    /// The wrapper hands its callback an argument, which is dropped here because onFailed takes
    /// none. No change text goes along, unlike when a comment is written.
    /// </summary>
    public void TopicReaction(EngineObject? existObj, string storyCode, ECommentReaction reaction, Action<RpTopicReactionModel>? onSuccess, Action? onFailed) =>
        Call(new RqTopicReactionModel { Topic = storyCode, Reaction = reaction }, onSuccess, WarnedWhileAlive(existObj, _ => onFailed?.Invoke()));

    /// <summary>
    /// Here the callback takes the wrapper's text itself, so the caller can use it; the other calls
    /// about comments drop it.
    /// </summary>
    public void CommentReaction(EngineObject? existObj, string commentId, ECommentReaction reaction,
        Action<RpCommentReactionModel>? onSuccess, Action<string?>? onFailed) =>
        Call(new RqCommentReactionModel { CommentId = commentId, Reaction = reaction }, onSuccess, WarnedOfComment(existObj, onFailed));

    /// <summary>
    /// The change text joins story and comment: "s12" and "Nice" give "s12 Nice". The same words on
    /// the same story therefore give the same text again.
    /// </summary>
    public void CommentOnTopic(EngineObject? existObj, string storyCode, string comment, bool doneReading, bool isVIP,
        Action<RpCommentOnTopicModel>? onSuccess, Action? onFailed) =>
        Call(new RqCommentOnTopicModel { Topic = storyCode, Comment = comment, DoneReading = doneReading, IsVIP = isVIP },
            onSuccess, WarnedWhileAlive(existObj, _ => onFailed?.Invoke()), change: $"{storyCode} {comment}");

    /// <summary>
    /// The answered comment's id takes the place of the story code, both in the request and in the
    /// change text.
    /// </summary>
    public void CommentOnComment(EngineObject? existObj, string commentId, string comment, bool doneReading, bool isVIP,
        Action<RpCommentOnCommentModel>? onSuccess, Action? onFailed) =>
        Call(new RqCommentOnCommentModel { CommentId = commentId, Comment = comment, DoneReading = doneReading, IsVIP = isVIP },
            onSuccess, WarnedOfComment(existObj, _ => onFailed?.Invoke()), change: $"{commentId} {comment}");

    /// <summary>
    /// The id alone is the change text, since it already says all that this call does.
    /// </summary>
    public void DeleteMyComment(EngineObject? existObj, string commentId, Action<RpDeleteMyCommentModel>? onSuccess, Action? onFailed) =>
        Call(new RqDeleteMyCommentModel { CommentId = commentId }, onSuccess, WarnedOfComment(existObj, _ => onFailed?.Invoke()), change: commentId);

    /// <summary>
    /// Goes through Warned, unlike the other fetching calls, which use Quiet.
    /// </summary>
    public void GetInvitationDetail(Action<RpInvitationDetailModel>? onSuccess, Action? onFailed) => Call(new RqInvitationDetailModel(), onSuccess, Warned(onFailed));

    /// <summary>For entering a friend's code. Whatever goes wrong is the caller's to tell.</summary>
    /// <param name="onFailed">Gets None when there was no answer.</param>
    public void ClaimInviteeBonus(string invitationCode, int addDiamond, int addTicket, int addCoin, Action<RpInviteeBonusModel>? onSuccess, Action<ECode>? onFailed)
    {
        // Name, avatar, frame and subscription are read when the call is made; later changes to
        // the player's data don't reach this request.
        var player = PlayerDataManager.Instance;
        // Adds to balances, so it is sent in turn: the latest answer must carry the latest
        // balances. The two bonus calls below go through CallForBalances instead, while this one
        // needs its own failure handler to pass on the code.
        Call(new RqInviteeBonusModel
        {
            InvitationCode = invitationCode,
            DiamondAmount = addDiamond,
            TicketAmount = addTicket,
            CoinAmount = addCoin,
            UserName = player.UserName,
            Avatar = player.Avatar,
            AvatarFrame = player.AvatarFrame,
            IsVIP = player.HasSubscriptionRights,
        }, onSuccess, (_, answer, _) =>
        {
            // None of the shared failure wrappers is used, so a screen that the caller has locked
            // must be freed here, or it would stay locked. It comes before the callback, which can
            // then show its own message on a free screen.
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            // The answer is null when the server couldn't be reached or its reply couldn't be
            // read; the caller then gets None and can tell this from a refusal with a code.
            onFailed?.Invoke(CodeOf(answer));
        }, inTurn: true, change: invitationCode);
    }

    /// <summary>For a number of friends who came.</summary>
    public void ClaimInviteeAmountBonus(int inviteeAmount, int addDiamond, int addTicket, int addCoin, Action<RpInviteeAmountBonusModel>? onSuccess, Action? onFailed) =>
        CallForBalances(new RqInviteeAmountBonusModel
        {
            InvitationCode = PlayerDataManager.Instance.InvitationCode,
            InviteeAmount = inviteeAmount,
            DiamondAmount = addDiamond,
            TicketAmount = addTicket,
            CoinAmount = addCoin,
        }, onSuccess, onFailed, change: $"{inviteeAmount}");

    /// <param name="toClaimCount">Counts this task's rewards, from 1.</param>
    public void ClaimInviteeTaskBonus(int taskId, int toClaimCount, int addDiamond, int addTicket, int addCoin,
        Action<RpInviteeTaskBonusModel>? onSuccess, Action? onFailed) =>
        CallForBalances(new RqInviteeTaskBonusModel
        {
            InvitationCode = PlayerDataManager.Instance.InvitationCode,
            TaskId = taskId,
            ToClaimCount = toClaimCount,
            DiamondAmount = addDiamond,
            TicketAmount = addTicket,
            CoinAmount = addCoin,
        }, onSuccess, onFailed, change: $"{taskId} {toClaimCount}");
}
