using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Makes drawing surfaces: on the graphics card when the window has one, else in memory. Main thread only.</summary>
internal static class Surfaces
{
    private static readonly List<(WeakReference<EngineObject> Owner, IDisposable Resource)> Held = [];
    private static int nextLook;

    /// <summary>Set by the window for as long as its OpenGL context lives.</summary>
    public static GRContext? Context { get; set; }

    public static SKSurface Create(int width, int height)
    {
        // In memory only the platform's own order of colours is drawn fast: pictures four to ten times.
        var info = new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
        return (Context is null ? null : SKSurface.Create(Context, budgeted: true, info.WithColorType(SKColorType.Rgba8888)))
            ?? SKSurface.Create(info)
            ?? throw new InvalidOperationException($"A picture of {width} × {height} pixels can't be drawn: it is too large.");
    }

    /// <summary>
    /// Frees a resource when the collector has found its owner unused. Graphics memory may only be freed on the main thread,
    /// where a finalizer never runs.
    /// </summary>
    public static void DisposeAfter(EngineObject owner, IDisposable resource) =>
        Held.Add((new WeakReference<EngineObject>(owner), resource));

    /// <summary>Called each frame; looks once a second.</summary>
    public static void FreeUnused()
    {
        if (Held.Count == 0 || Time.FrameCount < nextLook)
            return;
        nextLook = Time.FrameCount + 60;
        for (var i = Held.Count - 1; i >= 0; i--)
            if (!Held[i].Owner.TryGetTarget(out var owner) || !owner.Alive())
            {
                Held[i].Resource.Dispose();
                Held.RemoveAt(i);
            }
    }

    public static void FreeAll()
    {
        foreach (var (_, resource) in Held)
            resource.Dispose();
        Held.Clear();
        nextLook = 0;
    }
}
