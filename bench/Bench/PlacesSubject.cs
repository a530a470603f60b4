using System.Numerics;
using System.Text.RegularExpressions;
using Fablet.Content;
using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.Scene;

namespace Fablet.Bench;

/// <summary>
/// What the places of all stories cost while a reader looks at them, each with a box and somebody who speaks there, in the window of a full-HD
/// screen. Of every story the dearest place is told, and whatever costs too much. Takes three minutes.
/// </summary>
public sealed partial class PlacesSubject : ISubject
{
    /// <summary>A page may cost 30 ms a second. The window's own loop needs eight of them.</summary>
    private const double Limit = 22;

    /// <summary>Snow comes in gusts, and this is the longest way from one to the next.</summary>
    private const int RoundSeconds = 17;

    private const int Rounds = 2;

    public string Name => "places";

    public IEnumerable<Figure> Measure()
    {
        foreach (var folder in Directory.GetDirectories(Path.Combine(ProjectFolder.Root, "content/Stories/StoryScripts/Raw")).Order())
        {
            var costs = new List<Figure>();
            var resting = 0.0;
            using (var host = new HeadlessHost(558, 993))
            {
                var pages = Directory.GetFiles(folder, "*.fablet").Order().SelectMany(Pages).OrderBy(static page => page.IsTold).DistinctBy(static page => page.Place);
                foreach (var place in Visit(host, Path.GetFileName(folder), [.. pages]))
                {
                    costs.Add(new(place, Enumerable.Range(0, Rounds).Min(_ => WorkBeforeReader(host)), Limit, "ms/s"));
                    host.Run(90);
                    resting = Math.Max(resting, Enumerable.Range(0, Rounds).Min(_ => Work(host, 5)));
                }
                SimpleSingletons.DestroyAll();
            }
            var dearest = costs.MaxBy(static cost => cost.Value);
            foreach (var cost in costs.Where(cost => cost == dearest || cost.Value > Limit))
                yield return cost;
            yield return new($"{Path.GetFileName(folder)} after a minute without a tap", resting, 2, "ms/s");
        }
    }

    /// <summary>Answers the name of each place when it stands on the screen.</summary>
    private static IEnumerable<string> Visit(HeadlessHost host, string story, List<Page> pages)
    {
        host.ShowFrames();
        var director = StoryPage.Open(story);
        DataEntityManager.Instance.EnterStory(story);
        DataEntityManager.Instance.EnableDebugStory(true);
        director.RunChapter($"*Start\n{string.Join('\n', pages.Select(static page => page.Script))}\n*Finish\n");
        StoryScene.SceneCamera!.Object.SetActive(true);
        foreach (var page in pages)
        {
            host.Run(8);
            if (!page.Place.StartsWith($"{story} {StoryDisplayManager.Instance.BGManager.CurSceneName()}"))
                throw new InvalidOperationException($"{page.Place} doesn't show.");
            yield return page.Place;
            host.Tap(new Vector2(Screen.Width / 2f, Screen.Height * 0.6f));
        }
    }

    private static double WorkBeforeReader(HeadlessHost host)
    {
        // Who moves the pointer is still there.
        Input.Add(new InputEvent(InputKind.PointerMove, Vector2.Zero));
        return Work(host, RoundSeconds);
    }

    /// <summary>Of a second.</summary>
    private static double Work(HeadlessHost host, int seconds) => Figure.Work(() => host.Run(1), seconds);

    /// <summary>All places of a chapter, and the states that it gives them, with the lines that are spoken there.</summary>
    private static IEnumerable<Page> Pages(string file)
    {
        var (scene, state) = ("", "");
        foreach (var line in File.ReadLines(file))
            if (line.StartsWith("*Scene "))
                (scene, state) = (line, "");
            else if (line.StartsWith("*ChangeSceneAnim "))
                state = line;
            else if (scene.Length > 0 && Speech().IsMatch(line))
            {
                var place = $"{Path.GetFileName(file)[..4]} {scene.Split(' ')[^1]} {State().Match(state).Groups[1]}".TrimEnd();
                yield return new(place, $"{scene}\n{state}\n{line}", line.StartsWith("Narrator"));
            }
    }

    [GeneratedRegex(@"^[A-Z]\w*(\[\w+\])?(\{Position \w+\})?(\(\w+\))?: ")]
    private static partial Regex Speech();

    [GeneratedRegex(@"Anim (\w+)")]
    private static partial Regex State();

    /// <param name="IsTold">Nobody is there but the narrator.</param>
    private readonly record struct Page(string Place, string Script, bool IsTold);
}
