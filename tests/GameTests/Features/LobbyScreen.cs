using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>The project's own views over an empty lobby.</summary>
internal sealed class LobbyScreen : IDisposable
{
    private readonly ReadingScreen screen;

    public LobbyScreen(int width = 1080, int height = 1920)
    {
        screen = new ReadingScreen(width, height);
        Enter(ESceneType.Lobby);
    }

    public GameWorld World => screen.World;

    /// <summary>The views believe to be there.</summary>
    public void Enter(ESceneType scene) => OrvaneSceneDirector.Instance.CurScene = new EmptyScene(scene);

    public void Run(float seconds) => World.Host.Run(seconds);

    public void Tap(SceneObject target) => screen.Tap(target);

    public void TapAtOnce(SceneObject target) => screen.TapAtOnce(target);

    /// <summary>A button of the view, by its name.</summary>
    public void Tap<T>(string button) where T : Component =>
        Tap(Scenes.FindFirst<T>()?.Object.FindDeep(button) ?? throw new InvalidOperationException($"{typeof(T).Name} shows no {button}."));

    /// <summary>What the disk holds if the program dies now. A worker may be writing: all of it is of one moment.</summary>
    public void Leave(string folder)
    {
        for (var isWhole = false; !isWhole;)
        {
            if (Directory.Exists(folder))
                Directory.Delete(folder, recursive: true);
            var files = Files();
            try
            {
                foreach (var (file, _) in files)
                {
                    var copy = Path.Combine(folder, Path.GetRelativePath(Storage.PersistentFolder, file));
                    Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
                    File.Copy(file, copy);
                }
                isWhole = files.SequenceEqual(Files());
            }
            catch (IOException)
            {
                // Replaced meanwhile.
            }
        }

        List<(string, DateTime)> Files() => [.. new DirectoryInfo(Storage.PersistentFolder).EnumerateFiles("*", SearchOption.AllDirectories)
            .Where(file => !file.FullName.StartsWith(folder, StringComparison.Ordinal)).Select(static file => (file.FullName, file.LastWriteTimeUtc)).Order()];
    }

    /// <summary>The program ends and begins anew, with the same player at the same server.</summary>
    /// <param name="folder">What was left on the disk; without it all that is there.</param>
    public void StartAgain(string? folder = null)
    {
        var (token, user) = (RequestManager.Instance.GetRequestModel().CommonData!.Token, PlayerDataManager.Instance.UserId);
        World.Restart(folder);
        ReadingScreen.UseContent();
        DataEntityManager.Instance.Reload();
        UIChiefDirector.Load();
        GameWorld.LogIn(new SimplePlayerModel { UserId = user });
        RequestManager.Instance.GetRequestModel().CommonData!.Token = token;
    }

    /// <summary>For whoever wants to look at it, beside the test program.</summary>
    public void Save(string name)
    {
        var folder = Path.Combine(AppContext.BaseDirectory, "events");
        Directory.CreateDirectory(folder);
        World.Host.SavePicture(Path.Combine(folder, name + ".png"));
    }

    public void Dispose() => screen.Dispose();

    private sealed class EmptyScene(ESceneType type) : IOrvaneScene
    {
        public Camera? MainCamera => null;

        public ESceneType SceneType => type;

        public void OnEnter() { }

        public void OnExit() { }
    }
}
