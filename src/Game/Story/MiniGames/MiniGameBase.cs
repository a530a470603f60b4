namespace Quorvel.MiniGame;

/// <summary>A game that a chapter holds in place of some of its lines.</summary>
public abstract class MiniGameBase(int uniqueID, int gameSheet, string gameType, string tag)
{
    /// <summary>Its place among the games of the chapter.</summary>
    public int UniqueID { get; } = uniqueID;

    /// <summary>The row of its table.</summary>
    public int GameSheet { get; } = gameSheet;

    public string GameType { get; } = gameType;

    /// <summary>What the reader has reached in it is saved under this name.</summary>
    public string Tag { get; } = tag;

    /// <summary>The story has come to the game.</summary>
    public virtual void Init(LineGroupPlayMiniGame group) { }

    /// <summary>The screen is covered: the game may take the story's place.</summary>
    public virtual void OnEnter() { }

    public virtual void OnExcute() { }

    /// <summary>The screen is covered again, and the story stands. Whatever the game still wants follows there; at last it ends its block.</summary>
    public virtual void OnExit() { }

    /// <summary>The reader leaves the story in the middle of the game.</summary>
    public virtual void OnFastExit() { }

    /// <summary>True: there is nothing left to play, and the game has gone on by itself.</summary>
    public virtual bool CheckOver() => false;
}

/// <summary>A game that begins as soon as it is entered, and whose end takes the story on.</summary>
public abstract class MiniGameNormal(int uniqueID, int gameSheet, string gameType, string tag) : MiniGameBase(uniqueID, gameSheet, gameType, tag)
{
    protected bool AutoExcute { get; init; } = true;

    public override void OnEnter()
    {
        if (AutoExcute)
            OnExcute();
    }

    public override void OnExit() => StoryDirector.Instance.ScriptInterpreter.EndExecute();
}
