using System.Diagnostics;
using System.Numerics;
using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Fablet.Engine;

/// <summary>Runs the engine in a window of portrait shape until the game quits or the window is closed.</summary>
public sealed unsafe class WindowHost : IDisplay
{
    // A screen at most this wide is a phone's; a wider one would bring the layout of tablets.
    private const float WidestShape = 1 / 1.61f;
    private const float NarrowestShape = 1 / 2.4f;
    private const float UsualShape = 1080 / 1920f;
    private const int SmallestHeight = 480;
    private const float LongestExitSeconds = 1.8f;

    private static Timer? exitLimit;
    private static string? picturePath;
    private static SDL_Window* shown;

    private readonly SDL_Window* window;
    private readonly WindowSurface surface;
    private SKRectI area;
    private (int Width, int Height) pixels;

    /// <summary>What lies beside the page in this window, in a quarter of its size; null until it shows.</summary>
    private SKImage? dusk;
    private bool hasShown;
    private Rect? caret;

    private WindowHost(SDL_Window* window, WindowSurface surface)
    {
        this.window = window;
        this.surface = surface;
    }

    /// <param name="start">Makes the first scene, on a thread of its own while the window opens. Until the first frame is done, nobody else uses the engine.</param>
    /// <param name="picture">For automatic runs: where to save what the window shows.</param>
    /// <param name="frames">With a picture: it is taken in this frame, which is the last.</param>
    /// <returns>The exit code of the program, which ends within two seconds from here whatever else still runs.</returns>
    public static int Run(string title, Action start, string? picture = null, int frames = 60)
    {
        // A terminal's Ctrl+C and a session's end close the game like the window's own button.
        using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, Close);
        using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Close);
        PictureMemory.KeepApart();
        // Only then does the drawing library use all that this processor can.
        SKGraphics.Init();

        if (Platform.Current.GetType() == typeof(DesktopPlatform))
            Platform.Current = new WindowPlatform();
        var starting = Task.Factory.StartNew(() =>
        {
            MainThread.Claim();
            start();
            // Most of what the first frame does has nothing to do with drawing.
            var pacing = new Pacing();
            GameLoop.Step(0);
            return pacing;
        }, CancellationToken.None, TaskCreationOptions.LongRunning, TaskScheduler.Default);

        SDL_SetHint(SDL_HINT_APP_NAME, title);
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition");
        // Else an open game would keep the screen on, also while nobody reads.
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
        // Fingers speak for themselves; a pen comes as a mouse.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0");
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            Console.Error.WriteLine("There is no display for the game's window; a virtual one does too: xvfb-run -a ./play");
            return GiveUp();
        }

        if (Open(title) is not { } host)
        {
            Console.Error.WriteLine($"The game's window could not be opened: {SDL_GetError()}");
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
            return GiveUp();
        }
        // The first picture of a window costs the most time, and the game isn't ready yet.
        host.ShowBlack();
        return host.Run(starting.GetAwaiter().GetResult(), picture, frames);

        // The program's end takes the drawing library away, which must not happen while the first scene is still being made with it.
        int GiveUp()
        {
            Task.WaitAny(starting);
            return 1;
        }

        static void Close(PosixSignalContext signal)
        {
            signal.Cancel = true;
            GameLoop.Quit();
        }
    }

    /// <summary>Main thread.</summary>
    public static void BringToFront()
    {
        if (shown == null)
            return;
        if ((SDL_GetWindowFlags(shown) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0)
            SDL_RestoreWindow(shown);
        SDL_RaiseWindow(shown);
    }

    /// <summary>A question of the system itself, for when there can be no window yet.</summary>
    /// <returns>Whether the player wants to try again.</returns>
    public static bool AskToTryAgain(string title, string text)
    {
        Console.Error.WriteLine(text);
        var utf8 = (string words) => System.Text.Encoding.UTF8.GetBytes(words + '\0');
        fixed (byte* head = utf8(title), message = utf8(text), again = utf8("Try again"), quit = utf8("Quit"))
        {
            var buttons = stackalloc SDL_MessageBoxButtonData[2];
            buttons[0] = new SDL_MessageBoxButtonData { buttonID = 0, text = quit, flags = SDL_MessageBoxButtonFlags.SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT };
            buttons[1] = new SDL_MessageBoxButtonData { buttonID = 1, text = again, flags = SDL_MessageBoxButtonFlags.SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT };
            var box = new SDL_MessageBoxData { title = head, message = message, numbuttons = 2, buttons = buttons, flags = SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR };
            int answer;
            return SDL_ShowMessageBox(&box, &answer) && answer == 1;
        }
    }

    /// <summary>Saves what the window shows next.</summary>
    public static void SavePicture(string path)
    {
        picturePath = path;
        Redraw.Request();
    }

    void IDisplay.Show(SKRectI[]? parts)
    {
        var target = surface.Begin(pixels.Width, pixels.Height, out var keepsPicture);
        if (!keepsPicture || picturePath is not null)
            parts = null;
        // From the screen to the window.
        parts = parts is null ? null : Array.ConvertAll(parts, part => SKRectI.Create(area.Left + part.Left, area.Top + part.Top, part.Width, part.Height));
        if (parts is null && (area.Width != pixels.Width || area.Height != pixels.Height))
            PaintBeside(target.Canvas);
        FramePainter.Draw(target, area, parts);
        if (picturePath is not null)
        {
            using var picture = target.Snapshot(area);
            using var inMemory = picture.ToRasterImage(ensurePixelData: true);
            PictureFile.Save(new Texture(inMemory), picturePath);
            picturePath = null;
        }
        surface.Show(parts);
        hasShown = true;
    }

    private static WindowHost? Open(string title)
    {
        var place = Placement(out var isKnown);
        // Skia cuts shapes out with the help of the stencil.
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        foreach (var withOpenGl in (bool[])[true, false])
        {
            if (withOpenGl && !WindowSurface.MayUseOpenGl)
                continue;
            var window = SDL_CreateWindow(title, place.Width, place.Height, SDL_WindowFlags.SDL_WINDOW_RESIZABLE
                | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY | SDL_WindowFlags.SDL_WINDOW_HIDDEN
                | (withOpenGl ? SDL_WindowFlags.SDL_WINDOW_OPENGL : 0));
            if (window == null)
                continue;
            if (WindowSurface.Create(window, withOpenGl) is not { } surface)
            {
                SDL_DestroyWindow(window);
                continue;
            }
            if (isKnown)
                SDL_SetWindowPosition(window, place.X, place.Y);
            SDL_SetWindowMinimumSize(window, (int)(SmallestHeight * UsualShape), SmallestHeight);
            SDL_ShowWindow(window);
            shown = window;
            return new WindowHost(window, surface);
        }
        return null;
    }

    /// <summary>Where the window stood last time if that is still on a screen, else as large as fits.</summary>
    private static WindowPlace Placement(out bool isKnown)
    {
        SDL_Rect usable;
        if (WindowPlace.Load() is { } last && last.Height >= SmallestHeight)
        {
            var middle = new SDL_Point { x = last.X + last.Width / 2, y = last.Y + last.Height / 2 };
            if (SDL_GetDisplayUsableBounds(SDL_GetDisplayForPoint(&middle), &usable) && last.Width <= usable.w && last.Height <= usable.h
                && middle.x >= usable.x && middle.x < usable.x + usable.w && middle.y >= usable.y && middle.y < usable.y + usable.h)
            {
                isKnown = true;
                return last;
            }
        }
        isKnown = false;
        if (!SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &usable))
            usable = new SDL_Rect { w = 1080, h = 1920 };
        // Room for the title bar.
        var height = Math.Min(1920, (int)(usable.h * 0.92f));
        return new WindowPlace(0, 0, (int)(height * UsualShape), height);
    }

    private int Run(Pacing pacing, string? picture, int frames)
    {
        MainThread.Claim();
        FitScreen();
        FramePainter.Display = this;
        SoundEngine.Use(new SpeakerDevice());
        for (var frame = 1; GameLoop.ExitCode is null; frame++)
        {
            SDL_Event input;
            while (SDL_PollEvent(&input))
                Handle(input);
            if (picture is not null && frame == frames)
            {
                SavePicture(picture);
                GameLoop.Quit();
            }
            FollowTextInput();
            MemoryWatch.Look();
            hasShown = false;
            GameLoop.Step(pacing.Elapsed());
            pacing.Wait(isBlocked: hasShown && surface.WaitsForScreen);
        }
        return End(GameLoop.ExitCode.Value);
    }

    private void ShowBlack()
    {
        int width, height;
        if (!SDL_GetWindowSizeInPixels(window, &width, &height))
            return;
        surface.Begin(width, height, out _).Canvas.Clear(SKColors.Black);
        surface.Show(null);
    }

    private int End(int exitCode)
    {
        // Whoever hangs in a last word or on a thread of his own does not keep the player waiting.
        exitLimit = new Timer(_ => Environment.Exit(exitCode), null, TimeSpan.FromSeconds(LongestExitSeconds), Timeout.InfiniteTimeSpan);
        RememberPlace();
        SDL_HideWindow(window);
        GameLoop.Close();
        SoundEngine.Use(null);
        FramePainter.Display = null;
        surface.Dispose();
        shown = null;
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
        return exitCode;
    }

    private void RememberPlace()
    {
        if ((SDL_GetWindowFlags(window) & (SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_MAXIMIZED)) != 0)
            return;
        int x, y, width, height;
        SDL_GetWindowPosition(window, &x, &y);
        SDL_GetWindowSize(window, &width, &height);
        new WindowPlace(x, y, width, height).Save();
    }

    private void Handle(in SDL_Event input)
    {
        switch (input.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT:
            case SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                GameLoop.Quit();
                break;
            case SDL_EventType.SDL_EVENT_LOW_MEMORY:
                MemoryWatch.Warn();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                FitScreen();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED:
                Redraw.Request();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED:
                GameLoop.SetPaused(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED:
            case SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED:
                GameLoop.SetPaused(false);
                Redraw.Request();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                GameLoop.SetFocus(false);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                GameLoop.SetFocus(true);
                break;

            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                Input.Add(new InputEvent(InputKind.PointerMove, ToScreen(input.motion.x, input.motion.y)));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when input.button.Button == SDLButton.SDL_BUTTON_LEFT:
                Input.Add(new InputEvent(InputKind.PointerDown, ToScreen(input.button.x, input.button.y)));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when input.button.Button == SDLButton.SDL_BUTTON_LEFT:
                Input.Add(new InputEvent(InputKind.PointerUp, ToScreen(input.button.x, input.button.y)));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                Input.Add(new InputEvent(InputKind.Wheel, ToScreen(input.wheel.mouse_x, input.wheel.mouse_y), Wheel: input.wheel.y));
                break;

            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                HandleFinger(InputKind.PointerDown, input.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                HandleFinger(InputKind.PointerMove, input.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                HandleFinger(InputKind.PointerUp, input.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                HandleFinger(InputKind.PointerCancel, input.tfinger);
                break;

            case SDL_EventType.SDL_EVENT_KEY_DOWN:
            case SDL_EventType.SDL_EVENT_KEY_UP:
                HandleKey(input.key);
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                Input.Add(new InputEvent(InputKind.Text, Text: input.text.GetText() ?? ""));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                Input.Add(new InputEvent(InputKind.Composition, Text: input.edit.GetText() ?? ""));
                break;
        }
    }

    private void HandleFinger(InputKind kind, in SDL_TouchFingerEvent input)
    {
        // Fingers on a pad beside the screen move the mouse.
        if (SDL_GetTouchDeviceType(input.touchID)
            is not (SDL_TouchDeviceType.SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE or SDL_TouchDeviceType.SDL_TOUCH_DEVICE_INDIRECT_RELATIVE))
            Input.Add(new InputEvent(kind, new Vector2(input.x * pixels.Width - area.Left, area.Bottom - input.y * pixels.Height), Finger: (ulong)input.fingerID));
    }

    private static void HandleKey(in SDL_KeyboardEvent input)
    {
        var key = WindowKeys.Of(input.key);
        // Held keys would close one view after the other, and turn one page after the other.
        if (key == Key.None || (input.repeat && key is Key.Escape or Key.Enter or Key.Space))
            return;
        Input.Add(new InputEvent(input.down ? InputKind.KeyDown : InputKind.KeyUp, Key: key,
            Shift: (input.mod & SDL_Keymod.SDL_KMOD_SHIFT) != 0,
            Control: (input.mod & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_GUI)) != 0,
            IsRepeat: input.repeat));
    }

    private void PaintBeside(SKCanvas canvas)
    {
        dusk ??= PaintDusk();
        canvas.Save();
        canvas.ClipRect(area, SKClipOperation.Difference);
        canvas.DrawImage(dusk, SKRect.Create(pixels.Width, pixels.Height), new SKSamplingOptions(SKFilterMode.Linear));
        canvas.Restore();
    }

    /// <summary>The same dusk as in the lobby, with the light of the page in its middle.</summary>
    private SKImage PaintDusk()
    {
        var (width, height) = (Math.Max(1, pixels.Width / 4), Math.Max(1, pixels.Height / 4));
        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        using var night = SKShader.CreateLinearGradient(
            new SKPoint(0, 0), new SKPoint(0, height), [new SKColor(0xFF1B1A33), new SKColor(0xFF2C2A4F)], SKShaderTileMode.Clamp);
        using var light = SKShader.CreateRadialGradient(
            new SKPoint(width / 2f, height / 2f), area.Height * 0.75f / 4, [new SKColor(0x55F4A040), new SKColor(0x00F4A040)], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = night };
        surface.Canvas.DrawPaint(paint);
        paint.Shader = light;
        surface.Canvas.DrawPaint(paint);
        return surface.Snapshot();
    }

    /// <summary>The game's screen is the window, or as much of it as has the shape of a phone.</summary>
    private void FitScreen()
    {
        int width, height;
        if (!SDL_GetWindowSizeInPixels(window, &width, &height) || width <= 0 || height <= 0)
            return;
        pixels = (width, height);
        dusk?.Dispose();
        dusk = null;
        var (inner, tall) = (Math.Min(width, (int)(height * WidestShape)), Math.Min(height, (int)(width / NarrowestShape)));
        area = SKRectI.Create((width - inner) / 2, (height - tall) / 2, inner, tall);
        if (SDL_GetWindowDisplayScale(window) is > 0 and var scale)
            Screen.Dpi = 96 * scale;
        Screen.Resize(inner, tall);
        Redraw.Request();
    }

    private Vector2 ToScreen(float x, float y)
    {
        var density = SDL_GetWindowPixelDensity(window);
        return new Vector2(x * density - area.Left, area.Bottom - y * density);
    }

    /// <summary>Typing is on while a text field has the focus; the composition window opens at its caret.</summary>
    private void FollowTextInput()
    {
        if (caret == Focus.TextPlace)
            return;
        if (caret is null)
            SDL_StartTextInput(window);
        caret = Focus.TextPlace;
        if (caret is not { } field)
        {
            SDL_StopTextInput(window);
            return;
        }
        var density = SDL_GetWindowPixelDensity(window);
        var place = new SDL_Rect
        {
            x = (int)((field.X + area.Left) / density),
            y = (int)((area.Bottom - field.Top) / density),
            w = (int)(field.Width / density),
            h = (int)(field.Height / density),
        };
        SDL_SetTextInputArea(window, &place, 0);
    }

    /// <summary>Keeps the frames apart as the game asks.</summary>
    private sealed class Pacing
    {
        // A frame that comes a little early waits for the screen; one that comes late misses it.
        private const double ScreenMargin = 0.002;
        private const int PausedMilliseconds = 50;

        /// <summary>Waking up costs more than a frame in which nothing happens. What waits for its time comes so much too late at most.</summary>
        private const int RestingMilliseconds = 80;

        private const double LargestJitter = 0.2;
        private long last = Stopwatch.GetTimestamp();
        private double due, passed;

        /// <summary>
        /// The screen shows frames evenly, but the clock is read a little early or late. Such frames count as whole ones, so that movement is even
        /// and what lasts three frames doesn't take four. The rest counts in the next frame.
        /// </summary>
        public float Elapsed()
        {
            var now = Stopwatch.GetTimestamp();
            passed += Stopwatch.GetElapsedTime(last, now).TotalSeconds;
            last = now;
            var frames = passed * GameLoop.TargetFrameRate;
            var whole = Math.Round(frames);
            // While minimised, one frame may follow the other before what was counted too much has passed: time stands still then.
            var elapsed = whole > 0 && Math.Abs(frames - whole) < LargestJitter ? whole / GameLoop.TargetFrameRate : Math.Max(0, passed);
            passed -= elapsed;
            return (float)elapsed;
        }

        public void Wait(bool isBlocked)
        {
            if (GameLoop.IsPaused)
            {
                SDL_WaitEventTimeout(null, PausedMilliseconds);
                return;
            }
            if (Input.IsIdle && Redraw.IsStill)
            {
                SDL_WaitEventTimeout(null, RestingMilliseconds);
                return;
            }
            var now = Stopwatch.GetTimestamp() / (double)Stopwatch.Frequency;
            due = Math.Max(due + 1.0 / Math.Max(1, GameLoop.TargetFrameRate), now);
            var rest = due - now - (isBlocked ? ScreenMargin : 0);
            if (rest > 0)
                SDL_DelayNS((ulong)(rest * 1e9));
        }
    }
}
