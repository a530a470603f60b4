namespace Quorvel.UI;

public enum CommentSort
{
    Hot,
    New,
}

/// <summary>
/// What readers say of a story, the best loved or the newest first. The next page comes when the list is pulled at its end, a fresh list when it
/// is pulled at its top.
/// </summary>
public sealed class UISubviewComment : CommentWritingPage
{
    private const float LineSeconds = 0.3f, ToTopSeconds = 0.1f;

    [Field] private Image _storyImage = null!;
    [Field] private UITextLocalization? StoryName;
    [Field] private CommentTabs Tabs = null!;

    private CommentSort _SortType = CommentSort.Hot, shownSort;
    private string _storyCode = "";
    private int _chapterIndex;

    /// <summary>The next page takes the place of all that shows. It stays so until one has come.</summary>
    private bool _bLoadDiffType = true;

    /// <summary>The page that was asked for last: an older one that comes late shows nothing.</summary>
    private string awaited = "";

    private LobbyImageLoader? picture;

    /// <summary>All pages so far came from memory: the next one may, too.</summary>
    private bool isRemembered;

    protected override CommentUI Page => CommentUI.Comment;

    protected override string StoryCode => _storyCode;

    /// <summary>Opens over whatever there is.</summary>
    public static void Show(string storyCode, int chapterIndex)
    {
        if (WindowManager.Instance?.LoadPage<UISubviewComment>() is not { } view)
            return;
        view.InitView(storyCode, chapterIndex);
        view.Open();
    }

    public void InitView(string storyCode, int chapterIndex) => (_storyCode, _chapterIndex) = (storyCode, chapterIndex);

    public override void Show()
    {
        base.Show();
        if (StoryName.Alive())
            StoryName.text = "FULLNAME_" + _storyCode;
        picture = new UIRecommendImageLoader(_storyImage) { StoryCode = _storyCode };
        picture.TryDownloadSprite();
        Tabs.Register(ToggleSort);
        Tabs.Show((int)_SortType, 0);
        TryAddComments();
    }

    public void ToggleSort(int sort)
    {
        if (_inLoading || ((CommentSort)sort == _SortType && !IsLost))
            return;
        (_bLoadDiffType, _SortType) = (true, (CommentSort)sort);
        RecordTween(CommentContent.Box.AnchorYTo(0, ToTopSeconds));
        Tabs.Show(sort, LineSeconds);
        TryAddComments();
    }

    /// <summary>The next page: from the server, or from what it said lately.</summary>
    public void TryAddComments()
    {
        var sort = _SortType;
        var last = _bLoadDiffType ? null : _CommentModels.LastOrDefault();
        var (time, likes) = (last?.CreateTime ?? 0, last?.LikeAmount ?? -1);
        var key = PageKey(sort, _bLoadDiffType ? 0 : _CommentModels.Count);
        // Nothing came after the last one a moment ago.
        if (last is not null && key == awaited && !Comments.IsRequestAfterCD(key))
            return;
        awaited = key;
        SetLoading(true);
        // Others write and like meanwhile: what is remembered goes on where the memory ended, not where a fresh page did, and only the server knows the order of likes.
        isRemembered = !Comments.IsRequestAfterCD(key) && (last is null || (isRemembered && sort == CommentSort.New));
        if (isRemembered)
            Take(key, sort == CommentSort.Hot ? Comments.GetHotComments(_storyCode, time, likes) : Comments.GetNewComments(_storyCode, time), null, null);
        else if (sort == CommentSort.Hot)
            RequestManager.Instance.GetTopicHotComments(_storyCode, likes, time,
                reply => Take(key, reply.Comments ?? [], reply.LikeComments, reply.DislikeComments), () => Fail(key));
        else
            RequestManager.Instance.GetTopicNewComments(_storyCode, time,
                reply => Take(key, reply.Comments ?? [], reply.LikeComments, reply.DislikeComments), () => Fail(key));
    }

    public void AddComments(List<CommentModel> comments)
    {
        foreach (var comment in comments)
            Add(comment);
        Layout.RebuildNow(CommentContent);
    }

    public void AfterDeleteComment(CommentModel comment)
    {
        Comments.AddSummaryComment(_storyCode, -1);
        TamberEventManager.Raise(new UpdateStoryLaunchCommentEvent());
        ShowEmptyWithout(comment.ID);
    }

    protected override void Send(string text, bool hasRead, bool isVip) => RequestManager.Instance.CommentOnTopic(this, _storyCode, text, hasRead, isVip, reply =>
    {
        if (reply.Comment is not null)
            Comments.AddSummaryComment(_storyCode, 1);
        Take(reply.Comment);
    }, EndSending);

    protected override void ShowSent(CommentModel? comment)
    {
        if (_SortType == CommentSort.Hot)
            ToggleSort((int)CommentSort.New);
        // The list that didn't come has the comment, too.
        else if (_bLoadDiffType)
            TryAddComments();
        else if (comment is not null)
        {
            // The newest stands first, so the last one still tells where the next page begins.
            _CommentModels.Insert(0, comment);
            Add(comment).Object.SetAsFirstSibling();
            ShowEmpty(false);
            Layout.RebuildNow(CommentContent);
        }
    }

    protected override void OnLateUpdate() => picture?.Display();

    private string PageKey(CommentSort sort, int count) => $"{_storyCode}_{sort}_{count}";

    private void Take(string key, List<CommentModel> comments, List<string>? likes, List<string>? dislikes)
    {
        Comments.SetCommentReaction(likes, dislikes);
        Comments.UpdateRequestCD(key);
        Comments.AddComments(comments);
        if (!this.Alive() || key != awaited)
            return;
        if (_bLoadDiffType)
        {
            HideItems();
            _CommentModels.Clear();
            (_bLoadDiffType, shownSort) = (false, _SortType);
        }
        var page = NotShown(comments);
        _CommentModels.AddRange(page);
        AddComments(page);
        EndLoading(isLost: false);
    }

    private void Fail(string key)
    {
        if (!this.Alive() || key != awaited)
            return;
        // The comments of the other tab would pass for those of this one.
        if (shownSort != _SortType)
        {
            HideItems();
            _CommentModels.Clear();
        }
        EndLoading(isLost: true);
    }

    private void EndLoading(bool isLost)
    {
        SetLoading(false);
        ShowEmpty(_CommentItems.Count == 0, isLost);
    }

    private UICommentItem Add(CommentModel comment)
    {
        var item = TakeItem();
        item.RefreshView(_storyCode, comment);
        item.SetDeleteCall(AfterDeleteComment);
        return item;
    }

    protected override void OnScrollEndDrag()
    {
        if (_inLoading)
            return;
        if (IsAtTop)
        {
            Comments.ResetRequestCD(PageKey(_SortType, 0));
            _bLoadDiffType = true;
        }
        else if (!IsAtBottom)
            return;
        TryAddComments();
    }
}
