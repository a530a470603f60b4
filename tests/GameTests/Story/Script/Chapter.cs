using Quorvel.UserData;
using Fablet.Engine;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>Reads chapters without a screen, with a reader who picks what the test says and keeps their progress.</summary>
internal sealed class Chapter : IDisposable
{
    public Chapter()
    {
        SetStage();
        BeginAnew();
    }

    public GameWorld World { get; } = new();

    public TextStoryDisplay Display { get; private set; } = null!;

    public PlayerStoryDataManager Progress => StoryDirector.Instance.SDM;

    public static string Load(string name) => File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Story/Script/Chapters", name));

    /// <summary>Forgets all progress.</summary>
    /// <param name="picks">The letters to take from now on, one a question; then the first on offer.</param>
    public void BeginAnew(string picks = "")
    {
        PlayerDataManager.Instance.Init(new PlayerModel());
        Progress.InitCurStoryChapter("D001", 1);
        var next = 0;
        Display.Pick = (_, options) => next < picks.Length ? options.Select(option => option.ChoiceLetter![0]).ToList().IndexOf(picks[next++]) : 0;
    }

    /// <summary>The reader has an account from now on, so that everything is kept.</summary>
    public void LogIn()
    {
        GameWorld.LogIn();
        Progress.InitCurStoryChapter("D001", 1);
    }

    /// <summary>The reader closes the program and opens the same chapter another day.</summary>
    public void ComeBack()
    {
        var pick = Display.Pick;
        World.Restart();
        SetStage();
        Display.Pick = pick;
        LogIn();
    }

    /// <param name="leaveAfter">The reader leaves after so many lines of the transcript, as soon as the story waits for them.</param>
    public string[] Read(string script, int leaveAfter = int.MaxValue)
    {
        Display.Transcript.Clear();
        Display.LeaveAfter = leaveAfter;
        StoryDirector.Instance.RunChapter(script);
        return [.. Display.Transcript];
    }

    public void Dispose() => World.Dispose();

    private void SetStage()
    {
        Display = new SceneObject("display").Add<TextStoryDisplay>();
        var director = StoryDirector.Instance;
        (director.StoryCode, director.ChapterIndex) = ("D001", 1);
    }
}
