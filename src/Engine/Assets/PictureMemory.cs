using System.Runtime.InteropServices;

namespace Fablet.Engine;

/// <summary>
/// The collector can't see pixels, which are nearly all of the game's memory. Told of them, it would stop the game for every large picture.
/// So pixels are counted here, and the collector is woken when enough of them may have been let go. Of pictures that are kept and not shown,
/// the pixels go.
/// </summary>
internal static class PictureMemory
{
    /// <summary>A background with its people.</summary>
    private const long Allowance = 32L << 20;

    /// <summary>What a story shows, and a page of the lobby to return to.</summary>
    private const long Plenty = 64L << 20;

    /// <summary>From here on, pages to return to have no claim.</summary>
    private const long TooMuch = 80L << 20;

    private const long SmallestWatched = 256L << 10;

    /// <summary>Whoever looks into another page for a moment finds the last one as it was.</summary>
    private const long RestMilliseconds = 10_000, ShortRestMilliseconds = 1000;

    private static readonly List<WeakReference<LoadingTexture>> Watched = [];
    private static long held, heldAfterCollection, lastSceneChange;
    private static int nextLook;

    static PictureMemory() => GameLoop.OnReset(static () => (nextLook, lastSceneChange) = (0, 0));

    public static long Now => Platform.Current.ElapsedMilliseconds;

    /// <summary>What was last seen before this moment isn't on the screen now. Frames that are drawn in part don't count: they leave out much that shows.</summary>
    public static long LastWholeFrame { get; private set; }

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
        var now = Interlocked.Add(ref held, bytes);
        if (now >= Plenty)
            nextLook = 0;
        if (now - Volatile.Read(ref heldAfterCollection) < Allowance)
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

    public static void Watch(LoadingTexture texture, long bytes)
    {
        if (bytes >= SmallestWatched)
            Watched.Add(new WeakReference<LoadingTexture>(texture));
    }

    public static void BeginWholeFrame()
    {
        // The first whole frame of a scene: now it shows what is left of the last scene.
        if (LastWholeFrame <= lastSceneChange)
            nextLook = 0;
        LastWholeFrame = Now;
    }

    /// <summary>Nobody returns to what only the old scene has shown.</summary>
    public static void LeaveScene() => lastSceneChange = Now;

    /// <summary>Called between frames; looks once a second, and when pictures come to many others. What was seen longest ago goes first.</summary>
    public static void LetUnseenGo()
    {
        if (Time.FrameCount < nextLook)
            return;
        nextLook = Time.FrameCount + 60;
        Watched.RemoveAll(static known => !known.TryGetTarget(out _));
        if (Volatile.Read(ref held) >= Plenty)
            LetOldestGo();
    }

    /// <summary>Apart from the look of each frame, or every frame would make room for what the query remembers.</summary>
    private static void LetOldestGo()
    {
        var rested = Now - RestMilliseconds;
        var latest = Math.Min(LastWholeFrame - 1, Math.Max(lastSceneChange, Volatile.Read(ref held) < TooMuch ? rested : Now - ShortRestMilliseconds));
        var pictures = Watched.Select(static known => known.TryGetTarget(out var texture) ? texture : null).OfType<LoadingTexture>();
        var unseen = pictures.Where(texture => texture.HasPixels && texture.LastSeen <= (texture.IsAwaited ? Math.Min(rested, latest) : latest));
        foreach (var texture in unseen.OrderBy(static texture => texture.LastSeen))
            if (Volatile.Read(ref held) < Plenty)
                return;
            else
                texture.LetPixelsGo();
    }

    [DllImport("libc")]
    private static extern int mallopt(int parameter, int value);
}
