using Quorvel.UserData;

namespace Quorvel.UI;

public sealed class InviteFriendsTaskReward
{
    [Field] public Image Icon = null!;
    [Field] public UITextLocalization Count = null!;
}

/// <summary>Something that friends can do for the player. Each of them brings the reward once.</summary>
public sealed class UIInviteFriendsTaskCell : Component
{
    /// <summary>An <see cref="InviteTaskType"/>.</summary>
    [Field] public int TaskId;

    [Field] private UITextLocalization DesText = null!, ProgressText = null!;
    [Field] private List<InviteFriendsTaskReward> RewardList = [];
    [Field] private Button ClaimButton = null!;
    [Field] private UIButtonAnimation? ButtonAnimation;
    [Field] private SceneObject ActiveButton = null!, NotActiveButton = null!;
    [Field] private Image? Bar;

    private int CurProgress, ReceivedProgress;
    private EntityInviteFriendsTask.Data? TaskData;

    public void Init(EntityInviteFriendsTask.Data data)
    {
        TaskData = data;
        Refresh();
    }

    public void Hide() => Object.SetActive(false);

    public void Refresh()
    {
        if (TaskData is not { Enabled: true } data)
        {
            Hide();
            return;
        }
        DesText.text = data.Desc;
        CurProgress = Math.Min(InviteFriendsManager.Instance.GetInviteTaskProgress(data.ID), data.TotalCount);
        for (var i = 0; i < RewardList.Count; i++)
        {
            var (item, count) = (data.ItemList.ElementAtOrDefault(i), data.ItemCount.ElementAtOrDefault(i));
            RewardList[i].Icon.Object.SetActive(item != 0 && count != 0);
            RewardList[i].Count.Object.SetActive(item != 0 && count != 0);
            if (item == 0 || count == 0)
                continue;
            if (DataEntityManager.Instance.GetItemSprite((Item)item) is { } picture)
                RewardList[i].Icon.Sprite = picture;
            RewardList[i].Count.text = $"{count}";
        }
        ProgressText.text = $"{CurProgress}/{data.TotalCount}";
        if (Bar.Alive())
            Bar.FillAmount = data.TotalCount > 0 ? (float)CurProgress / data.TotalCount : 0;
        ReceivedProgress = PlayerDataManager.Instance.TaskClaimCounts.GetValueOrDefault(data.ID);
        var isReady = ReceivedProgress < CurProgress;
        ClaimButton.Enabled = isReady;
        if (ButtonAnimation.Alive())
            ButtonAnimation.Enabled = isReady;
        ActiveButton.SetActive(isReady);
        NotActiveButton.SetActive(!isReady);
    }

    protected override void OnCreate() => ClaimButton.Clicked.AddListener(OnButton);

    public void OnButton()
    {
        if (TaskData is not { Enabled: true } data)
            return;
        var (diamonds, tickets, coins) = InviteFriendsManager.Instance.GetReward(data.ItemList, data.ItemCount);
        InviteFriendsManager.Instance.RequestClaimInviteeTaskBonus(TaskId, ReceivedProgress + 1, diamonds, tickets, coins, (gotDiamonds, gotTickets, gotCoins) =>
        {
            UIPopCommonReward.PopReward(InviteFriendsManager.ToItems(gotDiamonds, gotTickets, gotCoins), null, null);
            if (this.Alive())
                Refresh();
        }, null);
    }
}
