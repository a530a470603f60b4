using System.Collections;
using System.Diagnostics;
using Fablet.Engine;
using Quorvel.Loading;
using Quorvel.Scene;
using Quorvel.UI;

namespace Fablet.Desktop;

/// <summary>Reads a chapter to its end in the real window, and measures what a reader would feel.</summary>
internal sealed class AutomaticRun : Component
{
    private readonly List<float> frames = [];
    private string folder = "";
    private AutomaticReader reader = null!;
    private string scene = "";
    private int pictures;
    private double firstLine;
    private bool hasChosen, isOver;

    public static void Begin(string folder, string choices)
    {
        Directory.CreateDirectory(folder);
        var home = new SceneObject(nameof(AutomaticRun));
        home.KeepAcrossScenes();
        var run = home.Add<AutomaticRun>();
        run.folder = folder;
        run.reader = home.Add<AutomaticReader>();
        run.reader.Letters = choices;
        run.reader.Rested = run.OnRested;
        run.StartRoutine(WatchForLobby());
        run.StartRoutine(WatchForStory());
        run.StartRoutine(run.WatchForFirstLine());
    }

    private static IEnumerator WatchForLobby()
    {
        while (Scenes.FindFirst<UILobbyScene>() is null)
            yield return Wait.EndOfFrame;
        Console.WriteLine(FormattableString.Invariant($"lobby after {SecondsSinceStart():0.00} s"));
    }

    /// <summary>What the start and the story's loading take. The bars that fill between and after them take the same time on any machine.</summary>
    private static IEnumerator WatchForStory()
    {
        while (GameLoading.Instance.Status != ELoadingStatus.End)
            yield return Wait.EndOfFrame;
        var start = SecondsSinceStart();
        while (StoryLoading.Instance.Status == EStoryLoadingStatus.None)
            yield return Wait.EndOfFrame;
        var begun = SecondsSinceStart();
        while (StoryLoading.Instance.Status != EStoryLoadingStatus.End)
            yield return Wait.EndOfFrame;
        Console.WriteLine(FormattableString.Invariant($"story loaded after {start + SecondsSinceStart() - begun:0.00} s without the bars"));
    }

    private static double SecondsSinceStart()
    {
        using var process = Process.GetCurrentProcess();
        return (DateTime.Now - process.StartTime).TotalSeconds;
    }

    private IEnumerator WatchForFirstLine()
    {
        // At the end of a frame the window shows it.
        while (UIStoryScene.UIDialogue?.GetInChildren<UIDialogText>() is not { TmpText.Alpha: > 0 })
            yield return Wait.EndOfFrame;
        firstLine = SecondsSinceStart();
        Console.WriteLine(FormattableString.Invariant($"first line after {firstLine:0.00} s"));
    }

    protected override void OnUpdate()
    {
        if (firstLine > 0 && !isOver)
            frames.Add(Time.RealDelta);
        if (!isOver && firstLine > 0 && BaseOrvaneScene.CurrentSceneType != ESceneType.Story)
            End();
    }

    /// <summary>Every new background, every choice with what follows from it, and the end.</summary>
    private void OnRested(ReaderPage page, string text)
    {
        var now = StoryDisplayManager.Instance.BGManager.CurSceneName();
        if (page == ReaderPage.Text && now == scene && !hasChosen)
            return;
        hasChosen = page == ReaderPage.Choice;
        scene = now;
        WindowHost.SavePicture(Path.Combine(folder, $"{++pictures:00}_{(page == ReaderPage.Text ? now : page)}.png"));
        if (page == ReaderPage.End)
            End();
    }

    private void End()
    {
        isOver = true;
        frames.Sort();
        using var process = Process.GetCurrentProcess();
        var slow = frames[frames.Count * 99 / 100] * 1000;
        Console.WriteLine(FormattableString.Invariant($"{frames.Count} frames, 99 of 100 within {slow:0.0} ms, the longest {frames[^1] * 1000:0.0} ms"));
        Console.WriteLine($"memory {process.WorkingSet64 >> 20} MB, at most {process.PeakWorkingSet64 >> 20} MB");
        Tweens.Call(0.5f, static () => GameLoop.Quit());
    }
}
