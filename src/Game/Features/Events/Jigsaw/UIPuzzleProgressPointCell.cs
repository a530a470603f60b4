using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>A gift for so many complete pictures. Until so many are complete, a tap shows what the gift holds.</summary>
public sealed class UIPuzzleProgressPointCell : Component
{
    /// <summary>The last gift looks better than the others.</summary>
    [Field] private SceneObject YellowGift = null!, PinkGift = null!;

    [Field] private SceneObject ClaimedMark = null!, ClaimedPoint = null!, FxRoot = null!, Preview = null!;

    /// <summary>Hidden for what isn't in the gift.</summary>
    [Field] private SceneObject PreviewDiamond = null!, PreviewKey = null!;

    [Field] private Label PreviewDiamondCount = null!, PreviewKeyCount = null!, ProgressNumTxt = null!;

    private EntityActivityJigsawRewards.ItemData itemsData = null!;
    private int pointIndex;
    private bool HasClaimed, CanClaim;

    public event Action? OnClaimRewardComplete;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <param name="text">How many pictures it takes.</param>
    public void SetRewardPoint(int index, string text, bool isLast, bool hasClaimed, bool canClaim)
    {
        (pointIndex, HasClaimed, CanClaim) = (index, hasClaimed, canClaim);
        ProgressNumTxt.Text = text;
        YellowGift.SetActive(!isLast);
        PinkGift.SetActive(isLast);
        ClaimedMark.SetActive(hasClaimed);
        ClaimedPoint.SetActive(canClaim);
        FxRoot.SetActive(canClaim && !hasClaimed);
    }

    public void SetRewards(EntityActivityJigsawRewards.ItemData items)
    {
        itemsData = items;
        ShowCount(Item.Diamond, PreviewDiamond, PreviewDiamondCount);
        ShowCount(Item.Ticket, PreviewKey, PreviewKeyCount);
        Preview.SetActive(false);
    }

    public void OnGiftClick()
    {
        if (!CanClaim)
        {
            var opens = !Preview.ActiveSelf;
            TamberEventManager.Raise(new ClosePuzzleRewardPopFrame());
            Preview.SetActive(opens);
            return;
        }
        if (HasClaimed)
            return;
        var rewards = ActivitiesManager.GetItemGroup(itemsData.ItemId, itemsData.ItemCount);
        var index = pointIndex;
        Player.AddItems(rewards, false, $"{Player.PuzzleEventId}_gift_{index}", (_, _, _) =>
        {
            Player.SetPuzzleRewardData(index);
            foreach (var reward in rewards)
                AnalyticsUtility.RewardGet("", nameof(ItemSource.res_jigsaw_progressReward), reward.ItemId, reward.ItemCount);
            UIPopCommonReward.PopReward(rewards, null, null);
            if (this.Alive())
                OnClaimRewardComplete?.Invoke();
        }, null, ItemSource.res_jigsaw_progressReward, -1);
    }

    protected override void OnEnable() => this.Listen<ClosePuzzleRewardPopFrame>(OnClosePreview);

    private void OnClosePreview(ClosePuzzleRewardPopFrame _) => Preview.SetActive(false);

    private void ShowCount(Item item, SceneObject part, Label label)
    {
        var index = itemsData.ItemId.IndexOf((int)item);
        part.SetActive(index >= 0);
        if (index >= 0)
            label.Text = CountText.Times(itemsData.ItemCount[index]);
    }
}
