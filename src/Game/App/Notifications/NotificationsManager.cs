/// <summary>Reminders that the device shows by itself.</summary>
public static class NotificationsManager
{
    /// <summary>How a reminder's time is meant.</summary>
    public enum TimeType
    {
        None = -1,
        DelayCur,
        Delay,
        NextTime,
        Repeat,
        GivenTime,
        Now,
    }
}
