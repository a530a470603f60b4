using Server.Models.Request;
using Server.Models.Response;

namespace Quorvel;

/// <summary>How a call to the game server failed.</summary>
public enum EErrorType
{
    /// <summary>The server refused, or its answer could not be read.</summary>
    Unknown,

    /// <summary>An HTTP error.</summary>
    Http,

    /// <summary>No connection, or none in time.</summary>
    Network,
}

/// <summary>
/// The way to the game server. Every call ends with exactly one of its callbacks, on the main thread in a later frame. Until the server
/// is connected that is "no connection".
/// </summary>
public sealed class RequestManager : Singleton<RequestManager>
{
    private const string NoConnection = "No connection";

    private static readonly CommonRequestModel commonRequestData = new();

    /// <summary>The session was lost and the player is being asked to log in again: the screen must stay free for that.</summary>
    public static bool InSessionFailedProcessing { get; set; }

    /// <summary>Where the game server is. Null until the start-up has learnt it.</summary>
    public static GameServerInfoModel? GameServerInfo { get; set; }

    /// <summary>Every later request carries it.</summary>
    public void UpdateCommonPairing(EPairing pairing) => commonRequestData.Pairing = pairing;

    /// <summary>Uploads what changed on the device.</summary>
    /// <param name="playerData">Null when only stories changed.</param>
    /// <param name="storyDetails">By story code, each an encoded <see cref="DetailStoryData"/>.</param>
    public void SyncData(int userId, SimplePlayerModel? playerData, Dictionary<string, byte[]> storyDetails,
        Action<RpSyncPlayerModel?>? onSuccess, Action<EErrorType, string?>? onFailed) => Later(() => onFailed?.Invoke(EErrorType.Network, NoConnection));

    public void GetStoryDetails(IEnumerable<string> codes, Action<RpUserStoryDetailsModel?>? onSuccess, Action? onFailed) => Later(onFailed);

    /// <param name="onSuccess">Gets the code, an encoded <see cref="DetailStoryData"/> (or null), and whether it replaces the one on the device.</param>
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

    public void GetAllMails(Action<RpGetAllMailsModel?>? onSuccess, Action? onFailed) => Later(onFailed);

    /// <param name="onSuccess">Gets the mails that the server changed.</param>
    public void ReadMails(List<string> mailIds, Action<List<string>>? onSuccess, Action? onFailed) => Later(onFailed);

    public void DeleteMails(List<string> mailIds, Action<List<string>>? onSuccess, Action? onFailed) => Later(onFailed);

    public void CollectMailRewards(List<string> mailIds, Action<RpCollectMailRewardsModel>? onSuccess, Action? onFailed) => Later(onFailed);

    private static void Later(Action? callback) => MainThread.Post(() => callback?.Invoke());
}
