using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>A gift for so many complete pictures. Before they are, a tap shows what is in it.</summary>
public sealed class UIPuzzleProgressPointCell : Component
{
    /// <summary>The last gift looks better than the others.</summary>
    [Field] private SceneObject YellowGift = null!, PinkGift = null!;

    [Field] private SceneObject ClaimedMark = null!, ClaimedPoint = null!, FxRoot = null!, Preview = null!;

    /// <summary>Hidden for what isn't in the gift.</summary>
    [Field] private SceneObject PreviewDiamond = null!, PreviewKey = null!;

    [Field] private Label PreviewDiamondCount = null!, PreviewKeyCount = null!, ProgressNumTxt = null!;

    private Action? closeOthers;
    private EntityActivityJigsawRewards.ItemData itemsData = null!;
    private int pointIndex, target;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private bool HasClaimed => Player.PuzzleEvent.RewardClaimedState?.GetValueOrDefault(pointIndex) == true;

    private bool CanClaim => Player.GetCompletePuzzlePictureCount() >= target;

    /// <param name="target">How many pictures it takes.</param>
    /// <param name="closeOthers">Only one preview is open at a time.</param>
    public void Show(int index, int target, EntityActivityJigsawRewards.ItemData items, bool isLast, Action closeOthers)
    {
        (pointIndex, this.target, itemsData, this.closeOthers) = (index, target, items, closeOthers);
        ProgressNumTxt.Text = target.ToString();
        YellowGift.SetActive(!isLast);
        PinkGift.SetActive(isLast);
        ShowCount(Item.Diamond, PreviewDiamond, PreviewDiamondCount);
        ShowCount(Item.Ticket, PreviewKey, PreviewKeyCount);
        Preview.SetActive(false);
        RefreshState();
    }

    public void ClosePreview() => Preview.SetActive(false);

    public void OnGiftClick()
    {
        if (!CanClaim)
        {
            var opens = !Preview.ActiveSelf;
            closeOthers?.Invoke();
            Preview.SetActive(opens);
            return;
        }
        if (HasClaimed)
            return;
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_BtnConfirm");
        var rewards = ActivitiesManager.GetItemGroup(itemsData.ItemId, itemsData.ItemCount);
        var index = pointIndex;
        ItemGrant.Give(rewards, $"{Player.PuzzleEventId}_gift_{index}", ItemSource.res_jigsaw_progressReward, () =>
        {
            Player.SetPuzzleRewardData(index);
            foreach (var reward in rewards)
                AnalyticsUtility.RewardGet("", nameof(ItemSource.res_jigsaw_progressReward), reward.ItemId, reward.ItemCount);
            UIPopCommonReward.PopReward(rewards, null, null);
            if (this.Alive())
                RefreshState();
        });
    }

    private void RefreshState()
    {
        ClaimedMark.SetActive(HasClaimed);
        ClaimedPoint.SetActive(CanClaim);
        FxRoot.SetActive(CanClaim && !HasClaimed);
    }

    private void ShowCount(Item item, SceneObject part, Label label)
    {
        var index = itemsData.ItemId.IndexOf((int)item);
        part.SetActive(index >= 0);
        if (index >= 0)
            label.Text = $"× {itemsData.ItemCount[index]}";
    }
}
