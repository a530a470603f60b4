using System.Runtime.InteropServices;

namespace Fablet.Engine;

/// <summary>
/// The collector can't see pixels, which are nearly all of the game's memory. Told of them, it would stop the game for every large picture;
/// so they are counted here, and it is woken when enough of them may have been let go.
/// </summary>
internal static class PictureMemory
{
    /// <summary>A background with its people.</summary>
    private const long Allowance = 32L << 20;

    private static long held, heldAfterCollection;

    /// <summary>
    /// Once a large block has been freed, Linux's C library puts the next ones among the small, where their room stays taken. A fixed border
    /// keeps them apart, so that a picture's memory goes back to the system at once.
    /// </summary>
    public static void KeepApart()
    {
        const int border = -3, bytes = 256 << 10;
        if (!OperatingSystem.IsLinux())
            return;
        try { mallopt(border, bytes); }
        // Other C libraries do so by themselves.
        catch (EntryPointNotFoundException) { }
    }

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

    [DllImport("libc")]
    private static extern int mallopt(int parameter, int value);
}
