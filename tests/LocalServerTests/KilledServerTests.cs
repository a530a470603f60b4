using System.Globalization;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.LocalServer.Tests;

/// <summary>The server as a program of its own, ended without warning while it answers.</summary>
public sealed class KilledServerTests
{
    [Fact]
    public async Task NothingIsPaidTwiceOrLostHoweverOftenItIsKilled()
    {
        // More rounds after a change of what is stored and when.
        var rounds = int.Parse(Environment.GetEnvironmentVariable("FABLET_KILLS") ?? "12", CultureInfo.InvariantCulture);
        await using var server = await TestServer.Start();
        var game = await server.LogIn();
        await game.Ask<RpUpdateDiamondModel>(new RqUpdateDiamondModel { Amount = 10_000 - 24 });
        await server.Host.DisposeAsync();
        var (cut, diamonds, coins) = (0, 10_000, 0);
        for (var round = 0; round < rounds; round++)
        {
            // A choice that costs 3, and a reward of 2 coins.
            RequestModel[] calls =
            [
                game.Envelope(new RqStoryDiamondCostModel { Amount = 3, StoryCode = "S001", ChapterIndex = round, Extra = "7#A" }),
                game.Envelope(new RqUpdateCoinModel { Amount = 2 }),
            ];
            using (var program = new ServerProgram(server))
            {
                var answers = calls.Select(call => game.SendTo(program.Address, call)).ToList();
                // From "hardly arrived" to "just answered".
                await Task.Delay(TimeSpan.FromMilliseconds(round % 24 * 0.5 + (round == 0 ? 0 : 0.2)));
                program.Kill();
                foreach (var answer in answers)
                    cut += await answer is null ? 1 : 0;
            }
            using (var program = new ServerProgram(server))
            {
                // The choice comes from a new run of the game, which no longer knows the first request; the reward is sent again.
                calls[0].RequestId = Guid.NewGuid().ToString();
                var choice = (RpStoryDiamondCostModel)(await game.SendTo(program.Address, calls[0]))!.Data!;
                var reward = (RpUpdateCoinModel)(await game.SendTo(program.Address, calls[1]))!.Data!;
                Assert.Equal((round, diamonds -= 3, coins += 2), (round, choice.AssetModule!.Diamond, reward.AssetModule!.Coin));
            }
        }
        Assert.True(cut > 0, "No call was cut off: the test sees nothing.");
    }
}
