/// <summary>A menu of its own over the page. It closes with the jump.</summary>
public sealed class JumpLineMenu : JumpLineMenuBase
{
    [Field] private Button confirmSearchBtn = null!;
    [Field] private Button confirmBtn = null!;
    [Field] private Button returnBtn = null!;
    [Field] private SceneObject pageRoot = null!;

    protected override SceneObject PageRoot => pageRoot;

    public override void OnClickConfirmBtn()
    {
        base.OnClickConfirmBtn();
        CloseView();
    }

    public void OnClickReturnBtn() => CloseView();

    public void CloseView()
    {
        Object.SetActive(false);
        Route.Clear();
        CurLine = null;
    }

    protected override void OnCreate()
    {
        confirmBtn.Clicked.AddListener(OnClickConfirmBtn);
        goOutGroupBtn.Clicked.AddListener(OnClickGoOutGroupBtn);
        goInGroupBtn.Clicked.AddListener(OnClickGoInGroupBtn);
        returnBtn.Clicked.AddListener(OnClickReturnBtn);
        confirmSearchBtn.Clicked.AddListener(OnClickConfirmSearchBtn);
        Refresh();
    }
}
