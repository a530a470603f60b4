using Quorvel.Config;
using Quorvel.UserData;
using Server.Models.Data;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.GameTests;

/// <summary>The server has done it, and the game never hears of that. What the player then tries again ends as the first try should have.</summary>
public sealed class LostAnswerTests : IDisposable
{
    /// <summary>All tests have one server, and nobody can be invited twice.</summary>
    private static int friends = 71;

    private readonly GameWorld world = new();
    private string? end;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static RequestManager Requests => RequestManager.Instance;

    public void Dispose() => world.Dispose();

    /// <param name="balances">Diamonds, coins and tickets in the end. Seven diamonds come between the two tries.</param>
    [Theory]
    [InlineData("a gift code", "20 diamonds", "27 90 1")]
    [InlineData("a mail", "5 tickets", "7 90 5")]
    [InlineData("a friend's code", "they invited me", "9 90 0")]
    [InlineData("friends who came", "paid for 1", "9 90 0")]
    [InlineData("what friends did", "paid for 1", "9 90 0")]
    [InlineData("a comment", "1 comment", "7 90 0")]
    [InlineData("a reply", "1 comment", "7 90 0")]
    [InlineData("a comment taken back", "gone", "7 90 0")]
    [InlineData("a mail thrown away", "1 gone", "7 90 0")]
    public void TheNextTryBringsWhatTheFirstDid(string what, string expected, string balances)
    {
        var (me, friend) = (new SimplePlayerModel { UserId = 71, AssetModule = new AssetModule { Coin = 90 } }, new SimplePlayerModel { UserId = ++friends });
        GameWorld.LogIn(me);
        var ask = Prepare(what, friend);
        using (TestServer.LoseReplies())
            Wait(() => ask(_ => end = "", () => end = "lost"));
        Assert.Equal("lost", end);
        Wait(() => Player.AddDiamond(7, true, _ => end = "", null, ItemSource.res_cheat));

        Wait(() => ask(reply => end = reply, () => end = "refused"));
        Assert.Equal((expected, balances), (end, $"{Player.Diamond} {Player.Coin} {Player.Ticket}"));
    }

    /// <summary>By then the player sees what is left, and that no longer reaches.</summary>
    [Theory]
    [InlineData("a ticket")]
    [InlineData("20 diamonds")]
    public void WhatWasPaidComesWithTheNextTryAlsoFromAnEmptyPurse(string price)
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = 72, AssetModule = new AssetModule { Diamond = 20, Ticket = 1 } });
        using (TestServer.LoseReplies())
            Wait(Pay);
        Assert.Equal("refused", end);
        world.WaitUntil(() => Balance() == 0);
        Wait(Pay);
        Assert.Equal(("paid", 0), (end, Balance()));
        Wait(Pay);
        Assert.Equal("refused", end);

        int Balance() => price == "a ticket" ? Player.Ticket : Player.Diamond;

        void Pay()
        {
            if (price == "a ticket")
                Player.CostTicket(1, true, _ => end = "paid", () => end = "refused", ItemUseSource.use_main_chapter);
            else
                Player.SpendDecentHat(20, true, _ => end = "paid", () => end = "refused", ItemUseSource.use_exchange);
        }
    }

    /// <summary>By then the player has as many coins and diamonds as when the answer was lost.</summary>
    [Fact]
    public void LaterCoinsAreExchangedAnew()
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = 73, AssetModule = new AssetModule { Diamond = 5, Coin = 30 } });
        using (TestServer.LoseReplies())
            Wait(Exchange);
        world.WaitUntil(static () => Player.Coin == 0);
        Wait(() => Player.SpendDecentHat(3, true, _ => end = "paid", null, ItemUseSource.use_exchange));
        Wait(() => Player.AddCoin(30, true, _ => end = "there", null));
        Wait(Exchange);
        Assert.Equal(("exchanged", 8, 0), (end, Player.Diamond, Player.Coin));

        void Exchange() => Player.ExchangeCoin(3, 10, (_, _) => end = "exchanged", () => end = "lost");
    }

    /// <summary>The server remembers its answers a little longer than that.</summary>
    [Fact]
    public void ThreeWeeksLaterItIsAnotherWish()
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = 68, AssetModule = new AssetModule { Diamond = 20 } });
        using (TestServer.LoseReplies())
            Wait(() => Player.SpendDecentHat(20, true, _ => end = "paid", () => end = "lost", ItemUseSource.use_exchange));
        foreach (var (days, open) in ((int, int)[])[(20, 1), (2, 0)])
        {
            world.Device.Elapsed += days * 86_400_000L;
            UserDataManager.Instance.ForgetOldChanges();
            Assert.Equal(open, UserDataManager.Instance.OpenChanges.Count);
        }
    }

    /// <summary>The game asks for them by itself, each time for all that have grown since it last heard.</summary>
    [Fact]
    public void TicketsGrowOnceWhateverTheLineDoes()
    {
        new TestTables().Add<EntityKeyValue>("Config/Core/KeyValue_Core", "Key|IntVal|FloatVal", "NormalTicketGrowMax|5|", "NormalTicketTime||1");
        DataEntityManager.Instance.Reload();
        GameWorld.LogIn(new SimplePlayerModel { UserId = 69, AssetModule = new AssetModule { LatestTicketRecoveryTime = new DateTimeOffset(2031, 5, 1, 12, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds() } });
        using (TestServer.LoseReplies())
            LetAnHourPass();
        Assert.Equal(0, Player.Ticket);
        LetAnHourPass();
        Assert.Equal(2, Player.Ticket);

        void LetAnHourPass()
        {
            world.Device.Elapsed += 3_600_000;
            world.Host.Run(12);
        }
    }

    [Fact]
    public void ADeletedAccountIsNotSaidToBeThereStill()
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = 70 });
        using (TestServer.LoseReplies())
            Wait(Delete);
        Assert.Equal($"{ECode.None}", end);
        Wait(Delete);
        Assert.Equal("gone", end);

        void Delete() => Requests.CleanupAccount("DELETE", _ => end = "gone", (code, _) => end = $"{code}");
    }

    private Action<Action<string>, Action> Prepare(string what, SimplePlayerModel friend)
    {
        Wait(() => Requests.GetInvitationDetail(reply =>
        {
            Player.SetInvitationModel(reply.Detail!);
            end = "";
        }, null));
        switch (what)
        {
            case "a gift code":
                return static (done, failed) => Player.RequestCodeRedeem("LANTERN", (diamonds, _, _, _) => done($"{diamonds} diamonds"), failed, failed, failed, _ => failed(), failed);
            case "a mail" or "a mail thrown away":
                Wait(() => Requests.GetAllMails(reply => end = reply.Mails![0].MailId, null));
                var mail = end!;
                return what == "a mail"
                    ? (done, failed) => Player.CollectMailRewards([mail], EMailSource.Default, (_, _, tickets, _) => done($"{tickets} tickets"), failed)
                    : (done, failed) => Requests.DeleteMails([mail], reply => done($"{reply.MailIds!.Count} gone"), failed);
            case "a friend's code":
                var theirs = ((RpInvitationDetailModel)TestServer.Ask(friend, new RqInvitationDetailModel())!).Detail!.Code!;
                return (done, failed) => Requests.ClaimInviteeBonus(theirs, 2, 0, 0,
                    reply => done(Take(reply.InvitationModule, reply.AssetModule).Inviter == friend.UserId ? "they invited me" : ""), _ => failed());
            case "friends who came" or "what friends did":
                TestServer.Ask(friend, new RqInviteeBonusModel { InvitationCode = Player.InvitationCode });
                return what == "friends who came"
                    ? (done, failed) => Requests.ClaimInviteeAmountBonus(1, 2, 0, 0,
                        reply => done($"paid for {Take(reply.InvitationModule, reply.AssetModule).AmountClaimPoints.Count}"), failed)
                    : (done, failed) => Requests.ClaimInviteeTaskBonus(1, 1, 2, 0, 0,
                        reply => done($"paid for {Take(reply.InvitationModule, reply.AssetModule).TaskClaimCounts[1]}"), failed);
            default:
                Wait(() => Requests.CommentOnTopic(null, "S002", "First!", false, false, reply => end = reply.Comment!.ID, null));
                var first = end!;
                if (what == "a comment taken back")
                    return (done, failed) => Requests.DeleteMyComment(null, first, _ => done("gone"), failed);
                return what == "a reply"
                    ? (done, failed) => Requests.CommentOnComment(null, first, "Second.", false, false,
                        _ => Requests.GetDetailComments(first, 0, false, reply => done($"{reply.Comments!.Count} comment"), failed), failed)
                    : (done, failed) => Requests.CommentOnTopic(null, "S002", "Me again", false, false,
                        _ => Requests.GetTopicNewComments("S002", 0, reply => done($"{reply.Comments!.Count(static comment => comment.Comment == "Me again")} comment"), failed), failed);
        }

        static InvitationModule Take(InvitationModule? invitations, AssetModule? assets)
        {
            Player.SetInviteeBonusData(invitations!, assets!);
            return invitations!;
        }
    }

    private void Wait(Action ask)
    {
        end = null;
        ask();
        world.WaitUntil(() => end is not null);
    }
}
