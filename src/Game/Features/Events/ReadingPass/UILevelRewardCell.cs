using Quorvel.UserData;

namespace Quorvel.UI;

public sealed class RewardSprite
{
    [Field] public int Id;
    [Field] public Sprite? Sprite;
}

public enum LevelRewardCellState
{
    /// <summary>Not reached yet.</summary>
    Normal,

    /// <summary>To be claimed.</summary>
    Active,

    /// <summary>Claimed.</summary>
    Check,
}

/// <summary>A level of the pass with both of its gifts.</summary>
public sealed class UILevelRewardCell : Component
{
    /// <summary>For when the level is reached, and before.</summary>
    [Field] private UITextLocalization Level1 = null!, Level2 = null!;

    /// <summary>A gift waits; the way ends here; not reached; reached.</summary>
    [Field] private SceneObject MiddleNumberActiveFrame = null!, MiddleBottom = null!, MiddleLock = null!, MiddleActive = null!;

    [Field] private UIBasicRewardCell BasicRewardCell = null!;
    [Field] private UIUpgradeRewardCell UpgradeRewardCell = null!;
    [Field] private List<RewardSprite> RewardSpriteList = [];

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void Init(EntityReadingReward.Data row)
    {
        Object.Name = Level1.text = Level2.text = $"{row.LevelID}";
        var isLocked = Player.ReadingRewardLevel < row.LevelID;
        var (free, upgrade) = (StateOf(Player.ReadingRewardFreeLicenseRewards), StateOf(Player.ReadingRewardAdvancedLicenseRewards));
        MiddleLock.SetActive(isLocked);
        MiddleActive.SetActive(!isLocked);
        if (!isLocked)
        {
            MiddleBottom.SetActive(Player.ReadingRewardLevel == row.LevelID);
            MiddleNumberActiveFrame.SetActive(free == LevelRewardCellState.Active || upgrade == LevelRewardCellState.Active);
        }
        var (count, icon) = Look(row.BasicItemList, row.BasicItemCount, row.BasicItemIcon);
        BasicRewardCell.Init(count, icon, free);
        (count, icon) = Look(row.UpgreadeItemList, row.UpgreadeItemCount, row.UpgreadeItemIcon);
        UpgradeRewardCell.Init(count, icon, upgrade, !Player.ReadingRewardIsAdvanced);

        LevelRewardCellState StateOf(int claimed)
        {
            if (isLocked)
                return LevelRewardCellState.Normal;
            return row.LevelID > claimed ? LevelRewardCellState.Active : LevelRewardCellState.Check;
        }
    }

    /// <summary>The gift of those who bought the upgrade: for all others the way to it.</summary>
    public void OnUpgradeCell()
    {
        if (!Player.ReadingRewardIsAdvanced)
            UISubviewReadingReward.OpenPurchase();
    }

    private (int Count, Sprite? Icon) Look(int item, int count, int icon) =>
        item < (int)Item.BonusPack ? (count, RewardSpriteList.Find(entry => entry.Id == icon)?.Sprite)
        : DataEntityManager.Instance.GetBonusPack(count) is { } pack ? (pack.ShownCount, DataEntityManager.Instance.GetBonusPackIcon(pack.Icon))
        : (count, null);
}

/// <summary>The gift for everybody.</summary>
public class UIBasicRewardCell : Component
{
    [Field] private Image Icon = null!;

    /// <summary>For when the gift can be claimed, and for all other times.</summary>
    [Field] private Label Count1 = null!, Count2 = null!;

    [Field] private SceneObject Active = null!, ActiveFrame = null!, Normal = null!, Check = null!;

    public void Init(int count, Sprite? icon, LevelRewardCellState state)
    {
        Icon.Sprite = icon;
        Count1.Text = Count2.Text = CountText.Of(count);
        foreach (var part in (SceneObject[])[Active, ActiveFrame, Count1.Object])
            part.SetActive(state == LevelRewardCellState.Active);
        foreach (var part in (SceneObject[])[Normal, Count2.Object])
            part.SetActive(state != LevelRewardCellState.Active);
        Check.SetActive(state == LevelRewardCellState.Check);
    }
}

/// <summary>The gift for those who bought the upgrade.</summary>
public sealed class UIUpgradeRewardCell : UIBasicRewardCell
{
    [Field] private SceneObject Lock = null!;

    public void Init(int count, Sprite? icon, LevelRewardCellState state, bool isLock)
    {
        Init(count, icon, state);
        Lock.SetActive(isLock);
    }
}
