namespace Server.Models.Request;

/// <summary>The next page of the replies to a comment.</summary>
[WireRecord]
public sealed class RqCommentsModel : RequestModelBase
{
    public string? CommentId;

    /// <summary>Of the last reply shown; 0 for the first page.</summary>
    public long CreateTime;

    /// <summary>True when opened from the player's own comments.</summary>
    public bool IncludingMe;
}
