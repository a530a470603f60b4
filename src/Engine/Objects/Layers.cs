namespace Fablet.Engine;

/// <summary>Names of the render layers; a camera's mask holds one bit each.</summary>
public static class Layers
{
    private static readonly List<string> Names = ["Default"];

    /// <summary>The layer's number; an unknown name gets the next free one (32 at most).</summary>
    public static int Number(string name)
    {
        var number = Names.IndexOf(name);
        if (number >= 0)
            return number;
        if (Names.Count == 32)
            throw new InvalidOperationException($"There is no room for the layer \"{name}\": 32 are in use.");
        Names.Add(name);
        return Names.Count - 1;
    }

    public static int Mask(params ReadOnlySpan<string> names)
    {
        var mask = 0;
        foreach (var name in names)
            mask |= 1 << Number(name);
        return mask;
    }
}
