using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Filters that multiply a picture with a colour, kept because most colours come again in the next frame.</summary>
internal sealed class TintFilters
{
    private const int Most = 256;
    private readonly Dictionary<uint, SKColorFilter> known = [];

    /// <summary>Null for white. The alpha is left to the paint.</summary>
    public SKColorFilter? Of(SKColor color)
    {
        var key = (uint)color.WithAlpha(255);
        if (key == uint.MaxValue)
            return null;
        if (known.TryGetValue(key, out var filter))
            return filter;
        if (known.Count == Most)
        {
            foreach (var old in known.Values)
                old.Dispose();
            known.Clear();
        }
        return known[key] = SKColorFilter.CreateBlendMode(color.WithAlpha(255), SKBlendMode.Modulate);
    }
}
