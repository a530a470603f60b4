using System.Numerics;

namespace Quorvel.UI;

/// <summary>A page with a list of comments, whose cells are used again.</summary>
public abstract class CommentPage<T> : UIListSubview where T : CommentCell
{
    [Field] protected T CommentItemPrefab = null!;
    [Field] protected SceneObject CommentContent = null!, CommentCacheRoot = null!, CommentEmpty = null!;

    /// <summary>In place of the words that nobody has said anything: it isn't known.</summary>
    [Field] protected SceneObject CommentLost = null!;

    [Field] protected UICommentScrollView CommentScroll = null!;
    [Field] protected UICommentLoading CommentLoading = null!;

    protected readonly List<CommentModel> _CommentModels = [];
    protected readonly List<T> _CommentItems = [];
    protected bool _inLoading;

    private readonly List<T> _CommentItemsCache = [];
    private Vector2 _ScrollPos = Vector2.One;

    protected static PlayerCommentsManager Comments => PlayerCommentsManager.Instance;

    protected abstract CommentUI Page { get; }

    /// <summary>Nothing has come from the server. A tap on a tab asks again, also on the open one.</summary>
    protected bool IsLost => CommentLost.ActiveSelf;

    protected bool IsAtTop => _ScrollPos.Y >= 1;

    protected bool IsAtBottom => _ScrollPos.Y <= 0;

    public override void Open() => OpenWith(Manager, overlap: true);

    public override void Show()
    {
        base.Show();
        CommentScroll.Changed.AddListener(position => _ScrollPos = position);
        ShowEmpty(false);
    }

    /// <summary>An unused cell, or a new one.</summary>
    protected T TakeItem()
    {
        T item;
        if (_CommentItemsCache.Count > 0)
        {
            item = _CommentItemsCache[0];
            _CommentItemsCache.RemoveAt(0);
            item.Object.SetParent(CommentContent, keepWorldPlace: false);
        }
        else
            item = CommentItemPrefab.Instantiate(CommentContent);
        item.Object.SetActive(true);
        item.Object.SetAsLastSibling();
        _CommentItems.Add(item);
        return item;
    }

    protected void HideItems()
    {
        foreach (var item in _CommentItems)
        {
            item.CacheItem();
            item.Object.SetParent(CommentCacheRoot, keepWorldPlace: false);
        }
        _CommentItemsCache.AddRange(_CommentItems);
        _CommentItems.Clear();
    }

    /// <summary>Whoever writes while others read moves the pages: what shows already doesn't come twice.</summary>
    protected List<CommentModel> NotShown(List<CommentModel>? comments)
    {
        var shown = _CommentModels.Select(static comment => comment.ID).ToHashSet();
        return [.. (comments ?? []).Where(comment => comment is not null && shown.Add(comment.ID))];
    }

    /// <param name="isLost">The server didn't answer.</param>
    protected void ShowEmpty(bool isEmpty, bool isLost = false)
    {
        CommentEmpty.SetActive(isEmpty && !isLost);
        CommentLost.SetActive(isEmpty && isLost);
    }

    /// <summary>After a deletion, whose cell leaves in a moment: says so if nothing else is left.</summary>
    /// <param name="ids">Comments that don't count.</param>
    protected void ShowEmptyWithout(params string?[] ids)
    {
        if (this.Alive())
            ShowEmpty(!_CommentItems.Exists(item => item.Object.ActiveSelf && !ids.Contains(item.Id)));
    }

    protected void SetLoading(bool isLoading)
    {
        _inLoading = isLoading;
        TamberEventManager.Raise(new CommentLoadingEvent(Page, isLoading));
    }

    protected override void OnStart() => FitScreen();

    protected override void OnEnable() => this.Listen<CommentLoadingEvent>(OnLoading);

    private void OnLoading(CommentLoadingEvent loading)
    {
        if (loading._type == Page)
            CommentLoading.SetStatus(loading._open, loading._block);
    }
}
