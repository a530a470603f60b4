using MessagePack;
using Server.Models.Response;

namespace Quorvel.UserData;

// The details of a story come from the server when the story is opened, since another device may have been there.
public sealed partial class PlayerDataManager
{
    /// <param name="callback">Gets the details, which are null when nobody has any, and whether the server answered.</param>
    public void FetchStoryDetail(string storyCode, Action<DetailStoryData?, bool>? callback)
    {
        var reader = playerModel;
        RequestManager.Instance.GetStoryDetail(storyCode,
            (code, bytes, isServerRight) =>
            {
                DetailStoryData? detail = null;
                // What came for an earlier player isn't this one's.
                var isMerged = playerModel == reader && TryMerge(code, bytes, isServerRight, out detail);
                callback?.Invoke(detail, isMerged);
            },
            () => callback?.Invoke(null, false));
    }

    /// <summary>Counts the story as read, for the charts. Nobody waits for the answer.</summary>
    public void UpdatePVInfo(string storyCode) =>
        RequestManager.Instance.UploadPVInfo(storyCode, GetStoryBrief(storyCode)?.CurChapterIndex ?? 1, null, null);

    /// <param name="callback">True when at least one story is there now.</param>
    public void FetchStoryDetails(IEnumerable<string> storyCodes, Action<bool>? callback)
    {
        var reader = playerModel;
        RequestManager.Instance.GetStoryDetails(storyCodes,
            reply => callback?.Invoke(playerModel == reader && MergeAll(reply)), () => callback?.Invoke(false));
    }

    /// <summary>A story that can't be read costs only itself.</summary>
    internal bool MergeAll(RpUserStoryDetailsModel? reply)
    {
        var (codes, details, isServerRight) = (reply?.Codes ?? [], reply?.StoryDetails ?? [], reply?.OverrideByServerData ?? []);
        var isAnyMerged = false;
        for (var i = 0; i < codes.Count; i++)
            isAnyMerged |= codes[i] is { } code && TryMerge(code, details.ElementAtOrDefault(i), isServerRight.ElementAtOrDefault(i), out _);
        return isAnyMerged;
    }

    private bool TryMerge(string code, byte[]? bytes, bool isServerRight, out DetailStoryData? merged)
    {
        merged = null;
        try
        {
            DetailStoryData? remote = null;
            if (bytes is { Length: > 0 } && (remote = Decode<DetailStoryData>(bytes)) is null)
            {
                LogUtil.Error("FetchLastReadStoryDetail MsgPack Deserialize Error! Deserialization Result is null!");
                return false;
            }
            merged = MergeLocalStoryDataAndServerStoryData(code, remote, isServerRight);
            return true;
        }
        catch (Exception exception) when (exception is MessagePackSerializationException or IOException or UnauthorizedAccessException)
        {
            LogUtil.Error("FetchLastReadStoryDetail MsgPack Deserialize Error!\n " + exception.Message);
            return false;
        }
    }
}
