namespace Quorvel.UI;

/// <summary>A gift for a number of days in the month.</summary>
public sealed class UISevenDayRewardItem : Component
{
    private const float ClosedAlpha = 0.6f;

    [Field] private CanvasGroup Group = null!;
    [Field] private Button Button = null!;
    [Field] private Image Icon = null!;
    [Field] private UITextLocalization Count = null!;
    [Field] private SceneObject Claimed = null!;
    [Field] private SceneObject? FX;

    private Action<int>? onClick;
    private int index;

    public void InitView(int indexWeek, int itemid, int count, string spriteName, bool bClaimed, bool bOpen, Action<int> onClick)
    {
        (index, this.onClick) = (indexWeek, onClick);
        Count.text = $"{count}";
        if (DataEntityManager.Instance.GetItemSprite(spriteName) is { } sprite)
            Icon.Sprite = sprite;
        RefreshView(bClaimed, bOpen);
    }

    public void RefreshView(bool bClaimed, bool bOpen)
    {
        Group.Alpha = bClaimed || bOpen ? 1 : ClosedAlpha;
        Claimed.SetActive(bClaimed);
        Count.Object.SetActive(!bClaimed);
        FX?.SetActive(bOpen && !bClaimed);
        Button.Interactable = bOpen && !bClaimed;
    }

    public void TryClaimReward()
    {
        Button.Interactable = false;
        onClick?.Invoke(index);
    }

    protected override void OnStart() => Button.Clicked.AddListener(TryClaimReward);
}
