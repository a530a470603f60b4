/*
 * Stores comments, answers and reactions in the database and serves them in pages, by time or by
 * likes. A comment on a story has thread 0; an answer carries the id of the top comment as its
 * thread and the id of what it answers as reply_to. Write goes through New, which checks the text,
 * and Store, which gives the time; rows come back through Read, which joins the stored record with
 * the columns and current names. Deleting only marks a row, so answers keep what they point to.
 * The order by likes is held in memory for each player while they page through it.
 */
using System.Globalization;
using Microsoft.Data.Sqlite;

namespace Fablet.LocalServer;

/// <summary>What players write about stories and to each other, and what they like. Each comment has a time of its own, so that it can mark the end of a page.</summary>
internal sealed class Comments(Database database, Accounts accounts, Catalogue catalogue, TimeProvider clock)
{
    /// <summary>
    /// A text of exactly MaxLength UTF-16 units still passes.
    /// </summary>
    private const int PageSize = 20, MaxLength = 512, MaxOwn = 200;

    /// <summary>
    /// Read takes these columns by position, so a change of order here needs the same change there.
    /// The space at the end separates the WHERE that callers append.
    /// </summary>
    private const string Columns = "SELECT id, time, likes, dislikes, replies, record, deleted, player, reply_to FROM comments ";

    /// <summary>The answers to an answer, and theirs.</summary>
    private const string IsBelowAnswer = """
        id IN (WITH RECURSIVE below(id) AS (SELECT id FROM comments WHERE reply_to = $1
            UNION ALL SELECT answer.id FROM below JOIN comments AS answer ON answer.reply_to = below.id) SELECT id FROM below)
        """;

    /// <summary>By player.</summary>
    private readonly Dictionary<int, HotOrder> hotOrders = [];

    /// <summary>
    /// Repeated and unknown topics are dropped without an error, unlike in the call for a single
    /// topic, which refuses an unknown one.
    /// </summary>
    public RpTopicCommentSummariesModel Summarize(Caller caller, RqTopicCommentSummariesModel request) =>
        new() { Summaries = [.. (request.Topics ?? []).Distinct().Where(catalogue.Has).Select(topic => Summarize(caller, topic))] };

    public RpTopicCommentSummaryModel Summarize(Caller caller, RqTopicCommentSummaryModel request) => Summarize(caller, CheckTopic(request.Topic));

    /// <summary>
    /// The client sends the time of the last comment it has as CreateTime, and gets the ones before
    /// it.
    /// </summary>
    public RpTopicNewCommentsModel GetNew(Caller caller, RqTopicNewCommentsModel request)
    {
        // Without a time, the largest long lets the newest in. The strict comparison neither
        // repeats nor skips a comment, because no two have the same time.
        var page = database.List(Read, Columns + "WHERE topic = $1 AND thread = 0 AND deleted = 0 AND time < $2 ORDER BY time DESC LIMIT $3",
            CheckTopic(request.Topic), request.CreateTime > 0 ? request.CreateTime : long.MaxValue, PageSize);
        return new()
        {
            Topic = request.Topic,
            Comments = page,
            LikeComments = Reacted(caller, page, ECommentReaction.Like),
            DislikeComments = Reacted(caller, page, ECommentReaction.Dislike),
        };
    }

    /// <summary>
    /// Serves pages from the order kept for this player, so that likes given between two pages
    /// neither repeat nor hide a comment.
    /// </summary>
    public RpTopicHotCommentsModel GetHot(Caller caller, RqTopicHotCommentsModel request)
    {
        var topic = CheckTopic(request.Topic);
        var isFirst = request.CreateTime <= 0;
        // Drops the outdated orders of all players, so that the dictionary doesn't grow with
        // everyone who ever read. Dictionary allows Remove during its own enumeration.
        foreach (var (player, old) in hotOrders)
            if (clock.GetElapsedTime(old.AskedFor) > HotOrder.IsGoodFor)
                hotOrders.Remove(player);
        // Each player has one order at a time: a first page or another story replaces it. LastTime
        // fixes which comments are old enough to belong to it.
        if (isFirst || !hotOrders.TryGetValue(caller.Player, out var order) || order.Topic != topic)
            hotOrders[caller.Player] = order = new(topic, LastTime());
        // Set anew for each page, so the time limit runs from the latest page and not from the
        // first.
        order.AskedFor = clock.GetTimestamp();
        var page = new List<CommentModel>();
        // If the last comment shown is at index 19, the page begins at 20. A comment that isn't
        // found gives -1 + 1 = 0, which hasStart tells apart from a first page.
        var next = isFirst ? 0 : Find(order, request.CreateTime) + 1;
        // When the last comment shown is unknown there is nothing to go on from.
        var hasStart = isFirst || next > 0;
        // Extend runs only when the known order is used up, and its false ends the loop. Each
        // comment is read again, so its counts are current, and one deleted since is passed over
        // without taking a place on the page.
        while (hasStart && page.Count < PageSize && (next < order.Comments.Count || Extend(order)))
            if (Find(order.Comments[next++].Id) is { IsDeleted: false } comment)
                page.Add(comment);
        return new()
        {
            Topic = topic,
            Comments = page,
            LikeComments = Reacted(caller, page, ECommentReaction.Like),
            DislikeComments = Reacted(caller, page, ECommentReaction.Dislike),
        };
    }

    /// <returns>-1 when the comment isn't among the most liked any more.</returns>
    private int Find(HotOrder order, long time)
    {
        if (order.Comments.Count == 0)
            // After a long pause the reader's order is gone, and is made anew.
            Extend(order);
        // The time is enough to identify a comment, because Store gives each its own. An order
        // made anew holds at most Step comments at this point; one further down isn't found, and
        // the page stays empty.
        return order.Comments.FindIndex(comment => comment.Time == time);
    }

    /// <summary>Adds the comments that have the most likes now and aren't in the order yet. New comments don't count.</summary>
    private bool Extend(HotOrder order)
    {
        // Likes may have moved comments since the last query, so an offset could skip some. Asking
        // for known.Count + Step rows leaves room for Step new ones even if all the known ones
        // come first: with 500 known, it asks for 1000.
        var known = order.Comments.Select(static comment => comment.Id).ToHashSet();
        order.Comments.AddRange(database.List(static row => (Id: row.GetInt64(0), row.GetInt64(1)),
            "SELECT id, time FROM comments WHERE topic = $1 AND thread = 0 AND deleted = 0 AND time <= $3 ORDER BY likes DESC, time DESC LIMIT $2",
            order.Topic, known.Count + HotOrder.Step, order.Newest)
            .Where(comment => !known.Contains(comment.Id)));
        // False when the query brought nothing new, which means that the story has no more
        // comments for this order.
        return order.Comments.Count > known.Count;
    }

    /// <summary>Answers to a comment, newest first, with those that they were given.</summary>
    public RpCommentsModel GetReplies(Caller caller, RqCommentsModel request)
    {
        // Text that is no id becomes 0, which no row has, and so is refused. A deleted comment is
        // accepted, so the answers below it stay readable.
        var id = ParseId(request.CommentId);
        var top = Find(id) ?? throw new Refusal(ECode.CommentError);
        // Under a top comment the thread column finds answers at any depth at once. Under an
        // answer they must be followed step by step through reply_to.
        var isBelow = top.BelongTo is null ? "thread = $1" : IsBelowAnswer;
        var page = database.List(Read, $"{Columns}WHERE {isBelow} AND deleted = 0 AND time < $2 ORDER BY time DESC LIMIT $3",
            id, request.CreateTime > 0 ? request.CreateTime : long.MaxValue, PageSize);
        // Marks the player's own comments here as seen up to the latest comment of all. Later
        // answers have a greater time, so GetOwn flags them again.
        if (request.IncludingMe)
            // The player looks at the answers to what they wrote.
            database.Run($"UPDATE comments SET seen = $3 WHERE player = $2 AND (id = $1 OR {isBelow}) AND seen < $3", id, caller.Player, LastTime());
        // The comment at the top is looked up too, so that the player's own reaction to it is in
        // the reply.
        List<CommentModel> shown = [top, .. page];
        return new()
        {
            CommentId = request.CommentId,
            Comments = page,
            TopComment = top,
            LikeComments = Reacted(caller, shown, ECommentReaction.Like),
            DislikeComments = Reacted(caller, shown, ECommentReaction.Dislike),
        };
    }

    /// <summary>
    /// Gives the latest MaxOwn comments at once; there are no further pages.
    /// </summary>
    public RpMyCommentsModel GetOwn(Caller caller)
    {
        var own = database.List(Read, Columns + "WHERE player = $1 AND deleted = 0 ORDER BY time DESC LIMIT $2", caller.Player, MaxOwn);
        // A top comment is flagged for any newer answer in its thread, an answer only for direct
        // answers to it. The player's own answers don't count. This list isn't limited to MaxOwn.
        return new()
        {
            Comments = own,
            NewFlagComments = database.List(static row => Name(row.GetInt64(0)), """
                SELECT id FROM comments AS own WHERE player = $1 AND deleted = 0 AND EXISTS (SELECT 1 FROM comments AS answer
                    WHERE answer.thread = CASE own.thread WHEN 0 THEN own.id ELSE own.thread END AND (own.thread = 0 OR answer.reply_to = own.id)
                        AND answer.player <> $1 AND answer.deleted = 0 AND answer.time > own.seen)
                """, caller.Player),
            LikeComments = Reacted(caller, own, ECommentReaction.Like),
            DislikeComments = Reacted(caller, own, ECommentReaction.Dislike),
        };
    }

    /// <summary>
    /// The two zeros for thread and reply_to mark a comment on the story itself.
    /// </summary>
    public RpCommentOnTopicModel Write(Caller caller, RqCommentOnTopicModel request)
    {
        var comment = New(caller, request.Comment, request.DoneReading, request.IsVIP);
        comment.Topic = CheckTopic(request.Topic);
        return new() { Topic = request.Topic, Comment = Store(caller, comment, 0, 0), LikeComments = [], DislikeComments = [] };
    }

    /// <summary>
    /// The answer takes its topic from the comment it answers, not from the request.
    /// </summary>
    public RpCommentOnCommentModel Write(Caller caller, RqCommentOnCommentModel request)
    {
        var target = Find(ParseId(request.CommentId));
        if (target is not { IsDeleted: false })
            throw new Refusal(ECode.CommentError);
        var comment = New(caller, request.Comment, request.DoneReading, request.IsVIP);
        comment.Topic = target.Topic;
        comment.Depth = target.Depth + 1;
        // All answers share the top comment's id: if 8 answers 5, and 9 answers 8, then both
        // belong to 5, while 9 replies to 8.
        comment.BelongTo = target.BelongTo ?? target.ID;
        comment.ReplyTo = target.ID;
        comment.ReplyToName = target.UserName;
        var (thread, replyTo) = (ParseId(comment.BelongTo), ParseId(comment.ReplyTo));
        // When the top comment is answered directly both ids are the same, and its row still
        // counts up by just 1.
        Count(thread, replyTo, 1);
        return new() { CommentId = request.CommentId, Comment = Store(caller, comment, thread, replyTo), LikeComments = [], DislikeComments = [] };
    }

    /// <summary>
    /// Only the writer may delete. A missing or already deleted comment is refused first, so the
    /// answer counts can't go down twice.
    /// </summary>
    public RpDeleteMyCommentModel Delete(Caller caller, RqDeleteMyCommentModel request)
    {
        var comment = Find(ParseId(request.CommentId));
        if (comment is not { IsDeleted: false })
            throw new Refusal(ECode.DeleteMyCommentFailed);
        if (comment.UserId != caller.Player)
            throw new Refusal(ECode.DeleteCommentNotPermitted);
        Delete(comment);
        return new();
    }

    /// <summary>
    /// A story's code is itself the target. Its likes are counted when a summary is asked for.
    /// </summary>
    public RpTopicReactionModel React(Caller caller, RqTopicReactionModel request)
    {
        React(caller.Player, CheckTopic(request.Topic), request.Reaction);
        return new() { Topic = request.Topic, Reaction = request.Reaction };
    }

    public RpCommentReactionModel React(Caller caller, RqCommentReactionModel request)
    {
        var id = ParseId(request.CommentId);
        if (Find(id) is not { IsDeleted: false })
            throw new Refusal(ECode.CommentError);
        // The reaction must be stored before CountReactions, which counts the rows anew instead of
        // adding or subtracting.
        React(caller.Player, Target(id), request.Reaction);
        // For comment 42 the target is "comment:42". Its digits begin at the ninth character,
        // where CountReactions cuts the id out.
        CountReactions(Target(id));
        return new() { CommentId = request.CommentId, Reaction = request.Reaction };
    }

    /// <summary>
    /// Reactions to comments share the table; Has filters them out, as their targets are no story
    /// codes. The oldest reaction comes first, and one that is given again moves to the end.
    /// </summary>
    public RpTopicsWithReactionModel GetTopics(Caller caller, RqTopicsWithReactionModel request) => new()
    {
        Topics = [.. database.List(static row => row.GetString(0),
            "SELECT target FROM reactions WHERE player = $1 AND reaction = $2 ORDER BY rowid", caller.Player, (int)request.Reaction).Where(catalogue.Has)],
    };

    /// <summary>Words, likes and the name in what others answered go with the account.</summary>
    public void Forget(int player)
    {
        // Delete also lowers the answer counts of the comments above. This has to come before the
        // records are overwritten below, because it needs BelongTo and ReplyTo from them.
        foreach (var own in database.List(Read, Columns + "WHERE player = $1 AND deleted = 0", player))
            Delete(own);
        foreach (var answer in database.List(Read, Columns + "WHERE reply_to IN (SELECT id FROM comments WHERE player = $1)", player))
        {
            // Read has just filled in the current name, so it must be cleared before the record is
            // written back.
            answer.ReplyToName = null;
            database.Run("UPDATE comments SET record = $2 WHERE id = $1", ParseId(answer.ID), Database.Encode(answer));
        }
        // Covers comments deleted earlier as well. The rows stay, since answers refer to them by
        // id.
        database.Run("UPDATE comments SET record = x'80' WHERE player = $1", player);
        // The targets are read before React removes their rows; afterwards there would be no
        // telling which counts to renew.
        foreach (var target in database.List(static row => row.GetString(0), "SELECT target FROM reactions WHERE player = $1", player))
        {
            React(player, target, ECommentReaction.None);
            CountReactions(target);
        }
    }

    /// <summary>
    /// Callers pass only comments that aren't deleted yet, or the counts would drop once more.
    /// Answers to the comment stay as they are.
    /// </summary>
    private void Delete(CommentModel comment)
    {
        database.Run("UPDATE comments SET deleted = 1 WHERE id = $1", ParseId(comment.ID));
        if (comment.BelongTo is not null)
            Count(ParseId(comment.BelongTo), ParseId(comment.ReplyTo), -1);
    }

    /// <summary>
    /// CommentAmount leaves out answers. The 0 in the queries is the stored number of a like, so it
    /// must agree with ECommentReaction.
    /// </summary>
    private RpTopicCommentSummaryModel Summarize(Caller caller, string topic) => new()
    {
        Topic = topic,
        LikeAmount = database.Find<long>("SELECT count(*) FROM reactions WHERE target = $1 AND reaction = 0", topic),
        CommentAmount = database.Find<long>("SELECT count(*) FROM comments WHERE topic = $1 AND thread = 0 AND deleted = 0", topic),
        IsLiked = database.Find<int>("SELECT count(*) FROM reactions WHERE target = $1 AND player = $2 AND reaction = 0", topic, caller.Player) > 0,
    };

    /// <summary>
    /// Makes the part that comments and answers have in common; the caller adds the topic and the
    /// place in the thread.
    /// </summary>
    private CommentModel New(Caller caller, string? text, bool hasRead, bool isVip)
    {
        if (string.IsNullOrWhiteSpace(text))
            throw new Refusal(ECode.CommentError);
        if (text.Length > MaxLength)
            throw new Refusal(ECode.CommentTooLong);
        // The player must be one whom accounts knows: without a face, Value throws.
        var (name, avatar, frame) = accounts.FaceOf(caller.Player)!.Value;
        return new()
        {
            UserId = caller.Player,
            UserName = name,
            Avatar = avatar,
            AvatarFrame = frame,
            Comment = text,
            DoneReading = hasRead,
            IsVIP = isVip,
            Status = ECommentStatus.Passed,
        };
    }

    /// <summary>
    /// Returns the comment as read back from the database, with the ID and time that the new row
    /// has received.
    /// </summary>
    private CommentModel Store(Caller caller, CommentModel comment, long thread, long replyTo)
    {
        // Keeps times distinct and rising over all stories, even if two comments fall in one
        // millisecond or the clock is set back: with 1000 as the last time and 1000 now, it gives
        // 1001.
        var time = Math.Max(clock.GetUtcNow().ToUnixTimeMilliseconds(), LastTime() + 1);
        database.Run("INSERT INTO comments (topic, player, thread, reply_to, time, record) VALUES ($1, $2, $3, $4, $5, $6)",
            comment.Topic, caller.Player, thread, replyTo, time, Database.Encode(comment));
        return Find(database.Find<long>("SELECT last_insert_rowid()"))!;
    }

    /// <summary>
    /// The highest id also has the latest time, because Store makes times rise with the ids.
    /// Deleted comments count, and an empty table gives 0.
    /// </summary>
    private long LastTime() => database.Find<long>("SELECT time FROM comments ORDER BY id DESC LIMIT 1");

    /// <summary>An answer to an answer counts for both.</summary>
    private void Count(long thread, long replyTo, int change) =>
        database.Run("UPDATE comments SET replies = replies + $3 WHERE id = $1 OR id = $2", thread, replyTo, change);

    /// <summary>
    /// Removing the old row first leaves at most one reaction for each player and target, and a
    /// like replaces a dislike. Any other value just takes the reaction back.
    /// </summary>
    private void React(int player, string target, ECommentReaction reaction)
    {
        database.Run("DELETE FROM reactions WHERE player = $1 AND target = $2", player, target);
        if (reaction is ECommentReaction.Like or ECommentReaction.Dislike)
            database.Run("INSERT INTO reactions VALUES ($1, $2, $3)", player, target, (int)reaction);
    }

    /// <param name="target">Stories have no row to count in.</param>
    private void CountReactions(string target) => database.Run("""
        UPDATE comments SET
            likes = (SELECT count(*) FROM reactions WHERE target = $1 AND reaction = 0),
            dislikes = (SELECT count(*) FROM reactions WHERE target = $1 AND reaction = 1)
        WHERE id = CAST(substr($1, 9) AS INTEGER)
        """, target);

    /// <summary>
    /// Gives the ids of those comments to which this player has reacted so, in the order of the
    /// list, with one query for each.
    /// </summary>
    private List<string> Reacted(Caller caller, List<CommentModel> comments, ECommentReaction reaction) =>
    [
        .. comments.Select(static comment => comment.ID!).Where(id => database.Find<int>(
            "SELECT count(*) FROM reactions WHERE player = $1 AND target = $2 AND reaction = $3", caller.Player, Target(ParseId(id)), (int)reaction) > 0),
    ];

    /// <summary>
    /// Finds deleted comments too, so callers that must not touch them check IsDeleted.
    /// </summary>
    private CommentModel? Find(long id) => database.List(Read, Columns + "WHERE id = $1", id) is [var comment] ? comment : null;

    private string CheckTopic(string? topic) => catalogue.Has(topic) ? topic! : throw new Refusal(ECode.CommentError);

    /// <summary>With names and portrait as they are today.</summary>
    private CommentModel Read(SqliteDataReader row)
    {
        var comment = Database.Decode<CommentModel>(row.GetFieldValue<byte[]>(5));
        // If accounts has no face for the writer, the name and portrait stored with the comment
        // remain.
        if (accounts.FaceOf(row.GetInt32(7)) is { } writer)
            (comment.UserName, comment.Avatar, comment.AvatarFrame) = writer;
        // A reply_to of 0 means that nothing is answered. This query runs while List is still
        // reading; its different text gives it a command of its own in Database.
        if (row.GetInt64(8) is > 0 and var target && accounts.FaceOf(database.Find<int>("SELECT player FROM comments WHERE id = $1", target)) is { } other)
            comment.ReplyToName = other.Name;
        // The columns win over the record, because counts and deletion change without the record
        // being written again.
        comment.ID = Name(row.GetInt64(0));
        comment.CreateTime = row.GetInt64(1);
        comment.LikeAmount = row.GetInt64(2);
        comment.DislikeAmount = row.GetInt64(3);
        comment.CommentAmount = row.GetInt64(4);
        comment.IsDeleted = row.GetBoolean(6);
        return comment;
    }

    /// <summary>Stories are targets by their code, which never has a colon.</summary>
    private static string Target(long comment) => $"comment:{comment}";

    private static string Name(long id) => id.ToString(CultureInfo.InvariantCulture);

    /// <summary>
    /// Takes digits only: a sign, a space, null or a number too large for long gives 0, which
    /// belongs to no comment.
    /// </summary>
    private static long ParseId(string? id) => long.TryParse(id, NumberStyles.None, CultureInfo.InvariantCulture, out var number) ? number : 0;

    /// <summary>
    /// The order in which the most liked comments of a story were when a player began to read them: likes given meanwhile move nothing. It is known as
    /// far as the player has read.
    /// </summary>
    /// <param name="newest">The time of the latest comment then.</param>
    private sealed class HotOrder(string topic, long newest)
    {
        /// <summary>
        /// How many more comments one Extend asks for. It is well above PageSize, so most pages
        /// need no query for the order.
        /// </summary>
        public const int Step = 500;

        public static readonly TimeSpan IsGoodFor = TimeSpan.FromMinutes(10);

        public string Topic => topic;

        /// <summary>
        /// Comments written later are left out, so they can't push into an order that is being
        /// read.
        /// </summary>
        public long Newest => newest;

        /// <summary>
        /// Entries are only added at the end, so the place of a comment already shown doesn't
        /// change.
        /// </summary>
        public List<(long Id, long Time)> Comments { get; } = [];

        /// <summary>
        /// A timestamp of the clock's own counter, only good for GetElapsedTime, and not Unix
        /// milliseconds like the times of comments.
        /// </summary>
        public long AskedFor { get; set; }
    }
}
