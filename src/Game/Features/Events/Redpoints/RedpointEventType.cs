namespace Quorvel.RedpointSystem;

/// <summary>What may change the count of a badge.</summary>
public enum RedpointEventType
{
    GetCalenardReward,
    GetDailyCheckInReward,
    CalenardRewardRefresh,
    DailyCheckInRefresh,
    ReadMail,
    CollectMail,
    WatchAd,
    MyComment,
    ReadingReward,
    SignInSevenDays,
    KeyFree,
    LimitedPack,
    UserImage,
    Facebook_Follow_Us,
    JigsawPuzzle,
    Task,
    Notification,
    BindEmail,
    LimitedProgressPack,
    SecretBox,
}
