using Quorvel.UI;

/// <summary>A list of test scripts to choose from. There are none yet.</summary>
public sealed class ScriptTest : Component
{
    [Field] private SceneObject ScriptContent = null!;
    [Field] private ScriptTestItem ItemTemplete = null!;
    [Field] private Color SelectColor;
    [Field] private Color NormalColor;

    private readonly List<ScriptTestItem> items = [];
    private List<string> paths = [];
    private int selected = -1;

    public void InitView() => UpdateScripts(paths = GetTestScripts());

    public List<string> GetTestScripts() => [];

    public void UpdateScripts(List<string> scripts)
    {
        for (var i = 0; i < scripts.Count; i++)
            GetOrCreateItem(i).Init(scripts[i], i, OnClickItem);
        CellList.HideFrom(items, scripts.Count);
        selected = -1;
        RefreshItem();
        Layout.RebuildNow(ScriptContent);
    }

    public ScriptTestItem GetOrCreateItem(int i)
    {
        if (i >= items.Count)
            items.Add(ItemTemplete.Object.Instantiate(ScriptContent).Get<ScriptTestItem>()!);
        items[i].Object.SetActive(true);
        return items[i];
    }

    public void RefreshItem()
    {
        for (var i = 0; i < items.Count; i++)
            if (items[i].Object.ActiveSelf)
                items[i].Refresh(i == selected ? SelectColor : NormalColor);
    }

    public void OnClickItem(int index)
    {
        selected = index;
        RefreshItem();
    }

    public void OnClickSure() { }

    public void Close() => Object.SetActive(false);
}
