/// <summary>A tuned move of a character.</summary>
public sealed class TweenMovementData
{
    [Field] public float Delay;
    [Field] public float Duration;

    /// <summary>From the middle of the stage, in units: where who comes in starts, and where who leaves ends.</summary>
    [Field] public float Distance;

    [Field] public Curve? Curve;
}
