using System.Net;
using Server.Models.Data;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.LocalServer.Tests;

public sealed class AccountTests : IAsyncLifetime
{
    private TestServer server = null!;

    public async ValueTask InitializeAsync() => server = await TestServer.Start();

    public ValueTask DisposeAsync() => server.DisposeAsync();

    [Fact]
    public async Task ANewPlayerGetsTheFirstPurseAndIsKnownAfterARestart()
    {
        var game = new TestGame(server, "phone");
        var first = await game.LogIn();
        Assert.Equal((1, 24, 5, true, true, false), (first.UserId, first.PlayerData!.AssetModule.Diamond, first.PlayerData.AssetModule.Ticket,
            first.IsFirstLogin, first.IsTodayFirstLogin, first.OverrideByServerData));
        await game.Ask<RpSyncPlayerModel>(new RqSyncPlayerModel { Player = new() { ProfileModule = [1, 2], AssetModule = new() { Diamond = 99999 } } });
        await server.Restart();

        // The session outlives the server, too.
        await game.Ask<RpUpdateDiamondModel>(new RqUpdateDiamondModel { Amount = -4, IsDelta = true });
        var second = await game.LogIn();
        Assert.Equal((1, 20, false, false), (second.UserId, second.PlayerData!.AssetModule.Diamond, second.IsFirstLogin, second.IsTodayFirstLogin));
        Assert.Equal([1, 2], second.PlayerData.ProfileModule);
        server.Clock.Now += TimeSpan.FromHours(7);
        Assert.True((await game.LogIn()).IsTodayFirstLogin);
        Assert.Equal(2, (await server.LogIn("tablet")).Player);
    }

    /// <summary>The disk was full or closed, and the player has mended that.</summary>
    [Fact]
    public async Task AServerThatCouldNotOpenTriesAgain()
    {
        await server.Host.DisposeAsync();
        Directory.Delete(server.DataFolder, recursive: true);
        Directory.CreateDirectory(Path.Combine(server.DataFolder, "running"));
        var inTheWay = Directory.CreateDirectory(Path.Combine(server.DataFolder, "game.db"));
        await server.Restart(static _ => { });
        using var answer = await server.Client.SendAsync(TestGame.Post(server.Host.Address, []));
        Assert.Equal((HttpStatusCode.InternalServerError, StorageTrouble.Closed), (answer.StatusCode, server.Host.Trouble));
        inTheWay.Delete();
        Assert.Equal((1, StorageTrouble.None), ((await server.LogIn()).Player, server.Host.Trouble));
    }

    [Fact]
    public async Task OneDeviceTakesOverWhatTheOtherReadUntilItHasIt()
    {
        var google = await server.SignIn(ELoginType.Google, "Ada");
        var phone = await server.LogIn();
        await phone.Ask<RpBindAccountModel>(Bind(google));
        await phone.Ask<RpSyncPlayerModel>(new RqSyncPlayerModel { Player = new() { StoryModule = [7] }, StoryDetails = new() { ["S001"] = Read(chapters: 1), ["S009"] = Read(chapters: 1) } });

        var tablet = new TestGame(server, "tablet");
        async Task<bool> TabletMustTakeTheServersCopy()
        {
            var answer = await tablet.Call(google);
            var login = Assert.IsType<RpLoginModel>(answer.Data);
            (tablet.Player, tablet.Token) = (login.UserId, answer.Token);
            Assert.Equal(("Ada", null), (login.PlayerData!.SocialModule.Google!.DisplayName, login.PlayerData.SocialModule.Google.IdToken));
            return login.OverrideByServerData;
        }
        async Task<(int, bool)> Story(TestGame game)
        {
            var reply = await game.Ask<RpUserStoryDetailsModel>(new RqUserStoryDetailsModel { Codes = ["S001", "S009"] });
            Assert.Equal((null, false), (reply.StoryDetails![1], reply.OverrideByServerData![1]));
            return (Database.Decode<DetailStoryData>(reply.StoryDetails[0]!).Chapters.Count, reply.OverrideByServerData[0]);
        }
        static byte[] Read(int chapters) => Database.Encode(new DetailStoryData { Chapters = Enumerable.Range(1, chapters).ToDictionary(static chapter => chapter, static _ => new ChapterData()) });

        // The reply to the first login may have been lost: only a call of the session shows that it came.
        Assert.True(await TabletMustTakeTheServersCopy());
        Assert.True(await TabletMustTakeTheServersCopy());
        Assert.Equal((1, true), await Story(tablet));
        await tablet.Refused(new RqRedeemModel { Code = "?" });
        Assert.Equal((1, false), await Story(tablet));
        // What the tablet has read since, but not uploaded, counts.
        Assert.False(await TabletMustTakeTheServersCopy());

        await tablet.Ask<RpSyncPlayerModel>(new RqSyncPlayerModel { StoryDetails = new() { ["S001"] = Read(chapters: 2) } });

        // One device at a time: the phone has to come back first, and hears what it missed.
        Assert.Equal(ECode.InvalidToken, await phone.Refused(new RqSyncPlayerModel { StoryDetails = new() { ["S001"] = Read(chapters: 3) } }));
        phone.Token = (await phone.Call(google)).Token;
        Assert.Equal((2, true), await Story(phone));
    }

    [Fact]
    public async Task IdentitiesBelongToOnePlayer()
    {
        var phone = await server.LogIn();
        var facebook = await server.SignIn(ELoginType.Facebook, "Ada");
        Assert.Equal(phone.Player, (await phone.Ask<RpBindAccountModel>(Bind(facebook))).UserId);
        await phone.Ask<RpBindAccountModel>(Bind(facebook));
        // Perhaps the game heard neither answer, and goes on as before.
        Assert.Equal(phone.Player, (await phone.LogIn()).UserId);
        Assert.Equal(ECode.BoundToAnotherAccount, await (await server.LogIn("tablet")).Refused(Bind(facebook)));
        Assert.Equal(ECode.AlreadyBoundFacebook, await phone.Refused(Bind(await server.SignIn(ELoginType.Facebook, "Grace"))));

        var token = (await phone.Ask<RpLoginModel>(facebook)).IDToken;
        // The device is free for another player.
        Assert.NotEqual(phone.Player, (await server.LogIn()).Player);
        Assert.Equal(phone.Player, (await phone.Ask<RpLoginWithIDTokenModel>(new RqLoginWithIDTokenModel { IDToken = token, LoginType = ELoginType.Facebook })).UserId);
        Assert.Equal(ECode.IDTokenInconsistent, await phone.Refused(new RqLoginWithIDTokenModel { IDToken = token, LoginType = ELoginType.Apple }));
        Assert.Equal(ECode.IDTokenInconsistent, await phone.Refused(new RqLoginWithIDTokenModel { IDToken = "guess", LoginType = ELoginType.Device }));
        Assert.Equal(ECode.IDTokenParseError, await phone.Refused(new RqLoginWithIDTokenModel { LoginType = ELoginType.Device }));
    }

    /// <summary>Ids are no secret: only the provider's token shows that somebody has signed in.</summary>
    [Theory]
    [InlineData(ELoginType.Facebook)]
    [InlineData(ELoginType.Google)]
    [InlineData(ELoginType.Apple)]
    public async Task OnlyTheProviderVouchesForAnAccount(ELoginType provider)
    {
        var phone = await server.LogIn();
        var (ada, grace) = (await server.SignIn(provider, "Ada"), await server.SignIn(provider, "Grace"));
        var id = Guid.NewGuid().ToString();
        var player = Assert.IsType<RpLoginModel>((await phone.Call(ada, id)).Data).UserId;
        Assert.Equal(player, (await phone.Ask<RpLoginModel>(await server.SignIn(provider, "ada"))).UserId);

        var other = provider == ELoginType.Google ? ELoginType.Facebook : ELoginType.Google;
        foreach (var proof in (ISocialData?[])[null, grace.SocialData, (await server.SignIn(other, "Ada")).SocialData, new GoogleData { IdToken = "a.b.c" }, new AppleData { IdentifyToken = "?" }])
        {
            Assert.Equal(ECode.InconsistentLoginId, await phone.Refused(new RqLoginModel { LoginId = ada.LoginId, LoginType = provider, SocialData = proof }));
            // Nor does the id of a call that was answered, which stands in the log.
            Assert.Equal(ECode.InconsistentLoginId, (await phone.Call(new RqLoginModel { LoginId = ada.LoginId, LoginType = provider, SocialData = proof }, id)).ReturnCode);
        }
        server.Clock.Now += TimeSpan.FromDays(61);
        Assert.Equal(ECode.InconsistentLoginId, await phone.Refused(ada));
        Assert.Equal(ECode.UnavailableSocial, await phone.Refused(new RqLoginModel { LoginId = "1", LoginType = ELoginType.Amazon }));
        Assert.Equal(ECode.InconsistentLoginId, await phone.Refused(new RqLoginModel { LoginType = ELoginType.Device }));
    }

    private static RqBindAccountModel Bind(RqLoginModel account) => new() { LoginId = account.LoginId, LoginType = account.LoginType, SocialData = account.SocialData };

    [Fact]
    public async Task OnlyWhoHasLoggedInMayCall()
    {
        var (phone, tablet) = (await server.LogIn(), await server.LogIn("tablet"));
        var spend = new RqUpdateDiamondModel { Amount = -1, IsDelta = true };
        var token = phone.Token;
        phone.Token = null;
        Assert.Equal(ECode.EmptyToken, await phone.Refused(spend));
        phone.Token = "guess";
        Assert.Equal(ECode.InvalidToken, await phone.Refused(spend));
        phone.Token = tablet.Token;
        Assert.Equal(ECode.InconsistentToken, await phone.Refused(spend));
        phone.Token = token;
        Assert.Equal(23, (await phone.Ask<RpUpdateDiamondModel>(spend)).AssetModule!.Diamond);
    }

    /// <summary>It stands in logs.</summary>
    [Fact]
    public async Task TheIdOfALoginOpensNoAccount()
    {
        var game = new TestGame(server, "phone");
        RequestModelBase[] logins =
        [
            new RqLoginModel { LoginId = "phone", LoginType = ELoginType.Device },
            new RqLoginWithIDTokenModel { IDToken = (await game.LogIn()).IDToken, LoginType = ELoginType.Device },
        ];
        RequestModelBase[] guesses = [new RqLoginModel { LoginId = "other", LoginType = ELoginType.Device }, new RqLoginWithIDTokenModel { IDToken = "x", LoginType = ELoginType.Device }];
        foreach (var (login, guess) in logins.Zip(guesses))
        {
            var id = Guid.NewGuid().ToString();
            var token = (await game.Call(login, id)).Token;
            Assert.NotNull(token);
            Assert.Null((await game.Call(guess, id)).Token);
            // The player's own game has missed the reply.
            Assert.Equal(token, (await game.Call(login, id)).Token);
        }
    }

    [Fact]
    public async Task TheCatalogueFollowsTheCalendar()
    {
        var game = new TestGame(server, "phone");
        async Task<RpServerBaseInfoModel> Read() => await game.Ask<RpServerBaseInfoModel>(new RqServerBaseInfoModel());
        var info = await Read();
        Assert.Equal(server.Clock.Now.ToUnixTimeMilliseconds(), info.Timestamp);
        Assert.Equal((server.Host.Address, server.Host.Urls.Res), (info.VersionInfo!.GameServer!.Url, info.VersionInfo.AssetUrls!.Main!.Res));
        var story = Assert.Single(info.Stories!);
        Assert.Equal((3, 2, 2, true, true), (story.TotalChapterCount, story.Chapters!.Length, story.Chapters[1].ID, story.Updating, story.Stacking));
        // Thursday has come.
        Assert.Equal(DayOfWeek.Thursday, Assert.Single(info.ChapterPreviews!).DayOfWeek);
        Assert.Equal((13, 1), (info.ReadingLicense!.Id, info.ReadingLicense.BonusPlan));

        await game.LogIn();
        await game.Ask<RpPVAnalyticsUploadModel>(new RqPVAnalyticsUploadModel { Code = "S001", Chapter = 1 });
        Assert.Equal(1, (await Read()).MonthTrendingTopCharts![0].PVValue);
        server.Clock.Now = DateTimeOffset.FromUnixTimeMilliseconds(info.ReadingLicense.EndTime + 1000);
        info = await Read();
        Assert.Equal((14, 2, server.Clock.Now.ToUnixTimeMilliseconds()), (info.ReadingLicense!.Id, info.ReadingLicense.BonusPlan, info.ReadingLicense.StartTime));
        Assert.Equal((0, 1), (info.MonthTrendingTopCharts![0].PVValue, info.AllTimePopularTopCharts![0].PVValue));
        Assert.Empty(info.ChapterPreviews!);
    }
}
