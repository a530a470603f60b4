using Quorvel;
using Quorvel.UserData;

/// <summary>The reader's diamonds, while something on the story screen costs some.</summary>
public sealed class UIStoryTopBar : Component
{
    [Field] private Animator diamondStatus = null!;
    [Field] private Label diamondCount = null!;

    /// <summary>Seconds of the way out, and before it when the reader should see what is left.</summary>
    [Field] private float diamondStatusOutTime = 0.25f, diamondStatusOutDelayTime = 1;

    private Tween? leaving;

    protected override void OnCreate() => diamondStatus.Object.SetActive(false);

    protected override void OnEnable()
    {
        TamberEventManager.AddListener<ShowDiamondStatusEvent>(OnShowDiamondStatus);
        TamberEventManager.AddListener<HideDiamondStatusEvent>(OnHideDiamondStatus);
    }

    protected override void OnDisable()
    {
        TamberEventManager.RemoveListener<ShowDiamondStatusEvent>(OnShowDiamondStatus);
        TamberEventManager.RemoveListener<HideDiamondStatusEvent>(OnHideDiamondStatus);
    }

    private void OnShowDiamondStatus(ShowDiamondStatusEvent _)
    {
        // The next choice may come while the balance of the last one leaves.
        leaving?.Kill();
        ShowCount();
        if (diamondStatus.Object.ActiveSelf)
            diamondStatus.Play("in");
        diamondStatus.Object.SetActive(true);
        Object.SetAsLastSibling();
    }

    private void OnHideDiamondStatus(HideDiamondStatusEvent change)
    {
        if (!diamondStatus.Object.ActiveSelf || leaving is { IsActive: true })
            return;
        ShowCount();
        leaving = new Sequence().For(Object).AppendInterval(change._isDelay ? diamondStatusOutDelayTime : 0)
            .AppendCallback(() => diamondStatus.Play("out")).AppendInterval(diamondStatusOutTime)
            .AppendCallback(() => diamondStatus.Object.SetActive(false));
    }

    private void ShowCount() => diamondCount.Text = PlayerDataManager.Instance.DecentHat.ToString("N0");
}
