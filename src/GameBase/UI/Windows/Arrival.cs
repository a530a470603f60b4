namespace Quorvel;

/// <summary>The moment when something came into sight, in game time, and the taps that were just going on.</summary>
public readonly record struct Arrival(double Moment, TapRow? Row)
{
    /// <summary>So soon nobody has read anything: a tap was meant for what was there before, or is the second half of a double tap, a slow one, too.</summary>
    public const float UnreadSeconds = 0.6f;

    public static Arrival Now => new(Time.Now, TapRhythm.Row);

    /// <summary>They go on as if nothing had come.</summary>
    public bool IsOverlooked => Row is { } row && TapRhythm.GoesOn(row, Moment);

    /// <summary>The latest tap can be meant for it.</summary>
    public bool IsRead => Time.Now - Moment >= UnreadSeconds && !IsOverlooked;
}
