namespace Quorvel.Config;

/// <summary>How a row's time is meant.</summary>
public enum TimeType
{
    None = -1,

    /// <summary>So long from now.</summary>
    DelayCur,

    /// <summary>So long after a given moment, or from now.</summary>
    Delay,

    /// <summary>When the clock next shows it.</summary>
    NextTime,

    /// <summary>The same, and again and again.</summary>
    Repeat,

    /// <summary>At that date.</summary>
    GivenTime,
    Now,
}

/// <summary>Reminders that the device shows by itself.</summary>
public sealed class EntityNotificationsInfo : ConfigTable<EntityNotificationsInfo.Data>
{
    public sealed class Data
    {
        [Field] public int ID;
        [Field] public string Name = "";

        /// <summary>The player's switch that it obeys: 0 chapters, 1 events, 2 all.</summary>
        [Field] public int NotifiType;

        [Field] public TimeType TimeMode;
        [Field] public string NotifiTime = "";
        [Field] public long RepeatTime;
        [Field] public string Title = "";
        [Field] public string Sound = "";
        [Field] public string LargeIcon = "";
        [Field] public string SmallIcon = "";
        [Field] public int ContentMode;
        [Field] public string Content1 = "";
        [Field] public string Content2 = "";
        [Field] public string Content3 = "";
    }
}
