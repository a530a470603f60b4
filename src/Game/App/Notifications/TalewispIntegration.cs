namespace Quorvel.Beaconry;

/// <summary>What the game tells the push library. Only keeps it: the library listens as soon as it runs.</summary>
public static class TalewispIntegration
{
    public static bool NotificationsEnabled { get; private set; } = true;

    /// <summary>The game has said what the player wants.</summary>
    public static bool PreferencesLoaded { get; private set; }

    public static Action<bool>? NotificationsChanged { get; set; }

    public static void SetNotificationsEnabled(bool enabled)
    {
        var isNew = !PreferencesLoaded || NotificationsEnabled != enabled;
        (NotificationsEnabled, PreferencesLoaded) = (enabled, true);
        if (isNew)
            NotificationsChanged?.Invoke(enabled);
    }
}
