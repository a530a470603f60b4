/*
 * Show opens the system's dialog and returns without waiting for the choice. The callback travels
 * through SDL as a handle, comes back in Answer, and is posted to the main thread with the chosen
 * paths.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Fablet.Engine;

/// <summary>The system's own window for choosing picture files.</summary>
internal static unsafe class PicturePicker
{
    // SDL reads this filter until the player has chosen.
    private static readonly SDL_DialogFileFilter* Pictures = MakeFilter();

    /// <summary>
    /// The handle keeps the delegate alive while only native code refers to it; Answer frees it, so
    /// each handle serves one answer.
    /// </summary>
    public static void Show(bool several, Action<string[]?> onPicked) =>
        SDL_ShowOpenFileDialog(&Answer, GCHandle.ToIntPtr(GCHandle.Alloc(onPicked)), null, Pictures, 1, (byte*)null, several);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Answer(nint waiting, byte** files, int filter)
    {
        var handle = GCHandle.FromIntPtr(waiting);
        var onPicked = (Action<string[]?>)handle.Target!;
        handle.Free();
        // Null means an error, whereas a list that starts with its null means nothing was chosen
        // and yields an empty array.
        if (files == null)
        {
            Log.Warning($"[PicturePicker] The system can't ask for a file: {SDL_GetError()}");
            MainThread.Post(() => onPicked(null));
            return;
        }
        // The paths are copied now because SDL's list is only valid during this call, and the
        // posted action runs later.
        List<string> paths = [];
        // The list ends with a null.
        for (var file = files; *file != null; file++)
            paths.Add(Marshal.PtrToStringUTF8((nint)(*file))!);
        MainThread.Post(() => onPicked([.. paths]));
    }

    /// <summary>
    /// Unmanaged memory stays at one address, out of the garbage collector's reach.
    /// </summary>
    private static SDL_DialogFileFilter* MakeFilter()
    {
        var filter = (SDL_DialogFileFilter*)NativeMemory.Alloc((nuint)sizeof(SDL_DialogFileFilter));
        filter->name = (byte*)Marshal.StringToCoTaskMemUTF8("PNG, JPEG, WebP");
        filter->pattern = (byte*)Marshal.StringToCoTaskMemUTF8("png;jpg;jpeg;webp");
        return filter;
    }
}
