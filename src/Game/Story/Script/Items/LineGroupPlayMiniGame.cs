/// <summary>"*StartPlayMiniGame" to "*EndPlayMiniGame": a mini-game takes over and has these lines spoken when it wants.</summary>
public sealed class LineGroupPlayMiniGame(LineComponent? parent = null) : LineGroup(parent)
{
    private Action? onPreExitGroup;
    private string? tag;

    public override LineType Type => LineType.GroupPlayMiniGame;

    /// <summary>What the game is about, as the script describes it.</summary>
    public string _parseString { get; set; } = "";

    /// <summary>The template that the game is played in.</summary>
    public string _prefab { get; set; } = "";

    public string? Tag => tag;

    /// <summary>Empty when the script has none.</summary>
    public LineGroupLoopDialog _LoopDialog { get; private set; } = new();

    public LineGroupMiniGameDialog _MiniDialog { get; } = new();

    /// <summary>Under this id the game was announced when the chapter was compiled.</summary>
    public int UniqueID { get; private set; }

    /// <summary>Called each time that lines started by the game have ended.</summary>
    public void AddPreExitGroup(Action callback)
    {
        // A block that is read again starts its game again.
        onPreExitGroup -= callback;
        onPreExitGroup += callback;
    }

    public override void OrganizeGroup()
    {
        foreach (var child in LineChildren)
        {
            if (child is LineGroupLoopDialog dialog)
                _LoopDialog = dialog;
            else if (child is LineTag tagLine)
                tag = tagLine.Tag;
            else
                _MiniDialog.Add(child);
        }
        UniqueID = Director.AddMiniGame(_parseString, tag);
        OrganizeLogic();
    }

    public override void OrganizeLogic() => LineChildrenLogic = [];

    /// <summary>The game ends the run of this block.</summary>
    public override void Execute()
    {
        StoryUtility.TrackTagEvent(tag);
        Director.PlayMiniGame(this);
    }

    public override void PreExitGroup() => onPreExitGroup?.Invoke();

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.Clear();

    public override void FastComplete() { }

    public override void FastCompleteWithOption(IReadOnlyList<object> param) { }
}
