using System.Net;
using Microsoft.Data.Sqlite;
using Server.Models;
using Server.Models.Data;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.LocalServer.Tests;

/// <summary>What becomes of players when their database is no longer what was written.</summary>
public sealed class DamageTests : IAsyncLifetime
{
    private const int PageSize = 4096;

    private TestServer server = null!;
    private TestGame game = null!;

    private string Original => Path.Combine(server.DataFolder, "game.db");

    private string Copy => Original + ".copy";

    public async ValueTask InitializeAsync()
    {
        var settings = TestServer.Settings();
        settings.Stories = [.. Enumerable.Range(0, 5).Select(static story => new StorySettings { Code = $"S{story}" })];
        server = await TestServer.Start(settings);
        game = await server.LogIn();
        for (var story = 0; story < 5; story++)
            await game.Ask<RpSyncPlayerModel>(new RqSyncPlayerModel { Player = new() { StoryModule = new byte[6_000] }, StoryDetails = new() { [$"S{story}"] = new byte[9_000] } });
        await game.Ask<RpAddItemsModel>(new RqAddItemsModel { DiamondAmount = 500, Extra = "Lantern#1" });
    }

    public ValueTask DisposeAsync() => server.DisposeAsync();

    /// <summary>Each page of the file in turn holds noise, or nothing, as after a power cut, or has a hole in the middle.</summary>
    [Fact]
    public async Task NoPageIsWorthAPurse()
    {
        await server.Host.DisposeAsync();
        Assert.False(File.Exists(Original + "-wal"));
        var (whole, copy) = (await File.ReadAllBytesAsync(Original), await File.ReadAllBytesAsync(Copy));
        var (damaged, repaired) = (whole.Length / PageSize * 3, 0);
        await Parallel.ForAsync(0, damaged, async (place, cancel) =>
        {
            var folder = Directory.CreateDirectory(Path.Combine(server.DataFolder, $"{place}")).FullName;
            var bytes = whole.ToArray();
            var page = bytes.AsSpan(place / 3 * PageSize, PageSize);
            if (place % 3 == 0)
                new Random(place).NextBytes(page);
            else
                (place % 3 == 1 ? page : page.Slice(PageSize / 4, 1024)).Clear();
            await File.WriteAllBytesAsync(Path.Combine(folder, "game.db"), bytes, cancel);
            await File.WriteAllBytesAsync(Path.Combine(folder, "game.db.copy"), copy, cancel);
            using var one = new GameServer(folder, TestServer.Settings(), new() { GameServer = new() { Url = "" } }, server.Clock, false, static _ => { }, isWhole => Interlocked.Add(ref repaired, isWhole ? 1 : 0));
            var login = one.Answer(new RequestModel { RequestId = "1", Data = new RqLoginModel { LoginId = "phone", LoginType = ELoginType.Device } }).Data as RpLoginModel;
            Assert.Equal((place, 1, 524), (place, login?.UserId, login?.PlayerData!.AssetModule.Diamond));
        });
        Assert.True(repaired > damaged / 2, $"Only {repaired} of {damaged} damages were seen.");
    }

    /// <summary>Cut, emptied, and gone.</summary>
    [Theory]
    [InlineData(100_000)]
    [InlineData(0)]
    [InlineData(null)]
    public async Task NorIsTheRestOfTheFile(int? length)
    {
        await server.Host.DisposeAsync();
        if (length is { } size)
            using (var file = File.OpenWrite(Original))
                file.SetLength(size);
        else
            File.Delete(Original);
        await server.Restart(static _ => { });
        Assert.Equal(524, (await game.LogIn()).PlayerData!.AssetModule.Diamond);
    }

    /// <summary>Somewhere in the stories, and where everything begins.</summary>
    [Theory]
    [InlineData(0.5, 524)]
    [InlineData(0, 24)]
    public async Task WithoutACopyWhatCanBeReadIsLeft(double place, int diamonds)
    {
        await server.Host.DisposeAsync();
        File.Delete(Copy);
        Overwrite(place);
        var log = new List<string>();
        await server.Restart(log.Add);
        Assert.Equal((1, diamonds), await game.LogIn() is var login ? (login.UserId, login.PlayerData!.AssetModule.Diamond) : default);
        await game.Ask<RpUserStoryDetailsModel>(new RqUserStoryDetailsModel { Codes = ["S0", "S4"] });
        Assert.Contains("is damaged", log[0]);
        Assert.Single(Directory.GetFiles(server.DataFolder, "game.db.damaged-??????????????"));
    }

    /// <summary>A purse is lost, but not the number by which the game knows its saves, nor the purse of whoever comes next.</summary>
    [Fact]
    public async Task WhoeverLostThePurseComesInUnderTheOldNumber()
    {
        var tablet = await server.LogIn("tablet");
        await server.Host.DisposeAsync();
        await using (var database = new SqliteConnection($"Data Source={Original};Pooling=False"))
        {
            database.Open();
            using var loss = database.CreateCommand();
            loss.CommandText = "DELETE FROM players";
            loss.ExecuteNonQuery();
        }
        await server.Restart();
        Assert.Equal((2, 24), await tablet.LogIn() is var login ? (login.UserId, login.PlayerData!.AssetModule.Diamond) : default);
        Assert.Equal((3, 1), ((await server.LogIn("third")).Player, (await game.LogIn()).UserId));
    }

    /// <summary>Nobody has to end the program first.</summary>
    [Fact]
    public async Task DamageWhileTheServerRunsCostsOneCall()
    {
        // More than it keeps in memory.
        for (var story = 0; story < 5; story++)
            await game.Ask<RpSyncPlayerModel>(new RqSyncPlayerModel { StoryDetails = new() { [$"S{story}"] = new byte[2_000_000] } });
        var log = new List<string>();
        await server.Restart(log.Add);
        await game.LogIn();
        Overwrite(0.3);
        var calls = new List<HttpStatusCode>();
        for (var call = 0; call < 3; call++)
            using (var answer = await server.Client.SendAsync(TestGame.Post(server.Host.Address,
                TestGame.Pack(Database.Encode(game.Envelope(new RqUserStoryDetailsModel { Codes = ["S0", "S1", "S2", "S3", "S4"] }))))))
                calls.Add(answer.StatusCode);
        Assert.Equal([HttpStatusCode.InternalServerError, HttpStatusCode.OK, HttpStatusCode.OK], calls);
        Assert.Equal(524, (await game.LogIn()).PlayerData!.AssetModule.Diamond);
    }

    /// <param name="place">From 0, the beginning, to 1.</param>
    private void Overwrite(double place)
    {
        using var file = new FileStream(Original, FileMode.Open, FileAccess.Write, FileShare.ReadWrite);
        file.Position = (long)(file.Length * place) / PageSize * PageSize;
        file.Write(Enumerable.Repeat((byte)0xff, 3 * PageSize).ToArray());
    }
}
