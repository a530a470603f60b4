using System.Numerics;

namespace Fablet.Engine;

/// <summary>Taps at one place, one after the other in the same rhythm: somebody wants to get on, and doesn't look.</summary>
/// <param name="Place">Zero for the key that turns pages.</param>
/// <param name="Pause">Seconds between two of them at most.</param>
public readonly record struct TapRow(Vector2 Place, double Pause);

/// <summary>How the player taps. Pauses are of real time: one is one also where game time hardly passes.</summary>
public static class TapRhythm
{
    /// <summary>Seconds between the two halves of a double tap, a slow one, too.</summary>
    private const double DoubleTapSeconds = 0.5;

    /// <summary>Whoever taps on steadily seldom waits that long between two taps.</summary>
    private const double LongestPause = 1.1;

    /// <summary>How far apart two taps at the same place may be, as a share of the screen's width.</summary>
    private const float SamePlace = 0.1f;

    /// <summary>
    /// How much two pauses of one rhythm may differ, as a share of the longer one. A reader who ends the typing with a tap and turns the page with
    /// the next is less even than that.
    /// </summary>
    private const double Unevenness = 0.3;

    /// <summary>Who waits so much longer than before has noticed something.</summary>
    private const double Hesitation = 1.6;

    /// <summary>So often the rhythm repeats in a row that one answer doesn't end. Readers come to three short lines in a row, seldom to more.</summary>
    private const int LongRow = 3;

    /// <summary>A long row, an answer, and the first taps after it.</summary>
    private const int Remembered = 8;

    private static readonly Queue<Tap> Latest = new();

    private static double tappedAt = double.NegativeInfinity;
    private static bool isSearching;

    static TapRhythm() => GameLoop.OnReset(static () =>
    {
        Latest.Clear();
        tappedAt = double.NegativeInfinity;
        isSearching = false;
    });

    /// <summary>The one that goes on now; null while the player looks before each tap.</summary>
    public static TapRow? Row
    {
        get
        {
            if (!IsTapping)
                return null;
            TapRow? row = null;
            var length = 0;
            foreach (var (tap, next) in Latest.Zip(Latest.Skip(1)))
                if (next.IsAfterPause)
                {
                    if (length < LongRow)
                        row = null;
                    length = 0;
                }
                else if (!tap.IsAfterPause && IsSame(tap.Place, next.Place)
                    && Math.Max(tap.Pause, next.Pause) is var longer && Math.Max(tap.Frame, next.Frame) is var frame
                    && Math.Abs(tap.Pause - next.Pause) <= longer * Unevenness + frame)
                {
                    row = new TapRow(next.Place, longer + frame);
                    length++;
                }
            return row;
        }
    }

    /// <summary>The next tap can no longer be the second half of a double one.</summary>
    public static bool IsDoubleTapOver => Time.RealNow - tappedAt >= DoubleTapSeconds;

    /// <summary>The next tap could still be one of a row.</summary>
    public static bool IsTapping => Time.RealNow - tappedAt < LongestPause;

    /// <summary>All taps since this moment of game time were more of them. One that wasn't shows that the player has looked, however he goes on.</summary>
    public static bool GoesOn(TapRow row, double moment)
    {
        var pause = Math.Min(LongestPause, Hesitation * row.Pause);
        return IsTapping && Latest.All(tap => tap.Moment <= moment || (tap.ShortestPause < pause && IsSame(tap.Place, row.Place)));
    }

    /// <summary>The player has waited before the latest tap.</summary>
    public static bool IsAfterPause => Latest.LastOrDefault().IsAfterPause;

    /// <summary>The latest tap is where the one before was, and the player hasn't looked for another widget in between.</summary>
    public static bool IsAtSamePlace => Latest.Count > 1 && !IsAfterSearch && IsSame(Latest.ElementAt(Latest.Count - 2).Place, Latest.Last().Place);

    /// <summary>
    /// The latest tap repeats the one before, though something else has come to its place at this moment of game time. In between, one may have
    /// answered a question.
    /// </summary>
    public static bool Repeats(double moment) =>
        !IsAfterSearch && Latest.SkipLast(1).TakeLast(2).Any(tap => tap.Moment <= moment && IsSame(tap.Place, Latest.Last().Place));

    /// <summary>
    /// The latest tap is the second half of a double one, whose first half was before this moment of game time. Many people tap twice on everything.
    /// </summary>
    public static bool IsSecondHalf(double moment) =>
        Latest.Count > 1 && Latest.Last().ShortestPause < DoubleTapSeconds && Latest.ElementAt(Latest.Count - 2).Moment <= moment;

    /// <summary>Of two taps or presses, the second in this frame, which may have kept it waiting.</summary>
    internal static bool IsDouble(double first, double second) => second - Time.RealDelta - first < DoubleTapSeconds;

    /// <summary>The latest tap is a key's, on a widget that the player has gone to by key.</summary>
    private static bool IsAfterSearch => Latest.LastOrDefault().IsAfterSearch;

    internal static void Note(Key key)
    {
        if (key is Key.Enter or Key.Space)
        {
            Note(Vector2.Zero, isSearching);
            return;
        }
        // Who looks for another widget sees what there is.
        tappedAt = double.NegativeInfinity;
        isSearching |= key is Key.Tab or Key.Left or Key.Right or Key.Up or Key.Down;
    }

    internal static void Note(Vector2 place, bool isAfterSearch = false)
    {
        isSearching = false;
        if (Latest.Count == Remembered)
            Latest.Dequeue();
        Latest.Enqueue(new Tap(place, Time.RealNow - tappedAt, Time.RealDelta, Time.Now, isAfterSearch));
        tappedAt = Time.RealNow;
    }

    private static bool IsSame(Vector2 place, Vector2 other) => Vector2.Distance(place, other) <= SamePlace * Screen.Width;

    /// <param name="Pause">Seconds from the frame of the tap before to that of this one.</param>
    /// <param name="Frame">Seconds that this one may have waited for its frame, which is long on a busy machine.</param>
    /// <param name="Moment">Of game time.</param>
    private readonly record struct Tap(Vector2 Place, double Pause, double Frame, double Moment, bool IsAfterSearch)
    {
        public double ShortestPause => Pause - Frame;

        public bool IsAfterPause => ShortestPause >= LongestPause;
    }
}
