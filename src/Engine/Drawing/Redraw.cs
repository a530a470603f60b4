namespace Fablet.Engine;

/// <summary>A frame is drawn only when something asked for it since the last one.</summary>
public static class Redraw
{
    internal static bool IsNeeded { get; set; } = true;

    public static void Request() => IsNeeded = true;
}
