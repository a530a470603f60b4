/*
 * Turns the configured stories and lobby into the reply that lists them, and keeps a count of
 * views for each story and day. The stories and tags are built once with the object, while Read
 * assembles everything that depends on the date or the database anew for each call. CountView
 * writes the rows that Chart later sums. Has decides which story codes exist, for views here and
 * for topics in Comments.
 */
namespace Fablet.LocalServer;

/// <summary>The stories, where they stand in the lobby, and how often they are read. Dates come from the day on which somebody asks.</summary>
internal sealed class Catalogue(Database database, ServerSettings settings, VersionInfoModel versionInfo, TimeProvider clock, bool isDebug)
{
    /// <summary>Shows the game's debug indicator.</summary>
    private const ulong DebugFlag = 0x10;

    /// <summary>The content builder always calls its index so.</summary>
    private const int ManifestId = 1;

    /// <summary>
    /// Read puts this same array into each reply, so its items must not be changed afterwards.
    /// </summary>
    private readonly StoryInfoModel[] stories = [.. settings.Stories.Select(Describe)];

    /// <summary>The library begins with everything.</summary>
    private readonly TagModel[] tags =
    [
        new() { Tag = "All", Name = "All", Stories = [.. settings.Stories.Select(static story => story.Code)], Enabled = true },
        .. settings.Stories.SelectMany(static story => story.Tags).Distinct().Select((tag, index) => new TagModel
        {
            Tag = tag,
            Name = tag,
            Order = index + 1,
            Stories = [.. settings.Stories.Where(story => story.Tags.Contains(tag)).Select(static story => story.Code)],
            Enabled = true,
        }),
    ];

    /// <summary>
    /// The day in UTC as a plain count of days, so that days can be subtracted and compared. The
    /// views table stores the same number.
    /// </summary>
    private int Today => DateOnly.FromDateTime(clock.GetUtcNow().UtcDateTime).DayNumber;

    /// <summary>Both calls for the catalogue get the same reply: the game takes from each what it needs.</summary>
    public RpServerBaseInfoModel Read() => new()
    {
        Timestamp = clock.GetUtcNow().ToUnixTimeMilliseconds(),
        VersionInfo = versionInfo,
        UpdateId = ManifestId,
        AssetManifestId = ManifestId,
        VersionFlagV2 = isDebug ? DebugFlag : 0,
        IsInAllowList = isDebug,
        Stories = stories,
        TagsV2 = tags,
        TypesV2 = [.. settings.Lobby.Rows.Select(static (row, index) => new TypeModel
        {
            Type = row.Category ?? row.Kind,
            TypeName = row.Kind,
            Category = row.Category,
            Order = index,
            Enabled = true,
        })],
        SpecialRecommendStories = settings.Lobby.Lists,
        CarouselStories = [.. settings.Lobby.Carousel],
        CarouselDisplayCount = settings.Lobby.Carousel.Count,
        PromotingTags = [.. settings.Lobby.PromotedTags],
        NewbieRecommendGroups = [.. settings.Lobby.Newcomers.Select(static group => new NewbieRecommendGroupModel
        {
            NewbieTag = group.Key,
            Stories = [.. group.Value.Select(static code => new NewbieRecommendStoryModel { Code = code })],
        })],
        AllTimePopularTopCharts = Chart(0),
        MonthTrendingTopCharts = Chart(Today + 1 - clock.GetUtcNow().Day),
        ChapterPreviews = [.. Previews()],
        ReadingLicense = Season(),
    };

    /// <summary>
    /// Compares codes exactly, with upper and lower case distinct.
    /// </summary>
    public bool Has(string? code) => Array.Exists(stories, story => story.Code == code);

    /// <summary>
    /// The reply describes this one view, but only the day's total is stored: the new Id is not
    /// kept anywhere.
    /// </summary>
    public RpPVAnalyticsUploadModel CountView(Caller caller, RqPVAnalyticsUploadModel request)
    {
        // Checked before the write, so that an unknown code leaves no row behind.
        if (!Has(request.Code))
            throw new Refusal(ECode.NullRequestData);
        // The table's key is code and day: the first view of a day inserts a row with 1, the next
        // one raises it to 2.
        database.Run("INSERT INTO views VALUES ($1, $2, 1) ON CONFLICT DO UPDATE SET count = count + 1", request.Code, Today);
        return new()
        {
            PVModel = new()
            {
                Id = Guid.NewGuid().ToString(),
                Code = request.Code,
                Chapter = request.Chapter,
                Timestamp = clock.GetUtcNow().ToUnixTimeMilliseconds(),
                UserId = caller.Player,
            },
        };
    }

    /// <summary>
    /// Read passes 0 for all time, and Today + 1 minus the day of the month for this month: on the
    /// 15th that is Today - 14, the first.
    /// </summary>
    private List<TopChartItem> Chart(int firstDay)
    {
        // Codes that have views but are no longer among the stories are summed too, and then left
        // out, because the list is built from the stories.
        var views = database.List(static row => (Code: row.GetString(0), Count: row.GetInt64(1)),
            "SELECT code, sum(count) FROM views WHERE day >= $1 GROUP BY code", firstDay).ToDictionary(static view => view.Code, static view => view.Count);
        // A story without views stays in the chart with 0. The sort is stable, so equal counts
        // keep the order of the settings.
        return
        [
            .. stories.Select(story => new TopChartItem
            {
                Code = story.Code,
                PVValue = views.GetValueOrDefault(story.Code!),
            }).OrderByDescending(static item => item.PVValue),
        ];
    }

    /// <summary>This week's. Only those whose day has come: the game closes a chapter that is announced for later.</summary>
    private IEnumerable<ContentPreviewModel> Previews()
    {
        // DayOfWeek counts from Sunday as 0, so adding 6 modulo 7 gives the days since Monday:
        // Monday 1 gives 0, Wednesday 3 gives 2, Sunday 0 gives 6.
        var monday = Today - ((int)clock.GetUtcNow().DayOfWeek + 6) % 7;
        // Skips codes that name no story and stories without chapters. The number of chapters is
        // also the last chapter's ID, since Describe numbers them from 1, so the preview shows
        // just the last one.
        foreach (var (code, day) in settings.Lobby.Weekly.OrderBy(static preview => preview.Value))
            if (day.DayNumber >= monday && day.DayNumber <= Today && Array.Find(stories, story => story.Code == code) is { Chapters.Length: > 0 and var count })
                yield return new()
                {
                    Code = code,
                    ChapterStart = count,
                    ChapterEnd = count,
                    // The week begins with the first moment after midnight.
                    WhenAvailable = new DateTimeOffset(day, default, TimeSpan.Zero).ToUnixTimeMilliseconds() + 1,
                    DayOfWeek = day.DayOfWeek,
                };
    }

    /// <summary>
    /// Seasons follow one another without a gap from the configured first day, so nothing about
    /// them needs storing.
    /// </summary>
    public ReadingLicenseModel Season()
    {
        var pass = settings.Players.ReadingPass;
        var length = pass.Weeks * 7;
        // Before the first day this is 0, the first season. With 4 weeks the length is 28, so day
        // 30 after the first gives 30 / 28 = 1, and the Id 2. Weeks must be above 0, because the
        // length divides.
        var number = Math.Max(0, Today - pass.FirstDay.DayNumber) / length;
        var start = new DateTimeOffset(pass.FirstDay.AddDays(number * length), TimeOnly.MinValue, TimeSpan.Zero);
        // The bonus plans take turns: with 3 plans, the fourth season has number 3 and gets plan 0
        // again. There must be at least one plan.
        return new()
        {
            Id = number + 1,
            StartTime = start.ToUnixTimeMilliseconds(),
            // The next season begins in the second after.
            EndTime = start.AddDays(length).ToUnixTimeMilliseconds() - 1000,
            BonusPlan = pass.BonusPlans[number % pass.BonusPlans.Count],
            OpenStatus = OpenStatus.Open,
        };
    }

    /// <summary>
    /// The total is never below the number of chapters present, even when fewer are planned.
    /// Without any versions, DefaultIfEmpty hands Max one default value, which becomes the latest
    /// version.
    /// </summary>
    private static StoryInfoModel Describe(StorySettings story) => new()
    {
        Code = story.Code,
        Tags = story.Tags,
        AdultContent = story.AdultContent,
        Updating = story.PlannedChapters > story.Chapters.Count,
        Stacking = true,
        Recommend = story.Recommend,
        TotalChapterCount = Math.Max(story.PlannedChapters, story.Chapters.Count),
        Chapters = [.. story.Chapters.Select(static (chapter, index) => new ChapterInfo
        {
            ID = index + 1,
            Languages = chapter.Languages,
            SupportedVariants = [.. chapter.Versions],
        })],
        LatestScriptVersion = story.Chapters.SelectMany(static chapter => chapter.Versions).DefaultIfEmpty().Max(),
        SimilarStories = story.Similar,
        DissimilarStories = story.Dissimilar,
        Pairing = story.Pairing,
        Series = story.Series is { } series
            ? new() { Id = series.Id, Order = series.Order, CompletePrevious = series.CompletePrevious, DataInherit = series.DataInherit } : null,
    };
}
