using Quorvel.CoreUtil;

namespace Quorvel.UI;

/// <summary>
/// A comment in a list: its time and words, and what players do with it. Cells are used again for other comments. Counts change when the
/// server has answered, in all lists that the comment stands in, and one request runs at a time.
/// </summary>
public abstract class CommentCell : Component
{
    [Field] protected Label CommentTime = null!, CommentText = null!;
    [Field] protected UICommentReaction LikeReaction = null!, StepReaction = null!, CommentReaction = null!;

    protected CommentModel _CommentModel = new();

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
        RefreshReaction();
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

    private void RefreshReaction()
    {
        var reaction = Comments.GetCommentReaction(Id);
        LikeReaction.Refresh(_CommentModel.LikeAmount, reaction == ECommentReaction.Like, LikeComment, NormalComment);
        StepReaction.Refresh(_CommentModel.DislikeAmount, reaction == ECommentReaction.Dislike, DislikeComment, NormalComment);
        CommentReaction.Refresh(_CommentModel.CommentAmount, true, Answer, Answer);
    }

    private void OnUpdateComment(UpdateCommentEvent update)
    {
        if (update.Comment.ID != _CommentModel.ID)
            return;
        PlayerCommentsManager.TakeCounts(_CommentModel, update.Comment);
        RefreshReaction();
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
        var (comment, before) = (_CommentModel, Comments.GetCommentReaction(Id));
        if (_inLoading || before == wanted)
            return;
        Begin();
        RequestManager.Instance.CommentReaction(this, Id, wanted, _ =>
        {
            // The page may be closed by now, and the cell may show another comment.
            comment.LikeAmount += Count(wanted, ECommentReaction.Like) - Count(before, ECommentReaction.Like);
            comment.DislikeAmount += Count(wanted, ECommentReaction.Dislike) - Count(before, ECommentReaction.Dislike);
            Comments.ChangeCommentReaction(comment.ID ?? "", wanted);
            Comments.TellCounts(comment);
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
