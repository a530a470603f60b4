using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>A list of comments with a line below it to write another one.</summary>
public abstract class CommentWritingPage : CommentPage<UICommentItem>
{
    [Field] protected TextInput CommentInput = null!;
    [Field] private Button SendButton = null!;

    /// <summary>By Enter, which has ended the line. Whoever writes on does so there.</summary>
    private bool isSentByKey;

    protected abstract string StoryCode { get; }

    /// <summary>Covers masked words and sends the rest. What was typed stays until the server has it.</summary>
    public void SendComment()
    {
        if (string.IsNullOrWhiteSpace(CommentInput.Text) || !SendButton.Interactable)
            return;
        isSentByKey = Focus.Current is null;
        SendButton.Interactable = false;
        SetLoading(true);
        var player = PlayerDataManager.Instance;
        Send(Comments.DealMaskWord(CommentInput.Text.Trim()), player.IsFinishedStory(StoryCode), player.HasSubscriptionRights);
    }

    public override void Show()
    {
        base.Show();
        CommentScroll.Register(OnScrollEndDrag);
        CommentInput.Limit = PlayerCommentsManager.COMMENT_TEXT_LIMIT;
        SendButton.Clicked.AddListener(SendComment);
    }

    /// <summary>Ends with <see cref="Take"/> or <see cref="EndSending"/>.</summary>
    protected abstract void Send(string text, bool hasRead, bool isVip);

    /// <summary>The line is free again, and the page still there.</summary>
    /// <param name="comment">Null when the server didn't say how it keeps it.</param>
    protected abstract void ShowSent(CommentModel? comment);

    protected abstract void OnScrollEndDrag();

    /// <summary>The server has the comment; the page may be gone by now.</summary>
    protected void Take(CommentModel? comment)
    {
        if (comment is not null)
        {
            TamberEventManager.Raise(new UpdateStoryLaunchCommentEvent());
            Comments.AddComments([comment]);
        }
        if (!this.Alive())
            return;
        CommentInput.Text = "";
        EndSending();
        ShowSent(comment);
        if (isSentByKey && Focus.Current is null && Focus.IsReachable(CommentInput))
            CommentInput.Activate();
    }

    protected void EndSending()
    {
        if (!this.Alive())
            return;
        SendButton.Interactable = true;
        SetLoading(false);
    }
}
