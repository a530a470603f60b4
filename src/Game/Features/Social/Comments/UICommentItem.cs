using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Anybody's comment, on a story's page or among its replies.</summary>
public sealed class UICommentItem : CommentCell
{
    [Field] private Image CommentBkImage = null!;
    [Field] private UIUserCustomAvatar Avatar = null!;
    [Field] private SceneObject? VIPSign, DoneReading, DeleteButton;
    [Field] private SceneObject CommentArea = null!, Content = null!;
    [Field] private Label CharacterName = null!;
    [Field] private Color MyTextColor, MyTimeColor, MyNameColor, MyBKColor, OtherTextColor, OtherTimeColor, OtherNameColor, OtherBKColor;

    private bool _bInDetail;
    private Action<CommentModel>? _DetailCall, _DeleteCall;

    protected override CommentUI Page => _bInDetail ? CommentUI.Detail : CommentUI.Comment;

    public void RefreshView(string storyCode, CommentModel comment)
    {
        var isMine = comment.UserId == PlayerDataManager.Instance.UserId;
        Avatar.InitAvatar(comment.Avatar, comment.AvatarFrame);
        VIPSign?.SetActive(false);
        CharacterName.Text = PlayerText.Show(comment.UserName);
        Fill(comment, TextOf(comment));
        CharacterName.Color = isMine ? MyNameColor : OtherNameColor;
        CommentTime.Color = isMine ? MyTimeColor : OtherTimeColor;
        CommentText.Color = isMine ? MyTextColor : OtherTextColor;
        DoneReading?.SetActive(comment.DoneReading);
        DeleteButton?.SetActive(isMine);
        Layout.RebuildNow(CommentArea);
        Layout.RebuildNow(Content);
        Layout.RebuildNow(Object);
    }

    /// <summary>Among the replies; before it is filled.</summary>
    /// <param name="detailCall">The player wants to answer this comment.</param>
    /// <param name="isTop">All others answer it.</param>
    public void SetInDetail(bool bInDetail, Action<CommentModel>? detailCall, bool isTop)
    {
        (_bInDetail, _DetailCall) = (bInDetail, detailCall);
        CommentBkImage.Color = isTop ? MyBKColor : OtherBKColor;
    }

    public void SetDeleteCall(Action<CommentModel>? deleteCall) => _DeleteCall = deleteCall;

    protected override void Answer()
    {
        if (_bInDetail)
            _DetailCall?.Invoke(_CommentModel);
        else
            OpenDetailComments();
    }

    protected override void OnDeleted(CommentModel comment)
    {
        PlayerCommentsManager.Instance.DeleteCommet(comment.ID ?? "");
        _DeleteCall?.Invoke(comment);
    }

    private string TextOf(CommentModel comment)
    {
        const int Limit = PlayerCommentsManager.COMMENT_TEXT_LIMIT;
        var text = comment.Comment ?? "";
        if (!_bInDetail && text.Length > Limit)
            text = text[..(char.IsHighSurrogate(text[Limit - 1]) ? Limit - 1 : Limit)] + " ...";
        text = PlayerText.Show(text);
        // Who is answered needs saying only below another answer.
        return !string.IsNullOrEmpty(comment.BelongTo) && comment.BelongTo != comment.ReplyTo
            ? $"<color=#ec3a9e>@{PlayerText.Show(comment.ReplyToName)}</color>\n{text}"
            : text;
    }
}
