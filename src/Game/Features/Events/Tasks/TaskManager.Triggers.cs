namespace Quorvel.TaskSystem;

// Which tasks advance by what the player does. An event of another kind advances none.
public sealed partial class TaskManager
{
    private static readonly Dictionary<TaskEventType, Action<TaskEvent?>> EventTypeToClassDict = new()
    {
        [TaskEventType.FinishChapter] = TriggerFinishChapterTaskEvent,
        [TaskEventType.FinishStory] = TriggerFinishStoryTaskEvent,
        [TaskEventType.ChoiceOption] = TriggerChoiceOptionTaskEvent,
        [TaskEventType.CommentStory] = TriggerCommentStoryTaskEvent,
        [TaskEventType.ShareCardCollection] = TriggerShareCardCollectionTaskEvent,
        [TaskEventType.ShareStory] = TriggerShareStoryTaskEvent,
        [TaskEventType.LikesUser] = TriggerLikesUserTaskEvent,
        [TaskEventType.FollowUser] = TriggerFollowUserTaskEvent,
        [TaskEventType.WatchAD] = TriggerWatchADTaskEvent,
        [TaskEventType.LoginRewards] = TriggerLoginRewardsTaskEvent,
        [TaskEventType.PublishStory] = TriggerPublishStoryTaskEvent,
        [TaskEventType.PublishChapter] = TriggerPublishChapterTaskEvent,
        [TaskEventType.PurchasePackage] = TriggerPurchasePackageTaskEvent,
        [TaskEventType.Login] = TriggerLoginTaskEvent,
        [TaskEventType.FinishChapterInDifferentBook] = TriggerCompleteChaptersInDifferentBooksTaskEvent,
    };

    public static void TriggerFinishChapterTaskEvent(TaskEvent? taskEvent)
    {
        switch (taskEvent)
        {
            case FinishChapterTaskEvent { _publisher: StoryPublisher.Default }:
                Daily(DailyTaskType.Complete_Chapter);
                Vip(VipTaskType.Finish_Chapter);
                break;
            case FinishChapterTaskEvent { _publisher: StoryPublisher.Community }:
                Daily(DailyTaskType.Complete_Community_Chapter);
                break;
        }
    }

    public static void TriggerFinishStoryTaskEvent(TaskEvent? taskEvent)
    {
        if (taskEvent is FinishStoryTaskEvent finished)
            Daily(finished._publisher == StoryPublisher.Default ? DailyTaskType.Complete_Story : DailyTaskType.Complete_Community_Story);
    }

    public static void TriggerChoiceOptionTaskEvent(TaskEvent? taskEvent)
    {
        switch (taskEvent)
        {
            case ChoiceOptionTaskEvent { _chooseType: ChooseType.Free }:
                Daily(DailyTaskType.Choice_Free);
                break;
            case ChoiceOptionTaskEvent:
                Daily(DailyTaskType.Choice_Consume);
                Vip(VipTaskType.Purchase_Options);
                break;
        }
    }

    public static void TriggerCommentStoryTaskEvent(TaskEvent? taskEvent)
    {
        if (taskEvent is CommentStoryTaskEvent comment)
            Daily(comment._publisher == StoryPublisher.Default ? DailyTaskType.Comment_Story : DailyTaskType.Comment_Community_Story);
    }

    public static void TriggerShareCardCollectionTaskEvent(TaskEvent? taskEvent)
    {
        if (taskEvent is ShareCardCollectionTaskEvent)
            Daily(DailyTaskType.Share_Card_Collection);
    }

    public static void TriggerShareStoryTaskEvent(TaskEvent? taskEvent)
    {
        if (taskEvent is ShareStoryTaskEvent)
            Daily(DailyTaskType.Share_Community_Story);
    }

    public static void TriggerLikesUserTaskEvent(TaskEvent? taskEvent)
    {
        if (taskEvent is LikesUserTaskEvent)
            Daily(DailyTaskType.Likes_User);
    }

    public static void TriggerFollowUserTaskEvent(TaskEvent? taskEvent)
    {
        if (taskEvent is FollowUserTaskEvent)
            Daily(DailyTaskType.Follow_User);
    }

    public static void TriggerWatchADTaskEvent(TaskEvent? taskEvent)
    {
        if (taskEvent is WatchADTaskEvent advert)
            Daily(advert._adPoint == ADPoint.EndChapter ? DailyTaskType.Watch_Chapter_AD : DailyTaskType.Watch_Activity_AD);
    }

    public static void TriggerLoginRewardsTaskEvent(TaskEvent? taskEvent)
    {
        if (taskEvent is LoginRewardsTaskEvent)
            Daily(DailyTaskType.Login_Rewards);
    }

    public static void TriggerPublishStoryTaskEvent(TaskEvent? taskEvent)
    {
        if (taskEvent is PublishStoryTaskEvent)
            Daily(DailyTaskType.Publish_Community_Story);
    }

    public static void TriggerPublishChapterTaskEvent(TaskEvent? taskEvent)
    {
        if (taskEvent is PublishChapterTaskEvent)
            Daily(DailyTaskType.Publish_Community_Chapter);
    }

    public static void TriggerPurchasePackageTaskEvent(TaskEvent? taskEvent)
    {
        if (taskEvent is PurchasePackageTaskEvent purchase)
            Instance.PurchaseItemTask(purchase._productId);
    }

    public static void TriggerLoginTaskEvent(TaskEvent? taskEvent)
    {
        if (taskEvent is not LoginTaskEvent)
            return;
        Weekly(WeeklyTaskType.Login_Days);
        Vip(VipTaskType.Login_Game);
    }

    public static void TriggerCompleteChaptersInDifferentBooksTaskEvent(TaskEvent? taskEvent)
    {
        if (taskEvent is CompleteChaptersInDifferentBooksTaskEvent)
            Weekly(WeeklyTaskType.Finish_Chapter_In_Different_Books);
    }

    private static void Daily(DailyTaskType type) => Instance.TriggerTask((int)type, TaskForm.Daily);

    private static void Weekly(WeeklyTaskType type) => Instance.TriggerTask((int)type, TaskForm.Weekly);

    private static void Vip(VipTaskType type) => Instance.TriggerTask((int)type, TaskForm.Vip);
}
