using Quorvel.UI;

/// <summary>The nodes of one block, a row each. The one that is being read is marked.</summary>
public sealed class JumpLinePage : Component
{
    [Field] private SceneObject content = null!;
    [Field] private JumpSingleLine jumpBtnPrefab = null!;

    private readonly List<JumpSingleLine> rows = [];

    public List<LineComponent> Lines { get; private set; } = [];

    /// <summary>The row that was tapped last, and its node.</summary>
    public int curIndex { get; private set; }

    public LineComponent? curLine { get; private set; }

    public int curProgressIndex { get; private set; }

    public JumpLineMenuBase? ParentMenu { get; private set; }

    public void InitScrollView(JumpLineMenuBase parent, List<LineComponent> lines)
    {
        (ParentMenu, Lines) = (parent, lines);
        for (var i = 0; i < lines.Count; i++)
            AddLine(i);
        CellList.HideFrom(rows, lines.Count);
    }

    public void AddLine(int i)
    {
        if (i == rows.Count)
            rows.Add(jumpBtnPrefab.Object.Instantiate(content).Get<JumpSingleLine>()!);
        var row = rows[i];
        row.Object.SetActive(true);
        row.Button.Clicked.RemoveAllListeners();
        row.Button.Clicked.AddListener(() => OnClickLineBtn(i));
        row.SetLines(Lines[i], i);
    }

    public void OnClickLineBtn(int index)
    {
        (curIndex, curLine) = (index, Lines[index]);
        ParentMenu?.OnClickLineBtn(curLine);
    }

    public void Refresh()
    {
        var reading = StoryDirector.Instance.ScriptInterpreter.CurLineComp;
        curProgressIndex = 0;
        for (var i = 0; i < Lines.Count; i++)
        {
            var isRunning = reading is not null && (Lines[i] == reading || Lines[i] is LineGroup group && group.LineChildren.Contains(reading));
            rows[i].SetRunning(isRunning);
            if (!isRunning)
                continue;
            curProgressIndex = i;
            break;
        }
        RelocateMenuPosition(curProgressIndex);
        Object.SetActive(true);
    }

    public void CloseView()
    {
        curProgressIndex = Math.Clamp(curProgressIndex, 0, Math.Max(0, rows.Count - 1));
        if (rows.Count > 0)
            rows[curProgressIndex].SetRunning(false);
        Object.SetActive(false);
        (curIndex, curLine) = (0, null);
        ParentMenu?.OnClickLineBtn(null);
    }

    public void RelocateMenuPosition(int index)
    {
        if (Get<ScrollView>() is not { } scroll)
            return;
        Layout.RebuildNow(content);
        var hidden = content.Box.Height - scroll.Viewport.Height;
        scroll.VerticalPosition = hidden <= 0 ? 1 : 1 - Math.Clamp(jumpBtnPrefab.Object.Box.Height * index / hidden, 0, 1);
    }

    public void HighlightMenuPosition(int index) => rows[index].SetHighlight(true);

    public void RecoverHighlightMenuPosition(int index) => rows[index].SetHighlight(false);
}
