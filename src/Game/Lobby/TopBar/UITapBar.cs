namespace Quorvel.UI;

/// <summary>Tabs with a line that slides below the chosen one.</summary>
public sealed class UITapBar : Component
{
    private const float HalfLine = 60;

    [Field] private UIRect BottomLine = null!;
    [Field] private List<SceneObject> TabList = [];

    /// <summary>Of each tab, as it looks when chosen and when not.</summary>
    [Field] private List<SceneObject> TabSelectedTexts = [], TabUnSelectedTexts = [];

    [Field] private float MoveDuration = 0.3f;

    private Tween? moving;

    /// <summary>-1: none.</summary>
    public int CurIndex { get; private set; } = -1;

    public int TapCount { get; private set; }

    public Dictionary<int, Action> TapActions { get; } = [];

    /// <summary>Without a chosen tab: the next choice acts in any case.</summary>
    public void Init()
    {
        CurIndex = -1;
        TapCount = TabList.Count;
        MoveLine(0, 0);
    }

    public void RegisterTapAction(int index, Action action) => TapActions[index] = action;

    public void ToggleSort(int index)
    {
        if (index == CurIndex)
            return;
        CurIndex = index;
        MoveLine(MoveDuration, index);
        for (var i = 0; i < TapCount; i++)
        {
            TabSelectedTexts[i].SetActive(i == index);
            TabUnSelectedTexts[i].SetActive(i != index);
        }
        if (TapActions.TryGetValue(index, out var action))
            action();
    }

    /// <summary>Tabs are as wide as the first one.</summary>
    public Tween? MoveLine(float duration, int index)
    {
        var width = TabList[0].Box.Width;
        if (width == 0)
            width = Screen.Width / 2;
        var x = width * index + (width * 0.5f - HalfLine);
        moving?.Kill();
        if (duration > 0)
            return moving = BottomLine.AnchorXTo(x, duration).OwnedBy(this);
        BottomLine.AnchoredPosition = BottomLine.AnchoredPosition with { X = x };
        return moving = null;
    }
}
