namespace Quorvel.UI;

/// <summary>The strips above and below what a page scrolls.</summary>
internal static class PageMargins
{
    /// <summary>Makes the margins higher where the screen is cut out. To be called once for each page.</summary>
    public static void LeaveCutouts(ReadOnlySpan<SceneObject?> top, SceneObject? bottom)
    {
        if (UIChiefDirector.Instance is not { overlay: var layer })
            return;
        foreach (var strip in top)
            Grow(strip, layer.TopCutout.Height);
        Grow(bottom, layer.BottomCutout.Height);
    }

    private static void Grow(SceneObject? strip, float height)
    {
        if (strip.Alive())
            strip.Box.Height += height;
    }
}
