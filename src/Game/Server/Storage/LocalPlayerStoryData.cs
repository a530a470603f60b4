using Quorvel.CoreUtil;

namespace Quorvel.UserData;

/// <summary>The save file of what one story remembers of one player.</summary>
public sealed class LocalPlayerStoryData : BasicUserData<LocalPlayerStoryData>
{
    /// <summary>0 = never filled.</summary>
    public int UserId { get; set; }

    public string Code { get; set; } = "";

    /// <summary>An encoded <see cref="DetailStoryData"/>.</summary>
    public byte[] Data { get; set; } = [];

    /// <summary>When <see cref="Data"/> was last stored, UTC.</summary>
    public DateTime LatestSyncTime { get; set; } = TimeUtil.UnixEpoch;

    protected override int Version => 1;

    protected override string ClassName => "LocalPlayerStoryData";

    public static LocalPlayerStoryData Create(int userId, string code) => Create($"{userId}_{code}", timeSensitive: true);

    public static LocalPlayerStoryData CreateEmpty(int userId, string code) => CreateEmpty($"{userId}_{code}", timeSensitive: true);

    protected override void Write(SaveDocument document)
    {
        base.Write(document);
        document.Put("UserId", UserId);
        document.Put("Code", Code);
        document.Put("Data", Data);
        document.Put("LatestSyncTime", TimeUtil.GetMillisecondsFromEpoch(LatestSyncTime));
    }

    protected override void Read(SaveDocument document)
    {
        base.Read(document);
        UserId = document.Get("UserId", 0);
        Code = document.Get("Code", "");
        Data = document.GetBytes("Data");
        LatestSyncTime = TimeUtil.DateTimeFromEpoch(document.Get("LatestSyncTime", 0L));
    }
}
