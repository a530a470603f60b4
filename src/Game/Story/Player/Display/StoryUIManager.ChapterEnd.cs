using System.Collections;
using Quorvel;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;

// What follows a chapter: its views one after another, a reward, similar stories, then the lobby or the next chapter.
public partial class StoryUIManager
{
    private SceneObject? completeViewGray;
    private Action? chapterEndCallback;
    private string triggerStory = "";
    private IReadOnlyList<string> similarStories = [];

    /// <summary>Those of <see cref="SetSimilarStories"/> that can be paged through.</summary>
    public IReadOnlyList<string> StoriesToOffer => [.. similarStories.Take(DataEntityManager.Instance.SimilarStoriesDisplayCount)];

    /// <summary>Offered after the views of the chapter that ends.</summary>
    public void SetSimilarStories(string storyCode, IReadOnlyList<string> stories) => (triggerStory, similarStories) = (storyCode, stories);

    public void DisplayChapterCompleteView(int endChapter)
    {
        chapterEndCallback = null;
        if (!completeViewGray.Alive() && UIInteractable.Alive())
            completeViewGray = ResourcesAssetHelper.LoadGameObject(ResourcesRoute.UIWidget(COMPLETE_VIEW_GRAY), UIInteractable);
        TamberEventManager.Raise(new StopReadingTimerEvent());
        var director = StoryDirector.Instance;
        AnalyticsUtility.ChapterFinishTime(director.StoryCode, (int)director.SDM.CurChapterReadDuration, endChapter);
        var player = PlayerDataManager.Instance;
        if (endChapter == 1 && player.GetStatus(UserStatus.AdjustFinishChapter) == 0)
        {
            player.SetStatus(UserStatus.AdjustFinishChapter, 1);
            AnalyticsUtility.AdjustFirstFinishChapter();
        }
        StartRoutine(EndChapter(endChapter));
    }

    private IEnumerator EndChapter(int endChapter)
    {
        var views = StoryDirector.Instance.StoryConfig?.GetCompleteViews(endChapter) ?? [];
        // A view that can't open must not take the way to the next chapter with it.
        var last = views.Count - 1;
        while (last >= 0 && !ResourcesAsset.Has<UICompleteViewBase>(PathOf(views[last])))
            last--;
        for (var i = 0; i < views.Count; i++)
            if (OpenCompleteView(views[i], isFinal: i == last, endChapter) is { } view)
                yield return Wait.While(() => view.Alive() && view.Object.ActiveInHierarchy);

        if (OpenReward() is { } reward)
            // Also what it led to: the gift, or the notice that there is no advert.
            yield return Wait.While(() => (reward.Alive() && reward.Object.ActiveInHierarchy) || WindowManager.Instance is { PopupCount: > 0 }
                || Scenes.FindFirst<UIStoryTopBar>() is { AwaitsDiamonds: true });
        if (OpenSimilarStories() is { } stories)
            yield return Wait.While(() => stories.Alive() && stories.Object.ActiveInHierarchy);

        completeViewGray?.Destroy();
        yield return Wait.NextFrame;
        // Who closed the last view without choosing must not be left in a story that is over.
        (chapterEndCallback ?? GoToLobby)();
    }

    private UICompleteViewBase? OpenCompleteView(ChapterCompleteView kind, bool isFinal, int endChapter)
    {
        var director = StoryDirector.Instance;
        AurivoxAudioManager.Instance.PostStoryBGMStop(director.StoryCode, director.ChapterIndex);
        if (kind == ChapterCompleteView.UIItemGainView)
            StoryUtility.TrackEventStoryChapterDone();
        if (LoadWidget<UICompleteViewBase>(PathOf(kind), UIInteractable) is not { } view)
            return null;
        view.InitData(director.StoryCode, endChapter);
        view.Init();
        if (isFinal)
            view.SetAsFinalView(() => chapterEndCallback = GoToLobby, () => chapterEndCallback = GoToNextChapter);
        return view;
    }

    private string PathOf(ChapterCompleteView kind) => ResourcesRoute.UICompletionWidget(Theme.ToString()!, kind.ToString());

    /// <summary>After each so many chapters that were new to the reader.</summary>
    private UIPopWatchADReward? OpenReward()
    {
        var director = StoryDirector.Instance;
        var interval = DataEntityManager.Instance.GetKVInt("ChapterAdInterval", 1);
        var isDue = director.HasFinishedNewChapter && interval >= 1 && PlayerDataManager.Instance.TotalCompleteChapterCountAllStoryBriefs() % interval == 0;
        // Nobody asked for it.
        if (!isDue || !UserDataManager.Instance.IsAdOn || director.SDM.IsChapterAdDisplayed
            || WindowManager.Instance?.LoadPanel<UIPopWatchADReward>(nameof(UIPopWatchADReward)) is not { } view)
            return null;
        view.InitChapterView(director.StoryCode, director.ChapterIndex, chapterEndCallback == GoToNextChapter ? "STORY_GO_ON" : "SUGGEST_NONE");
        view.Open();
        director.SDM.SetChapterAdDisplayed();
        return view;
    }

    private UIPopSimilarStories? OpenSimilarStories()
    {
        if (similarStories.Count == 0 || WindowManager.Instance?.LoadPanel<UIPopSimilarStories>(nameof(UIPopSimilarStories)) is not { } view)
            return null;
        view.InitView(triggerStory, similarStories, () =>
        {
            AnalyticsData.ResetStorySession();
            chapterEndCallback = GoToLobby;
        });
        view.Open();
        return view;
    }

    private static void GoToLobby() => StoryDirector.Instance.SwitchSceneFromStory(ESceneType.Lobby, withLoadingView: false);

    private static void GoToNextChapter()
    {
        var director = StoryDirector.Instance;
        director.SwitchChapter(director.StoryCode);
        director.EnterStorySource = EnterStorySource.chapter_done;
        director.SwitchSceneFromStory(ESceneType.Story, withLoadingView: true);
    }
}
