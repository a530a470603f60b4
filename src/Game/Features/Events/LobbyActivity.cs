using Quorvel.RedpointSystem;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>What the lobby has to know of an activity that runs for a while: its card and its button at the edge show the same.</summary>
/// <param name="Popup">What leads into it.</param>
/// <param name="LeftTime">Seconds.</param>
/// <param name="ShowLeftTime">In words, in their short form where the second argument is true.</param>
public sealed record LobbyActivity(string Popup, Func<bool> IsRunning, Func<long> LeftTime, Action<UITextLocalization, bool> ShowLeftTime, RedpointType? Badge = null)
{
    public static LobbyActivity Jigsaw { get; } = new(nameof(UIPopPuzzleMain), static () => Activities.IsPuzzleActive(), static () => Activities.GetPuzzleEventLeftTime(),
        static (label, _) => Activities.SetPuzzleEventLeftDayString(label, false), RedpointType.JigsawPuzzle_RedPoint);

    public static LobbyActivity KeyFree { get; } = new(nameof(UIPopKeyFree), static () => Activities.IsKeyFreeActive(), static () => Activities.GetKeyFreeLeftTime(),
        static (label, isShort) => Activities.SetKeyFreeLeftDayString(label, isShort), RedpointType.KeyFree_Redpoint);

    public static LobbyActivity LimitedPack { get; } = new(nameof(UIPopActivityLimitedPack), static () => Activities.IsLimitedPackActive(),
        static () => Activities.GetLimitedPackLeftTime(), static (label, isShort) => Activities.SetLimitedPackLeftDayString(label, isShort),
        RedpointType.LimitedPack_Redpoint);

    public static LobbyActivity ProgressPack { get; } = new(nameof(UIPopActivityLimitedProgressPack), static () => Activities.IsLimitedProgressPackActive(),
        static () => Activities.GetLimitedProgressPackLeftTime(), static (label, isShort) => Activities.SetLimitedProgressPackLeftDayString(label, isShort),
        RedpointType.LimitedProgressPack_Redpoint);

    public static LobbyActivity PiggyBank { get; } = new(nameof(UIPopPiggyBank), static () => Activities.IsPiggyBankActive(),
        static () => Activities.GetPiggyBankLeftTime(), static (label, _) => Activities.SetPiggyBankLeftDayString(label));

    public static LobbyActivity ReadingPass { get; } = new(nameof(UISubviewReadingReward), static () => PlayerDataManager.Instance.IsInReadingRewardDuration(),
        static () => PlayerDataManager.Instance.GetaLeftReadingRewardTime(), static (label, isShort) => Activities.SetReadingRewardLeftDayString(label, isShort),
        RedpointType.ReadingReward_Redpoint);

    public static LobbyActivity SecretBox { get; } = new(nameof(UIPopSecretBox), static () => Activities.IsSecretBoxActive(),
        static () => Activities.GetSecretBoxLeftTime(), static (label, isShort) => Activities.SetSecretBoxLeftDayString(label, isShort),
        RedpointType.SecretBox_Redpoint);

    public static LobbyActivity SevenDays { get; } = new(nameof(UIPopSignInSevenDays), static () => Activities.IsSignInSevenDaysActive(),
        static () => Activities.GetSignInSevenDaysLeftTime(), static (label, isShort) => Activities.SetSignInSevenDaysLeftDayString(label, isShort),
        RedpointType.SignInSevenDays_Redpoint);

    private static ActivitiesManager Activities => ActivitiesManager.Instance;
}
