using Quorvel;
using Quorvel.Config.Remote;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>What the reader gains for a chapter, the first time. A reward that the server refuses stays open until the next time.</summary>
public sealed class UIItemGainViewModern : UICompleteViewModern
{
    [Field] private SceneObject rewardGroup = null!;
    [Field] private UITextLocalization chapterName = null!;

    /// <summary>Lies over the subscribers' part.</summary>
    [Field] private SceneObject vipLock = null!;

    [Field] private Label vipDiamondCount = null!, freeDiamondCount = null!;
    [Field] private SceneObject chapterCompletedNode = null!, storyCompletedNode = null!;

    public override void InitData(string storyCode, int endChapter)
    {
        base.InitData(storyCode, endChapter);
        storyCompletedNode.SetActive(isStoryCompleted);
        chapterCompletedNode.SetActive(!isStoryCompleted);
        chapterName.Object.SetActive(!isStoryCompleted);
        chapterName.SetParam("CHAPTERCOUNT", endChapter.ToString(), refresh: true);
    }

    protected override void OnStart()
    {
        StoryDisplayManager.Instance.DisplayCompleteViewCharZoom();
        if (GameConfigManager.Instance.GetStoryData(_storyCode) is not { } story)
        {
            rewardGroup.SetActive(false);
            return;
        }
        var player = PlayerDataManager.Instance;
        TaskManager.Instance.TriggerTask(new FinishChapterTaskEvent(StoryPublisher.Default));
        if (!player.CheckChapterStoryCodeHasRead(_storyCode))
            TaskManager.Instance.TriggerTask(new CompleteChaptersInDifferentBooksTaskEvent());
        ActivitiesManager.TriggerFinishChapterTaskEvent(null);
        if (story is { Chapters: { } chapters, Updating: false } && _endChapterIndex >= chapters.Length)
            TaskManager.Instance.TriggerTask(new FinishStoryTaskEvent(StoryPublisher.Default));
        Reward();
    }

    private void Reward()
    {
        var (player, progress, settings) = (PlayerDataManager.Instance, StoryDirector.Instance.SDM, DataEntityManager.Instance);
        var isFirstTime = !progress.IsCompleteChapter(_endChapterIndex);
        rewardGroup.SetActive(isFirstTime);
        var free = isFirstTime ? settings.GetKVInt("ChapterCompleteReward") : 0;
        var subscribers = isFirstTime ? settings.GetKVInt("VIPChapterCompleteReward") : 0;
        freeDiamondCount.Text = CountText.Plus(free);
        vipDiamondCount.Text = CountText.Plus(subscribers);
        vipLock.SetActive(!player.HasSubscriptionRights);
        var total = player.HasSubscriptionRights ? free + subscribers : free;
        if (total < 1)
        {
            LogUtil.Information("UIItemGainViewModern.PostOpen: _totalRewardDiamond is 0");
            progress.CompleteChapter(_endChapterIndex);
            return;
        }
        player.AddDiamond(total, true, _ =>
        {
            AnalyticsUtility.RewardGet("", nameof(ItemSource.res_chapter), (int)Item.Diamond, total);
            progress.CompleteChapter(_endChapterIndex);
        }, null, ItemSource.res_chapter, occasion: $"{_storyCode}.{_endChapterIndex}");
    }
}
