using Server.Models.Response;

namespace Quorvel.UI;

// What readers say about the story, and the player's own heart.
public sealed partial class UIPopStoryLauncher
{
    [Field] private Button btnLike = null!;
    [Field] private Label likeCount = null!;
    [Field] private Label? commentAmount;
    [Field] private UIIndicator likeIndicator = null!;

    private bool isLike, requestOver, requestReaction;
    private long _likeAmount;

    public void OnClickLike()
    {
        if (!requestOver || requestReaction)
            return;
        requestReaction = true;
        var asked = storyCode;
        RequestManager.Instance.TopicReaction(this, asked, isLike ? ECommentReaction.None : ECommentReaction.Like,
            reply =>
            {
                var comments = PlayerCommentsManager.Instance;
                var isLiked = reply.Reaction == ECommentReaction.Like;
                comments.UpdateSummaryReaction(asked, reply.Reaction);
                if (isLiked)
                    comments.AddMyFavoriteTopic(asked);
                else
                    comments.RemoveMyFavoriteTopic(asked);
                comments.AddSummaryLike(asked, isLiked ? 1 : -1);
                if (!this.Alive())
                    return;
                requestReaction = false;
                if (asked == storyCode)
                    ShowLikes(_likeAmount + (isLiked ? 1 : -1), isLiked);
            },
            () => requestReaction = false);
    }

    public void OnClickComment() => UISubviewComment.Show(storyCode, curChapterIndex);

    private void RequestSummary()
    {
        requestOver = false;
        var asked = storyCode;
        PlayerCommentsManager.Instance.RequestTopicSummary(asked,
            summary => TakeSummary(asked, summary), () => TakeSummary(asked, PlayerCommentsManager.Instance.GetSummary(asked)));
    }

    private void TakeSummary(string code, RpTopicCommentSummaryModel? summary)
    {
        if (!this.Alive() || code != storyCode)
            return;
        requestOver = true;
        ShowSummary(summary);
    }

    private void ShowSummary(RpTopicCommentSummaryModel? summary)
    {
        ShowLikes(summary?.LikeAmount ?? 0, summary?.IsLiked == true);
        if (commentAmount.Alive())
            commentAmount.Text = StoryUtility.CalculateNumberToString(summary?.CommentAmount ?? 0);
    }

    private void ShowLikes(long count, bool isLiked)
    {
        (_likeAmount, isLike) = (count, isLiked);
        likeIndicator.SetState(isLiked);
        likeCount.Text = StoryUtility.CalculateNumberToString(Math.Max(0, count));
    }
}
