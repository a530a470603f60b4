using System.Runtime.CompilerServices;
using Quorvel;
using Fablet.Engine;
using Server.Models.Data;

namespace Fablet.GameTests.Story.Script;

/// <summary>Reads chapters without a screen, with a reader who picks what the test says and keeps their progress.</summary>
internal sealed class Chapter : IDisposable
{
    public Chapter()
    {
        Display = new SceneObject("display").Add<TextStoryDisplay>();
        var director = StoryDirector.Instance;
        (director.StoryCode, director.ChapterIndex) = ("D001", 1);
        BeginAnew();
    }

    public GameWorld World { get; } = new();

    public TextStoryDisplay Display { get; }

    public Quorvel.UserData.PlayerStoryDataManager Progress => StoryDirector.Instance.SDM;

    public static string Load(string name, [CallerFilePath] string here = "") =>
        File.ReadAllText(Path.Combine(Path.GetDirectoryName(here)!, "Chapters", name));

    /// <summary>Forgets all progress.</summary>
    public void BeginAnew()
    {
        Progress.Use(new BriefStoryData(), new DetailStoryData());
        Progress.InitCurStoryChapter("D001", 1);
    }

    /// <param name="picks">The letters to take, one a question; then the first on offer.</param>
    public IReadOnlyList<string> Read(string script, string picks = "")
    {
        var next = 0;
        Display.Pick = (_, options) => next < picks.Length ? options.Select(option => option.ChoiceLetter![0]).ToList().IndexOf(picks[next++]) : 0;
        Display.Transcript.Clear();
        StoryDirector.Instance.RunChapter(script);
        return Display.Transcript;
    }

    public void Dispose() => World.Dispose();
}
