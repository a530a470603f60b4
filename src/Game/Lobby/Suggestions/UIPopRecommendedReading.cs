using Quorvel.Assets;
using Quorvel.Config.Remote;
using Quorvel.Scene;
using Quorvel.UserData;
using Server.Models.Response;

namespace Quorvel.UI;

/// <summary>A story offered to a new player.</summary>
public sealed class UIRecommendedReadingCell : Component
{
    [Field] public Image Poster = null!;
    [Field] public Button Btn = null!;
    [Field] private UITextLocalization nameTxt = null!, descTxt = null!;
    [Field] private SceneObject? LabelAdult;

    public void Init(StoryInfoModel story, Sprite picture)
    {
        Poster.Sprite = picture;
        nameTxt.text = "FULLNAME_" + story.Code;
        descTxt.text = "DESC_" + story.Code;
        LabelAdult?.SetActive(story.AdultContent);
    }
}

/// <summary>Up to three stories for the taste of a new player. A tap leads straight into one.</summary>
public sealed class UIPopRecommendedReading : UIOrvaneAnimView
{
    private const int maxCellCount = 3;
    private const float inAnimWaitTime = 0.2f, inAnimInterval = 0.2f, pressWaitTime = 0.34f;

    [Field] private List<UIRecommendedReadingCell> Cells = [];

    private string ChosenTag = "", DeeplinkStory = "";
    private bool isLeaving;

    public void Init(List<string> typeList, string deeplinkCode) => (ChosenTag, DeeplinkStory) = (typeList.FirstOrDefault() ?? "", deeplinkCode);

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true, pauses: false);

    public override void Show()
    {
        base.Show();
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_ChooseYourStoryTitle");
        var shown = 0;
        foreach (var code in ApplyDeeplinkPriorityV2(GameConfigManager.Instance.GetNewUserRecommendedStories(ChosenTag)))
        {
            if (shown == maxCellCount)
                break;
            if (GameConfigManager.Instance.GetStoryData(code) is not { } story || ResourcesWrapper.LoadStoryRecommend(code) is not { } picture)
                continue;
            var cell = LobbyStories.CellAt(Cells, shown);
            cell.Init(story, picture);
            UIStoryImpressionReporter.InitReporter(cell.Object, code, new StoryEnterAnalyticsContext("newplayerchoose", "", shown, 0, ""), EnterStorySource.newplayerchoose);
            cell.Btn.Clicked.RemoveAllListeners();
            cell.Btn.Clicked.AddListener(() => OnBookCell(code));
            shown++;
        }
        LobbyStories.HideFrom(Cells, shown);
        for (var i = 0; i < shown; i++)
        {
            var group = Cells[i].Object.GetOrAdd<CanvasGroup>();
            group.Alpha = 0;
            RecordTween(group.FadeTo(1, 0.3f).Delay(inAnimWaitTime + inAnimInterval * (shown - 1 - i)).OwnedBy(this));
        }
    }

    public void OnBookCell(string storyCode)
    {
        if (isLeaving)
            return;
        isLeaving = true;
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_BtnConfirm");
        Tweens.Call(pressWaitTime, () => Enter(storyCode)).OwnedBy(this);
    }

    public void OnBackBtn()
    {
        if (isLeaving)
            return;
        isLeaving = true;
        base.Close();
        UIPopRecommendedChooseV2.TryOpen(DeeplinkStory);
    }

    /// <summary>None of them: to the lobby.</summary>
    public void OnCloseBtn()
    {
        if (isLeaving)
            return;
        isLeaving = true;
        DiscoverSessionManager.ResumeStoryImpressionForNewPlayerRecommendation();
        Close();
        TamberEventManager.Raise(new ReturnMainViewEvent());
    }

    public override bool CanEscape => true;

    public override void OnEscape() => OnCloseBtn();

    private List<string> ApplyDeeplinkPriorityV2(List<NewbieRecommendStoryModel> stories)
    {
        var codes = stories.Select(static story => story?.Code ?? "").Where(static code => code.Length > 0).ToList();
        return GameConfigManager.Instance.IsStoryAvailable(DeeplinkStory) ? [DeeplinkStory, .. codes.Where(code => code != DeeplinkStory)] : codes;
    }

    private static void Enter(string storyCode)
    {
        AnalyticsData.SetStorySessionID(storyCode);
        PlayerDataManager.Instance.AddVisitedStory(storyCode);
        StoryDirector.Instance.SwitchChapter(storyCode);
        StoryDirector.Instance.EnterStorySource = EnterStorySource.newplayerchoose;
        TamberEventManager.Raise(new UpdateStatusCount(Item.Ticket));
        PlayerDataManager.Instance.Save();
        OrvaneSceneDirector.Instance.SwitchTo(ESceneType.Story, withLoadingView: true);
        OrvaneSceneDirector.Instance.SceneLoadingStoryCode = storyCode;
    }
}
