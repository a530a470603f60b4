using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Fablet.Engine;

/// <summary>The window's own picture, drawn to and then shown.</summary>
internal abstract unsafe class WindowSurface : IDisposable
{
    /// <summary>Showing waits for the screen, so that the loop needs no pause of its own after it.</summary>
    public bool WaitsForScreen { get; private init; }

    /// <summary>False where only the processor could be behind OpenGL: loading it costs time and memory for nothing.</summary>
    public static bool MayUseOpenGl { get; } =
        !OperatingSystem.IsLinux() || Array.Exists(["/dev/dri", "/dev/nvidia0", "/dev/dxg", "/dev/mali0"], static device => Path.Exists(device));

    /// <summary>On the graphics card if there is OpenGL, else in memory. Null when the window can't be drawn at all.</summary>
    public static WindowSurface? Create(SDL_Window* window, bool withOpenGl) =>
        withOpenGl ? OpenGlSurface.TryCreate(window) : (WindowSurface?)PixelSurface.TryCreate(window) ?? MemorySurface.TryCreate(window);

    /// <summary>Good until the next <see cref="Show"/>.</summary>
    /// <param name="keepsPicture">The last frame is still there, so that only what changed has to be drawn.</param>
    public abstract SKSurface Begin(int width, int height, out bool keepsPicture);

    /// <param name="parts">All that was drawn since the last time; null: everything.</param>
    public abstract void Show(SKRectI[]? parts);

    public abstract void Dispose();

    private static SDL_Rect ToSdl(SKRectI area) => new() { x = area.Left, y = area.Top, w = area.Width, h = area.Height };

    private sealed class OpenGlSurface : WindowSurface
    {
        private const uint Rgba8 = 0x8058;
        private const uint RendererName = 0x1F01;
        private const uint MaxTextureSize = 0x0D33;
        private const long CacheBytes = 256L << 20;

        /// <summary>These paint on the processor. Skia itself does so three times as fast, in half the memory.</summary>
        private static readonly string[] WithoutCard = ["llvmpipe", "softpipe", "Software Rasterizer", "SwiftShader", "GDI Generic"];

        private readonly SDL_Window* window;
        private readonly SDL_GLContextState* context;
        private readonly GRContext skia;
        private GRBackendRenderTarget? target;
        private SKSurface? surface;

        private OpenGlSurface(SDL_Window* window, SDL_GLContextState* context, GRContext skia)
        {
            this.window = window;
            this.context = context;
            this.skia = skia;
            skia.SetResourceCacheLimit(CacheBytes);
            WaitsForScreen = SDL_GL_SetSwapInterval(1);
            Surfaces.Context = skia;
            var size = 0;
            ((delegate* unmanaged[Cdecl]<uint, int*, void>)SDL_GL_GetProcAddress("glGetIntegerv"))(MaxTextureSize, &size);
            GraphicsDevice.MaxTextureSize = size;
        }

        public static OpenGlSurface? TryCreate(SDL_Window* window)
        {
            var context = SDL_GL_CreateContext(window);
            if (context == null)
                return null;
            // Skia would take functions of EGL for those of a mobile context and crash in them.
            using var functions = GRGlInterface.Create(static name => name.StartsWith("egl", StringComparison.Ordinal) ? 0 : SDL_GL_GetProcAddress(name));
            if (HasCard() && functions is not null && GRContext.CreateGl(functions) is { } skia)
                return new OpenGlSurface(window, context, skia);
            SDL_GL_DestroyContext(context);
            return null;
        }

        private static bool HasCard()
        {
            var getString = (delegate* unmanaged[Cdecl]<uint, sbyte*>)SDL_GL_GetProcAddress("glGetString");
            var name = getString == null ? "" : new string(getString(RendererName));
            return !Array.Exists(WithoutCard, renderer => name.Contains(renderer, StringComparison.OrdinalIgnoreCase));
        }

        public override SKSurface Begin(int width, int height, out bool keepsPicture)
        {
            keepsPicture = false;
            if (surface is not null && target!.Width == width && target.Height == height)
                return surface;
            surface?.Dispose();
            surface = null;
            target?.Dispose();
            int stencil, samples;
            SDL_GL_GetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, &stencil);
            SDL_GL_GetAttribute(SDL_GLAttr.SDL_GL_MULTISAMPLESAMPLES, &samples);
            target = new GRBackendRenderTarget(width, height, samples, stencil, new GRGlFramebufferInfo(0, Rgba8));
            return surface = SKSurface.Create(skia, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888)
                ?? throw new InvalidOperationException($"The window's picture of {width} × {height} pixels can't be drawn.");
        }

        public override void Show(SKRectI[]? parts)
        {
            skia.Flush();
            SDL_GL_SwapWindow(window);
        }

        public override void Dispose()
        {
            Surfaces.FreeAll();
            Surfaces.Context = null;
            surface?.Dispose();
            target?.Dispose();
            skia.Dispose();
            SDL_GL_DestroyContext(context);
        }
    }

    /// <summary>Draws straight into the window's own pixels.</summary>
    private sealed class PixelSurface : WindowSurface
    {
        private readonly SDL_Window* window;
        private (nint Pixels, int Width, int Height) drawn;
        private SKSurface? surface;

        private PixelSurface(SDL_Window* window) => this.window = window;

        public static PixelSurface? TryCreate(SDL_Window* window)
        {
            // Left to itself, SDL takes OpenGL even where that paints on the processor.
            SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
            var pixels = SDL_GetWindowSurface(window);
            if (pixels != null && IsSkiasOwn(pixels->format))
                return new PixelSurface(window);
            SDL_DestroyWindowSurface(window);
            return null;
        }

        public override SKSurface Begin(int width, int height, out bool keepsPicture)
        {
            // The window gets other pixels when its size changes.
            var now = SDL_GetWindowSurface(window);
            if (now == null)
                throw new InvalidOperationException($"The window's picture of {width} × {height} pixels can't be drawn: {SDL_GetError()}");
            // SDL describes them in the same place as the old ones: only the description's content can tell the difference.
            var area = (now->pixels, now->w, now->h);
            keepsPicture = surface is not null && area == drawn;
            if (keepsPicture)
                return surface!;
            surface?.Dispose();
            drawn = area;
            return surface = SKSurface.Create(new SKImageInfo(now->w, now->h, SKImageInfo.PlatformColorType, SKAlphaType.Premul), now->pixels, now->pitch);
        }

        public override void Show(SKRectI[]? parts)
        {
            if (parts is null)
            {
                SDL_UpdateWindowSurface(window);
                return;
            }
            var areas = Array.ConvertAll(parts, ToSdl);
            fixed (SDL_Rect* first = areas)
                SDL_UpdateWindowSurfaceRects(window, first, areas.Length);
        }

        public override void Dispose()
        {
            Surfaces.FreeAll();
            surface?.Dispose();
            SDL_DestroyWindowSurface(window);
        }

        private static bool IsSkiasOwn(SDL_PixelFormat format) => SKImageInfo.PlatformColorType == SKColorType.Bgra8888
            ? format is SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888 or SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888
            : format is SDL_PixelFormat.SDL_PIXELFORMAT_XBGR8888 or SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888;
    }

    /// <summary>For windows that have no pixels of their own.</summary>
    private sealed class MemorySurface : WindowSurface
    {
        // In its platform's own order of colours Skia draws pictures many times faster.
        private static readonly SDL_PixelFormat PixelOrder = SKImageInfo.PlatformColorType == SKColorType.Bgra8888
            ? SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888
            : SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888;

        private readonly SDL_Renderer* renderer;
        private SDL_Texture* texture;
        private SKSurface? surface;
        private int width, height;

        private MemorySurface(SDL_Renderer* renderer) => this.renderer = renderer;

        public static MemorySurface? TryCreate(SDL_Window* window)
        {
            var renderer = SDL_CreateRenderer(window, (Utf8String)null);
            return renderer == null ? null : new MemorySurface(renderer) { WaitsForScreen = SDL_SetRenderVSync(renderer, 1) };
        }

        public override SKSurface Begin(int newWidth, int newHeight, out bool keepsPicture)
        {
            keepsPicture = surface is not null && width == newWidth && height == newHeight;
            if (keepsPicture)
                return surface!;
            FreePicture();
            (width, height) = (newWidth, newHeight);
            texture = SDL_CreateTexture(renderer, PixelOrder, SDL_TextureAccess.SDL_TEXTUREACCESS_STREAMING, width, height);
            if (texture == null)
                throw new InvalidOperationException($"The window's picture of {width} × {height} pixels can't be drawn: {SDL_GetError()}");
            // Nothing shines through, so the pixels are copied, not mixed.
            SDL_SetTextureBlendMode(texture, SDL_BlendMode.SDL_BLENDMODE_NONE);
            return surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        }

        public override void Show(SKRectI[]? parts)
        {
            using (var pixels = surface!.PeekPixels())
                foreach (var changed in parts ?? [new SKRectI(0, 0, width, height)])
                {
                    var area = ToSdl(changed);
                    SDL_UpdateTexture(texture, &area, pixels.GetPixels(changed.Left, changed.Top), pixels.RowBytes);
                }
            SDL_RenderTexture(renderer, texture, null, null);
            SDL_RenderPresent(renderer);
        }

        public override void Dispose()
        {
            Surfaces.FreeAll();
            FreePicture();
            SDL_DestroyRenderer(renderer);
        }

        private void FreePicture()
        {
            surface?.Dispose();
            surface = null;
            if (texture != null)
                SDL_DestroyTexture(texture);
            texture = null;
        }
    }
}
