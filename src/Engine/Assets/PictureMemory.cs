namespace Fablet.Engine;

/// <summary>
/// The collector can't see pixels, which are nearly all of the game's memory. Told of them, it would stop the game for every large picture;
/// so they are counted here, and it is woken when enough of them may have been let go.
/// </summary>
internal static class PictureMemory
{
    /// <summary>Four backgrounds.</summary>
    private const long Allowance = 128L << 20;

    private static long held, heldAfterCollection;

    public static void Take(long bytes)
    {
        if (Interlocked.Add(ref held, bytes) - Volatile.Read(ref heldAfterCollection) < Allowance)
            return;
        Volatile.Write(ref heldAfterCollection, Volatile.Read(ref held));
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    }

    public static void Return(long bytes)
    {
        var left = Interlocked.Add(ref held, -bytes);
        if (left < Volatile.Read(ref heldAfterCollection))
            Volatile.Write(ref heldAfterCollection, left);
    }
}
