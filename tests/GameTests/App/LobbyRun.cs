using System.Text.Json.Nodes;
using Fablet.Engine;
using Quorvel.Scene;

namespace Fablet.GameTests;

/// <summary>The lobby as players come into it, with the stories that came with the game.</summary>
internal sealed class LobbyRun : IDisposable
{
    /// <param name="asNewPlayer">Leaves the choice open that greets new players.</param>
    public LobbyRun(
        int width = 720, int height = 1280, bool asNewPlayer = false, Action<GameRun>? prepare = null, Action<JsonNode>? change = null, string[]? without = null,
        TimeProvider? clock = null)
    {
        Game = new GameRun(width, height, without, change: change, clock: clock);
        Game.Reader.Enabled = false;
        try
        {
            prepare?.Invoke(Game);
            Enter(asNewPlayer);
        }
        catch
        {
            // Or the next test would find this one's game.
            Dispose();
            throw;
        }
    }

    public GameRun Game { get; }

    public IEnumerable<string> Faults => Game.World.Faults;

    /// <summary>Waits for the lobby, and closes what greets the player.</summary>
    public void Enter(bool asNewPlayer = false)
    {
        Game.ReadUntil(static () => GameRun.IsInLobby);
        Run(1);
        if (!asNewPlayer)
            WindowManager.Instance!.DestroyAllWindow();
        Run(0.2f);
    }

    public void WaitForStory() => Game.ReadUntil(static () => BaseOrvaneScene.CurrentSceneType == ESceneType.Story && !OrvaneSceneDirector.Instance.SceneIsLoading);

    public void Run(float seconds) => Game.World.Host.Run(seconds);

    public void Tap(SceneObject target, float seconds = 1.5f)
    {
        Game.World.Host.Tap(target.Box.ToScreen(target.Box.Area.Center));
        Run(seconds);
    }

    /// <summary>A button of the view, by its name.</summary>
    public void Tap<T>(string button, float seconds = 1.5f) where T : Component =>
        Tap(Scenes.FindFirst<T>()?.Object.FindDeep(button) ?? throw new InvalidOperationException($"{typeof(T).Name} shows no {button}."), seconds);

    /// <summary>For whoever wants to look at it, beside the test program.</summary>
    public void Save(string name) => Game.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "lobby", name + ".png"));

    public void Dispose() => Game.Dispose();
}
