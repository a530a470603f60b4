using System.Globalization;
using Quorvel.Scene;
using Quorvel.UI;

namespace Quorvel.MiniGame;

/// <summary>The game that is on screen has been played to its end.</summary>
public sealed class MiniGameOverEvent(string gameType) : TamberGameEvent
{
    public readonly string _gameType = gameType;
}

/// <summary>Knows the games of the chapter, and lets each take the story's place on the screen when its turn comes.</summary>
public sealed class MiniGameMain
{
    private static SceneObject? rootUI;
    private readonly List<MiniGameBase?> miniGames = [];
    private bool isListening;

    /// <summary>The view in which games show themselves. Null before the first.</summary>
    public static SceneObject? RootUI => rootUI.Alive() ? rootUI : null;

    /// <summary>The block that the story stands at.</summary>
    public LineGroupPlayMiniGame? GroupMiniGame { get; private set; }

    /// <summary>0 when none is played.</summary>
    public int IndexMiniGameID { get; private set; }

    /// <summary>The game on screen.</summary>
    public MiniGameBase? IndexMiniGame { get; private set; }

    /// <param name="parseString">Type and number of the game, as in "SearchGame_2".</param>
    /// <returns>The id under which it is started.</returns>
    public int AddMiniGame(string parseString, string? tag)
    {
        var parts = parseString.Split('_', 2);
        if (!int.TryParse(parts.ElementAtOrDefault(1), CultureInfo.InvariantCulture, out var sheet))
            LogUtil.Error("Load MiniiGame Error, SheetIID is null : " + parseString);
        var id = miniGames.Count;
        // Without a tag of its own the game is remembered by what it is.
        miniGames.Add(ProduceFactory(parts[0], id, sheet, string.IsNullOrEmpty(tag) ? parseString : tag));
        return id;
    }

    public void SetGroupMiniGame(LineGroupPlayMiniGame group) => GroupMiniGame = group;

    /// <summary>Null also for a kind of game that there isn't.</summary>
    public MiniGameBase? GetMiniGameByID(int gameUniqueID) => miniGames.ElementAtOrDefault(gameUniqueID);

    public MiniGameBase? GetMiniGame(int gameUniqueID) => GetMiniGameByID(gameUniqueID);

    /// <summary>The last game of that type.</summary>
    public MiniGameBase? GetGameFromBehind(string gameType) => miniGames.FindLast(game => game?.GameType == gameType);

    /// <summary>Starts the game of the present block. A game that can't be played costs the reader only itself.</summary>
    public void OnEnter(int gameUniqueID)
    {
        if (GroupMiniGame is not { } group)
            return;
        var hasScreen = StoryDisplayManager.Instance.HasScreen && UIChiefDirector.HasInstance();
        if (GetMiniGameByID(gameUniqueID) is not { } game || !hasScreen)
        {
            if (hasScreen)
                LogUtil.Error($"[MiniGameMain] There is no game {group._parseString}: the story goes on without it");
            group.EndExecute();
            return;
        }
        game.Init(group);
        if (game.CheckOver())
            return;
        (IndexMiniGame, IndexMiniGameID) = (game, gameUniqueID);
        Listen(true);
        UILoadingToMiniGame.Cover(() =>
        {
            // Whoever left the story meanwhile has left the game, too.
            if (IndexMiniGame != game)
                return;
            ShowRoot();
            game.OnEnter();
            BaseOrvaneScene.CurrentScene?.EnterMiniGame(game.GameType);
        });
    }

    public void OnExcute(string gameType) { }

    /// <summary>Back to the story.</summary>
    public void OnExit(string gameType)
    {
        Listen(false);
        var game = IndexMiniGame;
        UILoadingToMiniGame.Cover(() =>
        {
            if (game is null || IndexMiniGame != game)
                return;
            Leave(gameType);
            game.OnExit();
        });
    }

    /// <summary>The story is left in the middle of the game.</summary>
    public void OnFastExit(string gameType)
    {
        var game = IndexMiniGame;
        Leave(gameType);
        game?.OnFastExit();
    }

    /// <summary>Forgets all games: the chapter is compiled anew.</summary>
    public void Clear()
    {
        if (IndexMiniGame is { } playing)
            OnFastExit(playing.GameType);
        miniGames.Clear();
    }

    public void MiniGameOver() => (IndexMiniGame, IndexMiniGameID) = (null, 0);

    private static MiniGameBase? ProduceFactory(string gameType, int id, int sheet, string tag) =>
        gameType == SearchGame.GAEM_TYPE ? new SearchGame(id, sheet, tag) : null;

    private static void ShowRoot()
    {
        if (!rootUI.Alive())
            rootUI = UIChiefDirector.Instance?.LoadMiniGameMain();
        rootUI?.SetActive(true);
    }

    /// <summary>The story's screen stands again before the game says what follows: that may be the next game.</summary>
    private void Leave(string gameType)
    {
        Listen(false);
        MiniGameOver();
        RootUI?.SetActive(false);
        BaseOrvaneScene.CurrentScene?.LeaveMiniGame(gameType);
    }

    private void Listen(bool shouldListen)
    {
        if (shouldListen == isListening)
            return;
        isListening = shouldListen;
        if (shouldListen)
            TamberEventManager.AddListener<MiniGameOverEvent>(OnMiniGameOver);
        else
            TamberEventManager.RemoveListener<MiniGameOverEvent>(OnMiniGameOver);
    }

    private void OnMiniGameOver(MiniGameOverEvent over) => OnExit(over._gameType);
}
