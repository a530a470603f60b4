namespace Fablet.Engine;

public enum DeviceKind { Phone, Desktop }

/// <summary>What the game asks of the machine it runs on. Any thread may read; a test sets its own.</summary>
public interface IPlatform
{
    /// <summary>Stable for this installation, also after preferences and saves were wiped.</summary>
    string DeviceId { get; }

    DeviceKind DeviceKind { get; }

    string DeviceModel { get; }

    string OperatingSystem { get; }

    /// <summary>Two letters, or "Unknown".</summary>
    string Country { get; }

    /// <summary>A culture name such as "fr-FR".</summary>
    string Language { get; }

    int MemoryMegabytes { get; }

    /// <summary>Free space where the persistent folder stands.</summary>
    long FreeDiskBytes { get; }

    bool HasNetwork { get; }

    /// <summary>The only way into the network is a phone company's, which may cost the player money.</summary>
    bool IsNetworkMobile { get; }

    /// <summary>A counter that never goes back and goes on while the machine sleeps.</summary>
    long ElapsedMilliseconds { get; }

    /// <summary>Opens absolute http, https and mailto addresses, nothing else; false when it could not.</summary>
    bool OpenAddress(string address);

    /// <summary>Lets the player choose a picture file, or several.</summary>
    /// <param name="onPicked">Called once, in a later frame. Empty: the player chose none; null: the machine can't ask.</param>
    void PickPictures(bool several, Action<string[]?> onPicked);

    string Clipboard { get; set; }

    /// <summary>False: the screen dims and sleeps as the system's settings say.</summary>
    bool KeepsScreenOn { get; set; }
}

public static class Platform
{
    public static IPlatform Current { get; set; } = new DesktopPlatform();
}
