/*
 * Reports installs, first steps, chapter milestones and purchases straight to AnalyticsHelper and
 * ZEVAnalyticsWrapper, without going through Send. Each method picks a token from the constants
 * below and hands it over at once. No state is kept here about what was already reported, so
 * callers decide when something is a first time. AdjustFirstFinishChapter is the one method that
 * informs both services.
 */
namespace Quorvel.Analytics;

// What tells advertisers whom their adverts have brought. These reports go past the sinks, without the common fields.
public static partial class AnalyticsUtility
{
    // The attribution service has a code for each event of the game.
    private const string
        AdjustEvent_FirstOpen = "fopen1",
        AdjustEvent_Purchase = "purch1",
        AdjustEvent_CharacterCreate = "chara1",
        AdjustEvent_FirstDiamondSpent = "fgems1",
        AdjustEvent_FinishChapter = "fchap1",
        AdjustEvent_FinishChapter_1 = "chp001",
        AdjustEvent_FinishChapter_3 = "chp003",
        AdjustEvent_FinishChapter_5 = "chp005",
        AdjustEvent_FinishChapter_10 = "chp010",
        AdjustEvent_FinishChapter_18 = "chp018",
        AdjustEvent_FinishChapter_25 = "chp025",
        AdjustEvent_FinishChapter_32 = "chp032",
        AdjustEvent_FinishChapter_40 = "chp040",
        AdjustEvent_FinishChapter_45 = "chp045",
        AdjustEvent_FinishChapter_50 = "chp050",
        AdjustEvent_FinishChapter_55 = "chp055",
        AdjustEvent_FinishChapter_60 = "chp060",
        AdjustEvent_FinishChapter_80 = "chp080",
        AdjustEvent_FinishChapter_100 = "chp100",
        AdjustEvent_Firebase_Init = "fbinit";

    /// <summary>
    /// The zero and the two nulls stand for amount, currency and transaction; of the Adjust events
    /// here, only AdjustPurchase fills them.
    /// </summary>
    public static void AdjustFirstOpen() => AnalyticsHelper.TrackAdjustEvent(AdjustEvent_FirstOpen, 0, null, null);

    public static void AdjustCharacterCreate() => AnalyticsHelper.TrackAdjustEvent(AdjustEvent_CharacterCreate, 0, null, null);

    public static void AdjustFirstDiamondSpent(int cost) => AnalyticsHelper.TrackAdjustEvent(AdjustEvent_FirstDiamondSpent, 0, null, null);

    /// <summary>
    /// Nothing here checks that this is the first chapter, so each call reports it again.
    /// </summary>
    public static void AdjustFirstFinishChapter()
    {
        AnalyticsHelper.TrackAdjustEvent(AdjustEvent_FinishChapter, 0, null, null);
        // The second service learns of the chapter through this call; a caller must not add its
        // own FinishFirstChapter, or the wrapper is told twice.
        FinishFirstChapter();
    }

    /// <summary>Some numbers of chapters are milestones.</summary>
    public static void AdjustFinishChapterMilestone(int totalCompletedChaptersAllBooks)
    {
        // Logged before the lookup, so totals that are no milestone show up in the log too.
        LogUtil.Information("[AdjustFinishChapterMilestone] totalCompletedChaptersAllBooks={0}", totalCompletedChaptersAllBooks);
        // Only exact totals match: 5 gives "chp005", while 4, 6 and 101 give null. A caller that
        // jumps from 4 to 6 therefore skips the milestone at 5, and one that repeats 5 reports it
        // twice.
        var token = totalCompletedChaptersAllBooks switch
        {
            1 => AdjustEvent_FinishChapter_1,
            3 => AdjustEvent_FinishChapter_3,
            5 => AdjustEvent_FinishChapter_5,
            10 => AdjustEvent_FinishChapter_10,
            18 => AdjustEvent_FinishChapter_18,
            25 => AdjustEvent_FinishChapter_25,
            32 => AdjustEvent_FinishChapter_32,
            40 => AdjustEvent_FinishChapter_40,
            45 => AdjustEvent_FinishChapter_45,
            50 => AdjustEvent_FinishChapter_50,
            55 => AdjustEvent_FinishChapter_55,
            60 => AdjustEvent_FinishChapter_60,
            80 => AdjustEvent_FinishChapter_80,
            100 => AdjustEvent_FinishChapter_100,
            _ => null,
        };
        if (token is not null)
            AnalyticsHelper.TrackAdjustEvent(token, 0, null, null);
    }

    /// <summary>Purchases of testers don't count.</summary>
    public static void AdjustPurchase(double amount, string? currency, string environment, string? transactionId)
    {
        // The comparison is exact and case-sensitive, so "production" is dropped just like a test
        // environment.
        if (environment == "Production")
            AnalyticsHelper.TrackAdjustEvent(AdjustEvent_Purchase, amount, currency, transactionId);
    }

    /// <summary>Lets both services know the same player.</summary>
    public static void AdjustFirebaseInit(string? firebaseAppInstanceId, string? userId) => AnalyticsHelper.TrackAdjustEvent(AdjustEvent_Firebase_Init, new()
    {
        ["app_instance_id"] = firebaseAppInstanceId ?? "",
        ["user_id"] = userId ?? "",
    });

    public static void FinishFirstChapter() => ZEVAnalyticsWrapper.Instance.FinishFirstChapter();

    /// <param name="price">Cents.</param>
    public static void TrackZEVEvent(string currencySymbol, int price) => ZEVAnalyticsWrapper.Instance.TrackRevenue(currencySymbol, price);
}
