/*
 * Times the catalogue's queries against 300 made-up stories of 40 chapters each. Measure builds a
 * player and two server replies, and the first figure, which hands those replies to
 * GameConfigManager, also fills the catalogue that all later figures read, so it has to stay
 * first. The private Time methods run an action once untimed and then measure it. Code and
 * NewStory derive all story data from an index, which makes each run work on the same catalogue.
 */
using Fablet.Engine;
using Quorvel.Config.Remote;
using Quorvel.CoreUtil;
using Quorvel.UserData;
using Server.Models.Data;
using Server.Models.Response;

namespace Fablet.Bench;

/// <summary>The lobby asks for everything anew whenever it shows.</summary>
public sealed class CatalogueSubject : ISubject
{
    private const int Stories = 300, Chapters = 40, Rounds = 101;

    public string Name => "catalogue";

    public IEnumerable<Figure> Measure()
    {
        var folder = Storage.PersistentFolder;
        Storage.PersistentFolder = Directory.CreateTempSubdirectory("fablet-bench-").FullName;
        using var host = new HeadlessHost();
        TimeUtil.SetupStartPoint(DateTime.UtcNow);
        var player = new PlayerModel { UserId = 1 };
        PlayerDataManager.Instance.Init(player);
        // Gives every fourth story a reading state: S001, S005 and so on to S297, 75 in all.
        for (var i = 0; i < Stories; i += 4)
            player.SimpleStoryModule.StoryBriefs[Code(i)] = new BriefStoryData { CurChapterIndex = 3, CompletedChapterList = [1, 2] };
        player.SimpleStoryModule.VisitedStories = [.. player.SimpleStoryModule.StoryBriefs.Keys];

        var catalogue = GameConfigManager.Instance;
        var codes = Enumerable.Range(0, Stories).Select(Code).ToList();
        var reply = new RpServerBaseInfoModel { Stories = [.. codes.Select(NewStory)], TagsV2 = [new TagModel { Tag = "island", Stories = codes }] };
        // Nearly all lists name all 300 stories, to be as long as they can get. The chains are the
        // exception, with 30 chains of three, so S001 to S090. The previews are an hour apart
        // around now: S001 came 150 hours ago, S151 comes now and S300 in 149 hours.
        var playerInfo = new RpServerBaseInfoModel
        {
            CarouselStories = [.. codes],
            SpecialRecommendStories = new() { ["editorchoice"] = codes },
            MonthTrendingTopCharts = [.. codes.Select(static code => new TopChartItem { Code = code })],
            StoryIterationChains = new() { Chains = [.. codes.Chunk(3).Take(30).Select(static chain => chain.ToList())] },
            ChapterPreviews =
            [
                .. codes.Select(static (code, i) => new ContentPreviewModel
                {
                    Code = code, ChapterStart = 39, ChapterEnd = 40, WhenAvailable = TimeUtil.MilliTimestamp + (i - 150) * TimeUtil.MillisPerHour,
                }),
            ],
        };
        // Has a limit of its own, 10 in place of the usual 1, as it takes in both replies whole.
        yield return Time("taking the server's replies", () =>
        {
            catalogue.InitializeBaseInfo(reply);
            catalogue.ApplyPlayerInfo(playerInfo);
        }, 10);
        yield return Time("country and editions", catalogue.Reload);
        yield return Time("all stories that are shown", () => catalogue.GetAllStoryCodes());
        yield return Time("stories with a tag", () => catalogue.GetStoryCodesWithTag("island"));
        yield return Time("a row, what is read last", () => catalogue.GetSpecialRecommendStoriesForDisplay("editorchoice"));
        // The reset belongs to the timed action. Without it, rounds after the first could be
        // answered from the cache.
        yield return Time("the carousel, sorted anew", () =>
        {
            catalogue.ResetCarouselCache();
            catalogue.GetCarouselStories();
        });
        yield return Time("a chart", () => catalogue.GetMonthTrendingTopCharts());
        yield return Time("this week's chapters", () => catalogue.GeContentPreviewList());
        // Code(299) is S300, the last story. By NewStory it is the tenth and last of series29, so
        // there are stories before it in its series.
        yield return Time("a series", () => catalogue.GetJumpPreviousStory(Code(299)));
        yield return Time("chapters that can be read", () => catalogue.GetStoryAvailableChapterLength(Code(299)));
        yield return Time("a chapter's languages", () => catalogue.GetChapterSupportLanguageCodes(Code(299), 40));
        yield return Time("a story's chapters in French", () => catalogue.GetStoryLanguageSupportChapters(Code(299), ELanguageCode.Fr));

        Directory.Delete(Storage.PersistentFolder, recursive: true);
        Storage.PersistentFolder = folder;
    }

    private static Figure Time(string what, Action action) => Time(what, action, 1);

    /// <summary>
    /// The run up front keeps one-time work, such as compiling and the filling of caches, out of
    /// the figure.
    /// </summary>
    private static Figure Time(string what, Action action, double limit)
    {
        action();
        return new Figure($"{what}, of {Stories} stories", Figure.Time(action, Rounds), limit);
    }

    /// <summary>
    /// Counts from 1 with at least three digits: index 0 gives S001, index 299 gives S300.
    /// </summary>
    private static string Code(int index) => $"S{index + 1:000}";

    /// <summary>
    /// Spreads the properties by remainders so that the filters have something to decide. Ten
    /// stories in a row form a series, in which all but the first ask for the previous one to be
    /// completed and the last does not stack. Every fifth story is limited to two countries, one of
    /// them this machine's own, so it stays visible here.
    /// </summary>
    private static StoryInfoModel NewStory(string code, int index) => new()
    {
        Code = code,
        Stacking = index % 10 != 9,
        Recommend = index % 7,
        TotalChapterCount = Chapters,
        Chapters = [.. Enumerable.Range(1, Chapters).Select(static id => new ChapterInfo { ID = id, Languages = ["En", "Fr", "De"] })],
        Series = new SeriesInfo { Id = $"series{index / 10}", Order = index % 10 + 1, CompletePrevious = index % 10 > 0 },
        BanCountries = ["AA", "BB", "CC"],
        VisibleCountries = index % 5 == 0 ? [PlatformUtil.GetCountryCode(), "DD"] : null,
    };
}
