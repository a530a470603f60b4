using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>Each button is loaded when its activity first runs, and shows as long as that lasts.</summary>
public sealed class UIStoryRightMenuModern : UIStoryRightMenu
{
    [Field] private SceneObject ButtonsRoot = null!;

    private StoryActivityBtn? ReadingRewardBtn, PiggyBankBtn;

    private static bool IsReadingRewarded => PlayerDataManager.Instance.IsInReadingRewardDuration();

    private static bool IsPiggyBankActive => ActivitiesManager.Instance.IsPiggyBankActive();

    public override void InitView()
    {
        Register(RightButtonType.ReadingReward, RefreshReadingReward());
        Register(RightButtonType.PiggyBank, RefreshPiggyBank());
    }

    protected override void OnEnable()
    {
        TamberEventManager.AddListener<ReadingRewardOpenOrCloseEvent>(OnReadingRewardChanged);
        TamberEventManager.AddListener<PiggyBankOpenOrCloseEvent>(OnPiggyBankChanged);
        TamberEventManager.AddListener<PurchasePiggyBankSuccessEvent>(OnPiggyBankBought);
    }

    protected override void OnDisable()
    {
        TamberEventManager.RemoveListener<ReadingRewardOpenOrCloseEvent>(OnReadingRewardChanged);
        TamberEventManager.RemoveListener<PiggyBankOpenOrCloseEvent>(OnPiggyBankChanged);
        TamberEventManager.RemoveListener<PurchasePiggyBankSuccessEvent>(OnPiggyBankBought);
    }

    private void OnReadingRewardChanged(ReadingRewardOpenOrCloseEvent _) => RefreshReadingReward();

    private void OnPiggyBankChanged(PiggyBankOpenOrCloseEvent _) => RefreshPiggyBank();

    private void OnPiggyBankBought(PurchasePiggyBankSuccessEvent _) => RefreshPiggyBank();

    private StoryActivityBtn? RefreshReadingReward() => ReadingRewardBtn = Show(ReadingRewardBtn, "Story_ReadingRewardBtn", IsReadingRewarded);

    private StoryActivityBtn? RefreshPiggyBank() => PiggyBankBtn = Show(PiggyBankBtn, "Story_PiggyBankBtn", IsPiggyBankActive);

    private StoryActivityBtn? Show(StoryActivityBtn? button, string name, bool isActive)
    {
        // Its template comes with the activity's own views.
        if (isActive && !button.Alive() && ResourcesAsset.TryLoad<StoryActivityBtn>($"UI/{UIStyleManager.Instance.GetUIFolderName(name)}/Prefab/{name}", out var template))
            button = template.Instantiate(ButtonsRoot);
        button?.Object.SetActive(isActive);
        return button;
    }

    private void Register(RightButtonType type, StoryActivityBtn? button)
    {
        if (button is not { Object.ActiveSelf: true })
            return;
        button.Init();
        ButtonDic[type] = button.Btn;
    }
}
