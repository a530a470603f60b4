using Server.Models.Data;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.LocalServer.Tests;

public sealed class CommentTests : IAsyncLifetime
{
    private const string Story = "S001";

    private TestServer server = null!;
    private TestGame ada = null!, bob = null!;

    public async ValueTask InitializeAsync()
    {
        server = await TestServer.Start();
        (ada, bob) = (await server.LogIn("ada"), await server.LogIn("bob"));
    }

    public ValueTask DisposeAsync() => server.DisposeAsync();

    [Fact]
    public async Task TwoPlayersWriteAnswerLikeAndDelete()
    {
        await ada.Ask<RpSyncPlayerModel>(new RqSyncPlayerModel { Player = new() { ProfileModule = Database.Encode(new ProfileModule { Nickname = "Ada <b>", Avatar = "3" }) } });
        var first = await Write(ada, "Who lit it?");
        Assert.Equal(("Ada <b>", "3", 0, "Who lit it?"), (first.UserName, first.Avatar, first.Depth, first.Comment));
        var answer = await Reply(bob, first, "The sea.");
        Assert.Equal((1, first.ID, first.ID, "Ada <b>", "User_2"), (answer.Depth, answer.BelongTo, answer.ReplyTo, answer.ReplyToName, answer.UserName));
        var back = await Reply(ada, answer, "Never.");
        Assert.Equal((2, first.ID, answer.ID), (back.Depth, back.BelongTo, back.ReplyTo));

        // A badge for each until the player has looked.
        async Task<List<string>> News(TestGame game) => (await game.Ask<RpMyCommentsModel>(new RqMyCommentsModel())).NewFlagComments!;
        Assert.Equal([first.ID!], await News(ada));
        Assert.Equal([answer.ID!], await News(bob));
        var thread = await ada.Ask<RpCommentsModel>(new RqCommentsModel { CommentId = first.ID, IncludingMe = true });
        Assert.Equal([back.ID, answer.ID], thread.Comments!.Select(static comment => comment.ID));
        Assert.Equal((2, 1), (thread.TopComment!.CommentAmount, thread.Comments![1].CommentAmount));
        Assert.Empty(await News(ada));

        await bob.Ask<RpCommentReactionModel>(new RqCommentReactionModel { CommentId = first.ID, Reaction = ECommentReaction.Like });
        await bob.Ask<RpCommentReactionModel>(new RqCommentReactionModel { CommentId = first.ID, Reaction = ECommentReaction.Dislike });
        var page = await bob.Ask<RpTopicNewCommentsModel>(new RqTopicNewCommentsModel { Topic = Story });
        Assert.Equal((0, 1, first.ID), (page.Comments![0].LikeAmount, page.Comments[0].DislikeAmount, Assert.Single(page.DislikeComments!)));

        await bob.Ask<RpTopicReactionModel>(new RqTopicReactionModel { Topic = Story, Reaction = ECommentReaction.Like });
        var summary = Assert.Single((await ada.Ask<RpTopicCommentSummariesModel>(new RqTopicCommentSummariesModel { Topics = [Story, "S999"] })).Summaries!);
        Assert.Equal((1, 1, false), (summary.LikeAmount, summary.CommentAmount, summary.IsLiked));
        Assert.Equal([Story], (await bob.Ask<RpTopicsWithReactionModel>(new RqTopicsWithReactionModel())).Topics);
        await bob.Ask<RpTopicReactionModel>(new RqTopicReactionModel { Topic = Story, Reaction = ECommentReaction.None });
        Assert.Empty((await bob.Ask<RpTopicsWithReactionModel>(new RqTopicsWithReactionModel())).Topics!);

        // Whoever changes name and portrait does so everywhere.
        await ada.Ask<RpSyncPlayerModel>(new RqSyncPlayerModel { Player = new() { ProfileModule = Database.Encode(new ProfileModule { Nickname = "Countess", Avatar = "7" }) } });
        thread = await bob.Ask<RpCommentsModel>(new RqCommentsModel { CommentId = first.ID });
        Assert.Equal(("Countess", "7", "Countess"), (thread.TopComment!.UserName, thread.TopComment.Avatar, thread.Comments![1].ReplyToName));

        await bob.Ask<RpDeleteMyCommentModel>(new RqDeleteMyCommentModel { CommentId = answer.ID });
        Assert.Equal(1, (await ada.Ask<RpCommentsModel>(new RqCommentsModel { CommentId = first.ID })).TopComment!.CommentAmount);
    }

    /// <summary>All were written in the same moment, and others write and like all the time.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task AThousandCommentsComeByPagesWithoutDoublesOrGaps(bool mostLikedFirst)
    {
        var written = new List<CommentModel>();
        var rules = await server.Host.Game;
        ResponseModel Ask(TestGame game, RequestModelBase call) => rules.Answer(game.Envelope(call));
        for (var i = 0; i < 1000; i++)
            written.Add(((RpCommentOnTopicModel)Ask(ada, new RqCommentOnTopicModel { Topic = Story, Comment = $"{i}" }).Data!).Comment!);
        foreach (var comment in written.Where(static (_, index) => index % 7 == 0))
            Ask(bob, new RqCommentReactionModel { CommentId = comment.ID, Reaction = ECommentReaction.Like });

        var shown = new List<CommentModel>();
        while (true)
        {
            var last = shown.LastOrDefault();
            var page = mostLikedFirst
                ? (await ada.Ask<RpTopicHotCommentsModel>(new RqTopicHotCommentsModel { Topic = Story, LikeAmount = last?.LikeAmount ?? -1, CreateTime = last?.CreateTime ?? 0 })).Comments!
                : (await ada.Ask<RpTopicNewCommentsModel>(new RqTopicNewCommentsModel { Topic = Story, CreateTime = last?.CreateTime ?? 0 })).Comments!;
            if (page.Count == 0)
                break;
            shown.AddRange(page);
            // A comment that was shown falls back, another that wasn't rises, and a new one comes.
            Ask(bob, new RqCommentReactionModel { CommentId = page[0].ID, Reaction = ECommentReaction.None });
            Ask(bob, new RqCommentReactionModel { CommentId = written[3 + shown.Count % 900].ID, Reaction = ECommentReaction.Like });
            await Write(bob, "Me too!");
        }
        Assert.Equal(written.Select(static comment => comment.ID).Order(), shown.Select(static comment => comment.ID).Order());
        Assert.Equal(mostLikedFirst, shown[0].LikeAmount == 1);
    }

    private static async Task<CommentModel> Write(TestGame game, string text) =>
        (await game.Ask<RpCommentOnTopicModel>(new RqCommentOnTopicModel { Topic = Story, Comment = text })).Comment!;

    private static async Task<CommentModel> Reply(TestGame game, CommentModel to, string text) =>
        (await game.Ask<RpCommentOnCommentModel>(new RqCommentOnCommentModel { CommentId = to.ID, Comment = text })).Comment!;
}
