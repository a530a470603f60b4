using Fablet.Engine;
using Quorvel.Assets;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class CardsTests : IDisposable
{
    private readonly GameWorld world = new();
    private readonly TestTables tables = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void EachLanguageHasItsPicturesAndNoOthers()
    {
        Assert.False(CardsConfig.Instance.IsPosterAvailable("S1", out _));
        tables.Add("Cards/CardsConfig", new CardsConfig
        {
            Cards = [new() { Code = "S1", NormalStatus = new() { Status = CardsConfig.EStatus.Available }, LocalizedNormalStatuses = [new() { LangId = ELanguageCode.De, Status = CardsConfig.EStatus.Available }] }],
        });
        var cards = CardsConfig.Instance;
        Assert.True(cards.IsNormalAvailable("S1", ELanguageCode.En, out _));
        Assert.True(cards.IsNormalAvailable("S1", ELanguageCode.De, out _));
        Assert.False(cards.IsNormalAvailable("S1", ELanguageCode.Fr, out var none));
        Assert.Equal(-1, none);
        Assert.False(cards.IsChartAvailable("S1", out _));
    }

    [Fact]
    public void ADeviceKeepsTheVariantThatItDrew()
    {
        const int devices = 40;
        var draws = new HashSet<int>();
        for (var device = 0; device < devices; device++)
        {
            var cards = NewConfig();
            cards.ResetRandomFloat();
            Assert.True(cards.IsPosterAvailable("both", out var variant));
            Assert.True(cards.IsPosterAvailable("one", out var only));
            Assert.Equal(0, only);
            draws.Add(variant);

            var later = NewConfig();
            Assert.Equal(cards.RandomFloat, later.RandomFloat);
            Assert.Equal(variant, later.CaseId);
        }
        Assert.Equal([0, 1], draws.Order());
    }

    [Fact]
    public void PicturesComeThreeAtATimeAndOnceForAllWhoWait()
    {
        var queue = new CardDownloadHelper();
        var told = new List<string>();
        var (view, closed) = (new SceneObject("view"), new SceneObject("closed"));
        var pictures = Enumerable.Range(0, 5).Select(_ => new Picture()).ToList();
        var again = new Picture();
        for (var i = 0; i < pictures.Count; i++)
            Assert.True(queue.AddDownloader(pictures[i], $"{i}", view, token => told.Add("view " + token)));
        Assert.True(queue.AddDownloader(again, "0", view, token => told.Add("again " + token)));
        Assert.True(queue.AddDownloader(new Picture(), "0", closed, token => told.Add("closed " + token)));
        closed.Destroy();
        Assert.False(queue.AddDownloader(new Picture(), "6", closed, told.Add));
        queue.Update();
        Assert.Equal([true, true, true, false, false], pictures.Select(picture => picture.IsRunning));
        Assert.True(again.IsDisposed);

        pictures[0].IsCompleted = pictures[2].IsCompleted = true;
        queue.Update();
        Assert.Equal(["view 0", "again 0", "view 2"], told);
        Assert.True(pictures.TrueForAll(picture => picture.IsRunning));

        queue.Dispose();
        Assert.True(pictures.TrueForAll(picture => picture.IsDisposed));
        Assert.Equal(3, told.Count);
    }

    [Fact]
    public void WhatFailsMakesRoomAndIsTriedAgain()
    {
        using var queue = new CardDownloadHelper();
        var (view, closed) = (new SceneObject("view"), new SceneObject("closed"));
        var pictures = Enumerable.Range(0, 4).Select(_ => new Picture()).ToList();
        for (var i = 0; i < pictures.Count; i++)
            queue.AddDownloader(pictures[i], $"{i}", i == 1 ? closed : view, static _ => { });
        queue.Update();
        for (var i = 0; i < 3; i++)
            queue.Postpone($"{i}");
        closed.Destroy();
        queue.Update();
        Assert.True(pictures[3].IsRunning);
        Assert.Equal(0, pictures[0].Resumed);
        world.Host.Run(3);
        queue.Update();
        Assert.Equal([1, 0, 1, 0], pictures.Select(static picture => picture.Resumed));
        Assert.True(pictures[1].IsDisposed);
    }

    private CardsConfig NewConfig()
    {
        CommonTypeStatus Poster(int last) => new() { Status = CardsConfig.EStatus.Available, ABTestMaxCaseId = last };
        CardsConfig.Clear();
        tables.Add("Cards/CardsConfig", new CardsConfig { ABTestLines = [0.5f, 1], Cards = [new() { Code = "both", PosterStatus = Poster(1) }, new() { Code = "one", PosterStatus = Poster(0) }] });
        return CardsConfig.Instance;
    }

    private sealed class Picture : ICardDownloader
    {
        public long DebugId => 0;

        public bool IsCompleted { get; set; }
        public bool IsRunning { get; private set; }
        public bool IsDisposed { get; private set; }

        public int Resumed { get; private set; }

        public void Run() => IsRunning = true;

        public void Resume() => Resumed++;

        public void Dispose() => IsDisposed = true;
    }
}
