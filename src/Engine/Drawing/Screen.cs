namespace Fablet.Engine;

public enum ScreenOrientation { Portrait, Landscape }

/// <summary>The drawn area in real pixels; the host keeps it up to date. Origin bottom left, y up.</summary>
public static class Screen
{
    static Screen() => GameLoop.OnReset(static () => QualityLevel = 2);

    public static int Width { get; private set; } = 1080;

    public static int Height { get; private set; } = 1920;

    /// <summary>Pixels on an inch, as far as the desktop tells.</summary>
    public static float Dpi { get; internal set; } = 96;

    public static ScreenOrientation Orientation => Height >= Width ? ScreenOrientation.Portrait : ScreenOrientation.Landscape;

    /// <summary>Below 1 shadows and glows are left out.</summary>
    public static int QualityLevel
    {
        get;
        set
        {
            field = value;
            Redraw.Request();
        }
    } = 2;

    /// <summary>Raised on the main thread, before the layout of the same frame.</summary>
    public static event Action? Resized;

    /// <summary>The finished frame as a picture of its own. Meant for the end of a frame (<see cref="Wait.EndOfFrame"/>).</summary>
    public static Texture Capture() => new(FramePainter.Picture());

    public static void Resize(int width, int height)
    {
        if (width <= 0 || height <= 0 || (width == Width && height == Height))
            return;
        Width = width;
        Height = height;
        Redraw.Request();
        Callbacks.Run(Resized);
    }
}
