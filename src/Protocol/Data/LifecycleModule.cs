namespace Server.Models.Data;

/// <summary>When and how often the player was here. Times are Unix milliseconds, days are UTC days.</summary>
[WireRecord]
public sealed class LifecycleModule
{
    public long FirstLoginTime;

    /// <summary>Also moves on when a new day begins while the game runs.</summary>
    public long LastLoginTime;

    public long LastLeaveTime;

    /// <summary>Days with a login.</summary>
    public int TotalLoginDays;

    public long TotalLoginTime;
    public int ContinuousLoginDays;

    /// <summary>Today's login reward has been taken.</summary>
    public bool IsLoginToday;

    public long CumulativeLoginTime;
    public long LastTickCount;
    public int DailyLoginTimes;
    public int DailyWatchAdCount;
}
