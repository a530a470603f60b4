namespace Fablet.Engine;

/// <summary>
/// A colour that a tag names. It has a dark and a light shade, so that it can be read wherever the text around it can.
/// </summary>
public readonly record struct TextColor(Color OnLight, Color OnDark)
{
    private static readonly Dictionary<string, TextColor> Names = new(StringComparer.OrdinalIgnoreCase)
    {
        ["red"] = new(Color.Parse("#B3362F"), Color.Parse("#FF8A76")),
        ["orange"] = new(Color.Parse("#A6540C"), Color.Parse("#F9A94B")),
        ["yellow"] = new(Color.Parse("#866200"), Color.Parse("#FFD377")),
        ["green"] = new(Color.Parse("#2C7240"), Color.Parse("#7FD694")),
        ["blue"] = new(Color.Parse("#2A5DB0"), Color.Parse("#8EBBFF")),
        ["purple"] = new(Color.Parse("#8137A8"), Color.Parse("#D0A2F7")),
        ["grey"] = new(Color.Parse("#655A72"), Color.Parse("#B9B2C9")),
        ["gray"] = new(Color.Parse("#655A72"), Color.Parse("#B9B2C9")),
        ["white"] = new(Color.White, Color.White),
        ["black"] = new(Color.Black, Color.Black),
    };

    /// <summary>Gives a name its colours; one that has some already gets the new ones.</summary>
    public static void Define(string name, Color onLight, Color onDark) => Names[name] = new TextColor(onLight, onDark);

    /// <summary>A name or "#RRGGBB".</summary>
    public static bool TryParse(string text, out TextColor color)
    {
        if (Names.TryGetValue(text, out color))
            return true;
        if (!Color.TryParse(text, out var exact))
            return false;
        color = new TextColor(exact, exact);
        return true;
    }

    /// <summary>The shade that goes with a text of this colour.</summary>
    internal Color Beside(Color text) => 0.3f * text.R + 0.59f * text.G + 0.11f * text.B > 0.55f ? OnDark : OnLight;
}
