namespace Server.Models.Data;

public enum ECommentReaction
{
    None = -1,
    Like,
    Dislike,
}
