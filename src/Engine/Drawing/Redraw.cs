namespace Fablet.Engine;

/// <summary>A frame is drawn only when something asked for it since the last one.</summary>
public static class Redraw
{
    internal static bool IsNeeded { get; set; } = true;

    public static void Request() => IsNeeded = true;

    /// <summary>Sets the field, and asks only if that makes a difference.</summary>
    internal static void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Request();
    }
}
