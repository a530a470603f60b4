namespace Quorvel.UserData;

/// <summary>
/// Owns the player's document and what every story remembers of its reader. Others read and change both in place, through here, and
/// mark what they changed. Main thread only.
/// </summary>
public sealed partial class PlayerDataManager : Singleton<PlayerDataManager>
{
    private PlayerModel? playerModel;
    private bool isDocumentChanged;

    // In the order in which they were first changed.
    private readonly List<string> changedStories = [];

    /// <summary>Unix milliseconds.</summary>
    public long LoginTimeBeforeThisLogin { get; set; }

    /// <summary>0 before the login.</summary>
    public int UserId => playerModel?.UserId ?? 0;

    /// <summary>Something waits to be saved.</summary>
    public bool IsChanged => isDocumentChanged || changedStories.Count > 0;

    private PlayerModel Document => playerModel ?? throw new InvalidOperationException("No player has logged in.");

    public void Init(PlayerModel playerModel)
    {
        this.playerModel = playerModel;
        completedChaptersOfAllStories = null;
    }

    public bool IsValid() => playerModel is not null;

    /// <summary>The document changed: it is saved soon.</summary>
    public void UpdateDirtyFlag() => isDocumentChanged = true;

    /// <summary>What the story remembers changed.</summary>
    public void UpdateDirtyFlag(string? code)
    {
        if (!string.IsNullOrEmpty(code) && !changedStories.Contains(code))
            changedStories.Add(code);
    }

    public void ResetDirtyFlag()
    {
        isDocumentChanged = false;
        changedStories.Clear();
    }
    /// <summary>Written with the next frame.</summary>
    public void Save() { }
}
