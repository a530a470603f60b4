using Quorvel.Config.Remote;

namespace Quorvel.UI;

/// <summary>The parts of a story's series on a wheel. Picking another one turns the story's page to it.</summary>
public sealed class UIStoryLauncherSeries : Component
{
    private const string Code = "Code";

    [Field] private CircleScrollRect CircleScroll = null!;
    [Field] private SceneObject Circle = null!;

    private List<string> StoryList = [];
    private int CurDataIndex = -1;

    public bool IsOpen { get; private set; }

    private List<UICircleCell> Cells => [.. CircleScroll.Object.GetAllInChildren<UICircleCell>(includeInactive: true)];

    /// <summary>Hidden for stories without other parts.</summary>
    public void InitSeries(List<string>? stories, string curStory)
    {
        Object.SetActive(stories is { Count: > 1 });
        if (stories is not { Count: > 1 })
            return;
        (StoryList, CurDataIndex) = (stories, -1);
        foreach (var cell in Cells)
        {
            cell.Btn.Clicked.RemoveAllListeners();
            cell.Btn.Clicked.AddListener(() => OnCellButton(cell.contentListIndex, isChange: true));
            cell.CanvasGroup.Alpha = 1;
        }
        OnCellButton(Math.Max(0, stories.IndexOf(curStory)), isChange: false);
        ChangeState(false);
        Refresh();
    }

    public void Refresh()
    {
        if (StoryList.Count > 0)
            CircleScroll.Init([.. StoryList.Select(static (code, index) => new CircleScrollData { Index = index + 1, Extra = { [Code] = code } })], CurDataIndex, 1);
    }

    public void ChangeState(bool isOpen)
    {
        IsOpen = isOpen;
        Circle.SetActive(isOpen);
    }

    public void OnButton()
    {
        ChangeState(!IsOpen);
        // By key the way to the parts would lead round the whole page.
        if (IsOpen && Focus.ShowsRing)
            Focus.Set(Cells.Find(cell => cell.contentListIndex == CurDataIndex && Focus.IsReachable(cell.Btn))?.Btn ?? Focus.Current, showsRing: true);
    }

    public void OnCellButton(int index, bool isChange)
    {
        if (index == CurDataIndex)
            return;
        CurDataIndex = index;
        foreach (var cell in Cells)
            cell.SetCheck(cell.contentListIndex == index, index);
        if (isChange)
            TamberEventManager.Raise(new JumpStoryLauncherViewEvent(StoryList[index]));
    }
}

/// <summary>A part of the series: its number, and a lock while the part before isn't read to its end.</summary>
public sealed class UICircleCell : CircleScrollRectItemBase
{
    /// <summary>Degrees from its place at which a part that leaves the wheel can be seen fully, and no more.</summary>
    private const float AlphaSensitivity = 50, AlphaThreshold = 18;

    [Field] public Button Btn = null!;
    [Field] public CanvasGroup CanvasGroup = null!;
    [Field] private Label NameText1 = null!, NameText2 = null!;
    [Field] private SceneObject Normal = null!, Check = null!, Lock1 = null!, Lock2 = null!;

    private string Code = "";
    private int CurDataIndex;

    public override void UpdateContent(CircleScrollData data, int index)
    {
        base.UpdateContent(data, index);
        NameText1.Text = NameText2.Text = data.Index.ToString();
        if (data.Extra.TryGetValue("Code", out var code))
            InitCell((string)code);
        SetCheck(index == CurDataIndex, CurDataIndex);
    }

    public void InitCell(string code)
    {
        Code = code;
        if (GameConfigManager.Instance.GetStoryData(code) is not null)
            Refresh();
    }

    public void Refresh()
    {
        var isLocked = GameConfigManager.Instance.IsNeedPreviousStory(Code);
        Lock1.SetActive(isLocked);
        Lock2.SetActive(isLocked);
    }

    /// <summary>A day's pass for this part.</summary>
    public void OnButton() => UIPopDayPassCard.OpenFor(Code);

    public override void SetCheck(bool isCheck, int curDataIndex)
    {
        CurDataIndex = curDataIndex;
        Normal.SetActive(!isCheck);
        Check.SetActive(isCheck);
    }

    public override void ShowItem(bool isShow, float targetAngle)
    {
        var way = Math.Abs(curAngle - targetAngle);
        if (isShow)
            ChangeState(1);
        else if (way < AlphaSensitivity)
            ChangeState(way < AlphaThreshold ? 0 : (way - AlphaThreshold) / (AlphaSensitivity - AlphaThreshold));
    }

    /// <summary>What can't be seen can't be tapped.</summary>
    private void ChangeState(float alpha) => (CanvasGroup.Alpha, CanvasGroup.BlocksPointer) = (alpha, alpha > 0);
}
