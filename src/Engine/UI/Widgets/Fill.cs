using System.Diagnostics.CodeAnalysis;

namespace Fablet.Engine;

/// <summary>One colour, or two that run into each other: "#FFD377", "#FFD377>#F4B740" downwards, "#F0705A>>#F4B740" to the right.</summary>
public readonly record struct Fill(Color From, Color To, bool IsSideways = false)
{
    public static implicit operator Fill(Color color) => new(color, color);

    public static Fill Parse(string text) =>
        TryParse(text, out var fill) ? fill : throw new FormatException($"\"{text}\" is no fill such as #F4B740 or #FFD377>#F4B740.");

    public static bool TryParse([NotNullWhen(true)] string? text, out Fill fill)
    {
        fill = default;
        var parts = text?.Split('>', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries) ?? [];
        if (parts.Length is not (1 or 2) || !Color.TryParse(parts[0], out var from) || !Color.TryParse(parts[^1], out var to))
            return false;
        fill = new Fill(from, to, text!.Contains(">>"));
        return true;
    }
}
