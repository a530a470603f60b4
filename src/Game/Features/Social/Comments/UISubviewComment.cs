using Quorvel.UserData;

namespace Quorvel.UI;

public enum CommentSort
{
    Hot,
    New,
}

/// <summary>What readers say of a story, the best loved or the newest first. The next page comes when the list is pulled at its end, a fresh one when it is pulled at its top.</summary>
public sealed class UISubviewComment : CommentPage<UICommentItem>
{
    private const float LineSeconds = 0.3f, ToTopSeconds = 0.1f;

    [Field] private Image _storyImage = null!;
    [Field] private UITextLocalization? StoryName;
    [Field] private TextInput CommentInput = null!;
    [Field] private CommentTabs Tabs = null!;
    [Field] private Button SendButton = null!;

    private CommentSort _SortType = CommentSort.Hot;
    private string _storyCode = "";
    private int _chapterIndex;

    /// <summary>The next page takes the place of all that shows. It stays so until one has come.</summary>
    private bool _bLoadDiffType = true;

    /// <summary>The page that was asked for last: an older one that comes late shows nothing.</summary>
    private string awaited = "";

    private LobbyImageLoader? picture;

    protected override CommentUI Page => CommentUI.Comment;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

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
        CommentScroll.Register(OnScrollEndDrag);
        CommentInput.Limit = PlayerCommentsManager.COMMENT_TEXT_LIMIT;
        if (StoryName.Alive())
            StoryName.text = "FULLNAME_" + _storyCode;
        picture = new UIRecommendImageLoader(_storyImage) { StoryCode = _storyCode };
        picture.TryDownloadSprite();
        SendButton.Clicked.AddListener(SendComment);
        Tabs.Register(ToggleSort);
        Tabs.Show((int)_SortType, 0);
        TryAddComments();
    }

    public void ToggleSort(int sort)
    {
        if (_inLoading || (CommentSort)sort == _SortType)
            return;
        (_bLoadDiffType, _SortType) = (true, (CommentSort)sort);
        RecordTween(CommentContent.Box.AnchorYTo(0, ToTopSeconds));
        Tabs.Show(sort, LineSeconds);
        TryAddComments();
    }

    public void SendComment()
    {
        if (CommentInput.Text.Length == 0 || !SendButton.Interactable)
            return;
        SendButton.Interactable = false;
        SetLoading(true);
        RequestManager.Instance.CommentOnTopic(this, _storyCode, Comments.DealMaskWord(CommentInput.Text), Player.IsFinishedStory(_storyCode), Player.HasSubscriptionRights,
            reply =>
            {
                if (reply.Comment is { } comment)
                {
                    Comments.AddSummaryComment(_storyCode, 1);
                    TamberEventManager.Raise(new UpdateStoryLaunchCommentEvent());
                    Comments.AddComments([comment]);
                }
                if (!this.Alive())
                    return;
                if (reply.Comment is not null && _SortType == CommentSort.New && !_bLoadDiffType)
                {
                    // The newest stands first, so the last one still tells where the next page begins.
                    _CommentModels.Insert(0, reply.Comment);
                    Add(reply.Comment).Object.SetAsFirstSibling();
                    CommentEmpty.SetActive(false);
                    Layout.RebuildNow(CommentContent);
                }
                CommentInput.Text = "";
                EndSending();
                if (_SortType == CommentSort.Hot)
                    ToggleSort((int)CommentSort.New);
            }, () =>
            {
                if (this.Alive())
                    EndSending();
            });
    }

    /// <summary>The next page: from the server, or from what it said lately.</summary>
    public void TryAddComments()
    {
        SetLoading(true);
        var sort = _SortType;
        var last = _bLoadDiffType ? null : _CommentModels.LastOrDefault();
        var (time, likes) = (last?.CreateTime ?? 0, last?.LikeAmount ?? -1);
        var key = awaited = PageKey(sort, _bLoadDiffType ? 0 : _CommentModels.Count);
        if (!Comments.IsRequestAfterCD(key))
            Take(key, sort == CommentSort.Hot ? Comments.GetHotComments(_storyCode, time, likes) : Comments.GetNewComments(_storyCode, time), null, null);
        else if (sort == CommentSort.Hot)
            RequestManager.Instance.GetTopicHotComments(_storyCode, likes, time, reply => Take(key, reply.Comments ?? [], reply.LikeComments, reply.DislikeComments), () => Fail(key));
        else
            RequestManager.Instance.GetTopicNewComments(_storyCode, time, reply => Take(key, reply.Comments ?? [], reply.LikeComments, reply.DislikeComments), () => Fail(key));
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
            _bLoadDiffType = false;
        }
        var page = NotShown(comments);
        _CommentModels.AddRange(page);
        AddComments(page);
        EndLoading();
    }

    private void Fail(string key)
    {
        if (this.Alive() && key == awaited)
            EndLoading();
    }

    private void EndLoading()
    {
        SetLoading(false);
        CommentEmpty.SetActive(_CommentItems.Count == 0);
    }

    private void EndSending()
    {
        SendButton.Interactable = true;
        SetLoading(false);
    }

    private UICommentItem Add(CommentModel comment)
    {
        var item = TakeItem();
        item.RefreshView(_storyCode, comment);
        item.SetDeleteCall(AfterDeleteComment);
        return item;
    }

    private void OnScrollEndDrag()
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
