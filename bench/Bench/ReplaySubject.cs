/*
 * Measures how long a chapter of 3000 lines takes to come back when its reader had left it at the
 * end. Reopen sets the saved line and runs the script, and the time of parsing alone is taken off
 * the result. Player data and the chapter must be set up before the first Reopen.
 */
using Fablet.Engine;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.Bench;

/// <summary>How long a reader waits for a chapter that they left at its end, and for the next line after a tap.</summary>
public sealed class ReplaySubject : ISubject
{
    private const int Rounds = 9;
    private const int Lines = 3000;

    public string Name => "replay";

    public IEnumerable<Figure> Measure()
    {
        using var host = new HeadlessHost();
        var display = new SceneObject("display").Add<TextStoryDisplay>();
        PlayerDataManager.Instance.Init(new PlayerModel());
        var director = StoryDirector.Instance;
        (director.StoryCode, director.ChapterIndex) = ("D001", 1);
        director.SDM.InitCurStoryChapter("D001", 1);
        display.LeaveAfter = 0;

        var script = $"*Start\n{string.Concat(Enumerable.Range(0, Lines).Select(Line))}Narrator: The end.\n*Finish\n";
        // Unmeasured rounds, so that the first compilation of the code stays out of the medians.
        for (var i = 0; i < Rounds; i++)
            Reopen();
        var compiling = Figure.Time(() => ANTLRManager.GetParsedRoot(script), Rounds);
        var whole = Figure.Time(Reopen, Rounds);
        yield return new($"silent replay of {Lines} lines, without compiling in {compiling:0} ms", whole - compiling, 100, "ms");

        void Reopen()
        {
            // Set anew before every run, so that each round starts from the same saved line.
            director.SDM.SetCurChapterLine(Lines);
            director.RunChapter(script);
        }
    }

    /// <summary>
    /// Every five lines hold a tag, a music command, an attribute and two spoken lines. The number
    /// keeps tags and attribute marks unique.
    /// </summary>
    private static string Line(int number) => (number % 5) switch
    {
        0 => $"#Tag_D001_{number}\n",
        1 => "*PlayMusic calm\n",
        2 => $"*AddAttribute Courage 1 #Attr_{number}\n",
        _ => "Anna(smile): The tide is coming in.\n",
    };
}
