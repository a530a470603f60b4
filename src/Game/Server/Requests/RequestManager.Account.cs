using Quorvel;
using Quorvel.UserData;
using Server.Models.Request;
using Server.Models.Response;

namespace Server;

// Who the player is, and what they have read.
public sealed partial class RequestManager
{
    public void FetchServerBaseInfo(Action<RpServerBaseInfoModel>? onSuccess, Action<ResponseModel?>? onFailed) =>
        Call<RpServerBaseInfoModel>(new RqServerBaseInfoModel { SFC = "" },
            reply =>
            {
                OrvaneIAPUtility.SetWCAllowed(false);
                onSuccess?.Invoke(reply);
            },
            (_, answer, _) =>
            {
                OrvaneIAPUtility.SetWCAllowed(false);
                onFailed?.Invoke(answer);
            }, userId: 0);

    /// <param name="storeCountryCode">The server finds out by itself.</param>
    public void FetchServerBaseInfo(string storeCountryCode, Action<RpServerBaseInfoModel>? onSuccess, Action<ResponseModel?>? onFailed) =>
        FetchServerBaseInfo(onSuccess, onFailed);

    /// <summary>What depends on the player.</summary>
    public void FetchPlayerBaseInfo(Action<RpServerBaseInfoModel>? onSuccess, Action<ResponseModel?>? onFailed) =>
        Call(new RqServerBaseInfoModel { SFC = "" }, onSuccess, (_, answer, _) => onFailed?.Invoke(answer), path: CallPaths.PlayerBaseInfo);

    /// <param name="loginId">The device's id, or the account's at its provider.</param>
    /// <param name="onFailed">Gets None when there was no answer.</param>
    public void Login(string loginId, ELoginType loginType, ISocialData? socialData, Action<RpLoginModel>? onSuccess, Action<ECode, string?>? onFailed) =>
        Call(new RqLoginModel { LoginId = loginId, LoginType = loginType, SocialData = socialData, Platform = EPlatform.Android },
            onSuccess, (_, answer, text) => onFailed?.Invoke(CodeOf(answer), text), LOGIN_TIMEOUT, userId: 0);

    /// <summary>A token that is no longer good ends no session: the caller goes on with another way of logging in.</summary>
    public void LoginWithIDToken(string token, ELoginType loginType, Action<RpLoginWithIDTokenModel>? onSuccess, Action<ECode, string?>? onFailed) =>
        Call(new RqLoginWithIDTokenModel { IDToken = token, LoginType = loginType, Platform = EPlatform.Android },
            onSuccess, (_, answer, text) => onFailed?.Invoke(CodeOf(answer), text), LOGIN_TIMEOUT, userId: 0, keepsSession: true);

    public void BindAccount(int userId, string loginId, ELoginType loginType, ISocialData? socialData,
        Action<RpBindAccountModel>? onSuccess, Action<ECode, string?>? onFailed) =>
        Call(new RqBindAccountModel { LoginId = loginId, LoginType = loginType, SocialData = socialData, Platform = EPlatform.Android },
            onSuccess, WarnedWithCode(onFailed), userId: userId);

    /// <summary>Uploads what changed on the device.</summary>
    /// <param name="playerData">Null when only stories changed.</param>
    /// <param name="storyDetails">By story code, each an encoded <see cref="DetailStoryData"/>.</param>
    public void SyncData(int userId, SimplePlayerModel? playerData, Dictionary<string, byte[]> storyDetails,
        Action<RpSyncPlayerModel>? onSuccess, Action<EErrorType, string?>? onFailed) =>
        Call(new RqSyncPlayerModel { Player = playerData, StoryDetails = storyDetails }, onSuccess, (kind, _, text) => onFailed?.Invoke(kind, text), userId: userId);

    public void GetStoryDetails(IEnumerable<string> codes, Action<RpUserStoryDetailsModel>? onSuccess, Action? onFailed) =>
        Call(new RqUserStoryDetailsModel { Codes = [.. codes] }, onSuccess, Quiet(onFailed));

    /// <param name="onSuccess">
    /// Gets the code, an encoded <see cref="DetailStoryData"/> (or null), and whether this document replaces the one on the device.
    /// </param>
    public void GetStoryDetail(string code, Action<string, byte[]?, bool>? onSuccess, Action? onFailed) =>
        GetStoryDetails([code],
            reply =>
            {
                if (reply is { Codes: [var found, ..], StoryDetails: [var detail, ..], OverrideByServerData: [var isServerRight, ..] })
                    onSuccess?.Invoke(found, detail, isServerRight);
                else
                    onFailed?.Invoke();
            },
            onFailed);

    public void UploadPVInfo(string code, int chapter, Action<RpPVAnalyticsUploadModel>? onSuccess, Action? onFailed) =>
        Call(new RqPVAnalyticsUploadModel { Code = code, Chapter = chapter }, onSuccess, Quiet(onFailed));

    /// <summary>The developers' reset.</summary>
    public void DeleteAccount(Action<RpDeleteAccountModel>? onSuccess, Action? onFailed) => Call(new RqDeleteAccountModel(), onSuccess, Warned(onFailed));

    /// <param name="consentText">As the player typed it.</param>
    public void CleanupAccount(string consentText, Action<RpCleanupAccountModel>? onSuccess, Action<ECode, string?>? onFailed) =>
        Call<RpCleanupAccountModel>(new RqCleanupAccountModel { ConsentText = consentText },
            reply =>
            {
                onSuccess?.Invoke(reply);
                AnalyticsUtility.DeleteAccount();
            },
            (_, answer, text) => onFailed?.Invoke(CodeOf(answer), text), change: "account");

    public void GetInstruction(Action<RpInstructionModel>? onSuccess, Action? onFailed) => Call(new RqInstructionModel(), onSuccess, Quiet(onFailed));

    public void DeleteInstruction(InstructionModel instruction, Action? onSuccess, Action? onFailed)
    {
        LogUtil.Information($"UpdateInstruction InstructionId {instruction.Id}");
        Call<RpDeleteInstructionModel>(new RqDeleteInstructionModel { InstructionId = instruction.Id },
            _ => onSuccess?.Invoke(), Quiet(onFailed), change: $"{instruction.Id}");
    }

    /// <summary>The server was told that the instruction is done, and may not have heard so.</summary>
    public bool IsDeleting(InstructionModel instruction) =>
        UserDataManager.Instance.OpenChanges.Values.Contains(NameOf(instruction.UserId, CallPaths.Of(new RqDeleteInstructionModel()), $"{instruction.Id}"));

    /// <param name="bodyFormat">In the player's language; the server puts the code in.</param>
    public void SendUserEmailVerificationCode(string email, string subject, string bodyFormat,
        Action<RpUserEmailSendCodeModel>? onSuccess, Action<ResponseModel?>? onFailed) =>
        Call(new RqUserEmailSendCodeModel { Email = email, Subject = subject, BodyFormat = bodyFormat }, onSuccess, WarnedWithAnswer(onFailed));

    public void SendUserEmailBind(string email, string code, Action<RpUserEmailBindModel>? onSuccess, Action<ResponseModel?>? onFailed) =>
        Call(new RqUserEmailBindModel { Email = email, Code = code }, onSuccess, WarnedWithAnswer(onFailed));

    private static Action<EErrorType, ResponseModel?, string?> WarnedWithCode(Action<ECode, string?>? onFailed) => (kind, answer, text) =>
    {
        NetworkErrorWarning(kind);
        onFailed?.Invoke(CodeOf(answer), text);
    };

    private static Action<EErrorType, ResponseModel?, string?> WarnedWithAnswer(Action<ResponseModel?>? onFailed) => (kind, answer, _) =>
    {
        NetworkErrorWarning(kind);
        onFailed?.Invoke(answer);
    };
}
