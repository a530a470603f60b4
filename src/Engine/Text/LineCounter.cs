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

    private static string startText = "";
    private static int startSeen = int.MaxValue, startLength;
    private static RichText? start;

    /// <summary>The fonts have changed.</summary>
    public static void Forget() => last = null;

    /// <summary>Stops at one more than is asked for.</summary>
    public static int Count(string text, TextStyle style, float width, int atMost)
    {
        // A long text is over the limit long before its end: don't read all its tags just to learn that.
        var enough = (atMost + 1f) * (20 + 2.5f * width / style.Size);
        if (!style.IsPlain && enough < text.Length)
        {
            var start = StartOf(text, (int)enough);
            if (Count(start, style, width, atMost) > atMost && (atMost == 0 || Lines[atMost - 1].Seen <= start.Text.Length))
                return atMost + 1;
        }
        return Count(style.IsPlain ? RichText.Plain(text) : RichText.Parse(text), style, width, atMost);
    }

    private static RichText StartOf(string text, int enough)
    {
        if (start is null || startLength != enough || text.AsSpan().CommonPrefixLength(startText) < startSeen)
            (start, startText, startLength) = (RichText.ParseStart(text, enough, out startSeen), text, enough);
        return start;
    }

    private static int Count(RichText rich, TextStyle style, float width, int atMost)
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
