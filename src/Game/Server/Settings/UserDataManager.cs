using System.Buffers.Binary;
using System.Globalization;
using Quorvel.Beaconry;
using Quorvel.CoreUtil;
using Quorvel.Scene;
using Quorvel.UI;

namespace Quorvel.UserData;

/// <summary>The settings of this device. What says "in memory" is saved by its caller, all else at once.</summary>
public sealed partial class UserDataManager : Singleton<UserDataManager>
{
    private const string LanguageCodeKey = "LanguageCodeKey";
    private const int SearchHistoryMax = 5;

    private static readonly TimeSpan ChangesStayOpen = TimeSpan.FromDays(21);

    private LocalSettingData? localSetting;

    // Switches, all on in a new installation. Reading never changes one.

    public bool IsSoundOn => Settings.IsSoundOn;
    public bool IsMusicOn => Settings.IsMusicOn;
    public bool IsAdultContentOn => Settings.IsAdultContentOn;
    public bool IsAdOn => Settings.IsAdOn;
    public bool IsNotificationOn => Settings.IsNotificationOn;
    public bool IsNotificationChapterUpdateOn => Settings.IsNotificationChapterUpdateOn;
    public bool IsNotificationEventOn => Settings.IsNotificationEventOn;

    /// <summary>A value of <see cref="ELanguageCode"/>; -1 when the player has not chosen.</summary>
    public int LanguageCode => Preferences.GetInt(LanguageCodeKey, -1);

    /// <summary>By story code. In memory.</summary>
    public Dictionary<string, bool>? ViewBookHistory
    {
        get => Settings.ViewBookHistory;
        set => Settings.ViewBookHistory = value;
    }

    /// <summary>UTC; the epoch = never.</summary>
    public DateTime RateUsPopTime => TimeUtil.DateTimeFromEpoch(Settings.RateUsPopTime);

    public int RateUsProgress => Settings.RateUsProgress;

    public bool IsRateUs => Settings.IsRateUs;

    /// <summary>UTC; the epoch = never.</summary>
    public DateTime CalendarRewardPopTime => TimeUtil.DateTimeFromEpoch(Settings.CalendarRewardPopTime);

    public int CalendarRewardPopPlayer => Settings.CalendarRewardPopPlayer;

    public bool IsShowPackageBefore => Settings.IsShowPackageBefore;

    /// <summary>"Lobby" or a story's code.</summary>
    public string? LastPosition => Settings.LastPosition;

    public bool IsFacebookFollowUsClick => Settings.IsFacebookFollowUsClick;

    /// <summary>By story code, in Unix seconds.</summary>
    public Dictionary<string, long>? StoryLastReadTimeRecords => Settings.StoryLastReadTimeRecords;

    /// <summary>The latest first.</summary>
    public List<string>? SearchHistory => Settings.SearchHistory;

    public AdvertisementLocalSettings Advertisement
    {
        get
        {
            if (Settings.Advertisement is { } known)
                return known;
            Settings.Advertisement = new AdvertisementLocalSettings();
            Save();
            return Settings.Advertisement;
        }
    }

    private LocalSettingData Settings => localSetting ??= Load();

    /// <summary>Reads the file only the first time.</summary>
    public void LoadUserData()
    {
        _ = Settings;
        PublishRemoteNotificationPreference();
    }

    /// <summary>The file is read again when next needed.</summary>
    public void Clear() => localSetting = null;

    public void Save()
    {
        Settings.Save();
        PublishRemoteNotificationPreference();
    }

    public void PublishRemoteNotificationPreference()
    {
        try
        {
            TalewispIntegration.SetNotificationsEnabled(IsNotificationOn);
        }
        catch (Exception)
        {
            LogUtil.Warning("[Talewisp] Remote notification preference synchronization is pending.");
        }
    }

    // In memory

    public void SwitchSound() => Settings.IsSoundOn = !Settings.IsSoundOn;

    public void SwitchMusic() => Settings.IsMusicOn = !Settings.IsMusicOn;

    public void SwitchAdultContent() => Settings.IsAdultContentOn = !Settings.IsAdultContentOn;

    public void SwitchAd() => Settings.IsAdOn = !Settings.IsAdOn;

    public void SwitchNotification() => SwitchNotificationTo(!Settings.IsNotificationOn);

    public void SwitchNotificationTo(bool open)
    {
        Settings.IsNotificationOn = open;
        AnalyticsUtility.UpdateNotificationProperty();
    }

    public void SwitchNotificationChapterUpdate() => SwitchChapterUpdateTo(!Settings.IsNotificationChapterUpdateOn);

    public void SwitchChapterUpdateTo(bool open) => Settings.IsNotificationChapterUpdateOn = open;

    public void SwitchNotificationEvent() => SwitchNotificationEventTo(!Settings.IsNotificationEventOn);

    public void SwitchNotificationEventTo(bool open) => Settings.IsNotificationEventOn = open;

    // Saved at once

    /// <param name="isRefresh">Starts the game anew when the language changed, so that every text is in it.</param>
    public void ChangeLanguageCode(int code, bool isRefresh)
    {
        var earlier = LanguageCode;
        Preferences.SetInt(LanguageCodeKey, code);
        Preferences.Save();
        AnalyticsData.ChosenLanguage = (ELanguageCode)code;
        if (code == earlier || !isRefresh)
            return;
        AnalyticsData.ResetStorySession();
        OrvaneSceneDirector.Instance.SwitchTo(ESceneType.Loading, withLoadingView: false);
        WindowManager.Instance?.DestroyAllWindow();
        SubviewManager.Instance?.DestroyAllWindow();
        // What outlives the change of scene, or stands until it is done, speaks the new language at once.
        foreach (var label in Scenes.FindAll<UITextLocalization>())
        {
            label.isDirty = true;
            label.RefreshText();
        }
        NotificationsManager.Instance?.OnNotificationSettingChanged();
    }

    public bool IsViewedBefore(string storyCode)
    {
        if (Settings.ViewBookHistory is { } history)
            return history.GetValueOrDefault(storyCode);
        Settings.ViewBookHistory = [];
        Save();
        return false;
    }

    public void AddViewBookHistory(string storyCode, bool isViewed)
    {
        (Settings.ViewBookHistory ??= [])[storyCode] = isViewed;
        Save();
    }

    public QuestionnaireRecord GetOrCreateQuestionnaireRecord(string questionnaireName, QuestionnairePage page)
    {
        var questions = DataEntityManager.Instance.GetQuestionnaireMax(page);
        if (Settings.QuestionnaireRecordDic?.GetValueOrDefault(questionnaireName) is { } known)
        {
            known.ProgressMax = questions;
            return known;
        }
        var record = new QuestionnaireRecord(questions);
        SetQuestionnaireRecord(questionnaireName, record);
        return record;
    }

    public void SetQuestionnaireRecord(string questionnaireName, QuestionnaireRecord record)
    {
        (Settings.QuestionnaireRecordDic ??= [])[questionnaireName] = record;
        Save();
    }

    public void SetRateUsPopTime()
    {
        Settings.RateUsPopTime = TimeUtil.MilliTimestamp;
        Save();
    }

    public void SetRateUsProgress(int progress)
    {
        Settings.RateUsProgress = progress;
        Save();
    }

    public void SetIsRateUs(bool rateUs)
    {
        Settings.IsRateUs = rateUs;
        Save();
    }

    public void SetCalendarRewardPopTime()
    {
        (Settings.CalendarRewardPopTime, Settings.CalendarRewardPopPlayer) = (TimeUtil.MilliTimestamp, PlayerDataManager.Instance.UserId);
        Save();
    }

    public void SetIsShowPackageBefore(bool value)
    {
        Settings.IsShowPackageBefore = value;
        Save();
    }

    public void SetLastPosition(string position)
    {
        Settings.LastPosition = position;
        Save();
    }

    public void FacebookFollowUsClick()
    {
        if (Settings.IsFacebookFollowUsClick)
            return;
        Settings.IsFacebookFollowUsClick = true;
        Save();
    }

    public void AddStoryLastReadTimeRecords(string code)
    {
        (Settings.StoryLastReadTimeRecords ??= [])[code] = TimeUtil.Timestamp;
        Save();
    }

    /// <summary>Calls that must not happen twice and weren't answered yet, by their ids: the server may have made the change.</summary>
    public IReadOnlyDictionary<string, string> OpenChanges => Settings.OpenChanges ??= [];

    /// <returns>Its id, which also tells when it was begun.</returns>
    public string OpenChange(string change)
    {
        var id = Guid.CreateVersion7(new DateTimeOffset(TimeUtil.UtcNow, TimeSpan.Zero)).ToString();
        (Settings.OpenChanges ??= [])[id] = change;
        Save();
        return id;
    }

    /// <summary>
    /// After so long the server doesn't know either whether it has made a change: the balances of this login say what there is.
    /// </summary>
    public void ForgetOldChanges()
    {
        foreach (var id in OpenChanges.Keys.Where(IsOld).ToList())
            CloseChange(id);

        static bool IsOld(string id) => Guid.TryParse(id, out var guid) && guid.Version == 7 && TimeUtil.UtcNow - TimeOf(guid) > ChangesStayOpen;

        static DateTime TimeOf(Guid guid) => DateTime.UnixEpoch.AddMilliseconds(BinaryPrimitives.ReadInt64BigEndian(guid.ToByteArray(bigEndian: true)) >>> 16);
    }

    public void CloseChange(string id)
    {
        if (Settings.OpenChanges?.Remove(id) == true)
            Save();
    }

    public void RecordLobbyAdvertisement()
    {
        (Settings.Advertisement ??= new AdvertisementLocalSettings()).LastLobbyWatchTime = TimeUtil.Timestamp;
        Save();
    }

    /// <summary>How far developers have turned the clock.</summary>
    public TimeSpan GetDebugOffsetTime() => new(Settings.DebugTimeOffset);

    public void SetDebugOffsetTime(int minutes)
    {
        Settings.DebugTimeOffset = TimeSpan.FromMinutes(minutes).Ticks;
        Save();
    }

    /// <summary>A word that was there moves to the front.</summary>
    public void AddSearchHistory(string word)
    {
        var words = Settings.SearchHistory ??= [];
        words.Remove(word);
        words.Insert(0, word);
        if (words.Count > SearchHistoryMax)
            words.RemoveRange(SearchHistoryMax, words.Count - SearchHistoryMax);
        Save();
    }

    public void ClearSearchHistory()
    {
        Settings.SearchHistory?.Clear();
        Save();
    }

    public bool IsBrazilUser()
    {
        try
        {
            var region = new RegionInfo(PlatformUtil.GetCountryCode());
            LogUtil.Information("检测到地区代码: " + region.TwoLetterISORegionName);
            LogUtil.Information("地区名称: " + region.EnglishName);
            return region.TwoLetterISORegionName == "BR";
        }
        catch (ArgumentException exception)
        {
            LogUtil.Warning("获取地区信息失败: " + exception.Message);
            return false;
        }
    }

    private static LocalSettingData Load()
    {
        try
        {
            return LocalSettingData.Create();
        }
        catch (Exception exception) when (LocalStorage.IsDamage(exception))
        {
            // The game starts all the same, with the settings of a new installation.
            return LocalSettingData.CreateEmpty();
        }
    }
}
