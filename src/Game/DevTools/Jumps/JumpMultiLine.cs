/// <summary>A block as a row that opens to show what is in it.</summary>
public sealed class JumpMultiLine : Component
{
    [Field] private JumpSingleLine lineRoot = null!;
    [Field] private JumpSingleLine jumpSinglePrefab = null!;
    [Field] private JumpMultiLine jumpMutiPrefab = null!;

    /// <summary>Holds the rows of what is inside.</summary>
    [Field] private SceneObject LineGroup = null!;

    private LineGroup? line;
    private bool isInit;
    private SceneObject? parentObj;

    public Button Button => lineRoot.Button;

    public bool IsOpenChildrenList { get; private set; }

    /// <summary>The row inside that was tapped last.</summary>
    public int curIndex { get; private set; }

    public void SetLines(LineComponent curLine, int index, SceneObject? parent)
    {
        parentObj = parent;
        lineRoot.SetLines(curLine, index);
        line = curLine as LineGroup;
        isInit = false;
        LineGroup.SetActive(false);
    }

    public void OnClickOpenButton()
    {
        IsOpenChildrenList = !IsOpenChildrenList;
        LineGroup.SetActive(IsOpenChildrenList);
        if (IsOpenChildrenList && !isInit)
            InitChildren();
        Rebuild();
    }

    public void InitChildren()
    {
        isInit = true;
        for (var i = 0; i < (line?.LineChildren.Count ?? 0); i++)
        {
            var (index, child) = (i, line!.LineChildren[i]);
            Button button;
            if (JumpSingleLine.IsBlock(child))
            {
                var block = jumpMutiPrefab.Object.Instantiate(LineGroup);
                block.SetActive(true);
                block.Get<JumpMultiLine>()!.SetLines(child, index, Object);
                button = block.Get<JumpMultiLine>()!.Button;
            }
            else
            {
                var row = jumpSinglePrefab.Object.Instantiate(LineGroup);
                row.SetActive(true);
                row.Get<JumpSingleLine>()!.SetLines(child, index);
                button = row.Get<JumpSingleLine>()!.Button;
            }
            button.Clicked.AddListener(() => OnClickLineBtn(index));
        }
    }

    /// <summary>From this row upwards: each is as high as what it shows.</summary>
    public void Rebuild()
    {
        for (var row = this; row is not null; row = row.parentObj?.Get<JumpMultiLine>())
        {
            Layout.RebuildNow(row.LineGroup);
            Layout.RebuildNow(row.Object);
        }
    }

    public void OnClickLineBtn(int index) => curIndex = index;
}
