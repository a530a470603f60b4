using Quorvel.Config;
using Quorvel.Config.Remote;
using Quorvel.CoreUtil;
using Quorvel.UserData;
using Server.Models.Data;
using Server.Models.Response;

namespace Fablet.GameTests;

public sealed class CatalogueTests : IDisposable
{
    private readonly GameWorld world = new();

    public CatalogueTests()
    {
        _ = new TestTables();
        GameWorld.LogIn();
    }

    private static GameConfigManager Catalogue => GameConfigManager.Instance;

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData("US", "everywhere, US and CA")]
    [InlineData("GB", "everywhere")]
    [InlineData("FR", "everywhere, not GB")]
    [InlineData("Unknown", "everywhere, not GB")]
    public void EachCountrySeesItsStories(string country, string seen)
    {
        world.Device.DeviceCountry = country;
        Feed(Story("everywhere"), Story("US and CA", story => story.VisibleCountries = ["US", "CA"]),
            Story("not GB", story => story.BanCountries = ["GB", "US"]), Story("withdrawn", story => story.Stacking = false));
        Assert.Equal(seen, string.Join(", ", Catalogue.GetAllStoryCodes()));
        Assert.True(Catalogue.IsStoryBan("withdrawn"));
        Assert.False(Catalogue.IsStoryBan("never heard of"));
        Assert.Equal(4, Catalogue.GetStoryDataList().Length);
    }

    [Theory]
    [InlineData("", "C")]
    [InlineData("B", "B")]
    [InlineData("A C", "A")]
    [InlineData("C", "C")]
    public void OfAStorysEditionsTheOneThatWasBegunIsShown(string begun, string seen)
    {
        foreach (var code in begun.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            PlayerDataManager.Instance.InitStory(code);
        Feed(new RpServerBaseInfoModel { StoryIterationChains = new() { Chains = [["A", "B", "gone", "C"]] } }, Story("A"), Story("B"), Story("C"));
        Assert.Equal([seen], Catalogue.GetAllStoryCodes());
    }

    [Fact]
    public void ASeriesIsReadInItsOrder()
    {
        StoryInfoModel Part(string code, int order) => Story(code, story => story.Series = new SeriesInfo { Id = "saga", Order = order, CompletePrevious = order > 1 });
        var second = Part("S2", 2);
        Feed(Part("S3", 3), Part("S1", 1), second, Story("alone"));
        PlayerDataManager.Instance.InitStory("S1");
        PlayerDataManager.Instance.GetStoryBrief("S1")!.CompletedChapterList = [1, 2];

        Assert.Equal(["S1", "S2"], Catalogue.GetPreviousStoriesInSeries("S3"));
        Assert.False(Catalogue.IsNeedPreviousStory("S2"));
        Assert.True(Catalogue.IsNeedPreviousStory("S3"));
        Assert.Equal("S1", Catalogue.GetJumpPreviousStory("S3"));
        Assert.Equal(3, Catalogue.GetSeriesLatestOrder("saga"));
        Assert.Null(Catalogue.GetPreviousStoriesInSeries("alone"));
        Assert.Empty(world.Faults);

        // A part that isn't shown can't be demanded.
        second.Stacking = false;
        Catalogue.Reload();
        Assert.Equal("S1", Catalogue.GetPreviousStoryInSeries("S3"));
        Assert.False(Catalogue.IsNeedPreviousStory("S3"));
    }

    [Theory]
    [InlineData(0, 0, 0, 10)]
    [InlineData(9, 10, 1, 8)] // comes out tomorrow
    [InlineData(9, 10, -1, 10)]
    [InlineData(5, 6, -1, 6)]
    public void AnnouncedChaptersWaitForTheirTime(int first, int last, int days, int readable)
    {
        ContentPreviewModel preview = new() { Code = "S1", ChapterStart = first, ChapterEnd = last, WhenAvailable = TimeUtil.MilliTimestamp + days * TimeUtil.MillisPerDay };
        Feed(new RpServerBaseInfoModel { ChapterPreviews = first == 0 ? null : [preview] }, Story("S1", story => (story.Chapters, story.TotalChapterCount) = (Chapters(10), 12)));
        Assert.Equal(readable, Catalogue.GetStoryAvailableChapterLength("S1"));
        if (days > 0)
        {
            RuntimeIndicator.EnableIndicator = true;
            Assert.Equal(10, Catalogue.GetStoryAvailableChapterLength("S1"));
        }
    }

    [Fact]
    public void AWeekGoesFromMondayToSunday()
    {
        // It is Thursday, 1 May 2031.
        long At(int day) => TimeUtil.GetMillisecondsFromEpoch(new DateTime(2031, 4, 28, 0, 0, 0, DateTimeKind.Utc).AddDays(day));
        Feed(new RpServerBaseInfoModel { ChapterPreviews = [.. new[] { At(0) - 1, At(0) + 1, At(7) - 1, At(7) + 1 }.Select((time, index) => new ContentPreviewModel { ChapterStart = index, WhenAvailable = time })] });
        Assert.Equal([1, 2], Catalogue.GeContentPreviewList().Select(preview => preview.ChapterStart));
    }

    [Theory]
    [InlineData(3, new[] { 0, 2 }, 2)]
    [InlineData(3, new[] { 4 }, 0)]
    [InlineData(0, new[] { 0, 2 }, 0)]
    public void AChapterIsLoadedInTheNewestVersionThatItsReaderKnows(int known, int[] variants, int loaded)
    {
        Feed(Story("S1", story => story.Chapters![0].SupportedVariants = [.. variants]));
        Assert.Equal(loaded, Catalogue.GetChapterScriptVersion("S1", 1, known));
    }

    [Fact]
    public void LanguagesAreToldByTheirNames()
    {
        Feed(Story("S1", story =>
        {
            (story.Chapters, story.TotalChapterCount) = (Chapters(5), 5);
            foreach (var chapter in story.Chapters)
                chapter.Languages = chapter.ID == 3 ? ["En", "fr"] : ["En", "Fr"];
        }));
        Assert.Equal(2, Catalogue.GetStoryLanguageSupportChapters("S1", ELanguageCode.Fr));
        Assert.Equal([ELanguageCode.En], Catalogue.GetChapterSupportLanguageCodes("S1", 3));
        Assert.Equal(["Language fr not illegal! S1-3"], world.Faults);
    }

    [Fact]
    public void TheCarouselKeepsItsOrderWhileThePlayerReads()
    {
        Feed(new RpServerBaseInfoModel { CarouselStories = ["S1", "gone", "S2", "S3"], CarouselDisplayCount = 2 }, Story("S1"), Story("S2"), Story("S3"));
        Assert.Equal(["S1", "S2"], Catalogue.GetCarouselStories());
        PlayerDataManager.Instance.InitStory("S1");
        PlayerDataManager.Instance.GetStoryBrief("S1")!.CompletedChapterList = [1, 2];
        Assert.Equal(["S1", "S2"], Catalogue.GetCarouselStories());
        Catalogue.Reload();
        Assert.Equal(["S2", "S3"], Catalogue.GetCarouselStories());
    }

    [Fact]
    public void AnEmptiedCatalogueComesBackWhole()
    {
        Feed(new RpServerBaseInfoModel { PromotingTags = ["island"], MonthTrendingTopCharts = [new() { Code = "S1" }, new() { Code = "gone" }] }, Story("S1"));
        Catalogue.Reset();
        Assert.Null(Catalogue.GetStoryData("S1"));
        Assert.Empty(Catalogue.GetPromotingTags());
        Catalogue.Reload();
        Assert.NotNull(Catalogue.GetStoryData("S1"));
        Assert.Equal(["island"], Catalogue.GetPromotingTags());
        Assert.Equal("S1", Assert.Single(Catalogue.GetMonthTrendingTopCharts()!).Code);
    }

    [Theory]
    [InlineData("2.3.2", true)]
    [InlineData("2.3.1", false)]
    [InlineData("2.10.0", true)] // numbers, not text
    [InlineData("2.2.300", false)]
    [InlineData("2.4", false)]
    [InlineData(null, false)]
    public void OnlyANewerVersionIsDemanded(string? needed, bool mustUpdate)
    {
        Build.VersionStr = "2.3.1.1470";
        Feed(Story("S1", story => (story.MinVersion, story.Chapters![1].MinVersion) = (needed, needed)));
        Assert.Equal(!mustUpdate, Catalogue.IsStoryAvailable("S1"));
        Assert.Equal(mustUpdate, VersionConfigUtility.TryUpdateAppByChapter("S1", 2));
        Assert.True(VersionConfigUtility.TryUpdateAppByChapter("S1", 3));
    }

    private static ChapterInfo[] Chapters(int count) => [.. Enumerable.Range(1, count).Select(id => new ChapterInfo { ID = id, Languages = ["En"] })];

    private static StoryInfoModel Story(string code, Action<StoryInfoModel>? change = null)
    {
        var story = new StoryInfoModel { Code = code, Stacking = true, Chapters = Chapters(2), TotalChapterCount = 2 };
        change?.Invoke(story);
        return story;
    }

    private static void Feed(params StoryInfoModel[] stories) => Feed(new RpServerBaseInfoModel(), stories);

    private static void Feed(RpServerBaseInfoModel playerInfo, params StoryInfoModel[] stories)
    {
        Catalogue.InitializeBaseInfo(new RpServerBaseInfoModel { Stories = stories });
        Catalogue.ApplyPlayerInfo(playerInfo);
    }
}
