using Quorvel.UI;

/// <summary>The chapter's attributes as rows, which are kept for reuse.</summary>
internal sealed class AttributeRows(SceneObject content, SceneObject rowPrefab, Action refresh)
{
    private readonly List<AttrRowController> rows = [];
    private bool isShowSubBtn;

    private static Dictionary<string, AttributeData> Attributes => StoryDirector.Instance.SDM.GetChapterAttributes();

    /// <summary>What was typed and not stored is gone.</summary>
    public void Reset()
    {
        var index = 0;
        foreach (var (name, value) in Attributes)
            Take(index++).InitRow(name, AttributeTexts.Of(value), refresh);
        CellList.HideFrom(rows, index);
        isShowSubBtn = false;
    }

    public void ClearSubFlag() => isShowSubBtn = false;

    /// <summary>There is one new row at a time.</summary>
    public void Add() => Take(Attributes.Count).InitNewRow(refresh);

    public void ToggleSubButtons()
    {
        isShowSubBtn = !isShowSubBtn;
        foreach (var row in rows)
            if (isShowSubBtn)
                row.ShowSubBtn();
            else
                row.HideSubBtn();
    }

    /// <param name="onWrongType">Gets the names of attributes whose new value is none of their type. They keep the old one.</param>
    public void Store(Action<string>? onWrongType)
    {
        var known = Attributes.ToDictionary(static entry => entry.Key, static entry => entry.Value.ValType);
        foreach (var row in rows.Where(static row => row.ActiveAndEnabled && row.AttributeName.Length > 0).ToList())
            if (!known.TryGetValue(row.AttributeName, out var type))
                row.SaveNewAttr();
            else if (!row.SetAttr(type))
                onWrongType?.Invoke(row.AttributeName);
        Reset();
    }

    private AttrRowController Take(int index)
    {
        if (index >= rows.Count)
            rows.Add(rowPrefab.Instantiate(content).Get<AttrRowController>()!);
        var row = rows[Math.Min(index, rows.Count - 1)];
        row.Object.SetActive(true);
        return row;
    }
}
