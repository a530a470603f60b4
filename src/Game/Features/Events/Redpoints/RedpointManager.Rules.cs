using Quorvel.UserData;
using TaskStatus = Server.Models.Data.TaskStatus;
using static Quorvel.RedpointSystem.RedpointType;

namespace Quorvel.RedpointSystem;

// What each badge counts.
public sealed partial class RedpointManager
{
    private bool hasEnterSecretBox;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static UserDataManager Settings => UserDataManager.Instance;

    /// <summary>Today's gift of the calendar.</summary>
    public int CalenardRewardsCount() => Count(!Player.GetClaimedDays().Contains(Player.GetCurrentDay()));

    /// <summary>The hourly gifts.</summary>
    public int DailyCheckInCount() =>
        Count(!OnlineTimeManager.Instance.HasClaimedEnabled(false) || (Player.HasSubscriptionRights && !OnlineTimeManager.Instance.HasClaimedEnabled(true)));

    public int ShowWatchLobbyAd() => Count(AdvertisementManager.IsShowLobbyAd());

    public int UnclaimedReadingReward() => !Player.IsInReadingRewardDuration() ? 0
        : Player.ReadingRewardLevel - Player.ReadingRewardFreeLicenseRewards
            + (Player.ReadingRewardIsAdvanced ? Player.ReadingRewardLevel - Player.ReadingRewardAdvancedLicenseRewards : 0);

    public int UnclaimedJigsawReward() => ActivitiesManager.Instance.IsPuzzleActive() && Player.PuzzleEvent.RewardClaimedState is { } claimed
        ? Player.GetCompletePuzzlePictureCount() - claimed.Count : 0;

    public int UnclaimedVIPTask() => Player.HasSubscriptionRights ? DataEntityManager.Instance.GetVipTaskInfoList().Keys.Count(IsDone) : 0;

    public int UnclaimedVIPTask1() => UnclaimedVIPTask(1);

    public int UnclaimedVIPTask2() => UnclaimedVIPTask(2);

    public int UnclaimedVIPTask3() => UnclaimedVIPTask(3);

    /// <summary>Reminds once a day.</summary>
    public int UnBindEmail() => Count(Player.CanBindEmail() && Player.DailyLoginTimes == 1);

    public int UnclaimedProgressPackReward() => Count(Player.HasUnclaimedProgressPackReward());

    /// <summary>On the first visit of the day the badge invites once, also without a gift, where somebody can buy a box.</summary>
    public int UnclaimedSecretBoxReward()
    {
        if (Player.HasUnclaimedSecretBoxReward())
            return 1;
        if (GameServerAddress.IsShared || Player.DailyLoginTimes > 1 || Player.HasBoughtAllSecretBoxes() || hasEnterSecretBox)
            return 0;
        hasEnterSecretBox = true;
        return 1;
    }

    public int UnOpenNotification() => Count(Settings is not { IsNotificationOn: true, IsNotificationEventOn: true, IsNotificationChapterUpdateOn: true }
        && Player.DailyLoginTimes == 1);

    public int UnreadMailCount() => MailManager.Instance.Mails.Count(static mail => mail.State == MailState.Unread);

    public int MyNewComment() => PlayerCommentsManager.Instance.GetMyCommentNotDisplayCount();

    public int UnclaimedSignInSevenDays() => !ActivitiesManager.Instance.HasNewSignInSevenDaysActivityReward() ? 0
        : Player.SignInSevenDaysClaimedDays == 0 ? 1
        : Math.Min(Player.TotalLoginDays - Player.SignInSevenDaysStartLoginDay + 1, ActivitiesManager.RewardDayMax) - Player.SignInSevenDaysClaimedDays;

    public int KeyFreeClick() => Count(ActivitiesManager.Instance is { IsKeyFreeeClick: false } activities && activities.IsKeyFreeActive());

    /// <summary>Invites to a look, where somebody can buy it.</summary>
    public int LimitedPackClick() =>
        Count(!GameServerAddress.IsShared && ActivitiesManager.Instance is { IsLimitedPackClick: false } activities && activities.IsLimitedPackActive());

    public int ToBeWornBackgroundCount() => NewThings(UserImagePart.Background);

    public int ToBeWornPeopleCount() => NewThings(UserImagePart.AppearanceFace, UserImagePart.AppearanceHair);

    public int ToBeWornOutfitCount() => NewThings(UserImagePart.Outfit);

    public int ToBeWornAccessoryCount() =>
        NewThings(UserImagePart.AccessoryHead, UserImagePart.AccessoryFace, UserImagePart.AccessoryNeck, UserImagePart.AccessoryHand);

    public int ToBeWornAppearanceFaceCount() => NewThings(UserImagePart.AppearanceFace);

    public int ToBeWornAppearanceHairCount() => NewThings(UserImagePart.AppearanceHair);

    public int ToBeWornAccessoryHeadCount() => NewThings(UserImagePart.AccessoryHead);

    public int ToBeWornAccessoryFaceCount() => NewThings(UserImagePart.AccessoryFace);

    public int ToBeWornAccessoryNeckCount() => NewThings(UserImagePart.AccessoryNeck);

    public int ToBeWornAccessoryHandCount() => NewThings(UserImagePart.AccessoryHand);

    public int FacebookFollowUs() => Count(!Settings.IsFacebookFollowUsClick);

    private static int Count(bool isWaiting) => isWaiting ? 1 : 0;

    private static bool IsDone(int task) => Player.GetVipTaskDict(task)?.CurrentStatus == TaskStatus.Completed;

    private static int UnclaimedVIPTask(int task) => Count(Player.HasSubscriptionRights && IsDone(task));

    private static int NewThings(params ReadOnlySpan<UserImagePart> parts)
    {
        var count = 0;
        foreach (var part in parts)
            count += Settings.GetUserImageToBeWornCount(part);
        return count;
    }

    private Dictionary<RedpointType, Func<int>[]> MakeRules() => new()
    {
        [CalenardRewards_Redpoint] = [CalenardRewardsCount],
        [DailyCheckIn_Redpoint] = [DailyCheckInCount],
        [Event_Redpoint] =
        [
            CalenardRewardsCount, DailyCheckInCount, ShowWatchLobbyAd, UnclaimedReadingReward, UnclaimedSignInSevenDays, KeyFreeClick, LimitedPackClick, UnclaimedJigsawReward,
        ],
        [Me_Redpoint] = [UnreadMailCount, MyNewComment],
        [MailBox_Redpoint] = [UnreadMailCount],
        [Watch_Lobby_Ad_Redpoint] = [ShowWatchLobbyAd],
        [MyComment_Redpoint] = [MyNewComment],
        [ReadingReward_Redpoint] = [UnclaimedReadingReward],
        [Event_Activity_Redpoint] = [UnclaimedReadingReward, UnclaimedSignInSevenDays, KeyFreeClick, LimitedPackClick, UnclaimedJigsawReward],
        [Event_Cases_Redpoint] = [CalenardRewardsCount, DailyCheckInCount, ShowWatchLobbyAd],
        [SignInSevenDays_Redpoint] = [UnclaimedSignInSevenDays],
        [KeyFree_Redpoint] = [KeyFreeClick],
        [LimitedPack_Redpoint] = [LimitedPackClick],
        [UserImage_Redpoint] = [ToBeWornBackgroundCount, ToBeWornPeopleCount, ToBeWornOutfitCount, ToBeWornAccessoryCount],
        [UserImage_Background_Redpoint] = [ToBeWornBackgroundCount],
        [UserImage_People_Redpoint] = [ToBeWornPeopleCount],
        [UserImage_Outfit_Redpoint] = [ToBeWornOutfitCount],
        [UserImage_Accessory_Redpoint] = [ToBeWornAccessoryCount],
        [UserImage_Tap_AppearanceFace_Redpoint] = [ToBeWornAppearanceFaceCount],
        [UserImage_Tap_AppearanceHair_Redpoint] = [ToBeWornAppearanceHairCount],
        [UserImage_Tap_AccessoryHead_Redpoint] = [ToBeWornAccessoryHeadCount],
        [UserImage_Tap_AccessoryFace_Redpoint] = [ToBeWornAccessoryFaceCount],
        [UserImage_Tap_AccessoryNeck_Redpoint] = [ToBeWornAccessoryNeckCount],
        [UserImage_Tap_AccessoryHand_Redpoint] = [ToBeWornAccessoryHandCount],
        [Facebook_Follow_Us_Redpoint] = [FacebookFollowUs],
        [JigsawPuzzle_RedPoint] = [UnclaimedJigsawReward],
        [Task_RedPoint] = [UnclaimedVIPTask],
        [Vip_Task1_RedPoint] = [UnclaimedVIPTask1],
        [Vip_Task2_RedPoint] = [UnclaimedVIPTask2],
        [Vip_Task3_RedPoint] = [UnclaimedVIPTask3],
        [NotificationEvent_RedPoint] = [UnOpenNotification],
        [BindEmail_RedPoint] = [UnBindEmail],
        [LimitedProgressPack_Redpoint] = [UnclaimedProgressPackReward],
        [SecretBox_Redpoint] = [UnclaimedSecretBoxReward],
    };
}
