namespace Quorvel.UI;

/// <summary>Whose loading mark is meant.</summary>
public enum CommentUI
{
    /// <summary>A story's comments.</summary>
    Comment,

    /// <summary>A comment with its replies.</summary>
    Detail,

    /// <summary>The player's own comments.</summary>
    My,
}

/// <summary>A page of comments begins or ends to wait for the server.</summary>
/// <param name="block">No taps meanwhile.</param>
public sealed class CommentLoadingEvent(CommentUI type, bool open, bool block = false) : TamberGameEvent
{
    public readonly CommentUI _type = type;
    public readonly bool _open = open, _block = block;
}

/// <summary>A comment has more replies or likes, or fewer.</summary>
public sealed class UpdateCommentEvent(CommentModel comment) : TamberGameEvent
{
    public readonly CommentModel Comment = comment;
}

/// <summary>The player has deleted a comment where its replies show: the lists that it stands in lose it, too.</summary>
public sealed class CommentDeletedEvent(CommentModel comment) : TamberGameEvent
{
    public readonly CommentModel Comment = comment;
}

/// <summary>The player has given a story a heart, or taken it back.</summary>
public sealed class TopicLikesEvent(string topic) : TamberGameEvent
{
    public readonly string Topic = topic;
}
