namespace Server.Models.Data;

/// <summary>What limited activities, daily rituals and one-time rewards have done for the player.</summary>
[WireRecord]
public sealed class EventModule
{
    /// <summary>The sign-in calendar, by year × 16 + month.</summary>
    public Dictionary<int, CalendarEventData> CalendarEvents = [];

    public OnlineRewardData OnlineRewardData = new();
    public LoginRewardEvent LoginEvent = new();
    public Dictionary<int, long> UserStatuses = [];

    /// <summary>Finished tutorials.</summary>
    public List<string> Tutors = [];

    /// <summary>The state of each questionnaire, by name.</summary>
    public Dictionary<string, int> QuestionnaireBonuses = [];

    public FirstSevenDaysRewardEvent FirstSevenDaysRewardEvent = new();
    public ReadingLicenseEvent ReadingLicenseEvent = new();
    public PiggyBankEvent PiggyBankEvent = new();
    public SpecialLoginDaysRewardEvent SpecialLoginDaysRewardEvent = new();
    public LimitPackEvent LimitPackEvent = new();
    public ReturnRewardEvent ReturnRewardEvent = new();
    public JigsawEvent JigsawEvent = new();
    public LimitedProgressPackEvent LimitedProgressPackEvent = new();
    public SecretBoxEvent SecretBoxEvent = new();

    [OnlyIfSet] public EarlierRounds? EarlierRounds;

    /// <summary>Made when it is first asked for.</summary>
    public EarlierRounds Earlier => EarlierRounds ??= new();
}
