using System.Globalization;

namespace Fablet.Engine;

/// <summary>A point of a <see cref="Curve"/>. Tangents are slopes, so 0 is flat.</summary>
public sealed class CurveKey
{
    [Field("time")] public float Time;
    [Field("value")] public float Value;
    [Field("in")] public float In;
    [Field("out")] public float Out;
}

/// <summary>
/// An authored curve: keys in the order of time with a smooth line through them, or simply one of the named kinds.
/// As text "OutBack", or "0,0 0.4,0.8,1.2 1,1": time, value and slope, where a second slope is for the way out and none is flat.
/// </summary>
public sealed class Curve
{
    public Curve() { }

    /// <summary>All tangents flat.</summary>
    public Curve(params ReadOnlySpan<(float Time, float Value)> keys)
    {
        foreach (var (time, value) in keys)
            Keys.Add(new CurveKey { Time = time, Value = value });
    }

    [Field("keys")] public List<CurveKey> Keys { get; private set; } = [];

    /// <summary>Holds while there are no keys.</summary>
    [Field("ease")] public Ease Ease { get; private set; }

    /// <summary>The time of the last key.</summary>
    public float Length => Keys.Count > 0 ? Keys[^1].Time : 1;

    public static Curve Of(Ease ease) => new() { Ease = ease };

    public static Curve Parse(string text) => TryParse(text, out var curve)
        ? curve
        : throw new FormatException($"\"{text}\" is no curve: it wants a name such as OutQuad, or keys such as \"0,0 1,1\".");

    public static bool TryParse(string text, out Curve curve)
    {
        curve = new Curve();
        if (Enum.TryParse<Ease>(text, out var ease) && Enum.IsDefined(ease) && char.IsLetter(text[0]))
        {
            curve.Ease = ease;
            return true;
        }
        Span<float> numbers = stackalloc float[4];
        foreach (var part in text.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var fields = part.Split(',');
            if (fields.Length is < 2 or > 4)
                return false;
            for (var i = 0; i < fields.Length; i++)
                if (!float.TryParse(fields[i], CultureInfo.InvariantCulture, out numbers[i]))
                    return false;
            var key = new CurveKey { Time = numbers[0], Value = numbers[1] };
            key.In = fields.Length > 2 ? numbers[2] : 0;
            key.Out = fields.Length > 3 ? numbers[3] : key.In;
            if (curve.Keys.Count > 0 && key.Time <= curve.Length)
                return false;
            curve.Keys.Add(key);
        }
        return curve.Keys.Count > 0;
    }

    /// <summary>Gives a key the slope between its neighbours' lines; the weight (-1…1) leans it towards the one before or after.</summary>
    public Curve Smooth(int index, float weight = 0)
    {
        var key = Keys[index];
        var before = index > 0 ? Slope(Keys[index - 1], key) : Slope(key, Keys[index + 1]);
        var after = index < Keys.Count - 1 ? Slope(key, Keys[index + 1]) : before;
        key.In = key.Out = float.Lerp(before, after, (1 + weight) / 2);
        return this;
    }

    /// <summary>Before the first key and after the last one the curve goes on level.</summary>
    public float Evaluate(float time)
    {
        if (Keys.Count == 0)
            return Easing.At(Ease, time);
        if (time <= Keys[0].Time)
            return Keys[0].Value;
        var next = 1;
        while (next < Keys.Count && Keys[next].Time <= time)
            next++;
        if (next == Keys.Count)
            return Keys[^1].Value;

        var (from, to) = (Keys[next - 1], Keys[next]);
        var length = to.Time - from.Time;
        var x = (time - from.Time) / length;
        var (x2, x3) = (x * x, x * x * x);
        return (2 * x3 - 3 * x2 + 1) * from.Value + (x3 - 2 * x2 + x) * length * from.Out
            + (3 * x2 - 2 * x3) * to.Value + (x3 - x2) * length * to.In;
    }

    private static float Slope(CurveKey from, CurveKey to) => (to.Value - from.Value) / (to.Time - from.Time);
}
