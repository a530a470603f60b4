namespace Quorvel.UI;

/// <summary>Tells in passing what a finished task brought.</summary>
public sealed class UIPopCommonRewardCoinTip : UIOrvaneAnimView
{
    [Field] private List<ItemSpriteList> Icons = [];
    [Field] private Image Icon = null!;
    [Field] private float Duration = 1;
    [Field] private UITextLocalization Count = null!;
    [Field] private UITextLocalization Desc = null!;

    private bool isShowNext = true;

    public override bool IsPassing => true;

    /// <param name="id">An <see cref="Item"/>.</param>
    public void SetTip(int count, string localizationId, int id)
    {
        Desc.text = localizationId;
        if (Icons.Find(icon => icon.Id == id)?.Sprite is { } sprite)
            Icon.Sprite = sprite;
        Count.text = CountText.Plus(count);
    }

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true);

    public override void Show()
    {
        base.Show();
        RecordTween(Tweens.Call(Duration, Close).OwnedBy(this));
    }

    public override void PostClose()
    {
        if (!me.Alive())
            return;
        base.PostClose();
        if (isShowNext)
            UIPopCache.Instance.ClosePop();
    }

    protected override void OnEnable() => this.Listen<ForceClosePopEvent>(OnForceClose);

    private void OnForceClose(ForceClosePopEvent _)
    {
        isShowNext = false;
        Close();
    }
}
