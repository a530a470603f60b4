using System.Diagnostics;
using System.Numerics;
using Fablet.Engine;

namespace Fablet.Bench;

/// <summary>From a tap to the first frame of the next line, over the first chapter with its real pictures.</summary>
public sealed class TapSubject : ISubject
{
    private const string Story = "S001";

    public string Name => "tap";

    public IEnumerable<Figure> Measure()
    {
        using var host = new HeadlessHost();
        var director = StoryPage.Open(Story);
        director.InitStory();
        Wait();

        var frames = new List<double>();
        while (!director.IsEnding())
        {
            var place = UIStoryScene.UIDialogue!.GetInChildren<UIChoiceBtn>()?.Object.Box.ToScreen(Vector2.Zero) ?? new Vector2(540, 960);
            var line = director.ScriptInterpreter.CurLineComp;
            var start = Stopwatch.GetTimestamp();
            host.Tap(place);
            var seconds = Stopwatch.GetElapsedTime(start);
            if (director.ScriptInterpreter.CurLineComp != line)
                frames.Add(seconds.TotalMilliseconds);
            Wait();
        }
        frames.Sort();
        if (frames.Count == 0)
            throw new InvalidOperationException("No tap took the story on.");
        yield return new($"work of {frames.Count} taps that go on, half of them", frames[frames.Count / 2], 5, "ms");
        yield return new("nine of ten", frames[frames.Count * 9 / 10], 16, "ms");
        yield return new("the longest", frames[^1], 33, "ms");

        void Wait()
        {
            for (var i = 0; i < 30; i++)
                host.Step(0.1f);
        }
    }
}
