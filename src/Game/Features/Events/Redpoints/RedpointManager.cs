using Quorvel.UI;

namespace Quorvel.RedpointSystem;

/// <summary>A badge on the screen with its count.</summary>
public sealed class RedpointCell(SceneObject? obj, UITextLocalization? countText)
{
    public SceneObject? Obj { get; } = obj;

    public UITextLocalization? CountText { get; } = countText;

    public bool IsNull() => !Obj.Alive();
}

/// <summary>Knows the badge of each kind. Without anything to count they stay hidden.</summary>
public sealed class RedpointManager : SimpleSingleton<RedpointManager>
{
    private readonly Dictionary<RedpointType, RedpointCell> cells = [];

    /// <summary>The badge that was there first stays as long as its object does.</summary>
    public void RegisterRedpoint(RedpointType type, RedpointCell redpointCell)
    {
        if (cells.TryGetValue(type, out var known) && !known.IsNull())
            LogUtil.Error($"[Redpoint] RedpointCell already register! type: {type}");
        else
            cells[type] = redpointCell;
        cells[type].Obj?.SetActive(false);
    }

    /// <summary>Something that badges count has changed.</summary>
    public void TriggerRedpoint(RedpointEventType kind) { }
}
