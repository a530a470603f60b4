using Quorvel.UserData;

namespace Quorvel.UI;

public sealed class InviteFriendsTaskReward
{
    [Field] public Image Icon = null!;
    [Field] public UITextLocalization Count = null!;

    /// <summary>Hides the places that are left over.</summary>
    public static void Show(List<InviteFriendsTaskReward> places, IReadOnlyList<int> items, IReadOnlyList<int> counts)
    {
        for (var i = 0; i < places.Count; i++)
        {
            var (item, count) = (items.ElementAtOrDefault(i), counts.ElementAtOrDefault(i));
            places[i].Icon.Object.SetActive(item != 0 && count != 0);
            places[i].Count.Object.SetActive(item != 0 && count != 0);
            if (item == 0 || count == 0)
                continue;
            if (DataEntityManager.Instance.GetItemSprite((Item)item) is { } picture)
                places[i].Icon.Sprite = picture;
            places[i].Count.text = CountText.Times(count);
        }
    }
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
    [Field] private SceneObject ActiveButton = null!;

    /// <summary>Says why there is nothing to take.</summary>
    [Field] private UITextLocalization NotActiveButton = null!;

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
        InviteFriendsTaskReward.Show(RewardList, data.ItemList, data.ItemCount);
        ProgressText.text = $"{CurProgress}/{data.TotalCount}";
        if (Bar.Alive())
            Bar.FillAmount = data.TotalCount > 0 ? (float)CurProgress / data.TotalCount : 0;
        ReceivedProgress = PlayerDataManager.Instance.TaskClaimCounts.GetValueOrDefault(data.ID);
        var isReady = ReceivedProgress < CurProgress;
        ClaimButton.Enabled = isReady;
        if (ButtonAnimation.Alive())
            ButtonAnimation.Enabled = isReady;
        ActiveButton.SetActive(isReady);
        NotActiveButton.Object.SetActive(!isReady);
        NotActiveButton.text = ReceivedProgress < data.TotalCount ? "INVITE_NOT_YET" : "TASK_DONE";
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
