using Server.Models;

namespace Quorvel.UserData;

/// <summary>The save file of the device's settings, the same ones for every player. Times without a unit are Unix milliseconds.</summary>
[WireValues]
public sealed class LocalSettingData : BasicUserData<LocalSettingData>
{
    public bool IsSoundOn { get; set; } = true;
    public bool IsMusicOn { get; set; } = true;
    public bool IsAdultContentOn { get; set; } = true;
    public bool IsAdOn { get; set; } = true;
    public bool IsNotificationOn { get; set; } = true;
    public bool IsNotificationChapterUpdateOn { get; set; } = true;
    public bool IsNotificationEventOn { get; set; } = true;

    /// <summary>By story code.</summary>
    public Dictionary<string, bool>? ViewBookHistory { get; set; }

    public bool IsFacebookFollowUsClick { get; set; }

    /// <summary>Carried along; the language in force is a preference.</summary>
    public int LanguageCode = -1;

    /// <summary>Ticks.</summary>
    public long DebugTimeOffset;

    public Dictionary<string, QuestionnaireRecord>? QuestionnaireRecordDic;
    public long RateUsPopTime;
    public int RateUsProgress;
    public bool IsRateUs;
    public long CalendarRewardPopTime;

    /// <summary>For whom the calendar opened then.</summary>
    public int CalendarRewardPopPlayer;

    public bool IsShowPackageBefore;

    /// <summary>The latest first.</summary>
    public List<string>? SearchHistory;

    /// <summary>"Lobby" or a story's code.</summary>
    public string? LastPosition;

    /// <summary>Mails that the game itself wrote.</summary>
    public List<MailModel>? FakeMail;

    /// <summary>By avatar part: what the player owns and has not tried on.</summary>
    public Dictionary<string, List<string>>? UserImageToBeWorn;

    public AdvertisementLocalSettings? Advertisement;

    /// <summary>By story code, in Unix seconds.</summary>
    public Dictionary<string, long>? StoryLastReadTimeRecords;

    /// <summary>Changes that the server was asked for and hasn't confirmed. By the id of the call: for whom, and what changes.</summary>
    public Dictionary<string, string>? OpenChanges;

    // What the next upload carries and what the running one does, by user id. Never saved: the next login sends what differs.
    public readonly Dictionary<int, HashSet<string>> UploadingUserDataManifest = [];
    public readonly Dictionary<int, HashSet<string>> ToUploadUserDataManifest = [];

    protected override string ClassName => "LocalSettingData";

    public static LocalSettingData Create() => Create(flavor: null, timeSensitive: false);

    public static LocalSettingData CreateEmpty() => CreateEmpty(flavor: null, timeSensitive: false);

    protected override void Write(SaveDocument document)
    {
        base.Write(document);
        document.Put("SwitchSound", IsSoundOn);
        document.Put("SwitchMusic", IsMusicOn);
        document.Put("SwitchAdultContent", IsAdultContentOn);
        document.Put("SwitchAd", IsAdOn);
        document.Put("SwitchNotification", IsNotificationOn);
        document.Put("SwitchNotificationChapterUpdate", IsNotificationChapterUpdateOn);
        document.Put("SwitchNotificationEvent", IsNotificationEventOn);
        document.Put("ViewBookHistory", ViewBookHistory);
        document.Put("LanguageCode", LanguageCode);
        document.Put("DebugTimeOffset", DebugTimeOffset);
        document.Put("QuestionnaireRecordDic", QuestionnaireRecordDic);
        document.Put("RateUsPopTime", RateUsPopTime);
        document.Put("RateUsProgress", RateUsProgress);
        document.Put("IsRateUs", IsRateUs);
        document.Put("CalendarRewardPopTime", CalendarRewardPopTime);
        document.Put("CalendarRewardPopPlayer", CalendarRewardPopPlayer);
        document.Put("IsShowPackageBefore", IsShowPackageBefore);
        document.Put("SearchHistory", SearchHistory);
        document.Put("LastPosition", LastPosition);
        document.Put("FakeMail", FakeMail);
        document.Put("UserImageToBeWorn", UserImageToBeWorn);
        document.Put("Advertisement", Advertisement);
        document.Put("IsFacebookFollowUsClick", IsFacebookFollowUsClick);
        document.Put("StoryLastReadTimeRecords", StoryLastReadTimeRecords);
        document.Put("OpenChanges", OpenChanges);
    }

    protected override void Read(SaveDocument document)
    {
        base.Read(document);
        IsSoundOn = document.Get("SwitchSound", IsSoundOn);
        IsMusicOn = document.Get("SwitchMusic", IsMusicOn);
        IsAdultContentOn = document.Get("SwitchAdultContent", IsAdultContentOn);
        IsAdOn = document.Get("SwitchAd", IsAdOn);
        IsNotificationOn = document.Get("SwitchNotification", IsNotificationOn);
        IsNotificationChapterUpdateOn = document.Get("SwitchNotificationChapterUpdate", IsNotificationChapterUpdateOn);
        IsNotificationEventOn = document.Get("SwitchNotificationEvent", IsNotificationEventOn);
        ViewBookHistory = document.Get("ViewBookHistory", ViewBookHistory);
        LanguageCode = document.Get("LanguageCode", LanguageCode);
        DebugTimeOffset = document.Get("DebugTimeOffset", DebugTimeOffset);
        QuestionnaireRecordDic = document.Get("QuestionnaireRecordDic", QuestionnaireRecordDic);
        RateUsPopTime = document.Get("RateUsPopTime", RateUsPopTime);
        RateUsProgress = document.Get("RateUsProgress", RateUsProgress);
        IsRateUs = document.Get("IsRateUs", IsRateUs);
        CalendarRewardPopTime = document.Get("CalendarRewardPopTime", CalendarRewardPopTime);
        CalendarRewardPopPlayer = document.Get("CalendarRewardPopPlayer", CalendarRewardPopPlayer);
        IsShowPackageBefore = document.Get("IsShowPackageBefore", IsShowPackageBefore);
        SearchHistory = document.Get("SearchHistory", SearchHistory);
        LastPosition = document.Get("LastPosition", LastPosition);
        FakeMail = document.Get("FakeMail", FakeMail);
        UserImageToBeWorn = document.Get("UserImageToBeWorn", UserImageToBeWorn);
        Advertisement = document.Get("Advertisement", Advertisement);
        IsFacebookFollowUsClick = document.Get("IsFacebookFollowUsClick", IsFacebookFollowUsClick);
        StoryLastReadTimeRecords = document.Get("StoryLastReadTimeRecords", StoryLastReadTimeRecords);
        OpenChanges = document.Get("OpenChanges", OpenChanges);
    }
}
