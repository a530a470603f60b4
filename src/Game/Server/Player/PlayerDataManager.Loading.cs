using System.Security.Cryptography;
using MessagePack;

namespace Quorvel.UserData;

// What the device remembers, and what the server does. The server decides on balances and identity, the device on all that was played,
// unless another device has played since: then the server's document holds, and of each story the later reading.
public sealed partial class PlayerDataManager
{
    /// <returns>False when the device has nothing of this player. A damaged file is kept aside and counts as nothing.</returns>
    public bool LoadLocalPlayerData(int userId, out LocalPlayerData localPlayerData)
    {
        try
        {
            localPlayerData = LocalPlayerData.Create(userId);
            if (localPlayerData.UserId != 0)
            {
                _ = GetLocalPlayerModel(localPlayerData);
                return true;
            }
        }
        catch (Exception exception) when (LocalStorage.IsDamage(exception) || exception is MessagePackSerializationException)
        {
            Report(exception, $"LoadLocalPlayerData {KindOf(exception)}: {exception.Message} - {userId}");
            localPlayerData = LocalPlayerData.CreateEmpty(userId);
        }
        localPlayerData.Data = Encode(new PlayerModel());
        return false;
    }

    public PlayerModel GetLocalPlayerModel(LocalPlayerData localPlayerData)
    {
        var player = Decode<PlayerModel>(localPlayerData.Data) ?? throw new InvalidDataException("The save file holds no player.");
        DocumentGaps.Fill(player);
        return player;
    }

    /// <summary>The document with everything that the server knows.</summary>
    public PlayerModel InitLocalPlayerData(LocalPlayerData localPlayerData, SimplePlayerModel remotePlayerData)
    {
        var player = GetLocalPlayerModel(localPlayerData);
        var here = (player.SimpleStoryModule, player.PaymentModule, player.ProfileModule, player.EventModule);
        TakeShared(player, remotePlayerData);
        player.ProfileModule = DecodeModule<ProfileModule>(remotePlayerData.ProfileModule)!;
        player.StoryModule = null;
        player.SimpleStoryModule = DecodeModule<StoryModule>(remotePlayerData.SimpleStoryModule)!;
        player.TaskModule = DecodeModule<TaskModule>(remotePlayerData.TaskModule)!;
        player.EventModule = DecodeModule<EventModule>(remotePlayerData.EventModule)!;
        player.PaymentModule = DecodeModule<PaymentModule>(remotePlayerData.PaymentModule)!;
        player.LifecycleModule = DecodeModule<LifecycleModule>(remotePlayerData.LifecycleModule)!;
        DocumentGaps.Fill(player);
        KeepWhatIsNewHere(player, here);
        return player;
    }

    /// <summary>The document as the device has it, with the server's balances and identity.</summary>
    public PlayerModel SyncLocalPlayerData(LocalPlayerData localPlayerData, SimplePlayerModel remotePlayerData)
    {
        var player = GetLocalPlayerModel(localPlayerData);
        TakeShared(player, remotePlayerData);
        FindWhatIsNewHere(player, remotePlayerData);
        if (DecodeModule<ProfileModule>(remotePlayerData.ProfileModule) is { Pairing: not EPairing.Undefined } profile)
            player.ProfileModule.Pairing = profile.Pairing;
        return player;
    }

    /// <returns>False when the device has nothing of this story. A damaged file is kept aside and counts as nothing.</returns>
    public bool LoadLocalPlayerStoryData(int userId, string code, out LocalPlayerStoryData localPlayerStoryData)
    {
        try
        {
            localPlayerStoryData = LocalPlayerStoryData.Create(userId, code);
            if (localPlayerStoryData.UserId != 0)
                return true;
        }
        catch (Exception exception) when (LocalStorage.IsDamage(exception))
        {
            Report(exception, $"LoadLocalPlayerStoryData {KindOf(exception)}: {exception.Message} - {userId}/{code}");
            localPlayerStoryData = LocalPlayerStoryData.CreateEmpty(userId, code);
        }
        (localPlayerStoryData.Code, localPlayerStoryData.UserId) = (code, userId);
        return false;
    }

    /// <summary>Null when there is nothing, or nothing that can be read.</summary>
    public DetailStoryData? GetLocalPlayerStoryModel(LocalPlayerStoryData localStoryData)
    {
        if (localStoryData.Data is not { Length: > 0 } data)
            return null;
        try
        {
            return Decode<DetailStoryData>(data);
        }
        catch (MessagePackSerializationException exception)
        {
            // What a player did stays out of the reports.
            CrashlyticsHelper.Log($"LocalStoryData:{localStoryData.Code}/{localStoryData.UserId} {data.Length} bytes, MD5 {DigestUtility.MD5(data)}");
            Report(exception, $"Deserialize Local DetailStoryData Error! ({exception.Message}) - {localStoryData.Code}/{localStoryData.UserId}");
            localStoryData.KeepAside();
            return null;
        }
    }

    /// <summary>Decides between the device's and the server's copy, and installs it. Null when there is neither.</summary>
    public DetailStoryData? MergeLocalStoryDataAndServerStoryData(string code, DetailStoryData? remoteStoryData, bool overrideWithServerData)
    {
        var isStored = LoadLocalPlayerStoryData(UserId, code, out var file);
        savedStories[code] = file;
        var local = GetLocalPlayerStoryModel(file);
        var isLaterHere = readHere.Remove(code);
        var isRightHere = isStored && (isLaterHere || !overrideWithServerData);
        var chosen = local is not null && (remoteStoryData is null || isRightHere) ? local : remoteStoryData;
        if (chosen is null)
            return null;
        if (local is not null && remoteStoryData is not null)
            KeepPaid(chosen, chosen == local ? remoteStoryData : local);
        if (chosen == remoteStoryData)
        {
            file.Data = Encode(chosen);
            file.Save();
        }
        InitStoryDetail(code, chosen);
        MarkForSaving(code);
        return chosen;
    }

    /// <summary>For a story whose details nobody fetched: the device's own copy, or new ones.</summary>
    public DetailStoryData RecallStoryDetail(string code)
    {
        if (MergeLocalStoryDataAndServerStoryData(code, null, overrideWithServerData: false) is { } known)
            return known;
        var made = new DetailStoryData();
        InitStoryDetail(code, made);
        return made;
    }

    /// <summary>Installs the details without marking them changed.</summary>
    public void InitStoryDetail(string code, DetailStoryData detailStoryData)
    {
        DocumentGaps.Fill(detailStoryData);
        storyDetails[code] = detailStoryData;
    }

    private static void TakeShared(PlayerModel player, SimplePlayerModel remote)
    {
        player.UserId = remote.UserId;
        player.DeviceInfo = remote.DeviceInfo;
        player.AssetModule = remote.AssetModule;
        player.SocialModule = remote.SocialModule;
        player.LatestSyncTime = remote.LatestSyncTime;
        player.AppVersion = remote.AppVersion;
        player.CurDeviceInfo = remote.CurDeviceInfo;
        player.RedemptionModule = remote.RedemptionModule;
        player.InvitationModule = remote.InvitationModule;
        player.RegisterAppVersion = remote.RegisterAppVersion;
        player.LatestSyncDeviceId = remote.LatestSyncDeviceId;
        player.RegisterTime = remote.RegisterTime;
    }

    private static T? DecodeModule<T>(byte[]? bytes) where T : class => bytes is { Length: > 0 } ? Decode<T>(bytes) : null;

    private static string KindOf(Exception exception) => exception is CryptographicException ? "CryptoError" : "Error";

    private static void Report(Exception exception, string text)
    {
        CrashlyticsHelper.LogException(text, exception.StackTrace ?? exception.ToString());
        LogUtil.Error(text);
    }
}
