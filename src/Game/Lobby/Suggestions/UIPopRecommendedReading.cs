using Quorvel.Assets;
using Quorvel.Config.Remote;
using Quorvel.Scene;
using Server.Models.Response;

namespace Quorvel.UI;

/// <summary>A story offered to a new player.</summary>
public sealed class UIRecommendedReadingCell : Component
{
    [Field] public Animator Anim = null!;
    [Field] public Image Poster = null!;
    [Field] public Button Btn = null!;
    [Field] private UITextLocalization nameTxt = null!, descTxt = null!;
    [Field] private SceneObject LabelAdult = null!;

    public void Init(StoryInfoModel story, Sprite picture)
    {
        Object.Name = story.Code!;
        Poster.Sprite = picture;
        nameTxt.text = "FULLNAME_" + story.Code;
        descTxt.text = "DESC_" + story.Code;
        if (story.AdultContent)
            ShowLabelAdult();
        else
            HideLabelAdult();
    }

    public void ShowLabelAdult() => LabelAdult.SetActive(true);

    public void HideLabelAdult() => LabelAdult.SetActive(false);
}

/// <summary>Up to three stories for the taste of a new player. A tap leads straight into one.</summary>
public sealed class UIPopRecommendedReading : UIOrvaneAnimView
{
    private const int maxCellCount = 3;
    private const float inAnimWaitTime = 0.2f, inAnimInterval = 0.2f, pressWaitTime = 0.34f;
    private const string HIT_ANIM_NAME = "hit";

    /// <summary>The parent of the cards.</summary>
    [Field] private SceneObject LayoutGroup = null!;

    [Field] private Button BackButton = null!;

    private readonly List<UIRecommendedReadingCell> RecommendedReadingCells = [];
    private string ChosenTag = "", DeeplinkStory = "";
    private bool shouldResumeStoryImpressionOnClose = true;

    public override bool CanEscape => BackButton.Enabled;

    public static UIRecommendedReadingCell? GetTemplate()
    {
        var folder = UIStyleManager.Instance.GetUIFolderName("UIRecommendedReadingCell");
        return ResourcesAsset.Load<SceneObject>($"UI/{folder}/Prefab/UIRecommendedReadingCell")?.Get<UIRecommendedReadingCell>();
    }

    public void Init(List<string> typeList, string deeplinkCode) => (ChosenTag, DeeplinkStory) = (typeList.FirstOrDefault() ?? "", deeplinkCode);

    public override void Open()
    {
        shouldResumeStoryImpressionOnClose = true;
        OpenWith(WindowManager.Instance, overlap: true, pauses: false);
    }

    public override void Show()
    {
        base.Show();
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_ChooseYourStoryTitle");
        DisableAllButtons();
        if (GetTemplate() is { } template)
            foreach (var (code, picture) in Candidates().Take(maxCellCount))
                SetBook(code, picture, template);
        else
            LogUtil.Error("Load UIRecommendedReadingCell template Failed!");
        // The last card comes in first.
        var count = RecommendedReadingCells.Count;
        for (var i = 0; i < count; i++)
        {
            var card = RecommendedReadingCells[i].Anim.Object;
            RecordTween(Tweens.Call(inAnimWaitTime + inAnimInterval * (count - 1 - i), () => card.SetActive(true)).OwnedBy(this));
        }
        RecordTween(Tweens.Call(inAnimWaitTime, static () => AurivoxAudioManager.Instance.PostUISfxPlay("UI_ChooseYourStoryContent")).OwnedBy(this));
        RecordTween(Tweens.Call(inAnimWaitTime + inAnimInterval * count, EnableAllButtons).OwnedBy(this));
        AnalyticsUtility.UpdateNewPlayerTestId(0);
    }

    public override void Close()
    {
        if (shouldResumeStoryImpressionOnClose)
            DiscoverSessionManager.ResumeStoryImpressionForNewPlayerRecommendation();
        base.Close();
        TamberEventManager.Raise(new BlockUserInput(bBlock: false, bWithImage: true));
        PostClose();
    }

    public override void EnableAllButtons()
    {
        base.EnableAllButtons();
        SwitchCards(true);
    }

    public override void DisableAllButtons()
    {
        base.DisableAllButtons();
        SwitchCards(false);
    }

    public void ActiveButton() => EnableAllButtons();

    public void DisactiveButton() => DisableAllButtons();

    public void OnBookCell(string storyCode)
    {
        DisableAllButtons();
        foreach (var card in RecommendedReadingCells.Where(card => card.Object.Name == storyCode))
            card.Anim.Play(HIT_ANIM_NAME);
        RecordTween(Tweens.Call(pressWaitTime, () => Enter(storyCode)).OwnedBy(this));
    }

    public void OnBackBtn()
    {
        shouldResumeStoryImpressionOnClose = false;
        Close();
        UIPopRecommendedChooseV2.TryOpen(DeeplinkStory);
    }

    /// <summary>None of them: to the lobby.</summary>
    public void OnCloseBtn()
    {
        AnalyticsUtility.ClickNewPlayerChoose("Lobby");
        Close();
        TamberEventManager.Raise(new ReturnMainViewEvent());
    }

    public override void OnEscape() => OnCloseBtn();

    public List<NewbieRecommendStoryModel> ApplyDeeplinkPriorityV2(List<NewbieRecommendStoryModel> stories) => GameConfigManager.Instance.IsStoryAvailable(DeeplinkStory)
        ? [new() { Code = DeeplinkStory }, .. stories.Where(story => story?.Code != DeeplinkStory)]
        : stories;

    protected override void OnCreate()
    {
        base.OnCreate();
        BackButton.Clicked.AddListener(OnBackBtn);
    }

    /// <summary>Those of the taste that have a picture.</summary>
    private IEnumerable<(StoryInfoModel Story, Sprite Picture)> Candidates()
    {
        foreach (var candidate in ApplyDeeplinkPriorityV2(GameConfigManager.Instance.GetNewUserRecommendedStories(ChosenTag)))
            if (GameConfigManager.Instance.GetStoryData(candidate?.Code) is { } story && ResourcesWrapper.LoadStoryRecommend(story.Code!) is { } picture)
                yield return (story, picture);
    }

    private void SetBook(StoryInfoModel story, Sprite picture, UIRecommendedReadingCell template)
    {
        var (card, code) = (template.Instantiate(LayoutGroup), story.Code!);
        card.Init(story, picture);
        card.Anim.Object.SetActive(false);
        card.Btn.Enabled = false;
        card.Btn.Clicked.AddListener(() => OnBookCell(code));
        UIStoryImpressionReporter.InitReporter(card.Object, code,
            new StoryEnterAnalyticsContext("newplayerchoose", "", RecommendedReadingCells.Count, "", 0), EnterStorySource.newplayerchoose);
        RecommendedReadingCells.Add(card);
    }

    private void SwitchCards(bool isEnabled)
    {
        foreach (var card in RecommendedReadingCells)
            card.Btn.Enabled = isEnabled;
    }

    private void Enter(string storyCode)
    {
        AnalyticsData.SetStorySessionID(storyCode);
        AnalyticsUtility.ClickNewPlayerChoose(storyCode);
        TamberEventManager.Raise(new UpdateStatusCount(Item.Ticket));
        OrvaneSceneDirector.Instance.SwitchToStory(storyCode, EnterStorySource.newplayerchoose);
        shouldResumeStoryImpressionOnClose = false;
        Close();
    }
}
