namespace Quorvel.UI;

/// <summary>Moves its content page by page along one axis, follows the finger and settles softly. Drags across the axis go to the parent.</summary>
public sealed class UIPageView : Component, IPointerPotentialDrag, IPointerBeginDrag, IPointerDrag, IPointerEndDrag
{
    private const double RestSeconds = 0.1;

    public enum Direction
    {
        Horizontal,
        Vertical,
    }

    [Field] private Direction direction;
    [Field("content")] public SceneObject Content { get; set; } = null!;

    /// <summary>0 or less: without end.</summary>
    [Field("pageCount")] public int PageCount { get; set; }

    [Field] private float pageWidth = 100;

    /// <summary>Seconds in which the content about reaches its page.</summary>
    [Field] private float elasticity = 0.1f;

    /// <summary>The part of a page that a quick drag must have covered.</summary>
    [Field] private float threshold = 0.4f;

    /// <summary>Units a second from which a drag is a quick one.</summary>
    [Field] private float velocityThreshold = 30;

    /// <summary>The content's position on the first page.</summary>
    [Field] private float contentOffset;

    /// <summary>A drag that begins further off the axis (degrees) is not for the pages.</summary>
    [Field] private float maxIncludedAngel = 90;

    private bool routeToParent, isHeld, isDrag, isExamined;
    private float velocity, value, target;
    private double movedAt;

    /// <summary>Chosen when the finger last let go.</summary>
    public int Page { get; private set; }

    /// <summary>Where the pages stand: page k is at k times the page's width.</summary>
    public float Value => value;

    public void OnPotentialDrag(PointerEvent pointer)
    {
        isHeld = true;
        velocity = 0;
    }

    public void OnBeginDrag(PointerEvent pointer)
    {
        routeToParent = direction == Direction.Horizontal
            ? Math.Abs(pointer.Delta.X) <= Math.Abs(pointer.Delta.Y)
            : Math.Abs(pointer.Delta.Y) <= Math.Abs(pointer.Delta.X);
        if (routeToParent)
            PointerRouter.Send<IPointerBeginDrag>(Object.Parent, pointer, static (handler, drag) => handler.OnBeginDrag(drag));
        velocity = 0;
        isDrag = true;
        isExamined = false;
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (routeToParent)
            PointerRouter.Send<IPointerDrag>(Object.Parent, pointer, static (handler, drag) => handler.OnDrag(drag));
        if (!isExamined)
        {
            isExamined = true;
            var (along, across) = direction == Direction.Horizontal ? (pointer.Delta.X, pointer.Delta.Y) : (pointer.Delta.Y, pointer.Delta.X);
            var degrees = along == 0 ? 90 : MathF.Atan(Math.Abs(across / along)) * 180 / MathF.PI;
            isDrag &= degrees < maxIncludedAngel;
        }
        if (!isDrag)
            return;
        Follow(pointer);
        Place();
    }

    public void OnEndDrag(PointerEvent pointer)
    {
        if (routeToParent)
            PointerRouter.Send<IPointerEndDrag>(Object.Parent, pointer, static (handler, drag) => handler.OnEndDrag(drag));
        routeToParent = false;
        if (!isDrag)
            return;
        isDrag = false;
        // Letting go is no movement: the last one counts, unless the finger has rested since.
        if (Time.RealNow - movedAt > RestSeconds)
            velocity = 0;
        var page = ChoosePage(value / pageWidth, velocity);
        Page = PageCount > 0 ? Math.Clamp(page, 0, PageCount - 1) : page;
        target = Page * pageWidth;
    }

    protected override void OnLateUpdate()
    {
        // A tap only holds the pages up.
        isHeld &= Input.IsPointerDown;
        if (isDrag || isHeld || value == target)
            return;
        value = Smoothing.Damp(value, target, ref velocity, elasticity, Time.Delta);
        if (Math.Abs(velocity) < 1)
            velocity = 0;
        if (Math.Abs(value - target) <= 0.1f)
            value = target;
        Place();
    }

    internal int ChoosePage(float at, float speed)
    {
        var part = at - MathF.Floor(at);
        if (Math.Abs(speed) <= velocityThreshold)
            return (int)MathF.Round(at, MidpointRounding.ToEven);
        return (int)(speed > 0
            ? part > threshold ? MathF.Ceiling(at) : MathF.Floor(at)
            : 1 - part > threshold ? MathF.Floor(at) : MathF.Ceiling(at));
    }

    private void Follow(PointerEvent pointer)
    {
        var scale = Object.GetInParents<Canvas>()?.Outermost.ScaleFactor ?? 1;
        var step = (direction == Direction.Horizontal ? -pointer.Delta.X : pointer.Delta.Y) / scale;
        value += step;
        velocity = Time.Delta > 0 ? step / Time.Delta : 0;
        movedAt = Time.RealNow;
    }

    private void Place() => Content.Box.AnchoredPosition = direction == Direction.Horizontal
        ? Content.Box.AnchoredPosition with { X = contentOffset - value }
        : Content.Box.AnchoredPosition with { Y = value - contentOffset };
}
