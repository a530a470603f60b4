using Server.Models.Data;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.LocalServer.Tests;

/// <summary>"300 today and 30 each day, in 30 days together 1,200."</summary>
public sealed class DiamondCardTests : IAsyncLifetime
{
    private const int Purse = 24, AtOnce = 300, Daily = 30, Promised = 1200;

    private TestServer server = null!;
    private TestGame game = null!;
    private int orders;

    public async ValueTask InitializeAsync()
    {
        server = await TestServer.Start();
        game = await server.LogIn();
    }

    public ValueTask DisposeAsync() => server.DisposeAsync();

    [Fact]
    public async Task ACardPaysWhatWasPromisedAlsoWhileNobodyPlays()
    {
        var order = await Buy();
        Assert.Equal(Purse + AtOnce, await Collect());
        await Wait(days: 3);
        await server.Restart();
        Assert.Equal(Purse + AtOnce + 3 * Daily, await Collect());
        Assert.Equal(Purse + AtOnce + 3 * Daily, await Collect());
        // The game didn't hear of the purchase and asks again.
        await game.Ask<RpAddItemsModel>(order);
        await Wait(days: 26);
        Assert.Equal(Purse + Promised - Daily, await Collect());
        await Wait(days: 400);
        Assert.Equal(Purse + Promised, await Collect());
    }

    /// <summary>Whoever comes each day and leaves the mails where they are finds one with all of it.</summary>
    [Fact]
    public async Task WhatIsLeftComesTogether()
    {
        await Buy();
        for (var day = 1; day <= 8; day++)
        {
            await Wait(1);
            await game.Ask<RpGetAllMailsModel>(new RqGetAllMailsModel());
        }
        Assert.Equal(Purse + AtOnce + 8 * Daily, await Collect());
        await Wait(1);
        Assert.Equal(Purse + AtOnce + 9 * Daily, await Collect());
    }

    /// <summary>While one runs, after its last day, and long afterwards: each pays for thirty days of its own.</summary>
    [Theory]
    [InlineData(10)]
    [InlineData(30)]
    [InlineData(50)]
    public async Task AnotherCardMakesTheTermLonger(int after)
    {
        await Buy();
        await Wait(after);
        await Buy();
        Assert.Equal(Purse + 2 * AtOnce + Math.Min(30, after) * Daily, await Collect());
        await Wait(1);
        Assert.Equal(Purse + 2 * AtOnce + (Math.Min(30, after) + 1) * Daily, await Collect());
        await Wait(60);
        Assert.Equal(Purse + 2 * Promised, await Collect());
    }

    /// <summary>Nothing is lost or paid twice, and nobody waits until the wrong day has come.</summary>
    [Theory]
    [InlineData(0, 10)]
    [InlineData(0, 4000)]
    [InlineData(0, -2000)]
    [InlineData(10, 0)]
    [InlineData(4000, 0)]
    [InlineData(-2000, 0)]
    public async Task AWrongClockIsForgottenWhenItIsRightAgain(int whenBought, int whenLookedAt)
    {
        var now = server.Clock.Now;
        server.Clock.Now = now.AddDays(whenBought);
        await Buy();
        server.Clock.Now = now.AddDays(whenLookedAt);
        var early = await Collect() - Purse - AtOnce;
        server.Clock.Now = now;
        await Collect();
        server.Clock.Now = now.AddDays(2);
        Assert.Equal(Purse + AtOnce + (whenBought < 0 ? Promised - AtOnce : Math.Max(early, 2 * Daily)), await Collect());
        server.Clock.Now = now.AddDays(31);
        Assert.Equal(Purse + Promised, await Collect());
    }

    /// <summary>Of a time when nobody paid: the game tells of it, and all its days are still owed.</summary>
    [Fact]
    public async Task AnEarlierCardIsPaidToo()
    {
        var end = new DateTimeOffset(server.Clock.Now.Date.AddDays(21), TimeSpan.Zero).ToUnixTimeSeconds();
        var payments = new PaymentModule { TotalDiamondCardTimes = 1, DiamondCardExpireTimeV2 = end };
        await game.Ask<RpSyncPlayerModel>(new RqSyncPlayerModel { Player = new() { PaymentModule = Database.Encode(payments) } });
        Assert.Equal(Purse + 10 * Daily, await Collect());
        await Wait(25);
        Assert.Equal(Purse + 30 * Daily, await Collect());
    }

    private async Task<RqAddItemsModel> Buy()
    {
        var order = new RqAddItemsModel { DiamondAmount = AtOnce, Extra = $"DiamondCard#{++orders}", IsDiamondCard = true };
        await game.Ask<RpAddItemsModel>(order);
        return order;
    }

    private Task Wait(int days)
    {
        server.Clock.Now += TimeSpan.FromDays(days);
        return game.LogIn();
    }

    /// <returns>The balance once the mailbox is empty.</returns>
    private async Task<int> Collect()
    {
        var mails = (await game.Ask<RpGetAllMailsModel>(new RqGetAllMailsModel())).Mails!.FindAll(static mail => mail.Source == EMailSource.DiamondCard);
        Assert.True(mails.Count <= 1);
        return (await game.Ask<RpCollectMailRewardsModel>(new RqCollectMailRewardsModel { MailIds = [.. mails.Select(static mail => mail.MailId!)] })).AssetModule!.Diamond;
    }
}
