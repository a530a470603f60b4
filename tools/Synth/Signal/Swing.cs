namespace Fablet.Synth.Signal;

/// <summary>The sines of evenly spaced angles, one after the other: far quicker than working out each.</summary>
public struct Swing(double start, double step)
{
    private readonly double stepSine = Math.Sin(step), stepCosine = Math.Cos(step);
    private double sine = Math.Sin(start), cosine = Math.Cos(start);

    public float Next()
    {
        var now = sine;
        (sine, cosine) = (sine * stepCosine + cosine * stepSine, cosine * stepCosine - sine * stepSine);
        return (float)now;
    }
}
