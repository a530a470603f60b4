namespace Fablet.Engine;

/// <summary>A page of the interface as the renderer sees it. Registered in <see cref="CanvasLayers"/> while it is active.</summary>
public interface ICanvasLayer
{
    /// <summary>The camera that shows the canvas, effects and target texture included; null: on top of all cameras.</summary>
    Camera? Camera => null;

    int SortingLayer { get; }

    /// <summary>Within the sorting layer; the higher one is on top. Equals keep the order of registration.</summary>
    int Order { get; }

    /// <summary>The painter starts in screen pixels, origin bottom left.</summary>
    void Paint(Painter painter);
}

/// <summary>The canvases that are drawn.</summary>
public static class CanvasLayers
{
    private static readonly List<ICanvasLayer> All = [];

    static CanvasLayers() => GameLoop.OnReset(Reset);

    public static void Add(ICanvasLayer layer)
    {
        if (!All.Contains(layer))
            All.Add(layer);
        Redraw.Request();
    }

    public static void Remove(ICanvasLayer layer)
    {
        All.Remove(layer);
        Redraw.Request();
    }

    /// <summary>All of them, each after those that lie under it on the same camera: taps ask from the end.</summary>
    internal static IReadOnlyList<ICanvasLayer> BackToFront()
    {
        Sort();
        return All;
    }

    /// <summary>From back to front.</summary>
    internal static void Paint(Painter painter, Camera? camera)
    {
        Sort();
        foreach (var layer in All)
            if (layer.Camera == camera)
                try
                {
                    painter.Begin();
                    layer.Paint(painter);
                }
                catch (Exception exception)
                {
                    Log.Exception(exception, layer as EngineObject);
                }
                finally
                {
                    painter.End();
                }
    }

    /// <summary>Stable, and nearly always in order already.</summary>
    private static void Sort()
    {
        for (var i = 1; i < All.Count; i++)
        {
            var layer = All[i];
            var at = i;
            for (; at > 0 && IsAbove(All[at - 1], layer); at--)
                All[at] = All[at - 1];
            All[at] = layer;
        }
    }

    private static bool IsAbove(ICanvasLayer a, ICanvasLayer b) =>
        a.SortingLayer > b.SortingLayer || (a.SortingLayer == b.SortingLayer && a.Order > b.Order);

    private static void Reset() => All.Clear();
}
