namespace Quorvel.UI;

/// <summary>What a secret box may hold, and how likely.</summary>
public sealed class UIPopSecretBoxTipPanel : UIOrvaneAnimView, IPointerClick
{
    [Field] private List<UISecretBoxTipRewardCell> Rewards = [];

    /// <summary>Shows how likely each one is, below its amount.</summary>
    [Field] private SceneObject RatePanel = null!;

    [Field] private Button rateInfoBtn = null!;
    [Field] private List<UITextLocalization> RewardRateTextList = [];

    public override void Open() => OpenWith(Manager, overlap: true);

    /// <param name="weights">In hundredths.</param>
    public void SetData(List<int> ids, List<int> counts, List<float> weights)
    {
        for (var i = 0; i < Rewards.Count; i++)
        {
            Rewards[i].Object.SetActive(i < ids.Count);
            if (i < ids.Count)
                Rewards[i].SetReward(ids[i], counts[i]);
        }
        for (var i = 0; i < RewardRateTextList.Count; i++)
        {
            var line = RewardRateTextList[i];
            line.Object.SetActive(i < ids.Count);
            if (i >= ids.Count)
                continue;
            line.SetParam("STRING", CountText.Percent(weights[i]));
            line.text = (Item)ids[i] switch
            {
                Item.Ticket => "SECRET_BOX_RATE_KEY",
                Item.Diamond => "SECRET_BOX_RATE_DIAMOND",
                Item.Coin => "SECRET_BOX_RATE_COIN",
                _ => line.GetLocalizeId(),
            };
        }
    }

    public void OnPointerClick(PointerEvent pointer) => RatePanel.SetActive(false);

    protected override void OnCreate()
    {
        base.OnCreate();
        RatePanel.SetActive(false);
        rateInfoBtn.Clicked.AddListener(() => RatePanel.SetActive(!RatePanel.ActiveSelf));
    }
}

public sealed class UISecretBoxTipRewardCell : Component
{
    [Field] private Label rewardCountText = null!;
    [Field] private List<ProgressPackItemIcon> itemIcons = [];
    [Field] private Image IconImage = null!;

    public void SetReward(int itemId, int count)
    {
        rewardCountText.Text = CountText.Times(count);
        IconImage.Sprite = itemIcons.Find(icon => (int)icon.itemType == itemId)?.sprite;
    }
}
