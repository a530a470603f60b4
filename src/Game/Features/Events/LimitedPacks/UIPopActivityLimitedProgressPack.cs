using Quorvel.RedpointSystem;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>A step of the activity is to be shown.</summary>
public sealed class SelectLimitedProgressPackBarCellEvent(int index) : TamberGameEvent
{
    public readonly int Index = index;
}

/// <summary>What a step asks for, and what it brings.</summary>
public sealed record ProgressPackModel(int NeedSpendDiamondCount, int NeedPurchaseDiamondCount, List<int> RewardIds, List<int> RewardCounts);

/// <summary>The picture of a kind of goods.</summary>
public sealed class ProgressPackItemIcon
{
    [Field] public Item itemType;
    [Field] public Sprite? sprite;
}

/// <summary>Five gifts for diamonds that are spent or bought while the activity runs, each to be taken once.</summary>
public sealed class UIPopActivityLimitedProgressPack : UIOrvaneAnimView
{
    [Field] private UITextLocalization CountDownObjText = null!;
    [Field] private Label SpendDiamondCountText = null!, PurchaseDiamondCountText = null!;

    /// <summary>There only for steps that ask for bought diamonds.</summary>
    [Field] private SceneObject PurchasePart = null!;

    [Field] private Button ClaimBtn = null!, CannotClaimBtn = null!;
    [Field] private UITextLocalization CannotClaimText = null!;

    /// <summary>In the order of the steps.</summary>
    [Field] private List<UIProgressPackBarCell> ProgressCellList = [];

    [Field] private List<UIProgressPackRewardCell> RewardCellList = [];
    [Field] private List<ProgressPackItemIcon> RewardSpriteList = [];

    private List<int> ClaimedProgressCellList = [];
    private List<ProgressPackModel> ProgressPackModelList = [];
    private string activity = "";
    private int TotalSpendDiamonds, TotalPurchaseDiamonds, currentSelectPackIndex;

    private static ActivitiesManager Activities => ActivitiesManager.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public override void Show()
    {
        base.Show();
        Refresh();
        SelectDefaultBarCell();
    }

    public void RefreshData()
    {
        var progress = Player.LimitedProgressPackEvent;
        ClaimedProgressCellList = [.. progress.ClaimedRewardIdList ?? []];
        (TotalSpendDiamonds, TotalPurchaseDiamonds) = (progress.SpendDiamondAmount, progress.PurchaseDiamondAmount);
        if (activity == progress.EventId || DataEntityManager.Instance.GetActivityLimitedProgressPack(progress.EventId ?? "") is not { } row)
            return;
        activity = row.ActivityID;
        ProgressPackModelList =
        [
            Step(row.Condition1, row.Reward1, row.RewardCount1), Step(row.Condition2, row.Reward2, row.RewardCount2), Step(row.Condition3, row.Reward3, row.RewardCount3),
            Step(row.Condition4, row.Reward4, row.RewardCount4), Step(row.Condition5, row.Reward5, row.RewardCount5),
        ];

        static ProgressPackModel Step(List<int> condition, List<int> rewards, List<int> counts) =>
            new(condition.ElementAtOrDefault(0), condition.ElementAtOrDefault(1), rewards, counts);
    }

    public void RefreshProgressBar()
    {
        for (var i = 0; i < ProgressCellList.Count; i++)
            ProgressCellList[i].ChangeState(StateOf(i));
    }

    public void RefreshCountDown()
    {
        StopAllRoutines();
        StartRoutine(Countdown.Run(static () => Activities.GetLimitedProgressPackLeftTime(),
            () => Activities.SetLimitedProgressPackLeftDayString(CountDownObjText, false), Close));
    }

    /// <summary>The first that wasn't taken yet.</summary>
    public void SelectDefaultBarCell()
    {
        var next = Enumerable.Range(0, ProgressCellList.Count).Where(i => !ClaimedProgressCellList.Contains(i)).DefaultIfEmpty(ProgressCellList.Count - 1).First();
        TamberEventManager.Raise(new SelectLimitedProgressPackBarCellEvent(next));
    }

    public void RefreshView(int index)
    {
        if (index >= ProgressPackModelList.Count)
            return;
        currentSelectPackIndex = index;
        var step = ProgressPackModelList[index];
        for (var i = 0; i < RewardCellList.Count; i++)
        {
            RewardCellList[i].Object.SetActive(i < step.RewardIds.Count);
            if (i < step.RewardIds.Count)
                Fill(RewardCellList[i], (Item)step.RewardIds[i], step.RewardCounts[i]);
        }
        SpendDiamondCountText.Text = $"{Math.Min(TotalSpendDiamonds, step.NeedSpendDiamondCount)}/{step.NeedSpendDiamondCount}";
        PurchaseDiamondCountText.Text = $"{Math.Min(TotalPurchaseDiamonds, step.NeedPurchaseDiamondCount)}/{step.NeedPurchaseDiamondCount}";
        PurchasePart.SetActive(step.NeedPurchaseDiamondCount > 0);
        var state = StateOf(index);
        ClaimBtn.Object.SetActive(state == ProgressPackBarCellState.CanClaim);
        CannotClaimBtn.Object.SetActive(state != ProgressPackBarCellState.CanClaim);
        CannotClaimText.text = state == ProgressPackBarCellState.Claimed ? "TASK_DONE" : "PROGRESS_PACK_NOT_YET";
    }

    public void OnClaimBtnClick()
    {
        var index = currentSelectPackIndex;
        if (StateOf(index) != ProgressPackBarCellState.CanClaim)
        {
            OnCannotClaimBtnClick();
            return;
        }
        var step = ProgressPackModelList[index];
        var rewards = ActivitiesManager.GetItemGroup(step.RewardIds, step.RewardCounts);
        Player.AddItems(rewards, false, $"{activity}_{index}", (_, _, _) =>
        {
            Player.SetProgressBarCellClaimed(index);
            foreach (var item in rewards)
                AnalyticsUtility.RewardGet("", nameof(ItemSource.res_progresspack_limited), item.ItemId, item.ItemCount, progressId: index + 1);
            RedpointManager.Instance.TriggerRedpoint(RedpointEventType.LimitedProgressPack);
            UIPopCommonReward.PopReward(rewards, null, null);
            if (!this.Alive())
                return;
            RefreshData();
            RefreshProgressBar();
            RefreshView(index);
        }, null, ItemSource.res_progresspack_limited, -1);
    }

    public void OnCannotClaimBtnClick() =>
        UITipCache.Instance.AddTipsDict(ClaimedProgressCellList.Contains(currentSelectPackIndex) ? "HAS_CLAIMED_PROGRESS_PACK" : "CANNOT_CLAIM_PROGRESS_PACK");

    protected override void OnCreate()
    {
        base.OnCreate();
        ClaimBtn.Clicked.AddListener(OnClaimBtnClick);
        CannotClaimBtn.Clicked.AddListener(OnCannotClaimBtnClick);
    }

    protected override void OnEnable()
    {
        this.Listen<LimitedProgressPackOpenOrCloseEvent>(OnActivity);
        this.Listen<SelectLimitedProgressPackBarCellEvent>(OnSelected);
    }

    private ProgressPackBarCellState StateOf(int index)
    {
        if (index >= ProgressPackModelList.Count)
            return ProgressPackBarCellState.Normal;
        var step = ProgressPackModelList[index];
        return TotalPurchaseDiamonds < step.NeedPurchaseDiamondCount || TotalSpendDiamonds < step.NeedSpendDiamondCount ? ProgressPackBarCellState.Normal
            : ClaimedProgressCellList.Contains(index) ? ProgressPackBarCellState.Claimed : ProgressPackBarCellState.CanClaim;
    }

    private void Fill(UIProgressPackRewardCell cell, Item item, int count)
    {
        if (item == Item.AvatarFrame)
            cell.SetItem(null, count, isAvatarFrame: true);
        else if (item == Item.Avatar)
            cell.SetItem(ResourcesAsset.Load<Sprite>($"UserAvatar/{count}"), 0, isAvatarFrame: false);
        else
            cell.SetItem(RewardSpriteList.Find(icon => icon.itemType == item)?.sprite, count, isAvatarFrame: false);
    }

    private void Refresh()
    {
        if (!Activities.IsLimitedProgressPackActive())
        {
            Close();
            return;
        }
        RefreshData();
        RefreshProgressBar();
        RefreshCountDown();
    }

    private void OnActivity(LimitedProgressPackOpenOrCloseEvent _) => Refresh();

    private void OnSelected(SelectLimitedProgressPackBarCellEvent choice) => RefreshView(choice.Index);
}
