namespace Fablet.Engine;

/// <summary>Names of the layers that canvases are sorted by, before their order within the layer counts.</summary>
public static class SortingLayers
{
    private static readonly List<string> Names = ["Default"];

    /// <summary>From back to front; the program says it once, before its first canvas.</summary>
    public static void Define(params ReadOnlySpan<string> names)
    {
        Names.Clear();
        Names.AddRange(names);
    }

    /// <summary>A name that nobody defined gets a new layer on top.</summary>
    public static int Number(string name)
    {
        var number = Names.IndexOf(name);
        if (number >= 0)
            return number;
        Names.Add(name);
        return Names.Count - 1;
    }

    public static string Name(int number) => Names[number];
}
