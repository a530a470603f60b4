using System.Collections;
using System.Globalization;
using Quorvel.Assets;
using Quorvel.Beaconry;
using Quorvel.Config.Remote;
using Quorvel.CoreUtil;
using Quorvel.Login;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Response;

namespace Quorvel.Loading;

// What the game server knows: the clock, the stories, where everything else is, and the player.
public sealed partial class GameLoading
{
    private const ulong DebugFlag = 0x10, SpecialPassFlag = 0x100;

    /// <summary>An older answer would set the clock wrong.</summary>
    private static readonly TimeSpan AnswerIsGoodFor = TimeSpan.FromSeconds(120);

    private RpServerBaseInfoModel? serverBaseInfo;
    private IRpLoginModel? loginModel;

    /// <summary>A dialog says why this program can't go on; no later step runs.</summary>
    private bool forceUpdate;

    private IEnumerator FetchServerBaseInfo()
    {
        var asked = DateTime.UtcNow;
        RpServerBaseInfoModel? reply = null;
        var isDone = false;
        RequestManager.Instance.FetchServerBaseInfo(
            answer => (reply, isDone) = (answer, true),
            answer =>
            {
                isDone = true;
                LogUtil.Error($"[GameLoading] RequestServerBaseInfo failed. code={answer?.ReturnCode.ToString() ?? "NoResponse"} error={answer?.Error ?? "No response"} network={NetworkUtility.Reachability}");
                forceUpdate = answer?.ReturnCode == ECode.InBlockedCountryOrArea;
            });
        while (!isDone)
            yield return Wait.NextFrame;

        if (forceUpdate)
        {
            Tell("FORCE_UPDATE_CONTENT_AREA_BLOCK", "FORCE_UPDATE_TITLE_AREA_BLOCK", "BTN_QUIT", static () => GameLoop.Quit(),
                "BTN_FEEDBACK", static () => WindowManager.Instance?.LoadPanel<UIPopCommonFeedback>(nameof(UIPopCommonFeedback))?.Open());
            yield break;
        }
        if (reply is not null && !IsValidVersionInfo(reply.VersionInfo))
        {
            const string fault = "[GameLoading] RequestServerBaseInfo response has invalid VersionInfo/AssetUrls!";
            LogUtil.Error(fault);
            AnalyticsUtility.StartLoadingEnd(fault);
            reply = null;
        }
        if (reply is null)
        {
            ShowRetryView(FetchServerBaseInfo);
            yield break;
        }
        LogUtil.Information("VersionFlag: {0:X6}", reply.VersionFlagV2);
        ApplyVersionInfo(reply.VersionInfo!);
        DeviceUtil.RemoteStoreDetailLink = reply.StoreDetailLink ?? "";
        if (!AppVersionCheck(reply))
            yield break;
        if (DateTime.UtcNow - asked > AnswerIsGoodFor)
        {
            LogUtil.Error("`FetchServerBaseInfo` result is not TIMELY! Retry again!");
            yield return FetchServerBaseInfo();
            yield break;
        }
        Apply(reply);
        if (AssetUpdateCheck(reply))
            yield return Next(ELoadingStatus.FetchServerBaseInfo);
    }

    private void Apply(RpServerBaseInfoModel reply)
    {
        serverBaseInfo = reply;
        TimeUtil.SetupStartPoint(reply.Timestamp);
        GameConfigManager.Instance.InitializeBaseInfo(reply);
        (AssetBundleLoader.UpdateId, AssetBundleLoader.AssetManifestId, AssetBundleLoader.VersionFlag2) = (reply.UpdateId, reply.AssetManifestId, reply.VersionFlagV2);
        PlayerDataManager.Instance.IsSpecialPassEnabled = (reply.VersionFlagV2 & SpecialPassFlag) != 0;
        RuntimeIndicator.EnableIndicator = PlayerDataManager.Instance.IsShortWeekVIP = (reply.VersionFlagV2 & DebugFlag) != 0;
        if (RuntimeIndicator.EnableIndicator)
            LauncherScene.LoadLogView();
        GameConfigManager.IsInAllowList = reply.IsInAllowList;
        (FacebookLoginUtility.FacebookAppIdFromServer, FacebookLoginUtility.IsFBAccountMigrateEnabled) = (reply.FacebookAppId, reply.IsFBAccountMigrateEnabled);
    }

    /// <summary>False when this program is too old to go on.</summary>
    private bool AppVersionCheck(RpServerBaseInfoModel reply)
    {
        if (!reply.NeedUpdate)
            return true;
        LogUtil.Warning("[{0}] Force Update: AppVersion: {1}/MinVersion: {2}/NeedUpdate: {3}", nameof(GameLoading), Build.VersionStr, reply.MinVersion, reply.NeedUpdate);
        forceUpdate = true;
        Tell(NotEmpty(reply.ForceUpdateContent, "FORCE_UPDATE_CONTENT"), NotEmpty(reply.ForceUpdateTitle, "FORCE_UPDATE_TITLE"), "BTN_APP_MARKET",
            static () => DeviceUtil.OpenStoreDetailPageWithMono());
        return false;
    }

    /// <summary>False when the server has no content for this program.</summary>
    private static bool AssetUpdateCheck(RpServerBaseInfoModel reply)
    {
        if (reply is { UpdateId: >= 0, AssetManifestId: >= 0 })
        {
            AnalyticsUtility.UpdateResVersionProperty();
            return true;
        }
        var fault = "[GameLoading] FetchServerBaseInfo - CANNOT find any updates for version " + Build.Version;
        LogUtil.Error(fault);
        AnalyticsUtility.StartLoadingEnd(fault);
        Tell($"We cannot find any resources for current version[{Build.Version}]! Check It!", "Version File Error", "BTN_QUIT", static () => GameLoop.Quit());
        return false;
    }

    private static void ApplyVersionInfo(VersionInfoModel info) => (RequestManager.GameServerInfo, AssetDownloader.AssetUrlsInfo) = (info.GameServer, info.AssetUrls);

    internal static bool IsValidVersionInfo(VersionInfoModel? info) =>
        info is { GameServer.Url.Length: > 0, AssetUrls: { } urls } && IsValidAssetUrlGroup(urls.Main)
        && (urls.FallbackRetryTimes == 0 || IsValidAssetUrlGroup(urls.Fallback));

    private static bool IsValidAssetUrlGroup(AssetUrlGroupInfoModel? group) => group is { Config.Length: > 0, Res.Length: > 0, Audio.Length: > 0 };

    private IEnumerator SyncUserData()
    {
        // The start-up may begin anew while a player is logged in: what was not saved yet would be lost.
        if (PlayerDataManager.Instance.IsValid())
            PlayerDataManager.Instance.SaveLocal();
        loginModel = null;
        var (isDone, isTokenRefused) = (false, false);
        var usedType = ELoginType.None;
        LoginManager.CheckLoginState((type, loginId, identity) =>
        {
            if (loginId is null && LoginManager.IDToken.Length == 0)
                (type, loginId) = (ELoginType.Device, DeviceUtil.FixedDeviceId);
            LogUtil.Information(loginId is null ? "Use IDToken Login! LoginType : {0}" : "LoginType : {0}", type);
            usedType = type;
            AnalyticsUtility.SocialLoginBegin(type);
            if (loginId is null)
                RequestManager.Instance.LoginWithIDToken(LoginManager.IDToken, type, Succeed, (code, error) =>
                {
                    if (code is ECode.IDTokenParseError or ECode.IDTokenExpired or ECode.IDTokenInconsistent)
                    {
                        // The next try is the device's.
                        (LoginManager.RecordedLoginType, LoginManager.IDToken) = (ELoginType.Device, "");
                        isTokenRefused = true;
                    }
                    Fail(code, error);
                });
            else
                RequestManager.Instance.Login(loginId, type, identity, Succeed, Fail);
        });
        while (!isDone)
            yield return Wait.NextFrame;

        if (forceUpdate)
            yield break;
        if (loginModel is null)
        {
            if (isTokenRefused)
                yield return SyncUserData();
            else
                ShowRetryView(SyncUserData);
            yield break;
        }
        PostServerLoginSuccess(loginModel);
        yield return Next(ELoadingStatus.SyncUserData);

        void Succeed(IRpLoginModel reply)
        {
            (loginModel, isDone) = (reply, true);
            AnalyticsUtility.SocialLoginEnd(usedType, "");
        }

        void Fail(ECode code, string? error)
        {
            isDone = true;
            AnalyticsUtility.SocialLoginEnd(usedType, error);
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            LogUtil.Error($"[GameLoading] Login Failed! {code} {error}");
            if (code != ECode.TryDowngradeError)
                return;
            forceUpdate = true;
            GameConfigManager.Instance.Reset();
            Tell("FORCE_UPDATE_CONTENT_DOWN_GRADE", "FORCE_UPDATE_TITLE_DOWN_GRADE", "BTN_APP_MARKET", static () => DeviceUtil.OpenStoreDetailPageWithMono());
        }
    }

    private static void PostServerLoginSuccess(IRpLoginModel login)
    {
        var player = PlayerDataManager.Instance;
        var document = MergeLocalDataAndServerData(login);
        player.Init(document);
        var userId = login.GetUserId.ToString(CultureInfo.InvariantCulture);
        TalewispIntegration.SetLoginId(userId);
        SensorsAnalyticsWrapper.Login(userId);
        CrashlyticsHelper.SetUserId(userId);
        player.ForgetDayAhead();
        player.InitializeOrMigratePairing();
        AdjustInit.TryApplyCachedUserTier();
        player.UpdateDirtyFlag();
        (LoginTimeManager.IsFirstLogin, LoginTimeManager.IsTodayFirstLogin) = (login.GetIsFirstLogin, login.GetIsTodayFirstLogin);
        Instruction.InstructionController.Instance.SyncServerInstruction(login.GetInstructions);
        LoginManager.Remember(login.GetIDToken);
        UserDataManager.Instance.ForgetOldChanges();
        FirebaseInit.SetCurrentUserId(player.UserId);
        AnalyticsUtility.UpdateUserLoginProperties();
        AnalyticsUtility.UpdateUserProperties();
        AnalyticsUtility.UpdatePairingProperty();
        StoryUtility.CheckDayReadTimeState(login.GetIsTodayFirstLogin);
        player.RefreshNameAndAvatar(document.SocialModule);
        player.ClearStoryDetailStatus();
    }

    /// <summary>The device's document wins, unless another device has played since.</summary>
    private static PlayerModel MergeLocalDataAndServerData(IRpLoginModel login)
    {
        LogUtil.Information("[{0}] Server Login Success! {1}", nameof(GameLoading), login.GetUserId);
        var player = PlayerDataManager.Instance;
        var remote = login.GetPlayerData ?? new SimplePlayerModel { UserId = login.GetUserId };
        // After a lost session the player is still here.
        player.SaveLocal();
        var isKnown = player.LoadLocalPlayerData(login.GetUserId, out var local);
        var model = isKnown && !login.GetOverrideByServerData ? player.SyncLocalPlayerData(local, remote) : player.InitLocalPlayerData(local, remote);
        var (now, days) = (TimeUtil.MilliTimestamp, model.LifecycleModule);
        if (login.GetIsFirstLogin)
        {
            (days.FirstLoginTime, days.LastLoginTime, days.DailyLoginTimes, days.TotalLoginDays) = (now, now, 1, 1);
            player.LoginTimeBeforeThisLogin = 0;
            AnalyticsUtility.AdjustCharacterCreate();
        }
        else
        {
            if (TimeUtil.IsSameDayUtc(now, days.LastLoginTime))
                days.DailyLoginTimes++;
            else
                (days.TotalLoginDays, days.DailyLoginTimes, days.DailyWatchAdCount) = (days.TotalLoginDays + 1, 1, 0);
            player.LoginTimeBeforeThisLogin = days.LastLoginTime;
            days.LastLoginTime = now;
        }
        return model;
    }

    private IEnumerator FetchPlayerBaseInfo()
    {
        RpServerBaseInfoModel? reply = null;
        var isDone = false;
        RequestManager.Instance.FetchPlayerBaseInfo(answer => (reply, isDone) = (answer, true), answer =>
        {
            isDone = true;
            LogUtil.Error("[{0}] FetchPlayerBaseInfoV5 failed: {1}", nameof(GameLoading), answer?.ReturnCode.ToString() ?? "");
        });
        while (!isDone)
            yield return Wait.NextFrame;
        if (reply is null)
        {
            ShowRetryView(FetchPlayerBaseInfo);
            yield break;
        }
        GameConfigManager.Instance.ApplyPlayerInfo(reply);
        PlayerDataManager.Instance.InitReadingLicenseModel(reply.ReadingLicense);
        yield return Next(ELoadingStatus.FetchPlayerBaseInfo);
    }

    /// <summary>Of the stories that wait for their upload, and of the one to go on with.</summary>
    private IEnumerator FetchStoryDetails()
    {
        var (player, queue) = (PlayerDataManager.Instance, UserDataManager.Instance);
        var lastStory = player.GetFixedLastStory() ?? "";
        queue.PutBackToUploadDataManifest(player.UserId);
        var stories = queue.GetToUploadDataManifest(player.UserId).Append(lastStory).Where(static code => code.Length > 0).Distinct().ToList();
        if (stories.Count > 0)
        {
            bool? isFetched = null;
            player.FetchStoryDetails(stories, success => isFetched = success);
            while (isFetched is null)
                yield return Wait.NextFrame;
            if (isFetched == false)
            {
                LogUtil.Error($"[GameLoading] FetchStoryDetails failed. storyCount={stories.Count} lastStory={NotEmpty(lastStory, "None")} network={NetworkUtility.Reachability}");
                ShowRetryView(FetchStoryDetails);
                yield break;
            }
        }
        else
            LogUtil.Warning("There is no any last-read story found! Please check it!");
        yield return Next(ELoadingStatus.FetchStoryDetails);
    }

    /// <summary>Stays until the program is closed: behind it nothing goes on.</summary>
    /// <param name="closeId">The second button; empty for none.</param>
    private static void Tell(string contentId, string titleId, string okId, Action onOk, string closeId = "", Action? onClose = null)
    {
        var view = UIPopCommonWarningMin.CreateView(contentId, titleId, okId, closeId, bSingleButton: closeId.Length == 0, exitAfterOK: false);
        view?.RegisterButton(onOk, onClose);
        view?.Open();
    }

    private static string NotEmpty(string? text, string otherwise) => string.IsNullOrEmpty(text) ? otherwise : text;
}
