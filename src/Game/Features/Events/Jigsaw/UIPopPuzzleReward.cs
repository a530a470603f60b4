namespace Quorvel.UI;

/// <summary>Shows puzzle coins that the player has just got.</summary>
public sealed class UIPopPuzzleReward : RewardPopup
{
    [Field] private SceneObject TargetPoint = null!;
    [Field] private Label CoinText = null!;
    [Field] private Image FlyIcon = null!;

    /// <summary>Waits until the reward popup on screen has closed.</summary>
    public static void PopReward(int coinCount) =>
        UIPopCache.Instance.AddPopsDict(PopViewType.CommonReward, () =>
        {
            if (WindowManager.Instance?.LoadPanel<UIPopPuzzleReward>(nameof(UIPopPuzzleReward)) is not { } view)
                return;
            view.Refresh(coinCount);
            view.Open();
        });

    public void Refresh(int coinCount) => CoinText.Text = CountText.Plus(coinCount);

    public override void Close()
    {
        if (btnClose.Alive())
            btnClose.Interactable = false;
        new Sequence().Join(ShowFlyAnim(FlyIcon, TargetPoint)).OnComplete(static () => TamberEventManager.Raise(new UpdateStatusCount(Item.JigsawCoin)));
        base.Close();
        UIPopCache.Instance.ClosePop();
    }
}
