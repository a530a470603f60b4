using Fablet.Engine;
using Quorvel.Config;
using Quorvel.Loading;
using Quorvel.Scene;

namespace Fablet.GameTests;

/// <summary>The whole game without a window, from its first scene on. A reader inside reads by itself.</summary>
internal sealed class GameRun : IDisposable
{
    private readonly string previousContent = Storage.PackagedFolder;

    public GameRun(int width = 270, int height = 480)
    {
        World = new GameWorld(width, height);
        var root = AppContext.BaseDirectory;
        while (!File.Exists(Path.Combine(root, "Fablet.slnx")))
            root = Path.GetDirectoryName(root)!;
        Storage.PackagedFolder = Path.Combine(root, "artifacts/content/packaged");
        Assert.True(Directory.Exists(Storage.PackagedFolder), "The content is built with the program: build src/Desktop first.");
        Open();
    }

    public GameWorld World { get; }

    /// <summary>What was read, page by page; choices by their letter.</summary>
    public List<string> Pages { get; } = [];

    public AutomaticReader Reader { get; private set; } = null!;

    /// <summary>Called for every page that rests on the screen.</summary>
    public Action<ReaderPage>? OnPage { get; set; }

    /// <summary>Starts the game anew where it was closed.</summary>
    public void Restart()
    {
        World.Restart();
        Open();
    }

    /// <summary>Goes on until the condition holds.</summary>
    public void ReadUntil(Func<bool> condition)
    {
        for (var seconds = 0f; seconds < 600; seconds += 0.05f)
        {
            if (condition())
                return;
            World.Host.Step(0.05f);
            // What other threads do takes real time.
            if (GameLoading.Instance.Status < ELoadingStatus.End)
                Thread.Sleep(1);
        }
        Assert.Fail($"The story stands still after \"{Pages.LastOrDefault()}\". {string.Join('\n', World.Faults)}");
    }

    public void ReadToTheEnd() => ReadUntil(() => StoryDirector.Instance.IsEnding() && Pages[^1] == "end");

    public void Dispose()
    {
        World.Dispose();
        Storage.PackagedFolder = previousContent;
    }

    private void Open()
    {
        LauncherScene.Open();
        var home = new SceneObject("reader");
        home.KeepAcrossScenes();
        Reader = home.Add<AutomaticReader>();
        Reader.Rested = (page, text) =>
        {
            Pages.Add(page == ReaderPage.End ? "end" : text);
            OnPage?.Invoke(page);
        };
    }
}
