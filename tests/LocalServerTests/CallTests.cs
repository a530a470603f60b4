using System.Net;
using System.Reflection;
using System.Text;
using System.Text.Json;
using Server.Models;
using Server.Models.Data;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.LocalServer.Tests;

public sealed class CallTests : IAsyncLifetime
{
    private TestServer server = null!;
    private TestGame game = null!;

    public async ValueTask InitializeAsync()
    {
        server = await TestServer.Start(isDebug: true);
        game = await server.LogIn();
    }

    public ValueTask DisposeAsync() => server.DisposeAsync();

    /// <summary>Kinds that the game never sends are refused, whatever they ask for.</summary>
    private static readonly Type[] Unsent =
    [
        typeof(RqRefreshConfigModel), typeof(RqUpdateItemsModel), typeof(RqFeedbackHistoryModel), typeof(RqNewCommentsModel),
        typeof(RqChoicePassCostModel), typeof(RqExchangeChoicePassModel), typeof(RqPEPModel), typeof(RqPEVModel),
    ];

    [Fact]
    public async Task EveryKindIsAnsweredWithItsOwn()
    {
        var friend = await server.LogIn("friend");
        var code = (await friend.Ask<RpInvitationDetailModel>(new RqInvitationDetailModel())).Detail!.Code;
        var ownCode = (await game.Ask<RpInvitationDetailModel>(new RqInvitationDetailModel())).Detail!.Code;
        await friend.Ask<RpInviteeBonusModel>(new RqInviteeBonusModel { InvitationCode = ownCode });
        var comment = (await game.Ask<RpCommentOnTopicModel>(new RqCommentOnTopicModel { Topic = "S001", Comment = "!" })).Comment!.ID;
        var season = (await game.Ask<RpServerBaseInfoModel>(new RqServerBaseInfoModel())).ReadingLicense!.Id;
        var ticket = (await game.Ask<RpPrepareUploadModel>(new RqPrepareUploadModel())).Token;
        var day = new Dictionary<int, RewardsTuple> { [1] = new(1, 1, 1) };
        var account = await server.SignIn(ELoginType.Google, "Ada");
        List<RequestModelBase> calls =
        [
            new RqServerBaseInfoModel(), new RqSyncPlayerModel(), new RqUserStoryDetailsModel(), new RqPVAnalyticsUploadModel { Code = "S001" },
            new RqBindAccountModel { LoginId = account.LoginId, LoginType = account.LoginType, SocialData = account.SocialData }, new RqLoginWithIDTokenModel { IDToken = (await game.LogIn()).IDToken, LoginType = ELoginType.Google },
            new RqUpdateTicketModel { Amount = 1 }, new RqUpdateDiamondModel { Amount = 100 }, new RqUpdateCoinModel { Amount = 100 },
            new RqCoinExchangeModel { DiamondToGet = 1, ExchangeRate = 50 }, new RqAddItemsModel { CoinAmount = 1 }, new RqStoryDiamondCostModel { Amount = 1 },
            await Purchase("gems", "t1", "o1"), new RqPurchaseSubscriptionModel { ProductId = "vip", Receipt = await Receipt("vip", "t2") },
            new Rq1st7DaysRewardsModel { StartDay = 1, EndDay = 1, Rewards = day }, new RqSpecial7DaysRewardsModel { StartDay = 1, EndDay = 1, Rewards = day },
            new RqReturn7DaysRewardsModel { StartDay = 1, EndDay = 1, Rewards = day },
            new RqReadingLicenseReward { Id = season, CurrentLevel = 1, MaxLevel = 30, FreeRewards = day }, new RqReadingLicenseUpgrade { Id = season, CurrentLevel = 1, TargetLevel = 2, MaxLevel = 30 },
            new RqPurchasePlayerImageComponents { Face = ("f1", 3) }, new RqRedeemModel { Code = "lantern" },
            new RqGetAllMailsModel(), new RqReadMailsModel { MailIds = ["1"] }, new RqCollectMailRewardsModel { MailIds = ["1"] }, new RqDeleteMailsModel { MailIds = ["1"] },
            new RqTopicCommentSummariesModel { Topics = ["S001"] }, new RqTopicCommentSummaryModel { Topic = "S001" },
            new RqTopicHotCommentsModel { Topic = "S001", LikeAmount = -1 }, new RqTopicNewCommentsModel { Topic = "S001" }, new RqCommentsModel { CommentId = comment },
            new RqMyCommentsModel(), new RqTopicReactionModel { Topic = "S001" }, new RqTopicsWithReactionModel(), new RqCommentReactionModel { CommentId = comment },
            new RqCommentOnTopicModel { Topic = "S001", Comment = "?" }, new RqCommentOnCommentModel { CommentId = comment, Comment = "!" }, new RqDeleteMyCommentModel { CommentId = comment },
            new RqInvitationDetailModel(), new RqInviteeBonusModel { InvitationCode = code }, new RqInviteeAmountBonusModel { InvitationCode = ownCode, InviteeAmount = 1 },
            new RqInviteeTaskBonusModel { InvitationCode = ownCode, TaskId = 1, ToClaimCount = 1 },
            new RqPrepareUploadModel(), new RqUploadFeedbackImageModel { Token = ticket, ImageBase64 = "AAAA" }, new RqSendFeedbackModel { Content = "V33\nThe lamp hums." },
            new RqUserEmailSendCodeModel { Email = "a@example.org", BodyFormat = "{0}" }, new RqInstructionModel(), new RqDeleteInstructionModel(),
            account,
        ];
        var replies = Keys(typeof(ResponseModelBase)).ToDictionary(static pair => pair.Key, static pair => pair.Record);
        foreach (var call in calls)
        {
            Assert.StartsWith("/", CallPaths.Of(call));
            var answer = await game.Call(call);
            Assert.Equal((call.GetType(), ECode.OK), (call.GetType(), answer.ReturnCode));
            Assert.IsType(replies[Keys(typeof(RequestModelBase)).Single(pair => pair.Record == call.GetType()).Key], answer.Data);
            game.Token = answer.Token ?? game.Token;
        }
        foreach (var kind in Unsent)
            Assert.Equal(ECode.NullRequestData, await game.Refused((RequestModelBase)Activator.CreateInstance(kind)!));

        // These two end the session, and the address needs its code: the other tests have them.
        Type[] left = [typeof(RqCleanupAccountModel), typeof(RqDeleteAccountModel), typeof(RqUserEmailBindModel)];
        Assert.Empty(Keys(typeof(RequestModelBase)).Select(static pair => pair.Record).Except(calls.Select(static call => call.GetType())).Except(Unsent).Except(left));
    }

    [Fact]
    public async Task WhatCannotBeIsRefusedAndChangesNothing()
    {
        var comment = (await (await server.LogIn("friend")).Ask<RpCommentOnTopicModel>(new RqCommentOnTopicModel { Topic = "S001", Comment = "!" })).Comment!.ID;
        var season = (await game.Ask<RpServerBaseInfoModel>(new RqServerBaseInfoModel())).ReadingLicense!.Id;
        var code = (await game.Ask<RpInvitationDetailModel>(new RqInvitationDetailModel())).Detail!.Code;
        var day = new Dictionary<int, RewardsTuple> { [3] = new(1, 0, 0) };
        var debt = new Dictionary<int, RewardsTuple> { [1] = new(-1, 0, 0) };
        (ECode, RequestModelBase)[] cases =
        [
            (ECode.NotEnoughTickets, new RqUpdateTicketModel { Amount = -6 }),
            (ECode.NotEnoughDiamonds, new RqUpdateDiamondModel { Amount = -25 }),
            (ECode.NotEnoughCoins, new RqUpdateCoinModel { Amount = -1 }),
            (ECode.ItemAmountBeyondThreshold, new RqUpdateDiamondModel { Amount = int.MaxValue }),
            (ECode.NotEnoughDiamonds, new RqStoryDiamondCostModel { Amount = 25, StoryCode = "S001", Extra = "1#A" }),
            (ECode.NotEnoughDiamonds, new RqStoryDiamondCostModel { Amount = uint.MaxValue, StoryCode = "S001", Extra = "1#A" }),
            (ECode.InvalidCoinExchange, new RqCoinExchangeModel { DiamondToGet = 0, ExchangeRate = 50 }),
            (ECode.NotEnoughCoins, new RqCoinExchangeModel { DiamondToGet = 1000, ExchangeRate = int.MaxValue }),
            (ECode.ItemAmountBeyondThreshold, new RqAddItemsModel { DiamondAmount = -1, CoinAmount = 5 }),
            (ECode.PurchaseVerifyError, new RqPurchaseVerifyModel { ProductId = "gems", OrderID = "o1", Receipt = """{"json":"{}","signature":"x"}""" }),
            (ECode.PurchaseVerifyError, new RqPurchaseVerifyModel { ProductId = "more gems", OrderID = "o1", Receipt = await Receipt("gems", "t1") }),
            (ECode.RangeError1st7DaysRewards, new Rq1st7DaysRewardsModel { StartDay = 1, EndDay = 2, Rewards = day }),
            (ECode.WrongRewards1st7Days, new Rq1st7DaysRewardsModel { StartDay = 1, EndDay = 2, Rewards = debt }),
            (ECode.RangeErrorSpecial7DaysRewards, new RqSpecial7DaysRewardsModel { StartDay = 1, EndDay = 8 }),
            (ECode.RangeErrorReturn7DaysRewards, new RqReturn7DaysRewardsModel { StartDay = 0, EndDay = 1 }),
            (ECode.OutOfLicenseDuration, new RqReadingLicenseReward { Id = season + 1 }),
            (ECode.ClaimingRewardBeyondLevel, new RqReadingLicenseReward { Id = season, CurrentLevel = 2, MaxLevel = 30, FreeRewards = day }),
            (ECode.NotAdvancedReadingLicense, new RqReadingLicenseReward { Id = season, CurrentLevel = 9, MaxLevel = 30, AdvancedRewards = day }),
            (ECode.WrongLicenseLevel, new RqReadingLicenseUpgrade { Id = season, CurrentLevel = 2, TargetLevel = 2, MaxLevel = 30 }),
            (ECode.WrongLicenseLevel, new RqReadingLicenseUpgrade { Id = season, CurrentLevel = 2, TargetLevel = int.MaxValue, MaxLevel = int.MaxValue }),
            (ECode.NotEnoughDiamonds, new RqReadingLicenseUpgrade { Id = season, CurrentLevel = 2, TargetLevel = 5, MaxLevel = 30, DiamondCostUnit = 9 }),
            (ECode.PlayerImageArgumentError, new RqPurchasePlayerImageComponents { Face = ("f1", -3) }),
            (ECode.RedemptionCodeInvalid, new RqRedeemModel { Code = "GUESS" }),
            (ECode.RedemptionCodeInvalid, new RqRedeemModel { Code = "FORTWO" }),
            (ECode.RedemptionCodeExpired, new RqRedeemModel { Code = "OLD" }),
            (ECode.CommentError, new RqCommentOnTopicModel { Topic = "S999", Comment = "!" }),
            (ECode.CommentError, new RqCommentOnCommentModel { CommentId = "99", Comment = "!" }),
            (ECode.CommentTooLong, new RqCommentOnTopicModel { Topic = "S001", Comment = new string('a', 513) }),
            (ECode.DeleteMyCommentFailed, new RqDeleteMyCommentModel { CommentId = "99" }),
            (ECode.DeleteCommentNotPermitted, new RqDeleteMyCommentModel { CommentId = comment }),
            (ECode.InvitationCodeInvalid, new RqInviteeBonusModel { InvitationCode = "0000000000" }),
            (ECode.SelfInvitationError, new RqInviteeBonusModel { InvitationCode = code }),
            (ECode.InvitationBonusAmountInvalid, new RqInviteeBonusModel { InvitationCode = code, CoinAmount = -1 }),
            (ECode.NoEnoughInvitees, new RqInviteeAmountBonusModel { InvitationCode = code, InviteeAmount = 1 }),
            (ECode.InviterBonusClaimed, new RqInviteeTaskBonusModel { InvitationCode = code, TaskId = 1, ToClaimCount = 2 }),
            (ECode.InviterBonusInvalidParameter, new RqInviteeTaskBonusModel { TaskId = 1, ToClaimCount = 1 }),
            (ECode.NullRequestData, new RqUploadFeedbackImageModel { Token = "guess", ImageBase64 = "AAAA" }),
            (ECode.FeedbackContentTooShort, new RqSendFeedbackModel { Content = "V33\n " }),
            (ECode.InvalidFeedbackEmail, new RqSendFeedbackModel { Content = "V33\nHello", EmailAddress = "me" }),
            (ECode.InvalidUserEmail, new RqUserEmailSendCodeModel { Email = "a@b" }),
            (ECode.WrongPlayer, new RqUserEmailBindModel { Email = "a@example.org", Code = "AAAAAA" }),
            (ECode.AccountDeletionConsentError, new RqCleanupAccountModel { ConsentText = "well" }),
        ];
        foreach (var (refusal, call) in cases)
            Assert.Equal((call.GetType(), refusal), (call.GetType(), await game.Refused(call)));
        var assets = (await game.LogIn()).PlayerData!.AssetModule;
        Assert.Equal((24, 5, 0), (assets.Diamond, assets.Ticket, assets.Coin));
    }

    [Fact]
    public async Task WhateverComesTwiceCountsOnce()
    {
        // The same call again: the same reply, also while the first one is being answered.
        var spend = game.Envelope(new RqUpdateDiamondModel { Amount = -1 });
        var answers = await Task.WhenAll(Enumerable.Range(0, 8).Select(_ => game.Send(spend)));
        Assert.All(answers, static answer => Assert.Equal(23, ((RpUpdateDiamondModel)answer.Data!).AssetModule!.Diamond));
        Assert.Equal(ECode.NullRequestModel, (await game.Call(new RqUpdateCoinModel { Amount = 1 }, spend.RequestId)).ReturnCode);
        // Who has read the id in a log learns nothing by it.
        spend.CommonData = new() { Token = (await server.LogIn("other")).Token };
        Assert.Equal(ECode.InconsistentToken, (await game.Send(spend)).ReturnCode);
        // Nor does it count when the game hears of nothing for three weeks.
        server.Clock.Now += TimeSpan.FromDays(21);
        await server.Restart();
        spend.CommonData = new() { Token = game.Token };
        Assert.Equal(23, Assert.IsType<RpUpdateDiamondModel>((await game.Send(spend)).Data).AssetModule!.Diamond);

        // Another call for what may be had or paid once.
        var day = new Dictionary<int, RewardsTuple> { [1] = new(2, 0, 0) };
        (RequestModelBase Call, int Diamonds)[] cases =
        [
            (new RqStoryDiamondCostModel { Amount = 5, StoryCode = "S001", ChapterIndex = 1, Extra = "12#A" }, 18),
            (new RqStoryDiamondCostModel { Amount = 5, StoryCode = "S001", ChapterIndex = 1, Extra = "12#B" }, 13),
            (new RqAddItemsModel { DiamondAmount = 10, Extra = "gems#o1" }, 23),
            (new Rq1st7DaysRewardsModel { StartDay = 1, EndDay = 1, Rewards = day }, 25),
            (new RqPurchasePlayerImageComponents { ModelId = "m", Hair = ("h1", 5) }, 20),
        ];
        foreach (var (call, diamonds) in cases)
            for (var time = 0; time < 2; time++)
            {
                var reply = (await game.Call(call)).Data!;
                Assert.Equal((call.GetType(), diamonds), (call.GetType(), ((AssetModule)reply.GetType().GetField("AssetModule")!.GetValue(reply)!).Diamond));
            }
        // Several taps at the same moment are several calls.
        var gifts = await Task.WhenAll(Enumerable.Range(0, 8).Select(_ => game.Call(new RqRedeemModel { Code = "LANTERN" })));
        Assert.Equal(20, gifts.Sum(static gift => (gift.Data as RpRedeemModel)?.DeltaDiamonds));
        Assert.Equal(7, gifts.Count(static gift => gift.ReturnCode == ECode.RedemptionCodeRedeemed));
        foreach (var device in new[] { "a", "b" })
            await (await server.LogIn(device)).Ask<RpRedeemModel>(new RqRedeemModel { Code = "TWICE" });
        Assert.Equal(ECode.RedemptionCodeLimited, await game.Refused(new RqRedeemModel { Code = "TWICE" }));
    }

    [Fact]
    public async Task TicketsRecoverFromTheMomentInWhichTheyAreFewer()
    {
        async Task<AssetModule> Change(int amount, long recovered = 0) =>
            (await game.Ask<RpUpdateTicketModel>(new RqUpdateTicketModel { Amount = amount, TicketRecoveryMax = 5, TempLatestTicketRecoveryTime = recovered })).AssetModule!;

        server.Clock.Now += TimeSpan.FromDays(3);
        var start = server.Clock.Now.ToUnixTimeSeconds();
        Assert.Equal(start, (await Change(-1)).LatestTicketRecoveryTime);
        server.Clock.Now += TimeSpan.FromHours(2);
        Assert.Equal(start, (await Change(-1)).LatestTicketRecoveryTime);
        // A game that ended before it heard of the new ticket asks for the same one again.
        for (var time = 0; time < 2; time++)
            Assert.Equal((4, start + 7200), await Change(1, start + 7200) is var assets ? (assets.Ticket, assets.LatestTicketRecoveryTime) : default);
        // The clock was years ahead.
        server.Clock.Now -= TimeSpan.FromDays(2000);
        Assert.Equal(server.Clock.Now.ToUnixTimeSeconds(), (await game.LogIn()).PlayerData!.AssetModule.LatestTicketRecoveryTime);
    }

    [Fact]
    public async Task APurchaseBelongsToOnePlayerAndOneOrder()
    {
        var friend = await server.LogIn("friend");
        var purchase = await Purchase("gems", "t1", "o1");
        (await server.Host.Game).IsStoreAway = true;
        Assert.Equal(ECode.ThirdPartyServerUnavailable, await game.Refused(purchase));
        (await server.Host.Game).IsStoreAway = false;
        for (var time = 0; time < 2; time++)
            Assert.Equal("Sandbox", (await game.Ask<RpPurchaseVerifyModel>(purchase)).Environment);
        Assert.Equal(ECode.HistoryReceipt, await friend.Refused(purchase));
        // The game lost its journal before the goods were added, and then after.
        await game.Ask<RpPurchaseVerifyModel>(await Purchase("gems", "t1", "o2"));
        await game.Ask<RpAddItemsModel>(new RqAddItemsModel { DiamondAmount = 10, Extra = "gems#o2" });
        Assert.Equal(ECode.HistoryReceipt, await game.Refused(await Purchase("gems", "t1", "o3")));

        var card = new RqPurchaseSubscriptionModel { ProductId = "vip", Receipt = "#2#" + await Receipt("vip", "t2") };
        var first = await game.Ask<RpPurchaseSubscriptionModel>(card);
        Assert.Equal(TimeSpan.FromDays(30).TotalMilliseconds, first.ExpiryTimeMillis - first.StartTimeMillis);
        server.Clock.Now += TimeSpan.FromDays(2);
        Assert.Equal(first.ExpiryTimeMillis, (await game.Ask<RpPurchaseSubscriptionModel>(card)).ExpiryTimeMillis);
    }

    [Fact]
    public async Task AMailIsReadPaysOnceAndGoes()
    {
        async Task<MailModel?> Mail() => (await game.Ask<RpGetAllMailsModel>(new RqGetAllMailsModel())).Mails!.SingleOrDefault();
        var mail = (await Mail())!;
        Assert.Equal((MailState.Unread, 2, "Welcome"), (mail.State, mail.Ticket, mail.LanguageContentDict["En"].Title));
        List<string> ids = [mail.MailId!, "99", "x"];
        Assert.Equal([ids[0]], (await game.Ask<RpReadMailsModel>(new RqReadMailsModel { MailIds = ids })).MailIds);
        Assert.Equal(MailState.Read, (await Mail())!.State);
        var collected = await game.Ask<RpCollectMailRewardsModel>(new RqCollectMailRewardsModel { MailIds = ids });
        Assert.Equal((2, 7), (collected.DeltaTicket, collected.AssetModule!.Ticket));
        Assert.Equal(0, (await game.Ask<RpCollectMailRewardsModel>(new RqCollectMailRewardsModel { MailIds = ids })).DeltaTicket);
        Assert.Empty((await (await server.LogIn("friend")).Ask<RpDeleteMailsModel>(new RqDeleteMailsModel { MailIds = ids })).MailIds!);
        Assert.Equal([ids[0]], (await game.Ask<RpDeleteMailsModel>(new RqDeleteMailsModel { MailIds = ids })).MailIds);
        Assert.Null(await Mail());
    }

    [Fact]
    public async Task FriendsBringTheirInviterWhatTheyDid()
    {
        var friend = await server.LogIn("friend");
        var code = (await game.Ask<RpInvitationDetailModel>(new RqInvitationDetailModel())).Detail!.Code!;
        // The game adds the letters up before it asks.
        const string digits = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
        Assert.Equal((10, digits[code[1..9].Sum(digits.IndexOf) % 36]), (code.Length, code[9]));
        var enter = new RqInviteeBonusModel { InvitationCode = code.ToLowerInvariant(), DiamondAmount = 20, UserName = "Ada" };
        var bonus = await friend.Ask<RpInviteeBonusModel>(enter);
        Assert.Equal((44, game.Player), (bonus.AssetModule!.Diamond, bonus.InvitationModule!.Inviter));
        Assert.Equal(ECode.InviteeBonusClaimed, await friend.Refused(enter));
        await friend.Ask<RpSyncPlayerModel>(new RqSyncPlayerModel { Player = new() { PaymentModule = Database.Encode(new PaymentModule { TotalPayAmount = 499 }) } });
        var invitee = Assert.Single((await game.Ask<RpInvitationDetailModel>(new RqInvitationDetailModel())).Detail!.Invitees);
        Assert.Equal(("Ada", 499), (invitee.UserName, invitee.PaymentAmount));

        // Any game can say that it has paid. The store must have sold something, too, and as much as the task asks for.
        var hasBought = new RqInviteeTaskBonusModel { InvitationCode = code, TaskId = 2, ToClaimCount = 1 };
        Assert.Equal(ECode.NoEnoughInvitees, await game.Refused(hasBought));
        await friend.Ask<RpPurchaseVerifyModel>(await Purchase("gems", "t1", "o1"));
        Assert.Equal(1, (await game.Ask<RpInviteeTaskBonusModel>(hasBought)).InvitationModule!.TaskClaimCounts[2]);
        Assert.Equal(ECode.NoEnoughInvitees, await game.Refused(new RqInviteeTaskBonusModel { InvitationCode = code, TaskId = 3, ToClaimCount = 1 }));

        // What one of them sends is no trouble for the others.
        var prankster = await server.LogIn("prankster");
        await prankster.Ask<RpInviteeBonusModel>(new RqInviteeBonusModel { InvitationCode = code, UserName = new string('a', 1 << 10) });
        await prankster.Ask<RpSyncPlayerModel>(new RqSyncPlayerModel { Player = new() { PaymentModule = [0xc1] } });
        var other = (await game.Ask<RpInvitationDetailModel>(new RqInvitationDetailModel())).Detail!.Invitees[1];
        Assert.Equal((null, 0), (other.UserName, other.PaymentAmount));

        var claim = new RqInviteeAmountBonusModel { InvitationCode = code, InviteeAmount = 1, TicketAmount = 3 };
        Assert.Equal(8, (await game.Ask<RpInviteeAmountBonusModel>(claim)).AssetModule!.Ticket);
        Assert.Equal(ECode.InviterBonusClaimed, await game.Refused(claim));
        using var friends = await server.Client.SendAsync(TestGame.Post($"{server.Host.Address}/Invitation/AddInvitees?userId={game.Player}&count=4#", []));
        Assert.Equal(6, (await game.Ask<RpInvitationDetailModel>(new RqInvitationDetailModel())).Detail!.Invitees.Count);
    }

    [Fact]
    public async Task FeedbackArrivesWithItsPicturesAlsoWithoutALogin()
    {
        var stranger = new TestGame(server, "broken");
        var ticket = await stranger.Ask<RpPrepareUploadModel>(new RqPrepareUploadModel());
        Assert.StartsWith("-----BEGIN PUBLIC KEY-----", ticket.PublicKey);
        var first = await stranger.Ask<RpUploadFeedbackImageModel>(new RqUploadFeedbackImageModel { Token = ticket.Token, ImageBase64 = Convert.ToBase64String("picture"u8) });
        Assert.Equal(ECode.NullRequestData, await stranger.Refused(new RqUploadFeedbackImageModel { Token = ticket.Token, ImageBase64 = "AAAA" }));
        var largest = new string('A', (8 << 20) / 3 * 4) + "AAA=";
        await stranger.Ask<RpUploadFeedbackImageModel>(new RqUploadFeedbackImageModel { Token = first.Token, ImageBase64 = largest });
        Assert.Equal("picture", await server.Client.GetStringAsync(first.Url));
        await stranger.Ask<RpSendFeedbackModel>(new RqSendFeedbackModel { Content = "V33\nIt won’t let me in.", Attachments = [first.Url!] });

        // Strangers must not fill the disk.
        await using (var most = File.Create(Path.Combine(server.DataFolder, "feedback", "most")))
            most.SetLength(512 << 20);
        Assert.Equal(ECode.NullRequestData, await stranger.Refused(new RqUploadFeedbackImageModel
        {
            Token = (await stranger.Ask<RpPrepareUploadModel>(new RqPrepareUploadModel())).Token, ImageBase64 = Convert.ToBase64String("picture"u8),
        }));
    }

    [Fact]
    public async Task AnAddressIsBoundByTheCodeThatWasSentToIt()
    {
        await game.Ask<RpUserEmailSendCodeModel>(new RqUserEmailSendCodeModel { Email = "Ada@example.org", Subject = "Code", BodyFormat = "Your code: {0}." });
        Assert.Equal(ECode.SendEmailTooFrequently, await game.Refused(new RqUserEmailSendCodeModel { Email = "ada@example.org" }));
        var letter = File.ReadAllText(Assert.Single(Directory.GetFiles(Path.Combine(server.DataFolder, "outbox"))));
        var code = letter[(letter.IndexOf("code: ") + 6)..][..6];
        Assert.Equal(ECode.WrongEmail, await game.Refused(new RqUserEmailBindModel { Email = "bob@example.org", Code = code }));
        Assert.Equal(ECode.WrongEmailVerifyCode, await game.Refused(new RqUserEmailBindModel { Email = "Ada@example.org", Code = "000000" }));
        Assert.Equal("Ada@example.org", (await game.Ask<RpUserEmailBindModel>(new RqUserEmailBindModel { Email = "Ada@example.org", Code = code })).EmailData!.Email);
        Assert.Equal(ECode.AlreadyBoundEmail, await (await server.LogIn("friend")).Refused(new RqUserEmailSendCodeModel { Email = "ada@example.org" }));
    }

    [Fact]
    public async Task ACodeHoldsUntilItsLastDayIsOver()
    {
        server.Clock.Now = new(2026, 12, 1, 23, 0, 0, TimeSpan.Zero);
        Assert.Equal(20, (await game.Ask<RpRedeemModel>(new RqRedeemModel { Code = "OLD" })).DeltaDiamonds);
    }

    [Fact]
    public async Task ALevelPaidLongAgoShowsThePurseOfToday()
    {
        var season = (await game.Ask<RpServerBaseInfoModel>(new RqServerBaseInfoModel())).ReadingLicense!.Id;
        var level = game.Envelope(new RqReadingLicenseUpgrade { Id = season, CurrentLevel = 1, TargetLevel = 2, MaxLevel = 30 });
        var before = ((RpReadingLicenseUpgrade)(await game.Send(level)).Data!).AssetModule!.Coin;
        await game.Ask<RpUpdateCoinModel>(new RqUpdateCoinModel { Amount = 100 });
        Assert.Equal(before + 100, ((RpReadingLicenseUpgrade)(await game.Send(level)).Data!).AssetModule!.Coin);
    }

    /// <summary>Whatever tells who they were: name, words, address, letters and the files that came with them.</summary>
    [Fact]
    public async Task NothingOfADeletedPlayerStays()
    {
        const string Me = "Mirabelle";
        var friend = await server.LogIn("friend");
        await game.Ask<RpSyncPlayerModel>(new RqSyncPlayerModel { Player = new() { ProfileModule = Database.Encode(new ProfileModule { Nickname = Me }) }, StoryDetails = new() { ["S001"] = Encoding.UTF8.GetBytes(Me) } });
        var comment = (await game.Ask<RpCommentOnTopicModel>(new RqCommentOnTopicModel { Topic = "S001", Comment = $"{Me} was here." })).Comment!;
        var thanks = (await friend.Ask<RpCommentOnCommentModel>(new RqCommentOnCommentModel { CommentId = comment.ID, Comment = "Hello!" })).Comment!;
        await game.Ask<RpCommentOnCommentModel>(new RqCommentOnCommentModel { CommentId = thanks.ID, Comment = $"From {Me}." });
        var other = (await friend.Ask<RpCommentOnTopicModel>(new RqCommentOnTopicModel { Topic = "S001", Comment = "Mine." })).Comment!;
        await game.Ask<RpCommentReactionModel>(new RqCommentReactionModel { CommentId = other.ID, Reaction = ECommentReaction.Like });
        var code = (await friend.Ask<RpInvitationDetailModel>(new RqInvitationDetailModel())).Detail!.Code;
        await game.Ask<RpInviteeBonusModel>(new RqInviteeBonusModel { InvitationCode = code, UserName = Me });
        await game.Ask<RpUserEmailSendCodeModel>(new RqUserEmailSendCodeModel { Email = $"{Me}@example.org", Subject = "Code", BodyFormat = "code: {0}" });
        var ticket = await game.Ask<RpPrepareUploadModel>(new RqPrepareUploadModel());
        var picture = await game.Ask<RpUploadFeedbackImageModel>(new RqUploadFeedbackImageModel { Token = ticket.Token, ImageBase64 = Convert.ToBase64String(Encoding.UTF8.GetBytes(Me)) });
        await game.Ask<RpSendFeedbackModel>(new RqSendFeedbackModel { Content = $"V1\n{Me} needs help.", EmailAddress = $"{Me}@example.org", Attachments = [picture.Url!, "../../game.db", ".."] });

        Assert.NotEmpty(Traces());
        await game.Ask<RpCleanupAccountModel>(new RqCleanupAccountModel { ConsentText = "DELETE" });
        using (var database = Open())
            Assert.Equal(0, database.Find<int>("SELECT count(*) FROM answers WHERE kind = $1", nameof(RqLoginModel)));
        // What others were answered is remembered for a while, in case they missed it.
        server.Clock.Now += TimeSpan.FromDays(30);
        await server.Restart();
        Assert.Equal(0, (await friend.Ask<RpTopicNewCommentsModel>(new RqTopicNewCommentsModel { Topic = "S001" })).Comments!.Single().LikeAmount);
        Assert.Empty(Traces());

        // The server may be renewing the file's copy: then this one can't, and says so.
        Database Open() => Database.Open(Path.Combine(server.DataFolder, "game.db"), static _ => { });

        List<string> Traces()
        {
            using var database = Open();
            var tables = database.List(static row => row.GetString(0), "SELECT name FROM sqlite_master WHERE type = 'table'");
            return
            [
                .. tables.Where(table => database.List(static row => Enumerable.Range(0, row.FieldCount).Any(column => Text(row.GetValue(column)).Contains(Me)), $"SELECT * FROM {table}").Contains(true)),
                .. Directory.EnumerateFiles(server.DataFolder, "*", SearchOption.AllDirectories).Where(static file => !file.Contains("game.db") && !file.EndsWith("running") && File.ReadAllText(file).Contains(Me)),
            ];
        }

        static string Text(object value) => value is byte[] bytes ? Encoding.Latin1.GetString(bytes) : $"{value}";
    }

    [Fact]
    public async Task ADeletedAccountIsGoneAlsoForWhoMissedTheReply()
    {
        await game.Ask<RpCommentOnTopicModel>(new RqCommentOnTopicModel { Topic = "S001", Comment = "!" });
        var deletion = game.Envelope(new RqCleanupAccountModel { ConsentText = "delete" });
        for (var time = 0; time < 2; time++)
            Assert.Equal(ECode.OK, (await game.Send(deletion)).ReturnCode);
        Assert.Equal(ECode.InvalidToken, await game.Refused(new RqUpdateCoinModel()));
        var old = game.Player;
        Assert.True((await game.LogIn()).IsFirstLogin);
        Assert.NotEqual(old, game.Player);
        Assert.Empty((await game.Ask<RpTopicNewCommentsModel>(new RqTopicNewCommentsModel { Topic = "S001" })).Comments!);

        await using var strict = await TestServer.Start();
        Assert.Equal(ECode.NullRequestData, await (await strict.LogIn()).Refused(new RqDeleteAccountModel()));
    }

    [Fact]
    public async Task APageInABrowserAndDamagedCallsChangeNothing()
    {
        var body = TestGame.Pack(Database.Encode(game.Envelope(new RqUpdateDiamondModel { Amount = -1 })));
        async Task<HttpStatusCode> Send(byte[] bytes, Action<HttpRequestMessage> change)
        {
            using var request = TestGame.Post(server.Host.Address, bytes);
            change(request);
            using var reply = await server.Client.SendAsync(request);
            return reply.StatusCode;
        }
        // A form or a script without leave, a script that asks first, and a name that was bent to lead here.
        Assert.Equal(HttpStatusCode.Forbidden, await Send(body, static request => request.Headers.Remove("Custom-Content-Type")));
        Assert.Equal(HttpStatusCode.Forbidden, await Send(body, static request => request.Headers.Add("Origin", "http://example.org")));
        Assert.Equal(HttpStatusCode.Forbidden, await Send(body, static request => request.Headers.Host = "example.org"));
        Assert.Equal(HttpStatusCode.RequestEntityTooLarge, await Send(new byte[17 << 20], static request => request.Headers.ExpectContinue = true));
        byte[][] damagedCalls =
        [
            [], body[..^9], Encoding.UTF8.GetBytes("hello"), TestGame.Pack([0xc1]),
            TestGame.Pack([0xdb, 0xff, 0xff, 0xff, 0xff]), TestGame.Pack(new byte[64 << 20]),
        ];
        foreach (var damaged in damagedCalls)
            Assert.Equal(HttpStatusCode.OK, await Send(damaged, static _ => { }));
        Assert.Equal(24, (await game.LogIn()).PlayerData!.AssetModule.Diamond);
        Assert.Equal("127.0.0.1", new Uri(server.Host.Address).Host);
    }

    /// <summary>More words than any game sends would fill the disk, and longer lists would keep others waiting.</summary>
    [Fact]
    public async Task OnlySavedDocumentsAndPicturesMayBeLarge()
    {
        var much = new string('x', 1 << 20);
        var token = (await game.Ask<RpPrepareUploadModel>(new RqPrepareUploadModel())).Token;
        var stories = Enumerable.Range(0, 5000).Select(static story => $"S{story}").ToList();
        (bool IsTaken, RequestModel Call)[] cases =
        [
            (false, game.Envelope(new RqLoginModel { LoginId = much })),
            (false, game.Envelope(new RqSendFeedbackModel { Content = "V35\nHello", Attachments = [much] })),
            (false, game.Envelope(new RqUploadFeedbackImageModel { Token = token, ImageBase64 = "AAAA" }, much)),
            (false, game.Envelope(new RqUserStoryDetailsModel { Codes = [.. Enumerable.Repeat("S001", 20_000)] })),
            (true, game.Envelope(new RqSendFeedbackModel { Content = "V35\n" + new string('灯', 20_000) })),
            (true, game.Envelope(new RqUserStoryDetailsModel { Codes = stories })),
            (true, game.Envelope(new RqSyncPlayerModel
            {
                Player = new() { StoryModule = new byte[4 << 20] },
                StoryDetails = stories.ToDictionary(static story => story, static _ => new byte[1 << 10]),
            })),
        ];
        foreach (var (isTaken, call) in cases)
        {
            var reply = (await server.Host.Game).Answer(TestGame.Pack(Database.Encode(call)));
            Assert.Equal((call.Data, isTaken ? ECode.OK : ECode.NullRequestModel), (call.Data, Database.Decode<ResponseModel>(PackedCall.Unpack(reply)).ReturnCode));
        }
    }

    private async Task<RqPurchaseVerifyModel> Purchase(string product, string token, string order) =>
        new() { ProductId = product, PurchaseToken = token, OrderID = order, Receipt = await Receipt(product, token) };

    private async Task<string> Receipt(string product, string token)
    {
        var json = JsonSerializer.Serialize(new { productId = product, purchaseToken = token });
        return JsonSerializer.Serialize(new { json, signature = await server.Host.SignPurchase(json), skuDetails = "" });
    }

    private static IEnumerable<WireUnionAttribute> Keys(Type union) => union.GetCustomAttributes<WireUnionAttribute>();
}
