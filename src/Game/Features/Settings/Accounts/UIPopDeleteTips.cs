namespace Quorvel.UI;

/// <summary>The player's data is gone: whichever way this notice closes, the program ends.</summary>
public sealed class UIPopDeleteTips : UIOrvaneAnimView
{
    [Field] private SceneObject TipGroup = null!;

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true);

    public override void Show()
    {
        base.Show();
        RecordTween(Tweens.Call(0.1f, () => Layout.RebuildNow(TipGroup)).OwnedBy(TipGroup));
    }

    public void OnSureBtn() => Close();

    public override void Close()
    {
        base.Close();
        GameLoop.Quit();
    }
}
