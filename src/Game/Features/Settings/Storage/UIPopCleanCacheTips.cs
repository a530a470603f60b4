namespace Quorvel.UI;

/// <summary>Asks before downloaded stories go, and tells how it went. Each Show… opens the view.</summary>
public sealed class UIPopCleanCacheTips : UIOrvaneAnimView
{
    private const string OrderDeleteConfirmTextId = "CLEANCACHE_TIPS_ORDER_DELETE_CONFIRM_TIPS";
    private const string TimeDeleteConfirmTextId = "CLEANCACHE_TIPS_TIME_DELETE_CONFIRM_TIPS";
    private const string CleanSizeZeroTextId = "CLEANCACHE_TIPS_CLEAN_SIZE_ZERO_TIPS";
    private const string CleanFinishTextId = "CLEANCACHE_TIPS_CLEAN_FINISH_TIPS";

    [Field] private UITextLocalization ContentTxt = null!;
    [Field] private SceneObject SingleBtnGroup = null!;
    [Field] private SceneObject DoubleBtnGroup = null!;

    private Action? DeleteCallback, CloseCallback;
    private bool IsDeleted;

    /// <summary>A question and a notice have different buttons, and both can be left.</summary>
    public override bool CanEscape => true;

    public static UIPopCleanCacheTips? Load() => WindowManager.Instance?.LoadPanel<UIPopCleanCacheTips>(nameof(UIPopCleanCacheTips));

    /// <param name="size">Bytes that will be free.</param>
    public void ShowDeleteConfirmView(CleanCacheType type, long size, Action? deleteCallback)
    {
        ContentTxt.SetParam("CACHE_SIZE", CountText.OfBytes(size));
        OpenWith(type == CleanCacheType.Order ? OrderDeleteConfirmTextId : TimeDeleteConfirmTextId, isQuestion: true, deleteCallback, null);
    }

    public void ShowCleanSizeZeroView(Action? closeCallback) => OpenWith(CleanSizeZeroTextId, isQuestion: false, null, closeCallback);

    public void ShowCleanFinishView(Action? closeCallback) => OpenWith(CleanFinishTextId, isQuestion: false, null, closeCallback);

    public override void Show()
    {
        base.Show();
        IsDeleted = false;
    }

    public override void OnEscape() => Close();

    public void OnDeleteBtn()
    {
        IsDeleted = true;
        Close();
    }

    public override void PostClose()
    {
        if (!me.Alive())
            return;
        base.PostClose();
        (IsDeleted ? DeleteCallback : CloseCallback)?.Invoke();
    }

    private void OpenWith(string text, bool isQuestion, Action? deleteCallback, Action? closeCallback)
    {
        (DeleteCallback, CloseCallback) = (deleteCallback, closeCallback);
        ContentTxt.text = text;
        SingleBtnGroup.SetActive(!isQuestion);
        DoubleBtnGroup.SetActive(isQuestion);
        Open();
    }
}
