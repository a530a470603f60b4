using System.Diagnostics;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

// The least that a program with the game's libraries can do: a window of one colour. The game's start is compared with it,
// so it tells its time in the same words.
unsafe
{
    SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
    var window = SDL_CreateWindow("Empty", 569, 1012, SDL_WindowFlags.SDL_WINDOW_OPENGL);
    SDL_GL_CreateContext(window);
    using var functions = GRGlInterface.Create(static name => name.StartsWith("egl", StringComparison.Ordinal) ? 0 : SDL_GL_GetProcAddress(name));
    using var skia = GRContext.CreateGl(functions);
    using var target = new GRBackendRenderTarget(569, 1012, 0, 8, new GRGlFramebufferInfo(0, 0x8058));
    using var surface = SKSurface.Create(skia, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
    surface.Canvas.Clear(SKColors.Black);
    skia.Flush();
    SDL_GL_SwapWindow(window);
}
using var process = Process.GetCurrentProcess();
Console.WriteLine(FormattableString.Invariant($"first line after {(DateTime.Now - process.StartTime).TotalSeconds:0.00} s"));
Console.WriteLine($"memory {process.WorkingSet64 >> 20} MB");
