using System.Runtime;

/// <summary>When memory is collected.</summary>
public static class GCUtil
{
    public static void EnableGC() => GCSettings.LatencyMode = GCLatencyMode.Interactive;

    /// <summary>Until <see cref="EnableGC"/> only short collections interrupt the game; long ones run beside it.</summary>
    public static void DisableGC() => GCSettings.LatencyMode = GCLatencyMode.SustainedLowLatency;

    /// <summary>All at once; the caller waits for it.</summary>
    public static void Collect() => GC.Collect();
}
