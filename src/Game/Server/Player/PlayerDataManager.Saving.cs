using MessagePack;
using Quorvel.CoreUtil;
using Server.Models;

namespace Quorvel.UserData;

// From memory to the save files, and from there to the server.
public sealed partial class PlayerDataManager
{
    // Seconds between two saves while the player reads.
    private const float SaveInterval = 1;
    private const float SaveIntervalOnLowMachine = 10;

    /// <summary>The code of the player's document; others are those of stories.</summary>
    private const string DocumentCode = "";

    private readonly List<string> changedStories = [];
    private readonly Dictionary<string, LocalPlayerStoryData> savedStories = [];
    private LocalPlayerData? savedPlayer;
    private bool isDocumentChanged;

    // Every line that is read changes the brief of its story and nothing else in a document of hundreds of them.
    private BriefStoryData? changedBrief;
    private (BriefStoryData Brief, byte[] Bytes)? savedBrief;
    private bool isPatched;

    private float sinceLastSave = float.MaxValue;
    private int uploads;
    private bool isSyncing;

    /// <summary>The player's document changed.</summary>
    public void UpdateDirtyFlag() => isDocumentChanged = true;

    /// <summary>The reader went on in the story, or begins anew. Nothing but this brief changed in the player's document.</summary>
    public void UpdateDirtyFlag(BriefStoryData brief)
    {
        MarkForSaving(brief);
        // What is read now is later than what was read before, but never later than what another device reads that has logged in since.
        brief.LatestUpdateTime = Math.Max(TimeOfLook(brief) + 1, Session);
    }

    /// <summary>What the story remembers changed.</summary>
    public void UpdateDirtyFlag(string? code)
    {
        if (string.IsNullOrEmpty(code))
            return;
        MarkForSaving(code);
        if (GetStoryBrief(code) is not { } brief)
            return;
        MarkForSaving(brief);
        brief.LatestUpdateTime = TimeOfLook(brief);
    }

    public void ResetDirtyFlag()
    {
        isDocumentChanged = false;
        changedBrief = null;
        changedStories.Clear();
    }

    /// <summary>Hands all that changed to the disk, which nobody waits for. What is saved here holds together, also after a crash.</summary>
    /// <returns>Whether anything had changed.</returns>
    public bool SaveLocal()
    {
        // What was changed without a mark comes along.
        isDocumentChanged |= isPatched;
        return SaveChanges();
    }

    /// <summary>Saves, and uploads what the server doesn't have yet. An upload that fails goes with the next one.</summary>
    public void Save()
    {
        SaveLocal();
        if (isSyncing || RequestManager.GameServerInfo is null || !NetworkUtility.IsConnectInternet())
            return;
        var userId = UserId;
        var queue = UserDataManager.Instance;
        queue.PutBackToUploadDataManifest(userId);
        var codes = queue.PopToUploadDataManifest(userId);
        if (codes.Count == 0)
            return;
        queue.SetUploadingDataManifest(userId, codes);

        var document = codes.Contains(DocumentCode) ? ConvertToSimple() : null;
        var stories = new Dictionary<string, byte[]>(codes.Count);
        foreach (var code in codes.Where(code => code != DocumentCode))
            if (SavedStory(userId, code).Data is { Length: > 0 } data)
                stories[code] = data;
        if (document is null && stories.Count == 0)
            return;

        isSyncing = true;
        var upload = ++uploads;
        RequestManager.Instance.SyncData(userId, document, stories,
            _ => Finish(() => queue.ClearUploadingDataManifest(userId)),
            (_, _) => Finish(() =>
            {
                queue.PutBackToUploadDataManifest(userId);
                LogUtil.Error("[PlayerDataManager] Save Failed!");
            }));

        void Finish(Action settle)
        {
            // After another login the answer comes too late.
            if (upload != uploads)
                return;
            settle();
            isSyncing = false;
        }
    }

    public SimplePlayerModel ConvertToSimple() => ConvertToSimple(Document);

    /// <summary>The document as it travels. Shares the balances and all else that is the server's.</summary>
    public SimplePlayerModel ConvertToSimple(PlayerModel playerModel) => new()
    {
        UserId = playerModel.UserId,
        DeviceInfo = playerModel.DeviceInfo,
        AssetModule = playerModel.AssetModule,
        SocialModule = playerModel.SocialModule,
        LatestSyncTime = playerModel.LatestSyncTime,
        AppVersion = playerModel.AppVersion,
        ProfileModule = Encode(playerModel.ProfileModule),
        TaskModule = Encode(playerModel.TaskModule),
        EventModule = Encode(playerModel.EventModule),
        PaymentModule = Encode(playerModel.PaymentModule),
        LifecycleModule = Encode(playerModel.LifecycleModule),
        CurDeviceInfo = playerModel.CurDeviceInfo,
        RedemptionModule = playerModel.RedemptionModule,
        InvitationModule = playerModel.InvitationModule,
        SimpleStoryModule = Encode(playerModel.SimpleStoryModule),
        RegisterAppVersion = playerModel.RegisterAppVersion,
        LatestSyncDeviceId = playerModel.LatestSyncDeviceId,
        RegisterTime = playerModel.RegisterTime,
    };

    /// <summary>With nothing in common with the original.</summary>
    internal static T Copy<T>(T record) => Decode<T>(Encode(record))!;

    private static byte[] Encode<T>(T value) => MessagePackSerializer.Serialize(value, MessagePackInitialize.Options);

    private static T? Decode<T>(byte[] bytes) => MessagePackSerializer.Deserialize<T>(bytes, MessagePackInitialize.Options);

    /// <summary>After a quiet spell the next change is saved in its frame, further ones after a while.</summary>
    private void SaveLocalInTime()
    {
        sinceLastSave += Time.RealDelta;
        if (sinceLastSave <= (SystemConstance.IsLowMachine ? SaveIntervalOnLowMachine : SaveInterval))
            return;
        // Counted from the attempt, so that a save that fails is not tried again in every frame.
        var waited = sinceLastSave;
        sinceLastSave = 0;
        if (!SaveChanges())
            sinceLastSave = waited;
    }

    private void MarkForSaving(string code)
    {
        if (!changedStories.Contains(code))
            changedStories.Add(code);
    }

    private void MarkForSaving(BriefStoryData brief)
    {
        if (changedBrief is not null && changedBrief != brief)
            isDocumentChanged = true;
        changedBrief = brief;
    }

    private bool SaveChanges()
    {
        // Without a login nobody owns what was read.
        if (UserId == 0)
            ResetDirtyFlag();
        var isSaved = isDocumentChanged || changedBrief is not null;
        if (isSaved)
            SaveDocument(Document);
        foreach (var code in changedStories)
            if (GetStoryDetail(code) is { } detail)
            {
                SaveStory(code, detail);
                isSaved = true;
            }
        ResetDirtyFlag();
        return isSaved;
    }

    private void SaveDocument(PlayerModel player)
    {
        if (savedPlayer is null)
            LoadLocalPlayerData(player.UserId, out savedPlayer);
        savedPlayer.UserId = player.UserId;
        savedPlayer.Data = EncodeChanges(player, savedPlayer.Data);
        savedPlayer.LatestSyncTime = TimeUtil.UtcNow;
        savedPlayer.Save();
        UserDataManager.Instance.PushToUploadDataManifest(player.UserId, DocumentCode);
    }

    private byte[] EncodeChanges(PlayerModel player, byte[] saved)
    {
        var earlier = savedBrief;
        savedBrief = changedBrief is null ? null : (changedBrief, Encode(changedBrief));
        isPatched = false;
        if (isDocumentChanged || savedBrief is not { } now || earlier is not { } old || old.Brief != now.Brief)
            return Encode(player);
        var start = saved.AsSpan().IndexOf(old.Bytes);
        if (start < 0)
            return Encode(player);
        isPatched = true;
        return [.. saved.AsSpan(0, start), .. now.Bytes, .. saved.AsSpan(start + old.Bytes.Length)];
    }

    private void SaveStory(string code, DetailStoryData detail)
    {
        var file = SavedStory(UserId, code);
        file.Data = Encode(detail);
        file.LatestSyncTime = TimeUtil.UtcNow;
        file.Save();
        UserDataManager.Instance.PushToUploadDataManifest(UserId, code);
    }

    /// <summary>Read from the disk at most once.</summary>
    private LocalPlayerStoryData SavedStory(int userId, string code)
    {
        if (savedStories.TryGetValue(code, out var file))
            return file;
        LoadLocalPlayerStoryData(userId, code, out file);
        return savedStories[code] = file;
    }

    /// <summary>Another player may have logged in.</summary>
    private void ForgetSaves()
    {
        ResetDirtyFlag();
        savedPlayer = null;
        savedBrief = null;
        isPatched = false;
        savedStories.Clear();
        uploads++;
        isSyncing = false;
    }
}
