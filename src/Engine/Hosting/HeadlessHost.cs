using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>
/// The engine without a window, on a hand-driven clock. One at a time: it starts from an empty engine and leaves one behind.
/// Taps and keys go the same way as a real window's.
/// </summary>
public sealed class HeadlessHost : IDisposable
{
    private const float FrameSeconds = 1 / 60f;
    private MemoryDisplay? display;

    public HeadlessHost(int width = 1080, int height = 1920)
    {
        SKGraphics.Init();
        GameLoop.Reset();
        MainThread.Claim();
        Screen.Resize(width, height);
    }

    /// <summary>One frame.</summary>
    public void Step(float seconds = FrameSeconds) => GameLoop.Step(seconds);

    /// <summary>As many frames of a sixtieth as the time holds, at least one.</summary>
    public void Run(float seconds)
    {
        var frames = Math.Max(1, (int)MathF.Round(seconds / FrameSeconds));
        for (var i = 0; i < frames; i++)
            Step();
    }

    /// <summary>Steps until the condition holds; false after so many seconds of the hand-driven clock. Real work elsewhere gets time between the frames.</summary>
    public bool RunUntil(Func<bool> condition, float limitSeconds = 30)
    {
        for (var passed = 0f; passed < limitSeconds; passed += FrameSeconds)
        {
            if (condition())
                return true;
            Step();
            Thread.Sleep(1);
        }
        return condition();
    }

    /// <summary>Down and up at a point of the screen (pixels, origin bottom left), a frame each.</summary>
    public void Tap(Vector2 position)
    {
        Input.Add(new InputEvent(InputKind.PointerMove, position));
        Input.Add(new InputEvent(InputKind.PointerDown, position));
        Step();
        Input.Add(new InputEvent(InputKind.PointerUp, position));
        Step();
    }

    public void Drag(Vector2 from, Vector2 to, int frames = 10)
    {
        Input.Add(new InputEvent(InputKind.PointerDown, from));
        Step();
        for (var i = 1; i <= frames; i++)
        {
            Input.Add(new InputEvent(InputKind.PointerMove, Vector2.Lerp(from, to, i / (float)frames)));
            Step();
        }
        Input.Add(new InputEvent(InputKind.PointerUp, to));
        Step();
    }

    public void Press(Key key, bool shift = false, bool control = false)
    {
        Input.Add(new InputEvent(InputKind.KeyDown, Key: key, Shift: shift, Control: control));
        Step();
        Input.Add(new InputEvent(InputKind.KeyUp, Key: key));
        Step();
    }

    public void Type(string text)
    {
        Input.Add(new InputEvent(InputKind.Text, Text: text));
        Step();
    }

    /// <summary>The last words of the program, as when its window is closed.</summary>
    public void Close() => GameLoop.Close(0);

    /// <summary>From now on frames are drawn as in a window, and cost as much: those in which something changed.</summary>
    public void ShowFrames()
    {
        PictureMemory.KeepApart();
        display ??= new MemoryDisplay();
        FramePainter.Display = display;
    }

    /// <summary>How many frames were drawn since <see cref="ShowFrames"/>.</summary>
    public int ShownFrames => display?.Shown ?? 0;

    /// <summary>What the window shows now, put together from all frames since <see cref="ShowFrames"/>.</summary>
    public SKBitmap ShownPicture()
    {
        using var picture = display!.Picture();
        return ToBitmap(picture);
    }

    /// <summary>What a window would show now, as a bitmap to look into.</summary>
    public SKBitmap Picture()
    {
        using var picture = FramePainter.Picture();
        return ToBitmap(picture);
    }

    private static SKBitmap ToBitmap(SKImage picture)
    {
        var bitmap = new SKBitmap(picture.Info);
        picture.ReadPixels(bitmap.PeekPixels());
        return bitmap;
    }

    /// <summary>The same as a PNG file; missing folders are made.</summary>
    public void SavePicture(string path)
    {
        using var picture = FramePainter.Picture();
        PictureFile.Save(new Texture(picture), path);
    }

    public void Dispose()
    {
        FramePainter.Display = null;
        GameLoop.Reset();
    }

    private sealed class MemoryDisplay : IDisplay
    {
        private readonly SKSurface surface = Surfaces.Create(Screen.Width, Screen.Height);

        public int Shown { get; private set; }

        public SKImage Picture() => surface.Snapshot();

        public void Show(SKRectI[]? parts)
        {
            FramePainter.Draw(surface, new SKRectI(0, 0, Screen.Width, Screen.Height), parts);
            Shown++;
        }
    }
}
