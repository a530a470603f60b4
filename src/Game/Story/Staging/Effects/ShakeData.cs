/// <summary>
/// Holds the values from which DoShake builds a camera's shake; a new instance starts with the
/// defaults set here.
/// </summary>
public enum ShakeType { Position }

/// <summary>A tuned shake of a camera.</summary>
public sealed class ShakeData
{
    [Field] public ShakeType Type;
    [Field] public float Duration = 1;
    [Field] public float StrengthFloat = 1;
    [Field] public int Vibrato = 10;
    [Field] public float Randomness = 90;
    [Field] public bool Snapping;
    [Field] public bool FadeOut = true;
}
