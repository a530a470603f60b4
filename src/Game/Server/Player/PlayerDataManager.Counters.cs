using Quorvel.CoreUtil;
using Quorvel.Tutorial;
using Quorvel.UI;

namespace Quorvel.UserData;

public enum QuestionnaireBonusesState
{
    NeverOpen = -1,
    Answering,
    Submitted,
    Awarded,
}

// What happens once, what is counted each day, and the gifts of the first week and of a return.
public sealed partial class PlayerDataManager
{
    private LifecycleModule Lifecycle => Document.LifecycleModule;

    public int TotalLoginDays
    {
        get => Lifecycle.TotalLoginDays;
        set => Lifecycle.TotalLoginDays = value;
    }

    public long LastTickCount
    {
        get => Lifecycle.LastTickCount;
        set => Lifecycle.LastTickCount = value;
    }

    /// <summary>Today.</summary>
    public int DailyLoginTimes => Lifecycle.DailyLoginTimes;

    /// <summary>Today.</summary>
    public int DailyWatchAdCount => Lifecycle.DailyWatchAdCount;

    /// <summary>Today's hourly gifts, a bit for each one taken.</summary>
    public int OnlineTimeRewardRecord
    {
        get => Events.OnlineRewardData.OnlineTimeRewardRecord;
        set => Events.OnlineRewardData.OnlineTimeRewardRecord = value;
    }

    public int OnlineTimeRewardVIPRecord
    {
        get => Events.OnlineRewardData.OnlineTimeRewardVIPRecord;
        set => Events.OnlineRewardData.OnlineTimeRewardVIPRecord = value;
    }

    public int TargetEnableCount
    {
        get => Events.OnlineRewardData.TargetEnableCount;
        set => Events.OnlineRewardData.TargetEnableCount = value;
    }

    public long GameOnlineStartTicks
    {
        get => Events.OnlineRewardData.GameOnlineStartTicks;
        set => Events.OnlineRewardData.GameOnlineStartTicks = value;
    }

    public bool IsDailyLoginRewardClaimed
    {
        get => Lifecycle.IsLoginToday;
        set => Lifecycle.IsLoginToday = value;
    }

    public bool IsInStoryToday
    {
        get => Document.SimpleStoryModule.IsInStoryToday;
        set => Document.SimpleStoryModule.IsInStoryToday = value;
    }

    public DateTime FirstLoginTime => TimeUtil.DateTimeFromEpoch(Lifecycle.FirstLoginTime);

    /// <summary>For testers: the player is that much older.</summary>
    public void ReduceFirstLoginTime(long milliseconds)
    {
        Mark(Lifecycle.FirstLoginTime -= milliseconds);
        TamberEventManager.Raise(new WatchAdRefreshEvent());
    }

    public DateTime LastLoginTime => TimeUtil.DateTimeFromEpoch(Lifecycle.LastLoginTime);

    /// <summary>When the server last took an upload.</summary>
    public DateTime LastestSyncTime => TimeUtil.DateTimeFromEpoch(Document.LatestSyncTime);

    public DateTime LastLeaveTime
    {
        get => TimeUtil.DateTimeFromEpoch(Lifecycle.LastLeaveTime);
        set => Lifecycle.LastLeaveTime = TimeUtil.GetMillisecondsFromEpoch(value);
    }

    /// <summary>Days of the first week whose gifts were taken; the highest number there is, when there are none to take.</summary>
    public int FirstSevenDaysRewardClaimedDay
    {
        get => playerModel?.EventModule.FirstSevenDaysRewardEvent?.ClaimedDays ?? int.MaxValue;
        set => Change(() => (Events.FirstSevenDaysRewardEvent ??= new FirstSevenDaysRewardEvent()).ClaimedDays = value);
    }

    public int ReturnRewardClaimedDayCount
    {
        get => playerModel?.EventModule.ReturnRewardEvent?.ClaimedDays ?? int.MaxValue;
        set => Change(() => ReturnReward.ClaimedDays = value);
    }

    /// <summary>The player's login days at the return.</summary>
    public int ReturnRewardStartedDay
    {
        get => ReturnReward.StartLoginDay;
        set => Change(() => ReturnReward.StartLoginDay = value);
    }

    /// <summary>Unix seconds.</summary>
    public long ReturnRewardTriggerTime
    {
        get => ReturnReward.TriggerTime;
        set => Change(() => ReturnReward.TriggerTime = value);
    }

    private ReturnRewardEvent ReturnReward => Events.ReturnRewardEvent ??= new ReturnRewardEvent();

    public void AddWatchAdCount()
    {
        Lifecycle.DailyWatchAdCount++;
        UpdateDirtyFlag();
    }

    public void ResetWatchAdCount()
    {
        Lifecycle.DailyWatchAdCount = 0;
        UpdateDirtyFlag();
    }

    public bool IsSocialLoginRewardClaimed() => Events.LoginEvent?.IsRewarded == true;

    public void SetSocialLoginRewardClaimed()
    {
        if (Events.LoginEvent is { } reward)
            reward.IsRewarded = true;
        UpdateDirtyFlag();
    }

    public bool IsSearchGameTutorialOver() => GetStatus(UserStatus.SearchGameTutorial) > 0;

    public void SetSearchGameTutorial(int value) => SetStatus(UserStatus.SearchGameTutorial, value);

    /// <summary>The tutorials that the player has had, as the document has them.</summary>
    public List<string> _Tutors => Events.Tutors;

    public void SetTutorial(TutorialID id)
    {
        if (!IsTutorialContains(id))
            _Tutors.Add(id.ToString());
    }

    public void DelTutorial(TutorialID id) => _Tutors.Remove(id.ToString());

    public bool IsTutorialContains(TutorialID id) => id == TutorialID.Test || _Tutors.Contains(id.ToString());

    /// <summary>By questionnaire, as the document has them.</summary>
    public Dictionary<string, int> _QuestionnaireBonuses
    {
        get => Events.QuestionnaireBonuses;
        set => Events.QuestionnaireBonuses = value;
    }

    public QuestionnaireBonusesState GetQuestionnaireBonuses(string questionnaireName) =>
        _QuestionnaireBonuses.TryGetValue(questionnaireName, out var state) ? (QuestionnaireBonusesState)state : QuestionnaireBonusesState.NeverOpen;

    public void SetQuestionnaireBonuses(string questionnaireName, QuestionnaireBonusesState state) => SetQuestionnaireBonuses(questionnaireName, (int)state);

    public void SetQuestionnaireBonuses(string questionnaireName, int state)
    {
        _QuestionnaireBonuses[questionnaireName] = state;
        UpdateDirtyFlag();
    }

    public void InitReturnRewards() => Change(() => Events.ReturnRewardEvent = new ReturnRewardEvent
    {
        StartLoginDay = TotalLoginDays,
        TriggerTime = TimeUtil.Timestamp,
    });

    /// <summary>Whether gifts for a return wait. For a player who was away long enough, asking begins a new row of them.</summary>
    public bool CheckHasReturnRewards()
    {
        if (TimeUtil.IsSameDayUtc(FirstLoginTime, TimeUtil.UtcNow))
            return false;
        var texts = DataEntityManager.Instance;
        var lasts = TimeSpan.FromDays(texts.GetKVInt("ReturnRewardsLastDays"));
        var away = TimeSpan.FromDays(texts.GetKVInt("ReturnRewardsTriggerDayCount"));
        var before = TimeUtil.DateTimeFromEpoch(LoginTimeBeforeThisLogin);
        // The clock was ahead: they wait from now on, not from a day that is still to come.
        if (ReturnRewardTriggerTime > TimeUtil.Timestamp)
            ReturnRewardTriggerTime = TimeUtil.Timestamp;
        if (ReturnRewardTriggerTime > 0)
        {
            var triggered = TimeUtil.DateTimeFromEpochWithSeconds(ReturnRewardTriggerTime);
            if (TimeUtil.UtcNow - triggered < lasts)
                return true;
            if (triggered + lasts > before)
                return Begin(LastLoginTime - (triggered + lasts) > away);
        }
        // Without an earlier login nobody was away.
        if (Begin(LoginTimeBeforeThisLogin > 0 && LastLoginTime - before > away))
            return true;
        return ReturnRewardStartedDay != 0 && ActivitiesManager.Instance.GetReturnRewardLeftTime() > 0;

        bool Begin(bool wasAway)
        {
            if (wasAway)
                InitReturnRewards();
            return wasAway;
        }
    }
}
