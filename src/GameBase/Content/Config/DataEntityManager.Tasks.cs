/*
 * Keeps tasks, notifications, questionnaires, first-day rewards and search games by id, along with
 * the invitation rows that are switched on and the item sprites. LoadTasks sets all of these in
 * one pass, and until then the collections are empty. Questionnaires are picked by page in
 * GetQuestionnaireList, on which the maximum of a page builds. Two answers don't come from these
 * tables: GetResourceList asks for its asset on each call, and HasAdultContent reads the story
 * from GameConfigManager.
 */
using Quorvel.Config.Remote;

namespace Quorvel.Config;

// Tasks, questionnaires, invitations, first days, reminders, small games and things.
public sealed partial class DataEntityManager
{
    /// <summary>
    /// Each kind of task has ids of its own. A daily and a weekly task can share id 3, so a caller
    /// must know the kind before it looks up an id.
    /// </summary>
    private Dictionary<int, EntityTask.Data> dailyTaskInfoDic = [], otherTaskInfoDic = [], weeklyTaskInfoDic = [], vipTaskInfoDic = [];
    private Dictionary<int, EntityNotificationsInfo.Data> notificationsDic = [];
    private Dictionary<int, EntityQuestionnaire.Data> storyPrizeQuestionnaireDic = [], lobbyPrizeQuestionnaireDic = [];
    private Dictionary<int, EntityNewHandDayReward.Data> newHandDayRewardDic = [];
    private ItemResources items = new();

    /// <summary>By id.</summary>
    public Dictionary<int, EntitySearchGame.Data> SearchGames { get; private set; } = [];

    /// <summary>Only what is switched on.</summary>
    public List<EntityInviteFriendsProgress.Data> InviteFriendsProgress { get; private set; } = [];

    /// <summary>Only what is switched on.</summary>
    public List<EntityInviteFriendsTask.Data> InviteFriendsTask { get; private set; } = [];

    /// <summary>The most friends that bring something.</summary>
    public int ProgressMax { get; private set; }

    /// <summary>
    /// An id that the table lacks gives null without a log; the same holds for the other three
    /// kinds.
    /// </summary>
    public EntityTask.Data? GetDailyTaskInfoData(int id) => dailyTaskInfoDic.GetValueOrDefault(id);

    public EntityTask.Data? GetOtherTaskInfoData(int id) => otherTaskInfoDic.GetValueOrDefault(id);

    public EntityTask.Data? GetWeeklyTaskInfoData(int id) => weeklyTaskInfoDic.GetValueOrDefault(id);

    public EntityTask.Data? GetVipTaskInfoData(int id) => vipTaskInfoDic.GetValueOrDefault(id);

    /// <summary>
    /// Hands out the manager's own dictionary, so changes to it reach later lookups. The lists by
    /// task type below are built anew for each call.
    /// </summary>
    public Dictionary<int, EntityTask.Data> GetDailyTaskInfoList() => dailyTaskInfoDic;

    public Dictionary<int, EntityTask.Data> GetOtherTaskInfoList() => otherTaskInfoDic;

    public Dictionary<int, EntityTask.Data> GetWeeklyTaskInfoList() => weeklyTaskInfoDic;

    public Dictionary<int, EntityTask.Data> GetVipTaskInfoList() => vipTaskInfoDic;

    public List<EntityTask.Data> GetDailyTaskInfoDataListByTaskType(int taskType) => OfType(dailyTaskInfoDic, taskType);

    public List<EntityTask.Data> GetOtherTaskInfoDataListByTaskType(int taskType) => OfType(otherTaskInfoDic, taskType);

    public List<EntityTask.Data> GetWeeklyTaskInfoDataListByTaskType(int taskType) => OfType(weeklyTaskInfoDic, taskType);

    public List<EntityTask.Data> GetVipTaskInfoDataListByTaskType(int taskType) => OfType(vipTaskInfoDic, taskType);

    public EntityNotificationsInfo.Data? GetNotificationData(int id)
    {
        // A missing row is logged here, unlike a missing task, but the caller still gets null and
        // must test for it.
        var row = notificationsDic.GetValueOrDefault(id);
        if (row is null)
            Log.Error($"Notification Sheet Error, Can't Find Line {id}");
        return row;
    }

    public EntityQuestionnaire.Data? GetStoryPrizeQuestionnaireData(int id) => storyPrizeQuestionnaireDic.GetValueOrDefault(id);

    public EntityQuestionnaire.Data? GetLobbyPrizeQuestionnaireData(int id) => lobbyPrizeQuestionnaireDic.GetValueOrDefault(id);

    public Dictionary<int, EntityQuestionnaire.Data> GetStoryPrizeQuestionnaireList() => storyPrizeQuestionnaireDic;

    public Dictionary<int, EntityQuestionnaire.Data> GetLobbyPrizeQuestionnaireList() => lobbyPrizeQuestionnaireDic;

    public Dictionary<int, EntityQuestionnaire.Data>? GetQuestionnaireList(QuestionnairePage page)
    {
        switch (page)
        {
            case QuestionnairePage.StoryPrize:
                return storyPrizeQuestionnaireDic;
            case QuestionnairePage.LobbyPrize:
                return lobbyPrizeQuestionnaireDic;
            // Reached only by a number cast to the enum that matches neither page.
            // GetQuestionnaireMax turns this null into 0.
            default:
                LogUtil.Error("[Questionnaire] QuestionnairePage is out of enum ! " + page);
                return null;
        }
    }

    /// <summary>How far the bar goes; 0 without any question.</summary>
    public int GetQuestionnaireMax(QuestionnairePage page) =>
        GetQuestionnaireList(page)?.Values.Select(static row => row.QuestionPrograss).DefaultIfEmpty().Max() ?? 0;

    /// <summary>
    /// The highest QuestionPrograss among the rows, not their number: rows with 20, 60 and 100 give
    /// 100, in whatever order they stand.
    /// </summary>
    public int GetStoryPrizeQuestionnaireMax() => GetQuestionnaireMax(QuestionnairePage.StoryPrize);

    public Dictionary<int, EntityNewHandDayReward.Data> GetNewHandDayRewardDic() => newHandDayRewardDic;

    public EntitySearchGame.Data? GetSearchGameInfo(int id) => SearchGames.GetValueOrDefault(id);

    /// <summary>What must be there before the chapter opens. Null when the list is missing.</summary>
    public EntityResourceList? GetResourceList(string storyCode, int chapterIndex, int scriptVersion) =>
        ResourcesAsset.Load<EntityResourceList>(ResourcesRoute.ResourceList(storyCode, chapterIndex, scriptVersion));

    /// <summary>
    /// Sprites come from the ItemResources that LoadTasks last set; before the first load, the
    /// blank one made with the field is asked.
    /// </summary>
    public Sprite? GetItemSprite(Item itemID) => items.GetItemSprite(itemID);

    public Sprite? GetItemSpriteMax(Item itemID) => items.GetItemSpriteMax(itemID);

    public Sprite? GetItemSprite(string spriteName) => items.GetItemSprite(spriteName);

    /// <summary>False for a story that isn't on offer.</summary>
    public bool HasAdultContent(string storyCode) => GameConfigManager.Instance.GetStoryData(storyCode)?.AdultContent == true;

    /// <summary>
    /// Goes through all tasks of the kind and copies the matches to a new list, which is empty when
    /// none has the type. Callers may sort or cut that list, but the rows in it are the shared
    /// ones.
    /// </summary>
    private static List<EntityTask.Data> OfType(Dictionary<int, EntityTask.Data> tasks, int taskType) =>
        [.. tasks.Values.Where(row => row.TaskType == taskType)];

    /// <summary>
    /// Each table is assigned, not added to, so a second call replaces the contents. Code that kept
    /// a dictionary or list from before must fetch it again.
    /// </summary>
    private void LoadTasks()
    {
        dailyTaskInfoDic = Index(Load<EntityTask>("Config/Task/Task_Daily").DataList, static row => row.ID);
        otherTaskInfoDic = Index(Load<EntityTask>("Config/Task/Task_Other").DataList, static row => row.ID);
        weeklyTaskInfoDic = Index(Load<EntityTask>("Config/Task/Task_Weekly").DataList, static row => row.ID);
        vipTaskInfoDic = Index(Load<EntityTask>("Config/Task/Task_Vip").DataList, static row => row.ID);
        notificationsDic = Index(Load<EntityNotificationsInfo>("Config/Notifications/NotificationsInfo").DataList, static row => row.ID);
        SearchGames = Index(Load<EntitySearchGame>("Config/MiniGame/SearchGame").DataList, static row => row.ID);
        storyPrizeQuestionnaireDic = Index(Load<EntityQuestionnaire>("Config/Questionnaire/Questionnaire_StoryPrize").DataList, static row => row.ID);
        lobbyPrizeQuestionnaireDic = Index(Load<EntityQuestionnaire>("Config/Questionnaire/Questionnaire_LobbyPrize").DataList, static row => row.ID);
        // Rows that are switched off are dropped here, so that no reader of the property has to
        // check Enabled. The filter makes a new list and leaves the table's own rows as they are.
        InviteFriendsProgress = [.. Load<EntityInviteFriendsProgress>("Config/InviteFriends/InviteFriendsProgress").DataList.Where(static row => row.Enabled)];
        InviteFriendsTask = [.. Load<EntityInviteFriendsTask>("Config/InviteFriends/InviteFriendsTask").DataList.Where(static row => row.Enabled)];
        // Must follow the filter above: with 1, 3 and 5 switched on and 10 switched off, the
        // result is 5. Without any row it is 0, where Max alone would throw.
        ProgressMax = InviteFriendsProgress.Select(static row => row.Progress).DefaultIfEmpty().Max();
        newHandDayRewardDic = Index(Load<EntityNewHandDayReward>("Config/NewHandDayReward/NewHandDayReward").DataList, static row => row.ID);
        // Kept whole, not indexed by id like the tables above, because the sprite lookups are
        // methods of the asset itself.
        items = Load<ItemResources>("Config/Item/ItemResources");
    }
}
