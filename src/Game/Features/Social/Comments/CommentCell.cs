using Quorvel.CoreUtil;

namespace Quorvel.UI;

/// <summary>
/// A comment in a list: its time and words, and what players do with it. Cells are used again for other comments. Counts change when the
/// server has answered, and one request runs at a time.
/// </summary>
public abstract class CommentCell : Component
{
    [Field] protected Label CommentTime = null!, CommentText = null!;
    [Field] protected UICommentReaction LikeReaction = null!, StepReaction = null!, CommentReaction = null!;

    protected CommentModel _CommentModel = new();
    protected long _likeAmount, _dislikeAmount, _commentAmount;

    private ECommentReaction _reaction = ECommentReaction.None;
    private bool _inLoading;

    public string Id => _CommentModel.ID ?? "";

    /// <summary>The page that the cell stands on.</summary>
    protected abstract CommentUI Page { get; }

    private static PlayerCommentsManager Comments => PlayerCommentsManager.Instance;

    /// <summary>Back to the cells that wait for another comment.</summary>
    public void CacheItem() => Object.SetActive(false);

    public void LikeComment() => RequestReaction(ECommentReaction.Like);

    public void DislikeComment() => RequestReaction(ECommentReaction.Dislike);

    public void NormalComment() => RequestReaction(ECommentReaction.None);

    /// <summary>The comment with its replies.</summary>
    public virtual void OpenDetailComments() => UISubviewDetailComment.Show(_CommentModel, isFromMine: false);

    /// <summary>Asks first.</summary>
    public void DeleteComment()
    {
        if (_inLoading)
            return;
        var question = UIPopCommonWarning.CreateView(
            "COMMENT_DELETE_CONTENT", "COMMENT_DELETE_TITLE", "COMMENT_DELETE_YES", "COMMENT_DELETE_CLOSE", bSingleButton: false, isCareful: true);
        if (question is null)
            return;
        // The cell may be given another comment before the player or the server answers.
        var deleted = _CommentModel;
        question.RegisterButton(() =>
        {
            Begin();
            RequestManager.Instance.DeleteMyComment(this, deleted.ID ?? "", _ =>
            {
                OnDeleted(deleted);
                if (!this.Alive())
                    return;
                if (_CommentModel.ID == deleted.ID)
                    CacheItem();
                End();
            }, End);
        }, null);
        question.Open();
    }

    protected void Fill(CommentModel comment, string text)
    {
        _CommentModel = comment;
        Object.SetActive(true);
        CommentTime.Text = CountText.Moment(TimeUtil.DateTimeFromEpoch(comment.CreateTime).ToLocalTime());
        CommentText.Text = text;
        (_likeAmount, _dislikeAmount, _commentAmount) = (comment.LikeAmount, comment.DislikeAmount, comment.CommentAmount);
        RefreshReaction(Comments.GetCommentReaction(Id));
    }

    protected virtual void RefreshReaction(ECommentReaction reaction)
    {
        _reaction = reaction;
        LikeReaction.Refresh(_likeAmount, reaction == ECommentReaction.Like, LikeComment, NormalComment);
        StepReaction.Refresh(_dislikeAmount, reaction == ECommentReaction.Dislike, DislikeComment, NormalComment);
        CommentReaction.Refresh(_commentAmount, true, Answer, Answer);
    }

    /// <summary>A tap on the number of replies.</summary>
    protected virtual void Answer() => OpenDetailComments();

    /// <summary>The server has taken it away; the cell may be gone by now.</summary>
    protected abstract void OnDeleted(CommentModel comment);

    protected override void OnEnable()
    {
        this.Listen<UpdateCommentEvent>(OnUpdateComment);
        this.Listen<CommentDeletedEvent>(OnCommentDeleted);
    }

    private void OnUpdateComment(UpdateCommentEvent update)
    {
        if (update.Comment.ID != _CommentModel.ID)
            return;
        _commentAmount = update.Comment.CommentAmount;
        RefreshReaction(_reaction);
    }

    private void OnCommentDeleted(CommentDeletedEvent deletion)
    {
        if (Page == CommentUI.Detail || deletion.Comment.ID != _CommentModel.ID)
            return;
        OnDeleted(_CommentModel);
        CacheItem();
    }

    private void RequestReaction(ECommentReaction wanted)
    {
        if (_inLoading || _reaction == wanted)
            return;
        Begin();
        var id = Id;
        RequestManager.Instance.CommentReaction(this, id, wanted, reply =>
        {
            Comments.ChangeCommentReaction(id, wanted);
            if (!this.Alive())
                return;
            if (id == Id)
            {
                _likeAmount += Count(wanted, ECommentReaction.Like) - Count(_reaction, ECommentReaction.Like);
                _dislikeAmount += Count(wanted, ECommentReaction.Dislike) - Count(_reaction, ECommentReaction.Dislike);
                RefreshReaction(reply.Reaction);
            }
            End();
        }, _ => End());

        static int Count(ECommentReaction reaction, ECommentReaction kind) => reaction == kind ? 1 : 0;
    }

    private void Begin()
    {
        _inLoading = true;
        TamberEventManager.Raise(new CommentLoadingEvent(Page, open: true));
    }

    private void End()
    {
        _inLoading = false;
        if (this.Alive())
            TamberEventManager.Raise(new CommentLoadingEvent(Page, open: false));
    }
}
