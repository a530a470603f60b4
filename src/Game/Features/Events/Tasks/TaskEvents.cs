namespace Quorvel.TaskSystem;

// What the player did, as tasks count it.

public enum ChooseType { Free, Consume }

public enum StoryPublisher { Default, Community }

public enum ADPoint { EndChapter, ActivityView }

public enum TaskEventType
{
    FinishChapter,
    FinishStory,
    ChoiceOption,
    CommentStory,
    ShareCardCollection,
    ShareStory,
    LikesUser,
    FollowUser,
    WatchAD,
    LoginRewards,
    PublishStory,
    PublishChapter,
    PurchasePackage,
    Login,
    FinishChapterInDifferentBook,
}

public abstract class TaskEvent(TaskEventType type)
{
    public readonly TaskEventType _taskEventType = type;
}

public sealed class FinishChapterTaskEvent(StoryPublisher publisher) : TaskEvent(TaskEventType.FinishChapter)
{
    public readonly StoryPublisher _publisher = publisher;
}

public sealed class FinishStoryTaskEvent(StoryPublisher publisher) : TaskEvent(TaskEventType.FinishStory)
{
    public readonly StoryPublisher _publisher = publisher;
}

public sealed class ChoiceOptionTaskEvent(ChooseType chooseType) : TaskEvent(TaskEventType.ChoiceOption)
{
    public readonly ChooseType _chooseType = chooseType;
}

public sealed class CommentStoryTaskEvent(StoryPublisher publisher) : TaskEvent(TaskEventType.CommentStory)
{
    public readonly StoryPublisher _publisher = publisher;
}

public sealed class ShareCardCollectionTaskEvent() : TaskEvent(TaskEventType.ShareCardCollection);

public sealed class ShareStoryTaskEvent() : TaskEvent(TaskEventType.ShareStory);

public sealed class LikesUserTaskEvent() : TaskEvent(TaskEventType.LikesUser);

public sealed class FollowUserTaskEvent() : TaskEvent(TaskEventType.FollowUser);

public sealed class WatchADTaskEvent(ADPoint adPoint) : TaskEvent(TaskEventType.WatchAD)
{
    public readonly ADPoint _adPoint = adPoint;
}

/// <summary>The day's gift was taken.</summary>
public sealed class LoginRewardsTaskEvent() : TaskEvent(TaskEventType.LoginRewards);

public sealed class PublishStoryTaskEvent() : TaskEvent(TaskEventType.PublishStory);

public sealed class PublishChapterTaskEvent() : TaskEvent(TaskEventType.PublishChapter);

public sealed class PurchasePackageTaskEvent(string productId) : TaskEvent(TaskEventType.PurchasePackage)
{
    public readonly string _productId = productId;
}

/// <summary>The first time on a new day.</summary>
public sealed class LoginTaskEvent() : TaskEvent(TaskEventType.Login);

/// <summary>A chapter of a story that hadn't been read this week.</summary>
public sealed class CompleteChaptersInDifferentBooksTaskEvent() : TaskEvent(TaskEventType.FinishChapterInDifferentBook);

// What the rest of the game tells the tasks, and what the tasks tell the rest of the game.

public sealed class RefreshTaskEvent : TamberGameEvent;

public sealed class LockTaskEvent(int id, TaskForm form) : TamberGameEvent
{
    public readonly int Id = id;
    public readonly TaskForm Form = form;
}

public sealed class UnLockTaskEvent(int id, TaskForm form) : TamberGameEvent
{
    public readonly int Id = id;
    public readonly TaskForm Form = form;
}

public sealed class TaskReceivedEvent(int id, TaskForm form) : TamberGameEvent
{
    public readonly int Id = id;
    public readonly TaskForm Form = form;
}

/// <summary>Views of tasks draw anew.</summary>
public sealed class RefreshTaskViewEvent : TamberGameEvent;

/// <summary>The view of the tasks opened or closed.</summary>
public sealed class ChangeTaskStateEvent(bool isOpeningTask) : TamberGameEvent
{
    public readonly bool IsOpeningTask = isOpeningTask;
}

/// <summary>A task is done and its reward is due.</summary>
/// <param name="claim">Names the reward: the server pays the same one once.</param>
/// <param name="record">Marked when the reward is paid.</param>
public sealed class TaskCompletedEvent(EntityTask.Data row, TaskForm form, string claim, TaskData? record) : TamberGameEvent
{
    public readonly int Id = row.ID;
    public readonly TaskForm Form = form;
    public readonly string DescLocalizitionId = row.Desc;
    public readonly List<int> ItemId = row.ItemList;
    public readonly List<int> ItemCount = row.ItemCount;
    public readonly bool IsVipTask = form == TaskForm.Vip;
    public readonly bool IsWeeklyTask = form == TaskForm.Weekly;
    public readonly string Claim = claim;
    public readonly TaskData? Record = record;
}
