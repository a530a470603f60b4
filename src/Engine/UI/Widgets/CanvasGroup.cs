namespace Fablet.Engine;

/// <summary>Fades and switches a whole part of a view.</summary>
public sealed class CanvasGroup : UIPart
{
    private float alpha = 1;

    [Field("alpha")]
    public float Alpha
    {
        get => alpha;
        set
        {
            if (alpha == value)
                return;
            alpha = value;
            if (Object is not null)
                Redraw.Request(Object);
        }
    }

    /// <summary>False: all widgets below count as not interactable.</summary>
    [Field("interactable")]
    public bool Interactable { get; set; } = true;

    /// <summary>False: taps go through everything below to what lies behind.</summary>
    [Field("blocksPointer")]
    public bool BlocksPointer { get; set; } = true;

    /// <summary>Groups above don't switch off what this one leaves on; they still fade it.</summary>
    [Field("ignoreParentGroups")]
    public bool IgnoreParentGroups { get; set; }

    internal override bool LeavesWhole => alpha >= 1;

    internal override int Enter(Painter painter)
    {
        if (alpha <= 0)
            return Hidden;
        if (alpha >= 1)
            return 0;
        CanvasPainter.PushFade(Object, painter, alpha);
        return 1;
    }
}
