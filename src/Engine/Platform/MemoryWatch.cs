namespace Fablet.Engine;

/// <summary>Tells on the main thread when the machine's memory is nearly used up: whoever keeps what can be loaded again lets go of it.</summary>
public static class MemoryWatch
{
    // The machine may stay full because of other programs; emptying the caches again and again would only slow the game.
    private const int PauseMilliseconds = 60_000;
    private static int seenCollections;
    private static long quietUntil;

    static MemoryWatch() => GameLoop.OnReset(Reset);

    public static event Action? RunsLow;

    /// <summary>The system itself has said so.</summary>
    public static void Warn() => Callbacks.Run(RunsLow);

    /// <summary>Costs next to nothing: the figures only change with a full collection.</summary>
    internal static void Look()
    {
        var collections = GC.CollectionCount(GC.MaxGeneration);
        if (collections == seenCollections)
            return;
        seenCollections = collections;
        var memory = GC.GetGCMemoryInfo();
        if (memory.MemoryLoadBytes < memory.HighMemoryLoadThresholdBytes || Environment.TickCount64 < quietUntil)
            return;
        quietUntil = Environment.TickCount64 + PauseMilliseconds;
        Warn();
    }

    private static void Reset() => RunsLow = null;
}
