using System.Numerics;
using Quorvel;
using Quorvel.Questionnaire;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>Each button is loaded when its activity first runs, and shows as long as that lasts.</summary>
public sealed class UIStoryRightMenuModern : UIStoryRightMenu
{
    [Field] private SceneObject ButtonsRoot = null!;

    /// <summary>Takes the buttons while a telephone or a page reaches below their column.</summary>
    [Field] private SceneObject Strip = null!;

    /// <summary>The strip's way when the balances beside it make room for the buttons of auto-play.</summary>
    [Field] private Vector2 besideAutoPlay;

    [Field] private UIQuestionnaireBtn QuestionnaireBtn = null!;

    /// <summary>Like the other buttons, it is in sight while the reader chooses.</summary>
    [Field] private Animator QuestionnaireAnim = null!;

    private StoryActivityBtn? ReadingRewardBtn, PiggyBankBtn;
    private bool isChoosing;
    private Vector2 stripMoved;

    private static bool IsReadingRewarded => PlayerDataManager.Instance.IsInReadingRewardDuration();

    private static bool IsPiggyBankActive => ActivitiesManager.Instance.IsPiggyBankActive();

    public override void InitView()
    {
        InitReadingRewardBtn();
        InitPiggyBankBtn();
        InitQuestionnaireBtn();
    }

    public void InitReadingRewardBtn() => Register(RightButtonType.ReadingReward, RefreshReadingRewardBtn());

    public void InitPiggyBankBtn() => Register(RightButtonType.PiggyBank, RefreshPiggyBankBtn());

    public void InitQuestionnaireBtn()
    {
        ButtonDic[RightButtonType.Questionnaire] = QuestionnaireBtn.Btn;
        RefreshQuestionnaireBtn();
    }

    public void RefreshQuestionnaireBtn()
    {
        if (StoryDirector.Instance is not { StoryCode: { Length: > 0 } code } director)
            return;
        var isOpen = StateOf(code) != QuestionnaireBonusesState.Awarded;
        QuestionnaireBtn.ChangeQuestionnaireBtnState(isOpen, isOpen && QuestionnaireUtil.GetQuestionnaireRewardList(QuestionnairePage.StoryPrize) is { Count: > 0 });
        QuestionnaireBtn.Object.SetActive(director.ChapterIndex > 1);
    }

    /// <summary>Who has answered may still make a suggestion.</summary>
    public void OnQuestionnaireBtn()
    {
        if (StateOf(PlayerDataManager.Instance.LastStory) == QuestionnaireBonusesState.Awarded)
            WindowManager.Instance?.LoadPanel<UIPopCommonSuggest>(nameof(UIPopCommonSuggest))?.Open();
        else
            WindowManager.Instance?.LoadPanel<UIPopCommonQuestionnaire>(nameof(UIPopCommonQuestionnaire))?.Open();
    }

    public void ActiveAllButton() => SetInteractable(true);

    public void DisactiveAllButton() => SetInteractable(false);

    protected override void OnEnable()
    {
        this.Listen<ReadingRewardOpenOrCloseEvent>(OnReadingRewardChanged);
        this.Listen<PiggyBankOpenOrCloseEvent>(OnPiggyBankChanged);
        this.Listen<PurchasePiggyBankSuccessEvent>(OnPiggyBankBought);
        this.Listen<ShowReadingRewardBtnEvent>(OnChoice);
        this.Listen<HideReadingRewardBtnEvent>(OnChosen);
        this.Listen<QuestionnaireStateChangeEvent>(OnQuestionnaireAnswered);
    }

    /// <summary>A telephone may still be on its way out when the reader begins to choose.</summary>
    protected override void OnUpdate()
    {
        if (isChoosing)
            FindPlace();
    }

    private static QuestionnaireBonusesState StateOf(string story) =>
        PlayerDataManager.Instance.GetQuestionnaireBonuses(QuestionnaireUtil.GetStoryPrizeQuestionnaireName(story));

    private void SetInteractable(bool value)
    {
        foreach (var button in ButtonDic.Values)
            button.Interactable = value;
    }

    private void OnReadingRewardChanged(ReadingRewardOpenOrCloseEvent _) => RefreshReadingRewardBtn();

    private void OnPiggyBankChanged(PiggyBankOpenOrCloseEvent _) => RefreshPiggyBankBtn();

    private void OnPiggyBankBought(PurchasePiggyBankSuccessEvent _) => RefreshPiggyBankBtn();

    private void OnQuestionnaireAnswered(QuestionnaireStateChangeEvent _) => RefreshQuestionnaireBtn();

    private void OnChoice(ShowReadingRewardBtnEvent _)
    {
        isChoosing = true;
        FindPlace();
        RefreshQuestionnaireBtn();
        QuestionnaireAnim.SetBool("IsIn", true);
    }

    private void OnChosen(HideReadingRewardBtnEvent _)
    {
        isChoosing = false;
        QuestionnaireAnim.SetBool("IsIn", false);
    }

    private void FindPlace()
    {
        var way = StoryDisplayManager.Instance.UIManager is { ShowsAutoPlay: true } ? besideAutoPlay : default;
        Strip.Box.AnchoredPosition += way - stripMoved;
        stripMoved = way;
        var (from, to) = UIStoryScene.IsCovered ? (ButtonsRoot, Strip) : (Strip, ButtonsRoot);
        if (from.Children.Count == 0)
            return;
        foreach (var button in from.Children.ToArray())
            button.SetParent(to, keepWorldPlace: false);
    }

    private StoryActivityBtn? RefreshReadingRewardBtn() => ReadingRewardBtn = Show(ReadingRewardBtn, "Story_ReadingRewardBtn", IsReadingRewarded);

    private StoryActivityBtn? RefreshPiggyBankBtn() => PiggyBankBtn = Show(PiggyBankBtn, "Story_PiggyBankBtn", IsPiggyBankActive);

    private StoryActivityBtn? Show(StoryActivityBtn? button, string name, bool isActive)
    {
        if (isActive && !button.Alive())
        {
            // The button's template comes with the activity's own views.
            var folder = UIStyleManager.Instance.GetUIFolderName(name);
            if (ResourcesAsset.TryLoad<StoryActivityBtn>($"UI/{folder}/Prefab/{name}", out var template))
                button = template.Instantiate(ButtonsRoot);
        }
        button?.Object.SetActive(isActive);
        if (isActive)
            button?.Init();
        return button;
    }

    private void Register(RightButtonType type, StoryActivityBtn? button)
    {
        if (button is { Object.ActiveSelf: true })
            ButtonDic[type] = button.Btn;
    }
}
