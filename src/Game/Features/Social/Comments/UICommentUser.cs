namespace Quorvel.UI;

/// <summary>One of the player's own comments, with the story that it is about.</summary>
public sealed class UICommentUser : CommentCell
{
    [Field] private Image StoryPoster = null!;
    [Field] private SceneObject ContentRect = null!, Content = null!, NewSign = null!, NewSignRoot = null!;

    private Action<CommentModel>? _DeleteAction;
    private UIBookImageLoader? _imageLoader;

    protected override CommentUI Page => CommentUI.My;

    public void RefreshView(CommentModel comment, Action<CommentModel>? deleteAction)
    {
        _DeleteAction = deleteAction;
        Fill(comment, PlayerText.Show(comment.Comment));
        _imageLoader ??= new UIBookImageLoader(StoryPoster);
        _imageLoader.StoryCode = comment.Topic ?? "";
        _imageLoader.TryDownloadSprite();
        ShowNewSign();
        Layout.RebuildNow(ContentRect);
        Layout.RebuildNow(Content);
        Layout.RebuildNow(Object);
        Layout.RebuildNow(NewSignRoot);
    }

    public override void OpenDetailComments()
    {
        UISubviewDetailComment.Show(_CommentModel, isFromMine: true);
        PlayerCommentsManager.Instance.RemoveNotDisplayedToDisplayed(Id);
    }

    public void ShowNewSign() => NewSign.SetActive(PlayerCommentsManager.Instance.ContainsNotDisplayedFlag(Id));

    protected override void OnDeleted(CommentModel comment) => _DeleteAction?.Invoke(comment);

    protected override void OnLateUpdate() => _imageLoader?.Display();
}
