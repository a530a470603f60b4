using Quorvel.UserData;

namespace Quorvel.UI;

public sealed class UISecretBox : Component
{
    private const string HasOpen = "hasOpen", Open = "openBox";

    [Field] private Animator animator = null!;

    /// <summary>Around the box that is opened next.</summary>
    [Field] private SceneObject Light = null!;

    private Action? OnBoxOpenAction;

    public bool IsNext
    {
        set => Light.SetActive(value);
    }

    public void SetBoxState(bool isOpen) => animator.SetBool(HasOpen, isOpen);

    /// <param name="onOpen">Called when the lid is up.</param>
    public void OpenBox(Action onOpen)
    {
        OnBoxOpenAction = onOpen;
        animator.SetTrigger(Open);
        animator.SetBool(HasOpen, true);
    }

    /// <summary>The animation calls it.</summary>
    public void OnBoxOpen()
    {
        var action = OnBoxOpenAction;
        OnBoxOpenAction = null;
        action?.Invoke();
    }
}

public enum SecretBoxProgressCellState
{
    Normal,
    CanClaim,
    Claimed,
}

/// <summary>A gift for so many boxes.</summary>
public sealed class UISecretBoxProgressCell : Component
{
    [Field] private List<ProgressPackItemIcon> IconList = [];
    [Field] private Image RewardIcon = null!;
    [Field] private Label RewardCountText = null!, RewardTargetText = null!;
    [Field] private SceneObject ClaimedReward = null!, FXRoot = null!;
    [Field] private Button RewardBtn = null!;

    private Action? OnClaimRewardComplete;
    private int cellIndex, rewardId, rewardCount;

    public SecretBoxProgressCellState CurrentState
    {
        get;
        private set
        {
            field = value;
            ClaimedReward.SetActive(value == SecretBoxProgressCellState.Claimed);
            SetRewardFX(value == SecretBoxProgressCellState.CanClaim);
        }
    }

    /// <param name="target">How many boxes it takes.</param>
    /// <param name="onClaimed">Called when the player has it.</param>
    public void RefreshCell(int target, int rewardId, int rewardCount, int index, SecretBoxProgressCellState state, Action onClaimed)
    {
        (this.rewardId, this.rewardCount, cellIndex, CurrentState, OnClaimRewardComplete) = (rewardId, rewardCount, index, state, onClaimed);
        RewardCountText.Text = CountText.Times(rewardCount);
        RewardTargetText.Text = target.ToString();
        RewardIcon.Sprite = IconList.Find(icon => (int)icon.itemType == rewardId)?.sprite;
    }

    public void SetRewardFX(bool isShown) => FXRoot.SetActive(isShown);

    public void OnRewardClick()
    {
        if (CurrentState != SecretBoxProgressCellState.CanClaim)
            return;
        var player = PlayerDataManager.Instance;
        List<ItemGroup> rewards = [new(rewardId, rewardCount)];
        player.AddItems(rewards, false, $"{player.SecretBoxEventId}_{cellIndex}", (_, _, _) =>
        {
            player.SetSecretBoxProgressCellClaimed(cellIndex);
            AnalyticsUtility.RewardGet("", nameof(ItemSource.res_secretbox_progress), rewardId, rewardCount);
            UIPopCommonReward.PopReward(rewards, null, null);
            OnClaimRewardComplete?.Invoke();
        }, null, ItemSource.res_secretbox_progress, -1);
    }

    protected override void OnCreate() => RewardBtn.Clicked.AddListener(OnRewardClick);
}
