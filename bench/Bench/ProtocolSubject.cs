/*
 * Compares two ways to encode and decode the same documents with MessagePack: the game's own
 * options and the package's contractless resolver. Measure builds a large player and a large
 * story, and Compare lets both ways race over each. Every race gives two figures, one in
 * milliseconds and one as a ratio to the package's time. SavingSubject uses the same two
 * documents, so a change to them moves its figure too.
 */
using System.Diagnostics;
using MessagePack;
using MessagePack.Resolvers;
using Server.Models;
using Server.Models.Data;

namespace Fablet.Bench;

/// <summary>While a player reads, the documents are encoded after every line. Measured against the package's own way with the same classes.</summary>
public sealed class ProtocolSubject : ISubject
{
    private const int Stories = 200;
    private const int Chapters = 12;
    private const int Rounds = 501;

    public string Name => "protocol";

    public IEnumerable<Figure> Measure() => [.. Compare($"player with {Stories} stories", Player()), .. Compare($"story with {Chapters} chapters", Story())];

    private static IEnumerable<Figure> Compare<T>(string what, T document)
    {
        var ours = MessagePackInitialize.Options;
        var theirs = ContractlessStandardResolver.Options;
        // Each side gets bytes that it has written itself, since the two formats needn't be alike
        // and decoding has to match encoding.
        var encoded = MessagePackSerializer.Serialize(document, ours);
        var encodedByThem = MessagePackSerializer.Serialize(document, theirs);

        var writing = Race(() => MessagePackSerializer.Serialize(document, ours), () => MessagePackSerializer.Serialize(document, theirs));
        yield return new($"encode a {what}", writing.Ours, 2);
        // A ratio: 0.8 ms against 1.0 ms gives 0.8, and anything over 1 means slower than the
        // package.
        yield return new($"encode a {what}, to the package's own time", writing.Ours / writing.Theirs, 1, "times");

        var reading = Race(() => MessagePackSerializer.Deserialize<T>(encoded, ours), () => MessagePackSerializer.Deserialize<T>(encodedByThem, theirs));
        yield return new($"decode a {what}", reading.Ours, 2);
        yield return new($"decode a {what}, to the package's own time", reading.Ours / reading.Theirs, 1, "times");
    }

    /// <summary>The two take turns, so that a busy moment of the machine slows both.</summary>
    private static (double Ours, double Theirs) Race(Action ours, Action theirs)
    {
        // The runtime compiles hot code anew in the background; only then does it run at its speed.
        for (var start = Stopwatch.StartNew(); start.ElapsedMilliseconds < 800;)
        {
            ours();
            theirs();
        }

        // The list is needed: without it the query would run the whole race anew for each of the
        // two medians below.
        var times = Enumerable.Range(0, Rounds).Select(_ => (Ours: Figure.Time(ours), Theirs: Figure.Time(theirs))).ToList();
        // Each side is sorted by itself, so the two medians can come from different rounds. Of 501
        // times, index 250 has as many below as above.
        return (times.Select(time => time.Ours).Order().ElementAt(Rounds / 2), times.Select(time => time.Theirs).Order().ElementAt(Rounds / 2));
    }

    internal static PlayerModel Player()
    {
        var player = new PlayerModel { UserId = 1234567, LatestSyncTime = 1_766_000_000_000, CurDeviceInfo = new() { Model = "Desk", DeviceId = "d-1" } };
        for (var i = 0; i < Stories; i++)
        {
            var code = $"story_{i}";
            player.SimpleStoryModule.VisitedStories.Add(code);
            // A story read to its end: all 12 chapters are completed, so the current one is 13.
            // Line counts run from 201 to 212, and only chapter 1 has no checked ticket.
            player.SimpleStoryModule.StoryBriefs[code] = new()
            {
                Code = code,
                CurChapterIndex = Chapters + 1,
                CompletedChapters = Chapters,
                ChapterReadProgress = ByChapter(_ => true),
                ChapterLineCounts = ByChapter(chapter => 200 + chapter),
                TicketCheckedStatus = ByChapter(chapter => chapter > 1),
                CompletedChapterList = [.. Enumerable.Range(1, Chapters)],
            };
        }

        // Keys and counts run from 0 to 39, so no task reaches its 50 times.
        for (var i = 0; i < 40; i++)
            player.TaskModule.DailyTasks[i] = new() { FinishedCount = i, Times = 50 };
        return player;
    }

    /// <summary>
    /// Twelve chapters with 15 options, 10 attributes and 5 closets each, 360 entries in all.
    /// SavingSubject opens chapter 5 and sets choice_3, so both have to stay in here.
    /// </summary>
    internal static DetailStoryData Story() => new()
    {
        Chapters = ByChapter(chapter => new ChapterData
        {
            Index = chapter,
            ContentMD5 = "0123456789abcdef0123456789abcdef",
            LastPositionTag = $"tag_{chapter}",
            Options = Enumerable.Range(0, 15).ToDictionary(i => $"choice_{i}", i => new OptionData { Label = $"choice_{i}", Options = ["A", "B"], CurOption = ["A"] }),
            Attributes = Enumerable.Range(0, 10).ToDictionary(i => $"attribute_{i}", i => new AttributeData { Key = $"attribute_{i}", LongVal = i }),
            CurClosets = Enumerable.Range(0, 5).ToDictionary(i => $"character_{i}",
                i => new CurClosetData { Character = $"character_{i}", CurHair = "h1", CurOutfit = "o1" }),
        }),
    };

    /// <summary>
    /// Chapters count from 1, and make runs once for each, so no two chapters share an object.
    /// </summary>
    private static Dictionary<int, T> ByChapter<T>(Func<int, T> make) => Enumerable.Range(1, Chapters).ToDictionary(chapter => chapter, make);
}
