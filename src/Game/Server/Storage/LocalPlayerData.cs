using MessagePack;
using Quorvel.CoreUtil;
using Server.Models;

namespace Quorvel.UserData;

/// <summary>The save file of one player's document.</summary>
public sealed class LocalPlayerData : BasicUserData<LocalPlayerData>
{
    private const string VIPCardProductId = "com.quorvelgame.halcyra.free.shopvip.999";

    /// <summary>0 = never filled.</summary>
    public int UserId { get; set; }

    /// <summary>An encoded <see cref="PlayerModel"/>.</summary>
    public byte[] Data { get; set; } = [];

    /// <summary>When <see cref="Data"/> was last stored, UTC.</summary>
    public DateTime LatestSyncTime { get; set; } = TimeUtil.UnixEpoch;

    protected override int Version => 1;

    protected override string ClassName => "LocalPlayerData";

    public static LocalPlayerData Create(int userId) => Create(userId.ToString(), timeSensitive: true);

    public static LocalPlayerData CreateEmpty(int userId) => CreateEmpty(userId.ToString(), timeSensitive: true);

    protected override void Write(SaveDocument document)
    {
        base.Write(document);
        document.Put("UserId", UserId);
        document.Put("Data", Data);
        document.Put("LatestSyncTime", TimeUtil.GetMillisecondsFromEpoch(LatestSyncTime));
    }

    protected override void Read(SaveDocument document)
    {
        base.Read(document);
        UserId = document.Get("UserId", 0);
        Data = document.GetBytes("Data");
        LatestSyncTime = TimeUtil.DateTimeFromEpoch(document.Get("LatestSyncTime", 0L));
    }

    protected override void VersionUpdate(int oldVer, int newVer)
    {
        if ((oldVer, newVer) == (0, 1))
            VerZeroToVerOne();
    }

    /// <summary>The details of the stories move from the player's document into files of their own.</summary>
    private void VerZeroToVerOne()
    {
        LogUtil.Information("[LocalPlayerData] Start Data Transform from V0 to V1!");
        if (Data.Length == 0)
        {
            LogUtil.Warning("[LocalPlayerData] Data is null or empty! Skip Transform!");
            return;
        }
        PlayerModel player;
        try
        {
            player = MessagePackSerializer.Deserialize<PlayerModel>(Data, MessagePackInitialize.Options);
        }
        catch (MessagePackSerializationException exception)
        {
            // The caller keeps the file and begins anew.
            throw new InvalidDataException($"VerZeroToVerOne Deserialize Error ({exception.Message}) - {UserId}", exception);
        }

        LogUtil.Information("[LocalPlayerData] Start Data(StoryModule) Transform from V0 to V1!");
        player.SimpleStoryModule = SplitStories(player.StoryModule ?? new StoryModule());
        player.StoryModule = null;

        LogUtil.Information("[LocalPlayerData] Start Data(PaymentModule) Transform from V0 to V1!");
        var orders = player.PaymentModule?.UnhandledPayment ?? [];
        foreach (var (order, _) in orders.Where(order => IsDone(order.Value)).ToList())
            orders.Remove(order);

        Data = MessagePackSerializer.Serialize(player, MessagePackInitialize.Options);
        DataVersion = 1;
        Save();
        LogUtil.Information("[LocalPlayerData] Complete Data Transform from V0 to V1!");
    }

    private StoryModule SplitStories(StoryModule module)
    {
        if (module.Stories is not { Count: > 0 } stories)
            return module;
        module.StoryBriefs = [];
        foreach (var story in stories.Values.Where(story => story?.Code is not null))
        {
            module.StoryBriefs[story.Code!] = story.ToBrief();
            var file = LocalPlayerStoryData.Create(UserId, story.Code!);
            file.Code = story.Code!;
            file.UserId = UserId;
            file.Data = MessagePackSerializer.Serialize(story.ToDetail(), MessagePackInitialize.Options);
            file.Save();
        }
        module.Stories = null;
        return module;
    }

    private static bool IsDone(IAPData order) => order.ProductId != VIPCardProductId && order.Status switch
    {
        IAPState.VerifiedEndReward => true,
        IAPState.Failed => order.Tokens is null or { Count: 0 } || (order.Tokens.Count == 1 && order.Tokens.ContainsKey("DayPassStoryCode")),
        _ => false,
    };
}
