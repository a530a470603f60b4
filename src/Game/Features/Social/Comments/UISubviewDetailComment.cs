namespace Quorvel.UI;

/// <summary>A comment and what others answer. A tap on a number of replies chooses whom to answer.</summary>
public sealed class UISubviewDetailComment : CommentWritingPage
{
    [Field] private SceneObject BottomInput = null!;

    /// <summary>All others answer it. It isn't among the loaded replies.</summary>
    private CommentModel _CommentModel = new();

    private CommentModel? _replyModel;
    private bool _bLoadDiffType, _includingMe;

    protected override CommentUI Page => CommentUI.Detail;

    protected override string StoryCode => _CommentModel.Topic ?? "";

    /// <param name="isFromMine">From the player's own comments: the answers count as seen.</param>
    public static void Show(CommentModel comment, bool isFromMine)
    {
        if (WindowManager.Instance?.LoadPage<UISubviewDetailComment>() is not { } view)
            return;
        view.Open();
        view.InitView(comment, isFromMine);
    }

    public void InitView(CommentModel comment, bool includingMe)
    {
        (_CommentModel, _includingMe) = (comment, includingMe);
        TryRequestComments(isFirst: true);
    }

    public override void Show()
    {
        base.Show();
        BottomInput.SetActive(false);
    }

    public void FocusOnInput(CommentModel comment)
    {
        _replyModel = comment;
        BottomInput.SetActive(true);
        CommentInput.Activate();
    }

    public void AfterDeleteComment(CommentModel comment)
    {
        TamberEventManager.Raise(new CommentDeletedEvent(comment));
        if (comment.ID == _CommentModel.ID)
        {
            // Nobody can answer this comment any more.
            if (this.Alive())
                Close();
            return;
        }
        Count(comment, -1);
        ShowEmptyWithout(comment.ID, _CommentModel.ID);
    }

    protected override void Send(string text, bool hasRead, bool isVip)
    {
        // The line shows only once somebody is chosen to be answered.
        RequestManager.Instance.CommentOnComment(this, (_replyModel ?? _CommentModel).ID ?? "", text, hasRead, isVip, reply =>
        {
            if (reply.Comment is { } answer)
                Count(answer, 1);
            Take(reply.Comment);
        }, EndSending);
    }

    protected override void ShowSent(CommentModel? comment)
    {
        BottomInput.SetActive(false);
        if (comment is null)
            return;
        Add(comment).Object.SiblingIndex = 1;
        // The newest stands first, so the last one still tells where the next page begins.
        _CommentModels.Insert(0, comment);
        ShowEmpty(false);
        Layout.RebuildNow(CommentContent);
    }

    /// <summary>An answer counts for the comment that heads its thread, and for the one that it answers.</summary>
    private void Count(CommentModel answer, int change)
    {
        foreach (var id in new[] { answer.BelongTo, answer.ReplyTo }.Distinct())
        {
            var counted = id == _CommentModel.ID ? _CommentModel : _CommentModels.Find(comment => comment.ID == id) ?? Comments.GetComment(id ?? "");
            if (counted is null)
                continue;
            counted.CommentAmount += change;
            Comments.TellCounts(counted);
        }
    }

    private void TryRequestComments(bool isFirst)
    {
        SetLoading(true);
        var time = isFirst || _CommentModels.Count == 1 ? 0 : _CommentModels.LastOrDefault()?.CreateTime ?? 0;
        RequestManager.Instance.GetDetailComments(_CommentModel.ID ?? "", time, _includingMe, reply =>
        {
            Comments.SetCommentReaction(reply.LikeComments, reply.DislikeComments);
            Take(isFirst, reply.TopComment, reply.Comments ?? []);
        }, () => Take(isFirst: false, null, null));
    }

    private void Take(bool isFirst, CommentModel? top, List<CommentModel>? replies)
    {
        if (!this.Alive())
            return;
        if (top is not null)
        {
            // Others may have answered since the list before this page came. The record stays: its cell counts with it.
            PlayerCommentsManager.TakeCounts(_CommentModel, top);
            Comments.TellCounts(_CommentModel);
        }
        if (isFirst)
            _CommentModels.Clear();
        if (isFirst && _bLoadDiffType)
            HideItems();
        if (_CommentItems.Count == 0)
            Add(_CommentModel);
        var page = NotShown(replies);
        _CommentModels.AddRange(page);
        foreach (var reply in page)
        {
            Add(reply);
            // The player may have several comments in one thread: what is new below one is read here for all.
            if (_includingMe && Comments.ContainsNotDisplayedFlag(reply.ReplyTo ?? ""))
                Comments.RemoveNotDisplayedToDisplayed(reply.ReplyTo!);
        }
        Layout.RebuildNow(CommentContent);
        SetLoading(false);
        ShowEmpty(_CommentModels.Count == 0, isLost: replies is null);
    }

    private UICommentItem Add(CommentModel comment)
    {
        var item = TakeItem();
        item.SetInDetail(true, FocusOnInput, comment.ID == _CommentModel.ID);
        item.SetDeleteCall(AfterDeleteComment);
        item.RefreshView(StoryCode, comment);
        // Below the comment that nobody has answered, however long it is.
        CommentEmpty.SetAsLastSibling();
        CommentLost.SetAsLastSibling();
        return item;
    }

    protected override void OnScrollEndDrag()
    {
        if (_inLoading || (!IsAtTop && !IsAtBottom))
            return;
        _bLoadDiffType = IsAtTop;
        TryRequestComments(isFirst: IsAtTop);
    }
}
