namespace Fablet.Engine;

/// <summary>
/// Counts lines for whoever looks for the longest beginning of a text that fits: such texts share their first lines, so each
/// count goes on from where the one before it still holds.
/// </summary>
internal static class LineCounter
{
    private static readonly List<BrokenLine> Lines = [];
    private static RichText? last;
    private static TextStyle? lastStyle;
    private static float lastWidth;

    /// <summary>The fonts have changed.</summary>
    public static void Forget() => last = null;

    /// <summary>Stops at one more than is asked for.</summary>
    public static int Count(RichText rich, TextStyle style, float width, int atMost)
    {
        var shared = last is not null && lastWidth == width && style == lastStyle ? rich.CountSharedStart(last) : 0;
        var kept = 0;
        while (kept < Lines.Count && Lines[kept].Seen <= shared)
            kept++;
        Lines.RemoveRange(kept, Lines.Count - kept);
        (last, lastStyle, lastWidth) = (rich, style, width);

        if (Lines.Count > atMost)
            return atMost + 1;
        var breaker = new LineBreaker(rich, style, 1, width, Lines.Count > 0 ? Lines[^1].Next : 0);
        while (Lines.Count <= atMost && breaker.Next(out var line))
            Lines.Add(line);
        return Lines.Count;
    }
}
