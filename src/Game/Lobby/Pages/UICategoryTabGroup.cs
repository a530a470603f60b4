namespace Quorvel.UI;

public sealed class UICategoryTabCell : Component
{
    private const string TextId = "Tag_";

    [Field] private Button Btn = null!;
    [Field] private SceneObject Normal = null!, Check = null!;
    [Field] private UITextLocalization NormalText = null!, CheckText = null!;

    public string TabName { get; private set; } = "";

    public void Init(string tabName, Action<string>? callBack)
    {
        TabName = tabName;
        Btn.Clicked.RemoveAllListeners();
        Btn.Clicked.AddListener(() => callBack?.Invoke(TabName));
        Object.SetActive(true);
        NormalText.text = CheckText.text = TextId + tabName;
        SwitchTab(false);
    }

    public void SwitchTab(bool isOn)
    {
        Check.SetActive(isOn);
        Normal.SetActive(!isOn);
    }
}

/// <summary>The tags of the library, one of them chosen.</summary>
public sealed class UICategoryTabGroup : Component
{
    [Field] private UICategoryTabCell CategoryTabCellTemplate = null!;
    [Field] private UIRect Content = null!;

    private readonly List<UICategoryTabCell> CategoryTabCellList = [];
    private List<string> TabList = [];
    private Action<string>? TabCallBack;

    public void Init(List<string>? tabList, Action<string>? tabCallBack)
    {
        (TabList, TabCallBack) = (tabList ?? [], tabCallBack);
        CategoryTabCellTemplate.Object.SetActive(false);
        HideAllTab();
        for (var i = 0; i < TabList.Count; i++)
        {
            if (i == CategoryTabCellList.Count)
                CategoryTabCellList.Add(CategoryTabCellTemplate.Instantiate(Content.Object));
            CategoryTabCellList[i].Init(TabList[i], OnTab);
        }
    }

    public void HideAllTab() => CellList.HideFrom(CategoryTabCellList, 0);

    public void OnTab(string tabName)
    {
        for (var i = 0; i < TabList.Count; i++)
        {
            var isChosen = CategoryTabCellList[i].TabName == tabName;
            CategoryTabCellList[i].SwitchTab(isChosen);
            if (!isChosen)
                continue;
            // The edge may have cut the tab that was tapped.
            Layout.RebuildNow(Content);
            Content.Object.GetInParents<ScrollView>()?.Reveal(CategoryTabCellList[i].Object.Box);
            TabCallBack?.Invoke(tabName);
        }
    }

    public void ScrollToTag(string tabName)
    {
        // Before the strip has first shown, all its tabs lie at one place.
        Layout.RebuildNow(Content);
        if (CategoryTabCellList.Take(TabList.Count).FirstOrDefault(tab => tab.TabName == tabName) is { } tab)
            Content.AnchoredPosition = Content.AnchoredPosition with { X = Math.Min(0, 40 - tab.Object.Box.AnchoredPosition.X + tab.Object.Box.Width / 2) };
    }
}
