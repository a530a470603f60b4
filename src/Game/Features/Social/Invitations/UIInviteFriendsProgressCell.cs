using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The gift for a number of friends.</summary>
public sealed class UIInviteFriendsProgressCell : Component
{
    [Field] private Button Button = null!;
    [Field] private Animator? Anim;
    [Field] private UIButtonAnimation? ButtonAnimation;
    [Field] private Image Bg = null!, Icon = null!;
    [Field] private SceneObject ActiveBg = null!, TargetGroup = null!, Check = null!, Taken = null!;
    [Field] private Color FinishImageColor, NormalCountColor, FinishCountColor;
    [Field] private UITextLocalization RewardCountText = null!, ProgressText = null!;

    private int CurProgress;
    private EntityInviteFriendsProgress.Data? ProgressData;

    public void Init(EntityInviteFriendsProgress.Data data, int progress)
    {
        (ProgressData, CurProgress) = (data, progress);
        Object.SetActive(true);
        Refresh();
    }

    public void Hide() => Object.SetActive(false);

    public void Refresh()
    {
        if (ProgressData is not { } data)
            return;
        if (data is { ItemList: [var item], ItemCount: [var count] })
        {
            if (DataEntityManager.Instance.GetItemSprite((Item)item) is { } picture)
                Icon.Sprite = picture;
            RewardCountText.text = CountText.Times(count);
        }
        else
            LogUtil.Error($"ProgressData {data.Progress} item not one!");
        ProgressText.text = $"{data.Progress}";

        var isReached = CurProgress >= data.Progress;
        var isClaimed = isReached && PlayerDataManager.Instance.AmountClaimPoints.GetValueOrDefault(data.Progress) > 0;
        var isReady = isReached && !isClaimed;
        ProgressText.Object.SetActive(!isReached);
        Check.SetActive(isReached);
        Taken.SetActive(isClaimed);
        Bg.Object.SetActive(!isReady);
        ActiveBg.SetActive(isReady);
        TargetGroup.SetActive(!isClaimed);
        Bg.Color = Icon.Color = isClaimed ? FinishImageColor : Color.White;
        RewardCountText.ChangeTextColor(isClaimed ? FinishCountColor : NormalCountColor);
        Button.Enabled = isReady;
        if (ButtonAnimation.Alive())
            ButtonAnimation.Enabled = isReady;
        if (Anim.Alive())
            Anim.SetBool("IsActive", isReady);
    }

    public void OnButton()
    {
        if (ProgressData is not { } data)
            return;
        var (diamonds, tickets, coins) = InviteFriendsManager.Instance.GetReward(data.ItemList, data.ItemCount);
        InviteFriendsManager.Instance.RequestClaimInviteeAmountBonus(data.Progress, diamonds, tickets, coins, (gotDiamonds, gotTickets, gotCoins) =>
        {
            UIPopCommonReward.PopReward(InviteFriendsManager.ToItems(gotDiamonds, gotTickets, gotCoins), null, null);
            if (this.Alive())
                Refresh();
        }, null);
    }
}
