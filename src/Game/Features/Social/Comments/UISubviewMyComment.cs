using Quorvel.RedpointSystem;

namespace Quorvel.UI;

public enum MyCommentSort
{
    /// <summary>Comments to which something new has been said.</summary>
    New,

    /// <summary>All others.</summary>
    History,
}

/// <summary>The player's own comments.</summary>
public sealed class UISubviewMyComment : CommentPage<UICommentUser>
{
    private const float LineSeconds = 0.3f;

    [Field] private CommentTabs Tabs = null!;

    private MyCommentSort _SortType = MyCommentSort.New;

    protected override CommentUI Page => CommentUI.My;

    /// <summary>As a popup it waits until no other one is open.</summary>
    public override void Open() => OpenWith(Manager, overlap: PopType == PopType.Subview);

    public override void Show()
    {
        base.Show();
        TamberEventManager.Raise(new HideTopBarEvent());
        Tabs.Register(ToggleSort);
        Tabs.Show((int)_SortType, 0);
        TryRequestComments();
    }

    /// <summary>Back from the answers, where something was read.</summary>
    public override void Resume()
    {
        base.Resume();
        _CommentItems.ForEach(static item => item.ShowNewSign());
    }

    public override void Close()
    {
        base.Close();
        TamberEventManager.Raise(new ShowTopBarEvent());
    }

    public void ToggleSort(int sort)
    {
        if ((MyCommentSort)sort == _SortType && !IsLost)
            return;
        _SortType = (MyCommentSort)sort;
        Tabs.Show(sort, LineSeconds);
        if (IsLost)
            TryRequestComments();
        else
            TryAddComments();
    }

    public void AfterDeleteComment(CommentModel comment)
    {
        if (string.IsNullOrEmpty(comment.BelongTo))
        {
            Comments.AddSummaryComment(comment.Topic ?? "", -1);
            TamberEventManager.Raise(new UpdateStoryLaunchCommentEvent());
        }
        _CommentModels.Remove(comment);
        Comments.DeleteCommet(comment.ID ?? "");
        ShowEmptyWithout(comment.ID);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen<CommentDeletedEvent>(OnCommentDeleted);
    }

    /// <summary>It may belong to the other tab.</summary>
    private void OnCommentDeleted(CommentDeletedEvent deletion) => _CommentModels.RemoveAll(comment => comment.ID == deletion.Comment.ID);

    private void TryRequestComments()
    {
        if (_inLoading)
            return;
        SetLoading(true);
        RequestManager.Instance.GetMyComments(reply =>
        {
            if (!this.Alive())
                return;
            Comments.SetCommentReaction(reply.LikeComments, reply.DislikeComments);
            foreach (var id in reply.NewFlagComments ?? [])
                Comments.AddMyCommentNotDisplay(id);
            _CommentModels.Clear();
            _CommentModels.AddRange(reply.Comments ?? []);
            TryAddComments();
            SetLoading(false);
            RedpointManager.Instance.TriggerRedpoint(RedpointEventType.MyComment);
        }, () =>
        {
            if (!this.Alive())
                return;
            SetLoading(false);
            ShowEmpty(isEmpty: true, isLost: true);
        });
    }

    private void TryAddComments()
    {
        HideItems();
        var isNew = _SortType == MyCommentSort.New;
        foreach (var comment in _CommentModels.Where(comment => Comments.ContainsNotDisplayedFlag(comment.ID ?? "") == isNew))
            TakeItem().RefreshView(comment, AfterDeleteComment);
        ShowEmpty(_CommentItems.Count == 0);
        Layout.RebuildNow(CommentContent);
    }
}
