namespace Quorvel.Config;

/// <summary>Reminders that the device shows by itself.</summary>
public sealed class EntityNotificationsInfo : ConfigTable<EntityNotificationsInfo.Data>
{
    public sealed class Data
    {
        [Field] public int ID;
        [Field] public string Name = "";

        /// <summary>The player's switch that it obeys: 0 chapters, 1 events, 2 all.</summary>
        [Field] public int NotifiType;

        [Field] public NotificationsManager.TimeType TimeMode;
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
