using System.Diagnostics;
using Fablet.Engine;
using Quorvel.CoreUtil;
using Quorvel.UserData;

namespace Fablet.Bench;

/// <summary>What a reader's progress costs the frame in which it is saved. The disk has to take no part in that frame.</summary>
public sealed class SavingSubject : ISubject
{
    private const string Code = "story_1";
    private const int Lines = 401;

    public string Name => "saving";

    public IEnumerable<Figure> Measure()
    {
        var earlierFolder = Storage.PersistentFolder;
        var folder = Directory.CreateTempSubdirectory("fablet-bench-").FullName;
        Storage.PersistentFolder = folder;
        using var host = new HeadlessHost();
        TimeUtil.SetupStartPoint(DateTime.UtcNow);
        var player = PlayerDataManager.Instance;
        player.Init(ProtocolSubject.Player());
        player.InitStoryDetail(Code, ProtocolSubject.Story());
        var story = StoryDirector.Instance.SDM;
        story.InitCurStoryChapter(Code, 5);

        // The runtime compiles hot code anew in the background; only then does it run at its speed.
        for (var start = Stopwatch.StartNew(); start.ElapsedMilliseconds < 2000;)
            ReadLine();
        var times = new List<double>();
        for (var line = 0; line < Lines; line++)
        {
            times.Add(Figure.Time(ReadLine));
            // Readers are slower than this, and the worker has to get its turn.
            Thread.Sleep(2);
        }
        times.Sort();
        yield return new("read and save a line, with a player of 200 stories", times[Lines / 2], 0.5);

        LocalStorage.Flush();
        Storage.PersistentFolder = earlierFolder;
        Directory.Delete(folder, recursive: true);

        void ReadLine()
        {
            story.IncrExecuteLineCount();
            story.SetOptionList("choice_3", ["A"]);
            story.SaveLastPositionTag("quay");
            // Long enough for a save to be due.
            host.Step(2);
        }
    }
}
