using System.Text.RegularExpressions;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>Whatever readers choose, every story goes on to its end, knows all that it asks for, and has no line in vain.</summary>
public sealed partial class RandomReadersTests : IDisposable
{
    private const int Readers = 100;

    private readonly Chapter chapter = new();

    /// <summary>All that the library has.</summary>
    public static TheoryData<string> Stories => [.. Directory.GetDirectories(Scripts).Select(static folder => Path.GetFileName(folder)).Order()];

    private static string Scripts => Path.Combine(ProjectFolder.Root, "content/Stories/StoryScripts/Raw");

    public void Dispose() => chapter.Dispose();

    [Theory, MemberData(nameof(Stories))]
    public void EveryWayLeadsToTheEndAndEveryLineIsOnOne(string story)
    {
        ReadingScreen.UseContent();
        var scripts = ReadChapters(story);
        var unread = scripts.Select(FindSpoken).ToArray();
        var director = StoryDirector.Instance;
        for (var reader = 0; reader < Readers; reader++)
        {
            var random = new Random(reader);
            chapter.Display.Pick = (_, options) => random.Next(options.Count);
            PlayerDataManager.Instance.Init(new PlayerModel());
            director.SwitchChapter(story);
            for (var i = 0; i < scripts.Length; i++)
            {
                director.ChapterIndex = i + 1;
                director.SDM.InitCurStoryChapter(story, i + 1);
                chapter.Display.Transcript.Clear();
                director.RunChapter(scripts[i], line => unread[i].Remove(line.TextLineCount));
                Assert.True(director.IsEnding(), $"Reader {reader} is stuck in chapter {i + 1} behind: {chapter.Display.Transcript.LastOrDefault()}");
            }
        }
        Assert.All(unread, Assert.Empty);
        // What else is logged comes from the missing screen.
        Assert.DoesNotContain(chapter.World.Faults, static fault => fault.StartsWith("Does not contain attribute"));
    }

    /// <summary>In their order, without the rooms to search: that takes a screen.</summary>
    internal static string[] ReadChapters(string story) =>
        [.. Directory.GetFiles(Path.Combine(Scripts, story), "*.fablet").Order()
            .Select(static file => Search().Replace(File.ReadAllText(file), ""))];

    /// <summary>What people say, by its line in the script. Questions belong to their choice.</summary>
    private static Dictionary<int, string> FindSpoken(string script)
    {
        var lines = script.Split('\n');
        return lines.Index().Where(line => Speech().IsMatch(line.Item) && !lines[line.Index - 1].StartsWith("*Start"))
            .ToDictionary(static line => line.Index + 1, static line => line.Item);
    }

    [GeneratedRegex(@"^\w+[^.:]*: ")]
    private static partial Regex Speech();

    [GeneratedRegex(@"(?s)\*StartPlayMiniGame.*?\*EndPlayMiniGame.*?\n")]
    private static partial Regex Search();
}
