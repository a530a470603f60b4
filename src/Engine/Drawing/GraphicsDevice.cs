namespace Fablet.Engine;

public enum GraphicsDeviceType { Processor, OpenGl }

/// <summary>What draws the window.</summary>
public static class GraphicsDevice
{
    public static GraphicsDeviceType Type => Surfaces.Context is null ? GraphicsDeviceType.Processor : GraphicsDeviceType.OpenGl;

    /// <summary>Of a picture's longer side, in pixels. Without a card it is Skia's own limit.</summary>
    public static int MaxTextureSize { get; internal set; } = 32767;
}
