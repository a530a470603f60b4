namespace Fablet.Engine;

/// <summary>How a value gets from start to end. "In" begins slowly, "Out" ends slowly.</summary>
public enum Ease
{
    Linear,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InQuint, OutQuint, InOutQuint,
    InExpo, OutExpo, InOutExpo,

    /// <summary>Goes a little too far and comes back.</summary>
    InBack, OutBack, InOutBack,

    InElastic, OutElastic, InOutElastic,
    InBounce, OutBounce, InOutBounce,

    /// <summary>Off at once, then a long rest: the way in of views and pages.</summary>
    Settle,

    /// <summary>Waits at the start, and is at the end when its time is over: for pictures that change in steps.</summary>
    Hold,
}

internal static class Easing
{
    public const Ease Default = Ease.OutQuad;

    /// <param name="part">0…1 of the time; the answer is 0 and 1 exactly at its ends.</param>
    public static float At(Ease ease, float part)
    {
        if (part <= 0 || part >= 1 || ease == Ease.Linear)
            return Math.Clamp(part, 0, 1);
        if (ease == Ease.Hold)
            return 0;
        if (ease == Ease.Settle)
            return Settle(part);
        // The kinds come in threes: each family has one formula, and the rest is mirrors.
        var family = ((int)ease - 1) / 3;
        return (((int)ease - 1) % 3) switch
        {
            0 => In(family, part),
            1 => 1 - In(family, 1 - part),
            _ => part < 0.5f ? In(family, part * 2) / 2 : 1 - In(family, 2 - part * 2) / 2,
        };
    }

    /// <summary>The cubic Bézier curve with the handles (0.2, 0.8) and (0.2, 1).</summary>
    private static float Settle(float x)
    {
        var t = x;
        for (var i = 0; i < 6; i++)
            t -= (t * (0.6f - t * (0.6f - t)) - x) / (0.6f - t * (1.2f - 3 * t));
        return t * (2.4f - t * (1.8f - 0.4f * t));
    }

    private static float In(int family, float x) => family switch
    {
        0 => 1 - MathF.Cos(x * MathF.PI / 2),
        1 => x * x,
        2 => x * x * x,
        3 => x * x * x * x * x,
        4 => x <= 0 ? 0 : MathF.Pow(2, 10 * x - 10),
        5 => x * x * (2.7f * x - 1.7f),
        6 => x <= 0 ? 0 : -MathF.Pow(2, 10 * x - 10) * MathF.Sin((x * 10 - 10.75f) * MathF.Tau / 3),
        _ => 1 - Bounce(1 - x),
    };

    // Four hops, each a quarter as high as the one before.
    private static float Bounce(float x) => x switch
    {
        < 4 / 11f => 7.5625f * x * x,
        < 8 / 11f => 7.5625f * (x - 6 / 11f) * (x - 6 / 11f) + 0.75f,
        < 10 / 11f => 7.5625f * (x - 9 / 11f) * (x - 9 / 11f) + 0.9375f,
        _ => 7.5625f * (x - 10.5f / 11f) * (x - 10.5f / 11f) + 0.984375f,
    };
}
