using Quorvel;
using Quorvel.Config.Remote;
using Quorvel.CoreUtil;
using Quorvel.RedpointSystem;
using Quorvel.UI;

/// <summary>
/// What players say of stories, as far as this run knows it: comments, counts, the player's own likes, and which of his comments were answered.
/// A story's code is its topic. Records are shared: who changes one changes it for all.
/// </summary>
public sealed partial class PlayerCommentsManager : SimpleSingleton<PlayerCommentsManager>
{
    /// <summary>The longest comment, in UTF-16 units.</summary>
    public const int COMMENT_TEXT_LIMIT = 512;

    /// <summary>Seconds for which an answer of the server is good.</summary>
    public const int REQUEST_CD = 300;

    private const int PageSize = 10;

    /// <summary>The most liked first, then the newest.</summary>
    private static readonly Comparer<CommentModel> HotComparison = Comparer<CommentModel>.Create(static (one, other) =>
        other.LikeAmount != one.LikeAmount ? other.LikeAmount.CompareTo(one.LikeAmount) : other.CreateTime.CompareTo(one.CreateTime));

    private readonly Dictionary<string, CommentModel> CommentsDic = [];
    private readonly Dictionary<string, ECommentReaction> CommentReactionDic = [];
    private readonly Dictionary<string, DateTime> RequestCommentsCD = [];

    /// <summary>Own comments with something new: opened in this run, and not yet opened.</summary>
    private readonly List<string> NewCommentDisplayed = [], NewCommentNotDisplayed = [];

    /// <summary>The stories that the player likes.</summary>
    public List<string> MyFavoriteTopic { get; private set; } = [];

    protected override bool IsOfPlayer => true;

    public List<string> GetMyFavoriteTopic() => MyFavoriteTopic;

    /// <summary>Keeps the list, without stories that this player should not see.</summary>
    public void SetMyFavoriteTopic(List<string>? topics)
    {
        MyFavoriteTopic = topics ?? [];
        MyFavoriteTopic.RemoveAll(GameConfigManager.Instance.IsStoryBan);
    }

    public void AddMyFavoriteTopic(string topic) => AddOnce(MyFavoriteTopic, topic);

    public void RemoveMyFavoriteTopic(string topic) => MyFavoriteTopic.Remove(topic);

    /// <summary>Whether the server may be asked again.</summary>
    public bool IsRequestAfterCD(string key) => !RequestCommentsCD.TryGetValue(key, out var end) || end <= TimeUtil.Now;

    public void UpdateRequestCD(string key) => RequestCommentsCD[key] = TimeUtil.Now.AddSeconds(REQUEST_CD);

    public void ResetRequestCD(string key)
    {
        if (RequestCommentsCD.ContainsKey(key))
            RequestCommentsCD[key] = DateTime.MinValue;
    }

    public void AddComments(List<CommentModel>? comments)
    {
        foreach (var comment in comments ?? [])
            if (comment?.ID is { } id)
                CommentsDic[id] = comment;
    }

    /// <summary>Nothing can be new there any more.</summary>
    public void DeleteCommet(string id)
    {
        CommentsDic.Remove(id);
        if (NewCommentNotDisplayed.Remove(id))
            RedpointManager.Instance.TriggerRedpoint(RedpointEventType.MyComment);
    }

    public CommentModel? GetComment(string id) => CommentsDic.GetValueOrDefault(id);

    public void AddTopicComment(string id, int delta)
    {
        if (GetComment(id) is { } comment)
            comment.CommentAmount += delta;
    }

    /// <summary>All who show or remember the comment count as this record does. The server makes a new record for each page.</summary>
    public void TellCounts(CommentModel comment)
    {
        if (GetComment(comment.ID ?? "") is { } known)
            TakeCounts(known, comment);
        TamberEventManager.Raise(new UpdateCommentEvent(comment));
    }

    internal static void TakeCounts(CommentModel comment, CommentModel from) =>
        (comment.LikeAmount, comment.DislikeAmount, comment.CommentAmount) = (from.LikeAmount, from.DislikeAmount, from.CommentAmount);

    public void ClearComments() => CommentsDic.Clear();

    public void ClearCache()
    {
        CommentsDic.Clear();
        RequestCommentsCD.Clear();
        TopicCommentSummaryList.Clear();
        PendingTopicSummaryCallbacks.Clear();
        QueuedTopicSummarySet.Clear();
        InFlightTopicSummarySet.Clear();
    }

    /// <summary>A page of what is known already.</summary>
    /// <param name="likeAmount">Of the last comment shown; -1 for the first page.</param>
    public List<CommentModel> GetHotComments(string topic, long createTime, long likeAmount) =>
    [
        .. OnTopic(topic).Order(HotComparison).Where(comment => likeAmount == -1 || (comment.LikeAmount <= likeAmount && comment.CreateTime < createTime)).Take(PageSize),
    ];

    /// <summary>A page of what is known already.</summary>
    /// <param name="createTime">Of the last comment shown; 0 for the first page.</param>
    public List<CommentModel> GetNewComments(string topic, long createTime)
    {
        var oldest = GlobalSettings.Instance is { } settings ? TimeUtil.MilliTimestamp + settings.newCommentLimitDay * TimeUtil.MillisPerDay : 0;
        return [.. OnTopic(topic).Where(comment => comment.CreateTime >= oldest && (createTime == 0 || comment.CreateTime < createTime))
            .OrderByDescending(static comment => comment.CreateTime).Take(PageSize)];
    }

    /// <summary>An id in both lists is disliked.</summary>
    public void SetCommentReaction(List<string>? likeIds, List<string>? dislikeIds)
    {
        foreach (var id in (likeIds ?? []).OfType<string>())
            ChangeCommentReaction(id, ECommentReaction.Like);
        foreach (var id in (dislikeIds ?? []).OfType<string>())
            ChangeCommentReaction(id, ECommentReaction.Dislike);
    }

    public void ChangeCommentReaction(string id, ECommentReaction reaction) => CommentReactionDic[id] = reaction;

    public ECommentReaction GetCommentReaction(string id) => CommentReactionDic.GetValueOrDefault(id, ECommentReaction.None);

    /// <summary>Asks which of the player's comments have something new.</summary>
    public void RequestMyComment() => RequestManager.Instance.GetMyComments(reply =>
    {
        SetCommentReaction(reply.LikeComments, reply.DislikeComments);
        foreach (var id in reply.NewFlagComments ?? [])
            AddMyCommentNotDisplay(id);
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.MyComment);
    }, null);

    public int GetMyCommentNotDisplayCount() => NewCommentNotDisplayed.Count;

    public bool ContainsNotDisplayedFlag(string id) => NewCommentNotDisplayed.Contains(id);

    public bool ContainsDisplayedFlag(string id) => NewCommentDisplayed.Contains(id);

    /// <summary>One that was opened in this run doesn't come back.</summary>
    public void AddMyCommentNotDisplay(string id)
    {
        if (!ContainsDisplayedFlag(id))
            AddOnce(NewCommentNotDisplayed, id);
    }

    public void RemoveNotDisplayedToDisplayed(string id)
    {
        NewCommentNotDisplayed.Remove(id);
        AddOnce(NewCommentDisplayed, id);
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.MyComment);
    }

    public void AddNewDisplayedFlag(List<string> ids) => ids.ForEach(id => AddOnce(NewCommentDisplayed, id));

    public void ClearMyCommentNotDisplay() => NewCommentNotDisplayed.Clear();

    /// <summary>The text with all masked words covered.</summary>
    public string DealMaskWord(string text) => CommentMask.Apply(text, DataEntityManager.Instance.MaskWordPatterns);

    private static void AddOnce(List<string> list, string id)
    {
        if (!list.Contains(id))
            list.Add(id);
    }

    private IEnumerable<CommentModel> OnTopic(string topic) => CommentsDic.Values.Where(comment => comment.Depth == 0 && comment.Topic == topic);
}
