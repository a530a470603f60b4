namespace Quorvel.UI;

/// <summary>A gift for a number of days in the month.</summary>
public sealed class UISevenDayRewardItem : Component
{
    private const float ClosedAlpha = 0.6f, SecondsToComeIn = 0.4f;

    [Field] private CanvasGroup Group = null!;
    [Field] private Button Button = null!;
    [Field] private Image Icon = null!;
    [Field] private UITextLocalization Count = null!;
    [Field] private SceneObject Amount = null!, Claimed = null!;
    [Field] private SceneObject? FX;
    [Field] private Animator Anim = null!;

    private Action<int>? onClick;
    private int index;

    public void InitView(int indexWeek, int itemid, int count, string spriteName, bool bClaimed, bool bOpen, Action<int> onClick)
    {
        (index, this.onClick) = (indexWeek, onClick);
        Count.text = CountText.Times(count);
        if (DataEntityManager.Instance.GetItemSprite(spriteName) is { } sprite)
            Icon.Sprite = sprite;
        RefreshView(bClaimed, bOpen);
    }

    /// <summary>The gift appears, and shakes when it can be taken.</summary>
    public void ComeIn()
    {
        Object.SetActive(true);
        Anim.SetBool("in", true);
        Tweens.Call(SecondsToComeIn, () => Anim.SetBool("shake", Button.Interactable)).OwnedBy(this);
    }

    public void RefreshView(bool bClaimed, bool bOpen)
    {
        Group.Alpha = bClaimed || bOpen ? 1 : ClosedAlpha;
        Claimed.SetActive(bClaimed);
        Amount.SetActive(!bClaimed);
        FX?.SetActive(bOpen && !bClaimed);
        Button.Interactable = bOpen && !bClaimed;
    }

    public void TryClaimReward()
    {
        Button.Interactable = false;
        onClick?.Invoke(index);
        Anim.SetBool("in", false);
        Anim.SetBool("shake", false);
        Anim.Play("idle");
    }

    protected override void OnStart() => Button.Clicked.AddListener(TryClaimReward);
}
