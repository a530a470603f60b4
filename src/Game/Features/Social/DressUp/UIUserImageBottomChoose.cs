namespace Quorvel.UI;

/// <summary>A part of the figure that can be chosen, as a tab.</summary>
public sealed class UserImageTab
{
    [Field] public UserImagePart Part;

    /// <summary>Nothing is a choice, too.</summary>
    [Field] public bool HasEmpty;

    [Field] public UIUserImageTabCell TabCell = null!;
}

public sealed class UIUserImageTabCell : Component
{
    [Field] public Button Btn = null!;
    [Field] private SceneObject Normal = null!, Check = null!;

    public void SetStatus(bool active)
    {
        Check.SetActive(active);
        Normal.SetActive(!active);
    }
}

/// <summary>Things to try on, by their part.</summary>
public sealed class UIUserImageBottomChoose : Component
{
    [Field] private SceneObject Content = null!;
    [Field] private List<UserImageTab> Tabs = [];
    [Field] private UIUserImageImageChooseCellEmpty EmptyCell = null!;

    /// <summary>The first is the pattern of the others.</summary>
    [Field] private List<UIUserImageImageChooseCell> Cells = [];

    private UserImageTab? CurUserImageTab;

    public void Init()
    {
        InitTabs();
        if (Tabs.Count > 0)
            OnTab(Tabs[0]);
    }

    public void InitTabs()
    {
        foreach (var tab in Tabs)
        {
            tab.TabCell.Btn.Clicked.RemoveAllListeners();
            tab.TabCell.Btn.Clicked.AddListener(() => OnTab(tab));
        }
    }

    public void OnTab(UserImageTab tab)
    {
        CurUserImageTab = tab;
        RefreshTab(tab.Part);
        if (tab.HasEmpty)
            ShowEmptyCell(tab.Part);
        else
            HideEmptyCell();
        RefreshCells(tab.Part);
    }

    public void RefreshTab(UserImagePart part) => Tabs.ForEach(tab => tab.TabCell.SetStatus(tab.Part == part));

    public void ShowEmptyCell(UserImagePart part)
    {
        EmptyCell.Object.SetActive(true);
        EmptyCell.Init(null, part);
        if (UserImageManager.Instance.GetCurPreviewImage(part).Length == 0)
            EmptyCell.SwitchCell();
    }

    public void HideEmptyCell() => EmptyCell.Object.SetActive(false);

    public void RefreshCells(UserImagePart part)
    {
        var rows = DataEntityManager.Instance.GetUserImageInfoList(part) ?? [];
        var tried = UserImageManager.Instance.GetCurPreviewImage(part);
        for (var i = 0; i < rows.Count; i++)
        {
            var cell = CellList.At(Cells, i);
            cell.Init(rows[i], part);
            var isShown = cell.IsShow();
            cell.Object.SetActive(isShown);
            if (isShown && rows[i].ID == tried)
                cell.SwitchCell();
        }
        CellList.HideFrom(Cells, rows.Count);
        Layout.RebuildNow(Content);
    }

    public void SwitchCell(string id)
    {
        foreach (var cell in Cells)
            if (cell.Object.ActiveSelf)
                cell.SetStatus(cell.Data?.ID == id);
        EmptyCell.SetStatus(id.Length == 0);
    }

    protected override void OnEnable()
    {
        this.Listen<SwitchImageChooseEvent>(OnSwitch);
        this.Listen<RefreshUserImageBottomChooseEvent>(OnRefresh);
    }

    private void OnSwitch(SwitchImageChooseEvent chosen) => SwitchCell(chosen.ID);

    private void OnRefresh(RefreshUserImageBottomChooseEvent _)
    {
        if (CurUserImageTab is not null)
            OnTab(CurUserImageTab);
    }
}
