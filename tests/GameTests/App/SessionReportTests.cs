using System.Text.Json.Nodes;

namespace Fablet.GameTests;

/// <summary>What the event service hears of a player who starts the game for the first time, finds a story and reads its first chapter.</summary>
public sealed class SessionReportTests : IDisposable
{
    private readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void AFirstSessionIsToldFromStartToEnd()
    {
        game.Reader.Letters = "AAA";
        game.ReadToTheEnd();
        game.World.Host.Run(0.2f);
        Assert.Empty(game.World.Faults);
        var events = AnalyticsTests.Journal().Where(static line => (string)line["call"]! == "track").ToList();
        string[] told =
        [
            "StartLoadingBegin", "StartLoadingSDKBegin", "StartLoadingSDKEnd", "SocialLoginBegin", "SocialLoginEnd", "StartLoadingCheckManifestEnd",
            "StartLoadingDownloadAssetsEnd", "TaskGet", "StartLoadingEnd", "StoryLoadingStart", "ChapterAssetDownloadBegin", "ChapterAssetDownloadEnd",
            "StoryChapterProgress", "ChooseStory", "StartStoryChoice", "StoryChoice", "RewardGet", "ChapterFinishTime", "StoryChapterDone",
        ];
        Assert.Equal(told, events.Select(static line => (string)line["name"]!).Where(told.Contains).Distinct().OrderBy(name => FirstPick(events, name)));

        Assert.Equal(["start", "AssetManifestDownloadStart", "AssetManifestDownloadEnd"],
            events.Where(static line => (string)line["name"]! == "ChapterAssetDownloadBegin").Select(static line => (string?)line["values"]!["str0"]));

        // One run, one session; from the way into the story on, one reading.
        Assert.Single(events.Select(static line => (string?)line["values"]!["SessionID"]).Distinct());
        Assert.Single(events.SkipWhile(static line => (string)line["name"]! != "StoryLoadingStart").Select(static line => (string?)line["values"]!["StorySessionID"]).Distinct());
        var pick = events.Find(static line => (string)line["name"]! == "StoryChoice" && line["values"]!["int0"] is not null)!["values"]!;
        Assert.Equal(("Choice_S001_letter", 1, 1, "En"), ((string?)pick["str4"], (int)pick["int0"]!, (int)pick["int3"]!, (string?)pick["str8"]));
    }

    /// <summary>Places that writers have named are told as choices without a number; they don't count here.</summary>
    private static int FirstPick(List<JsonNode> events, string name) =>
        events.FindIndex(line => (string)line["name"]! == name && (name != "StoryChoice" || line["values"]!["int0"] is not null));
}
