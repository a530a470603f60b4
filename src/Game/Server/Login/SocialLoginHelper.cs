using Quorvel.Beaconry;
using Quorvel.Scene;
using Quorvel.UserData;
using Server.Models.Response;

namespace Quorvel.Login;

/// <summary>A social account now reaches this player, too.</summary>
public sealed class BindSocialAccountSuccessEvent(ELoginType loginType, string loginId) : TamberGameEvent
{
    public readonly ELoginType LoginType = loginType;
    public readonly string LoginId = loginId;
}

public sealed class BindSocialAccountCanceledEvent(ELoginType loginType) : TamberGameEvent
{
    public readonly ELoginType LoginType = loginType;
}

/// <param name="resultCode">OK when the provider failed.</param>
/// <param name="needReload">The account belongs to another player, as whom one could go on.</param>
public sealed class BindSocialAccountFailedEvent(ELoginType loginType, string? error, ECode resultCode, bool needReload) : TamberGameEvent
{
    public readonly ELoginType LoginType = loginType;
    public readonly string? Error = error;
    public readonly ECode ResultCode = resultCode;
    public readonly bool NeedReload = needReload;
}

/// <summary>Binds social accounts to the player, and logs out.</summary>
public static class SocialLoginHelper
{
    /// <summary>One of the three events above tells how it ended.</summary>
    public static void TryBindSocialAccount(ELoginType loginType)
    {
        AnalyticsUtility.SocialLoginBegin(loginType);
        LoginManager.Login(loginType, TryBindSocialAccountSuccess, TryBindSocialAccountCanceled, TryBindSocialAccountError);
    }

    public static void TryBindSocialAccountSuccess(ELoginType loginType, string loginId, ISocialData socialData) =>
        RequestManager.Instance.BindAccount(PlayerDataManager.Instance.UserId, loginId, loginType, socialData,
            reply =>
            {
                LogUtil.Information("Bind SocialAccount Success[Server]: {0}", reply.UserId);
                LoginManager.RecordedLoginType = loginType;
                TamberEventManager.Raise(new BindSocialAccountSuccessEvent(loginType, loginId));
                AnalyticsUtility.SocialLoginEnd(loginType, null);
            },
            (code, error) =>
            {
                LogUtil.Error($"Bind SocialAccount Failed[Server]! {code} {error}");
                AnalyticsUtility.SocialLoginEnd(loginType, error);
                var isAnothers = code == ECode.BoundToAnotherAccount;
                if (isAnothers)
                    LogUtil.Warning("Bind SocialAccount ReLoading, LoginType : {0}", loginType);
                TamberEventManager.Raise(new BindSocialAccountFailedEvent(loginType, error, code, isAnothers));
            });

    public static void TryBindSocialAccountCanceled(ELoginType loginType)
    {
        TamberEventManager.Raise(new BindSocialAccountCanceledEvent(loginType));
        AnalyticsUtility.SocialLoginEnd(loginType, "User Canceled");
    }

    public static void TryBindSocialAccountError(ELoginType loginType, string? error)
    {
        TamberEventManager.Raise(new BindSocialAccountFailedEvent(loginType, error, ECode.OK, needReload: false));
        AnalyticsUtility.SocialLoginEnd(loginType, error);
    }

    /// <summary>The game starts anew, and the device's own player is back.</summary>
    public static void Logout()
    {
        TalewispIntegration.ClearLoginId();
        SignOut();
        LoginManager.RecordedLoginType = ELoginType.None;
        AnalyticsData.ResetStorySession();
        OrvaneSceneDirector.Instance.SwitchTo(ESceneType.Loading, withLoadingView: false);
        MailManager.Instance.ClearMail();
    }

    /// <summary>The caller deletes what the device has saved.</summary>
    public static void LogoutAfterAccountDeletion()
    {
        TalewispIntegration.ClearLoginId();
        if (SignOut())
            LoginManager.RecordedLoginType = ELoginType.None;
    }

    /// <summary>By the account that the player came with: one that is bound besides stays signed in at its provider.</summary>
    /// <returns>False when the device itself was the account.</returns>
    private static bool SignOut()
    {
        var type = LoginManager.RecordedLoginType;
        var isSocial = type is not (ELoginType.None or ELoginType.Device);
        if (isSocial)
        {
            AnalyticsUtility.SocialLogoutBegin();
            LoginManager.Logout(type);
            AnalyticsUtility.SocialLogoutEnd();
        }
        // Last, so that the two reports are still the player's.
        SensorsAnalyticsWrapper.Logout();
        return isSocial;
    }
}
