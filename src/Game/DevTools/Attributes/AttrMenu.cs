/// <summary>Changes the open chapter's attributes and adds new ones. None is ever deleted.</summary>
public sealed class AttrMenu : Component
{
    [Field] private Button confirmBtn = null!;
    [Field] private Button cancelBtn = null!;
    [Field] private Button addAttrBtn = null!;
    [Field] private Button subAttrBtn = null!;
    [Field] private SceneObject content = null!;
    [Field] private SceneObject attrRowPrefab = null!;
    [Field] private Animator popWarningMin = null!;
    [Field] private Label warningText = null!;
    [Field] private Button sureBtn = null!;

    /// <summary>Seconds that the warning takes to leave.</summary>
    [Field] private float warningOutTime = 0.25f;

    private AttributeRows? rows;

    private AttributeRows Rows => rows ??= new AttributeRows(content, attrRowPrefab, Refresh);

    public void Refresh() => ResetContent();

    public void ResetContent() => Rows.Reset();

    /// <summary>The buttons that take rows away are hidden from now on.</summary>
    public void ClearSubFlag() => Rows.ClearSubFlag();

    public void OnClickConfirmBtn() => Rows.Store(PopUpErrorMsg);

    public void PopUpErrorMsg(string attrName)
    {
        warningText.Text = RichText.Escape(attrName) + " : New value has different type!!";
        popWarningMin.Object.SetActive(true);
        sureBtn.Clicked.RemoveAllListeners();
        sureBtn.Clicked.AddListener(() =>
        {
            popWarningMin.Play("out");
            Tweens.Call(warningOutTime, () => popWarningMin.Object.SetActive(false)).OwnedBy(this);
        });
    }

    protected override void OnCreate()
    {
        Listen(confirmBtn, OnClickConfirmBtn);
        Listen(cancelBtn, () => Object.SetActive(false));
        Listen(addAttrBtn, Rows.Add);
        Listen(subAttrBtn, Rows.ToggleSubButtons);
        ResetContent();
        popWarningMin.Object.SetActive(false);
    }

    private static void Listen(Button button, Action onClick)
    {
        button.Clicked.RemoveAllListeners();
        button.Clicked.AddListener(onClick);
    }
}
