using Fablet.Engine;
using Quorvel.Config;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.GameTests;

public sealed class CommentTests : IDisposable
{
    /// <summary>All tests have one server: each writes about a story of its own.</summary>
    private const string Story = "S001", Busy = "S002";

    // A width at which the corners of a picture as wide as the screen are not on whole pixels.
    private readonly LobbyScreen screen = new(693, 1232);

    public void Dispose() => screen.Dispose();

    [Fact]
    public void AReaderWritesAnswersLikesAndDeletes()
    {
        UISubviewComment.Show(Story, 1);
        screen.Run(1);
        Write<UISubviewComment>("I read chapter two with the lights off. <b>Then</b> I got up and switched every one of them on.");
        screen.Save("comments_first");
        var first = Cells<UICommentItem>().Single();
        Assert.NotSame(ResourcesAsset.Load<Sprite>(ResourcesRoute.RecommendDefault), Scenes.FindFirst<UISubviewComment>()!.Object.FindDeep("Picture")!.Get<Image>()!.Sprite);
        Assert.Contains("<b>", RichText.Parse(TextOf(first)).Text.Replace("\u2060", ""));

        screen.Tap(first.Object.FindDeep("Likes")!);
        screen.Run(0.5f);
        Assert.Equal(ECommentReaction.Like, PlayerCommentsManager.Instance.GetCommentReaction(first.Id));
        screen.Tap(first.Object.FindDeep("Replies")!);
        screen.Run(1);
        screen.Tap(Scenes.FindFirst<UISubviewDetailComment>()!.Object.FindDeep("Replies")!);
        screen.Run(0.5f);
        Write<UISubviewDetailComment>("So did I.");
        screen.Save("comments_thread");
        Assert.Equal(2, Scenes.FindFirst<UISubviewDetailComment>()!.Object.GetAllInChildren<UICommentItem>().Count(static cell => cell.Object.ActiveInHierarchy));
        screen.Tap<UISubviewDetailComment>("Back");
        screen.Run(0.5f);

        screen.Tap(first.Object.FindDeep("Delete")!);
        screen.Run(0.5f);
        screen.Save("comments_delete");
        screen.Tap<UIPopCommonWarning>("DoubleOk");
        screen.Run(1);
        Assert.Empty(Cells<UICommentItem>());
        Assert.True(Scenes.FindFirst<UISubviewComment>()!.Object.FindDeep("Empty")!.ActiveSelf);
    }

    [Fact]
    public void WhoSendsByEnterWritesOn()
    {
        UISubviewComment.Show(Story, 1);
        screen.Run(1);
        var field = Scenes.FindFirst<UISubviewComment>()!.Object.FindDeep("Field")!.Get<TextInput>()!;
        screen.Tap(field.Object);
        foreach (var text in (string[])["The lamp moved.", "I saw it."])
        {
            screen.World.Host.Type(text);
            Assert.Equal(text, field.Text);
            screen.World.Host.Press(Key.Enter);
            screen.World.WaitUntil(() => field.Text.Length == 0);
            screen.Run(0.5f);
        }
    }

    [Fact]
    public void WhatThePlayerWasAskedAboutIsDeletedAndNotWhatCameInItsPlace()
    {
        UISubviewComment.Show(Story, 1);
        screen.Run(1);
        Write<UISubviewComment>("Never mind.");
        var cell = Cells<UICommentItem>().Single();
        var id = cell.Id;
        screen.Tap(cell.Object.FindDeep("Delete")!);
        screen.Run(0.5f);
        screen.Tap<UIPopCommonWarning>("DoubleOk");
        cell.RefreshView(Story, new CommentModel { ID = "another", Topic = Story, Comment = "What an end!" });
        screen.Run(1);
        Assert.Null(PlayerCommentsManager.Instance.GetComment(id));
        Assert.Equal("another", Cells<UICommentItem>().Single().Id);
    }

    [Fact]
    public void ACommentThatIsDeletedAmongItsAnswersLeavesTheList()
    {
        UISubviewComment.Show(Story, 1);
        screen.Run(1);
        var before = Cells<UICommentItem>().Count();
        Write<UISubviewComment>("Is it me, or did the lamp just move?");
        var cell = Cells<UICommentItem>().First();
        screen.Tap(cell.Object.FindDeep("Replies")!);
        screen.Run(1);
        screen.Tap(Scenes.FindFirst<UISubviewDetailComment>()!.Object.FindDeep("Delete")!);
        screen.Run(0.5f);
        screen.Tap<UIPopCommonWarning>("DoubleOk");
        screen.Run(1.5f);
        Assert.Null(Scenes.FindFirst<UISubviewDetailComment>());
        Assert.Equal(before, Cells<UICommentItem>().Count());
    }

    /// <summary>Somebody answers after the list has come. The page with the answers knows, and tells the list what is liked and said there.</summary>
    [Fact]
    public void TheListCountsLikeThePageWithTheAnswers()
    {
        var other = new SimplePlayerModel { UserId = 9 };
        var top = SaidBy(other, "Was the door locked?").ID;
        UISubviewComment.Show(Story, 1);
        screen.Run(1);
        screen.Tap<UISubviewComment>("Second");
        screen.Run(1);
        for (var more = 0; more < 20; more++)
            TestServer.Ask(other, new RqCommentOnCommentModel { CommentId = top, Comment = "It was." });
        var answer = ((RpCommentOnCommentModel)TestServer.Ask(other, new RqCommentOnCommentModel { CommentId = top, Comment = "It was not." })!).Comment!.ID;
        screen.Tap(Cells<UICommentItem>().First(cell => cell.Id == top).Object.FindDeep("Replies")!);
        screen.Run(1);
        // With the next page the server tells of the comment once more.
        var list = Scenes.FindFirst<UISubviewDetailComment>()!.Object.GetInChildren<UICommentScrollView>()!;
        list.VerticalPosition = 0;
        screen.World.Host.Drag(new(350, 300), new(350, 500));
        screen.Run(1);
        list.VerticalPosition = 1;
        screen.Run(0.5f);
        Assert.Equal(22, list.Object.GetAllInChildren<UICommentItem>().Count(static cell => cell.Object.ActiveInHierarchy));
        screen.Tap<UISubviewDetailComment>("Likes");
        screen.Run(0.5f);
        screen.Tap(Cells<UICommentItem>().First(cell => cell.Id == answer).Object.FindDeep("Replies")!);
        screen.Run(0.5f);
        Write<UISubviewDetailComment>("Says who?");
        Assert.Equal((1, 22, 1), (Count(top, "Likes"), Count(top, "Replies"), Count(answer, "Replies")));
        screen.Tap(Cells<UICommentItem>().First(static cell => cell.Object.FindDeep("Delete")!.ActiveInHierarchy).Object.FindDeep("Delete")!);
        screen.Run(0.5f);
        screen.Tap<UIPopCommonWarning>("DoubleOk");
        screen.Run(1);
        Assert.Equal((1, 21, 0), (Count(top, "Likes"), Count(top, "Replies"), Count(answer, "Replies")));
        TestServer.Ask(other, new RqDeleteMyCommentModel { CommentId = top });

        // The same on all pages.
        static int Count(string? comment, string what) => Cells<UICommentItem>().Where(cell => cell.Id == comment)
            .Select(cell => int.Parse(cell.Object.FindDeep(what)!.GetInChildren<Label>()!.Text, System.Globalization.CultureInfo.InvariantCulture)).Distinct().Single();
    }

    [Fact]
    public void WithoutAConnectionNobodyIsToldThatNothingWasSaid()
    {
        SceneObject page;
        using (TestServer.LoseReplies())
        {
            UISubviewComment.Show(Story, 1);
            page = Scenes.FindFirst<UISubviewComment>()!.Object;
            screen.World.WaitUntil(() => page.FindDeep("Lost")!.ActiveSelf);
            Assert.False(page.FindDeep("Empty")!.ActiveSelf);
        }
        // "Try again": the tab that is open already.
        screen.Run(1);
        screen.Tap<UISubviewComment>("First");
        screen.World.WaitUntil(() => !page.FindDeep("Lost")!.ActiveSelf);

        // Nor do the best loved ones pass for the newest.
        Write<UISubviewComment>("I have been here before.");
        PlayerCommentsManager.Instance.ClearCache();
        screen.Tap<UISubviewComment>("First");
        screen.Run(1);
        Assert.Single(Cells<UICommentItem>());
        using (TestServer.LoseReplies())
        {
            screen.Tap<UISubviewComment>("Second");
            screen.World.WaitUntil(() => page.FindDeep("Lost")!.ActiveSelf);
            Assert.Empty(Cells<UICommentItem>());
        }
        screen.Run(1);
        // Who writes sees what was written, and the rest with it.
        Write<UISubviewComment>("And here I am again.");
        screen.World.WaitUntil(static () => Cells<UICommentItem>().Any());
        screen.Run(0.5f);
        var written = Cells<UICommentItem>().Select(static cell => cell.Id).ToList();
        Assert.Equal(2, written.Count);
        foreach (var id in written)
            TestServer.Ask(new SimplePlayerModel { UserId = PlayerDataManager.Instance.UserId }, new RqDeleteMyCommentModel { CommentId = id });
    }

    [Fact]
    public void WhoAnswersWhatIsDeletedHearsOfIt()
    {
        var other = new SimplePlayerModel { UserId = 9 };
        var comment = SaidBy(other, "Who lit it?");
        UISubviewDetailComment.Show(comment, isFromMine: false);
        screen.Run(1);
        TestServer.Ask(other, new RqDeleteMyCommentModel { CommentId = comment.ID });
        screen.Tap(Scenes.FindFirst<UISubviewDetailComment>()!.Object.FindDeep("Replies")!);
        screen.Run(0.5f);
        Write<UISubviewDetailComment>("The sea.");
        Assert.Equal("This comment has been deleted.", Scenes.FindFirst<UIPopCommonTip>()!.Object.GetInChildren<Label>()!.Text);
    }

    [Fact]
    public void AnAnswerIsNewUntilItHasBeenRead()
    {
        UISubviewComment.Show(Story, 1);
        screen.Run(1);
        Write<UISubviewComment>("Who lit it?");
        var mine = Cells<UICommentItem>().First().Id;
        screen.Tap<UISubviewComment>("Back");
        TestServer.Ask(new SimplePlayerModel { UserId = 9 }, new RqCommentOnCommentModel { CommentId = mine, Comment = "The sea." });
        PlayerCommentsManager.Instance.RequestMyComment();
        screen.Run(1);
        Assert.Equal(1, PlayerCommentsManager.Instance.GetMyCommentNotDisplayCount());

        WindowManager.Instance!.LoadPage<UISubviewMyComment>()!.Open();
        screen.Run(1);
        screen.Save("comments_mine");
        screen.Tap(Cells<UICommentUser>().Single().Object.FindDeep("Replies")!);
        screen.Run(1);
        Assert.Contains(Cells<UICommentItem>(), static cell => TextOf(cell) == "The sea.");
        Assert.Equal(0, PlayerCommentsManager.Instance.GetMyCommentNotDisplayCount());
        screen.Tap<UISubviewDetailComment>("Back");
        screen.Run(0.5f);
        screen.Tap<UISubviewMyComment>("Second");
        screen.Run(0.5f);
        screen.Save("comments_mine_all");
        screen.Tap(Cells<UICommentUser>().First(cell => cell.Id == mine).Object.FindDeep("Delete")!);
        screen.Run(0.5f);
        screen.Tap<UIPopCommonWarning>("DoubleOk");
        screen.Run(1);
        Assert.DoesNotContain(Cells<UICommentUser>(), cell => cell.Id == mine);
    }

    /// <summary>Whatever is new below the player's comments can be read there.</summary>
    [Fact]
    public void AnAnswerToAnAnswerStandsBelowIt()
    {
        var other = new SimplePlayerModel { UserId = 9 };
        var top = SaidBy(other, "Who lit it?");
        UISubviewDetailComment.Show(top, isFromMine: false);
        screen.Run(1);
        screen.Tap<UISubviewDetailComment>("Replies");
        screen.Run(0.5f);
        Write<UISubviewDetailComment>("The sea.");
        var mine = Cells<UICommentItem>().Last().Id;
        TestServer.Ask(other, new RqCommentOnCommentModel { CommentId = mine, Comment = "The sea has no matches." });
        TestServer.Ask(other, new RqCommentOnCommentModel { CommentId = top.ID, Comment = "Nobody." });
        screen.Tap<UISubviewDetailComment>("Back");
        screen.Run(1);
        WindowManager.Instance!.LoadPage<UISubviewMyComment>()!.Open();
        screen.Run(1);
        screen.Tap(Cells<UICommentUser>().First(cell => cell.Id == mine).Object.FindDeep("Replies")!);
        screen.Run(1);
        screen.Tap(Cells<UICommentItem>().Last().Object.FindDeep("Replies")!);
        screen.Run(0.5f);
        Write<UISubviewDetailComment>("It has lightning.");
        screen.Tap<UISubviewDetailComment>("Back");
        screen.Run(1);
        screen.Tap(Cells<UICommentUser>().First(cell => cell.Id == mine).Object.FindDeep("Replies")!);
        screen.Run(1);
        Assert.Equal(["The sea.", "It has lightning.", "The sea has no matches."], Cells<UICommentItem>().Select(static cell => TextOf(cell).Split('\n')[^1]));
        TestServer.Ask(other, new RqDeleteMyCommentModel { CommentId = top.ID });
    }

    /// <summary>Both have something new, and all of it is read on the first one's page.</summary>
    [Fact]
    public void TwoCommentsInOneThreadAreReadTogether()
    {
        var other = new SimplePlayerModel { UserId = 9 };
        UISubviewComment.Show(Story, 1);
        screen.Run(1);
        Write<UISubviewComment>("Who lit it?");
        var top = Cells<UICommentItem>().First();
        var answer = ((RpCommentOnCommentModel)TestServer.Ask(other, new RqCommentOnCommentModel { CommentId = top.Id, Comment = "The sea." })!).Comment!;
        screen.Tap(top.Object.FindDeep("Replies")!);
        screen.Run(1);
        screen.Tap(Cells<UICommentItem>().First(cell => cell.Id == answer.ID).Object.FindDeep("Replies")!);
        screen.Run(0.5f);
        Write<UISubviewDetailComment>("It has no matches.");
        var mine = Cells<UICommentItem>().First(static cell => TextOf(cell).EndsWith("matches.")).Id;
        TestServer.Ask(other, new RqCommentOnCommentModel { CommentId = mine, Comment = "It has lightning." });
        screen.Tap<UISubviewDetailComment>("Back");
        screen.Run(1);
        screen.Tap<UISubviewComment>("Back");
        screen.Run(1);

        WindowManager.Instance!.LoadPage<UISubviewMyComment>()!.Open();
        screen.Run(1);
        Assert.Equal(2, NewSigns());
        screen.Tap(Cells<UICommentUser>().First(cell => cell.Id == top.Id).Object.FindDeep("Replies")!);
        screen.Run(1);
        screen.Tap<UISubviewDetailComment>("Back");
        screen.Run(1);
        Assert.Equal((0, 0), (NewSigns(), PlayerCommentsManager.Instance.GetMyCommentNotDisplayCount()));
        RequestManager.Instance.DeleteMyComment(null, top.Id, null, null);
        screen.Run(0.5f);

        static int NewSigns() => Cells<UICommentUser>().Count(static cell => cell.Object.FindDeep("New")!.ActiveInHierarchy);
    }

    [Fact]
    public void WhatIsReadAndDeletedAmongTheAnswersIsSoInTheOwnComments()
    {
        var other = new SimplePlayerModel { UserId = 9 };
        var top = SaidBy(other, "Who lit it?");
        UISubviewDetailComment.Show(top, isFromMine: false);
        screen.Run(1);
        Answer(top.ID, "The sea.");
        var mine = Cells<UICommentItem>().Last().Id;
        Answer(mine, "Or the moon.");
        TestServer.Ask(other, new RqCommentOnCommentModel { CommentId = mine, Comment = "The sea has no matches." });
        screen.Tap<UISubviewDetailComment>("Back");
        screen.Run(1);

        WindowManager.Instance!.LoadPage<UISubviewMyComment>()!.Open();
        screen.Run(1);
        var row = Cells<UICommentUser>().Single();
        Assert.True(row.Object.FindDeep("New")!.ActiveInHierarchy);
        screen.Tap(row.Object.FindDeep("Replies")!);
        screen.Run(1);
        screen.Tap(Cells<UICommentItem>().First(static cell => TextOf(cell).EndsWith("moon.")).Object.FindDeep("Delete")!);
        screen.Run(0.5f);
        screen.Tap<UIPopCommonWarning>("DoubleOk");
        screen.Run(1);
        screen.Tap<UISubviewDetailComment>("Back");
        screen.Run(1);
        Assert.False(row.Object.FindDeep("New")!.ActiveInHierarchy);
        screen.Tap<UISubviewMyComment>("Second");
        screen.Run(0.5f);
        Assert.DoesNotContain(Cells<UICommentUser>(), static cell => TextOf(cell) == "Or the moon.");
        TestServer.Ask(other, new RqDeleteMyCommentModel { CommentId = top.ID });

        void Answer(string? comment, string text)
        {
            screen.Tap(Cells<UICommentItem>().First(cell => cell.Id == comment).Object.FindDeep("Replies")!);
            screen.Run(0.5f);
            Write<UISubviewDetailComment>(text);
        }
    }

    /// <summary>Or the badge would lead to nothing.</summary>
    [Fact]
    public void NothingIsNewBelowWhatIsDeleted()
    {
        UISubviewComment.Show(Story, 1);
        screen.Run(1);
        Write<UISubviewComment>("Who lit it?");
        var mine = Cells<UICommentItem>().First().Id;
        TestServer.Ask(new SimplePlayerModel { UserId = 9 }, new RqCommentOnCommentModel { CommentId = mine, Comment = "The sea." });
        screen.Tap<UISubviewComment>("Back");
        screen.Run(1);
        WindowManager.Instance!.LoadPage<UISubviewMyComment>()!.Open();
        screen.Run(1);
        screen.Tap(Cells<UICommentUser>().Single().Object.FindDeep("Delete")!);
        screen.Run(0.5f);
        screen.Tap<UIPopCommonWarning>("DoubleOk");
        screen.Run(1);
        Assert.Equal(0, PlayerCommentsManager.Instance.GetMyCommentNotDisplayCount());
    }

    [Fact]
    public void AThousandCommentsComeByPagesWhileOthersWrite()
    {
        var profile = new ProfileModule { Nickname = "<size=90>Mirabel", Avatar = "3", AvatarFrame = "4" };
        var other = new SimplePlayerModel { UserId = 8, ProfileModule = MessagePack.MessagePackSerializer.Serialize(profile) };
        string[] texts =
        [
            "قرأت الفصل الثاني في الظلام.", "👨‍👩‍👧‍👦 We all read it 🦊", "<link=x>tap</link> <color=red>me</color> https://example.org", "Oh SHITshit, what an end!", new string('w', 512),
            "a" + new string('\n', 400) + "b", "Z" + new string('\u0301', 500) + " after",
        ];
        const int Before = 1000;
        var written = new List<string>();
        for (var i = 0; i < Before; i++)
            Say();
        UISubviewComment.Show(Busy, 1);
        screen.Run(1);
        screen.Save("comments_many");
        screen.Tap(Scenes.FindFirst<CommentTabs>()!.Object.FindDeep("Second")!);
        screen.Run(1);
        var list = Scenes.FindFirst<UICommentScrollView>()!;
        Assert.Equal(1, list.VerticalPosition, 3);
        for (var page = 0; page < 60 && Cells<UICommentItem>().Count() < Before; page++)
        {
            Say();
            Pull(0);
        }
        var shown = Cells<UICommentItem>().Select(static cell => cell.Id).ToList();
        Assert.Equal(written.Take(Before).Order(), shown.Order());
        // Nobody writes beyond their own few lines.
        Assert.All(Cells<UICommentItem>(), static cell => Assert.InRange(cell.Object.Box.Height, 200, 1200));
        screen.Save("comments_end");
        var clock = System.Diagnostics.Stopwatch.StartNew();
        for (var i = 0; i < 30; i++)
        {
            list.Content!.AnchoredPosition -= new System.Numerics.Vector2(0, 150);
            screen.World.Host.Step();
        }
        Assert.True(clock.Elapsed.TotalSeconds / 30 < 0.1, $"{clock.Elapsed.TotalMilliseconds / 30} ms a frame");

        // A fresh list goes on where its own first page ends, whatever is remembered of the one before.
        for (var i = 0; i < 30; i++)
            Say();
        Pull(1);
        Pull(0);
        shown = [.. Cells<UICommentItem>().Select(static cell => cell.Id)];
        Assert.Equal(written.TakeLast(shown.Count).Order(), shown.Order());

        void Pull(float end)
        {
            list.VerticalPosition = end;
            screen.World.Host.Step();
            list.OnEndDrag(new PointerEvent());
            screen.Run(0.3f);
        }

        void Say()
        {
            var comment = new RqCommentOnTopicModel { Topic = Busy, Comment = texts[written.Count % texts.Length], DoneReading = written.Count % 3 == 0 };
            written.Add(((RpCommentOnTopicModel)TestServer.Ask(other, comment)!).Comment!.ID!);
        }
    }

    [Fact]
    public void MaskedWordsAreCoveredAndAPatternWithoutEndCostsOnlyItself()
    {
        DataEntityManager.Instance.MaskWords.AddRange(["(a+)+!", "(", "darn"]);
        var clock = System.Diagnostics.Stopwatch.StartNew();
        Assert.Equal($"Oh ****, {new string('a', 60)}?", PlayerCommentsManager.Instance.DealMaskWord($"Oh DARNdarn, {new string('a', 60)}?"));
        Assert.True(clock.Elapsed.TotalSeconds < 1);
    }

    private static IEnumerable<T> Cells<T>() where T : CommentCell => Scenes.FindAll<T>().Where(static cell => cell.Object.ActiveInHierarchy);

    private static CommentModel SaidBy(SimplePlayerModel player, string text) =>
        ((RpCommentOnTopicModel)TestServer.Ask(player, new RqCommentOnTopicModel { Topic = Story, Comment = text })!).Comment!;

    private static string TextOf(CommentCell cell) => cell.Object.FindDeep("Words")!.Get<Label>()!.Text;

    private void Write<T>(string text) where T : Component
    {
        var view = Scenes.FindFirst<T>()!.Object;
        view.FindDeep("Field")!.Get<TextInput>()!.Text = text;
        screen.Tap(view.FindDeep("Send")!);
        screen.Run(1);
    }
}
