/*
 * Times the five analytics calls that go with one story choice, for a player with a hundred
 * visited stories of twenty completed chapters each. Measure first puts storage, host, clock and
 * player data in place and then adds the SensorsInit component, all outside the timed part. It is
 * an iterator, so the caller has to enumerate to the end: the folder is deleted and the earlier
 * storage path put back after the figure has been taken.
 */
using Fablet.Engine;
using Quorvel.Analytics;
using Quorvel.CoreUtil;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.Bench;

/// <summary>What a reader's choice costs the main thread for being reported, for somebody who has read a hundred stories.</summary>
public sealed class AnalyticsSubject : ISubject
{
    private const int Rounds = 2000;

    public string Name => "analytics";

    public IEnumerable<Figure> Measure()
    {
        var folder = Storage.PersistentFolder;
        Storage.PersistentFolder = Directory.CreateTempSubdirectory("fablet-bench-").FullName;
        using var host = new HeadlessHost();
        TimeUtil.SetupStartPoint(DateTime.UtcNow);
        var player = new PlayerModel { SimpleStoryModule = new StoryModule { VisitedStories = [.. Enumerable.Range(1, 100).Select(static number => $"S{number:000}")] } };
        foreach (var code in player.SimpleStoryModule.VisitedStories)
            player.SimpleStoryModule.StoryBriefs[code] = new BriefStoryData { Code = code, CompletedChapterList = [.. Enumerable.Range(1, 20)] };
        PlayerDataManager.Instance.Init(player);
        new SceneObject("services").Add<SensorsInit>();
        yield return new("a choice with all that is told of it", Figure.Time(static () =>
        {
            AnalyticsUtility.StartStoryChoice("S001", "Choice_S001_letter", 1);
            AnalyticsUtility.StoryChoice("MC", "face", "hair", "S001", "Choice_S001_letter", "coat", ["hat", "scarf"], 1, 1, 0, 12, 3, "");
            AnalyticsUtility.StoryTag("Choice_S001_letter", "S001", 1, "face", "hair", "coat", ["hat", "scarf"], 3);
            AnalyticsUtility.RewardGet("", "res_choice", 6, 2);
            AnalyticsUtility.TaskGet("DailyTask", 3, 1);
        }, Rounds), 0.2);
        // Comes before the folder is deleted and the path put back, so that the flush still runs
        // against the temporary storage.
        ServiceJournal.Flush();
        Directory.Delete(Storage.PersistentFolder, recursive: true);
        Storage.PersistentFolder = folder;
    }
}
