using System.Numerics;

namespace Fablet.Engine;

public enum ScrollMovement
{
    /// <summary>Can be pulled beyond its ends and comes back.</summary>
    Elastic,

    /// <summary>Stops at its ends.</summary>
    Clamped,

    /// <summary>Goes anywhere.</summary>
    Unrestricted,
}

/// <summary>
/// Moves a content larger than itself. A drag across its own direction goes to the scroll view above, if there is one.
/// Usually stands with a <see cref="RectMask"/>.
/// </summary>
public class ScrollView : UIPart, IPointerPotentialDrag, IPointerBeginDrag, IPointerDrag, IPointerEndDrag, IPointerScroll
{
    private const float WheelStep = 160, Fraction = 0.25f, Margin = 40;

    private UIRect? content, viewport;
    private Vector2 dragStart, contentStart, lastPosition, velocity, wheelWay;
    private (Vector2 Position, Vector2 Content, Vector2 View) seen;
    private bool isDragging, isAtRest;
    private SceneObject? handedTo;

    [Field("content")]
    public UIRect? Content
    {
        get => content;
        set
        {
            content = value;
            Stop();
        }
    }

    /// <summary>What the content shows through; the own rectangle unless set.</summary>
    [Field("viewport")]
    public UIRect Viewport
    {
        get => viewport ?? Box;
        set => viewport = value;
    }

    [Field("horizontal")]
    public bool Horizontal { get; set; }

    [Field("vertical")]
    public bool Vertical { get; set; } = true;

    [Field("movement")]
    public ScrollMovement Movement { get; set; }

    /// <summary>Seconds that the way back from beyond the end takes, about.</summary>
    [Field("elasticity")]
    public float Elasticity { get; set; } = 0.1f;

    [Field("inertia")]
    public bool Inertia { get; set; } = true;

    /// <summary>What is left of the speed after a second.</summary>
    [Field("decelerationRate")]
    public float DecelerationRate { get; set; } = 0.135f;

    /// <summary>False: keeps drags across its direction.</summary>
    [Field("handsOver")]
    public bool HandsOver { get; set; } = true;

    /// <summary>Also where there is nothing between the things in it. False: taps there go through.</summary>
    [Field("takesPointer")]
    public bool TakesPointer { get; set; } = true;

    /// <summary>Told whenever the normalised position changes, by whatever.</summary>
    [Field("change")]
    public UIEvent<Vector2> Changed { get; private set; } = new();

    public bool IsDragging => isDragging;

    /// <summary>x 0 left … 1 right, y 0 bottom … 1 top; beyond that while pulled over an end. Content that fits counts as 0 | 1 by its overhang.</summary>
    public Vector2 NormalizedPosition
    {
        get => new(Normalized(0), Normalized(1));
        set
        {
            SetNormalized(0, value.X);
            SetNormalized(1, value.Y);
        }
    }

    public float HorizontalPosition
    {
        get => Normalized(0);
        set => SetNormalized(0, value);
    }

    public float VerticalPosition
    {
        get => Normalized(1);
        set => SetNormalized(1, value);
    }

    public void Stop()
    {
        velocity = wheelWay = Vector2.Zero;
    }

    /// <summary>Moves the content at once, as far as it takes to show this part of it.</summary>
    public virtual void Reveal(UIRect part)
    {
        if (content is null)
            return;
        Stop();
        var (area, view) = (part.AreaIn(Viewport), Viewport.Area);
        var way = Allowed(new Vector2(Way(area.X, area.Right, view.X, view.Right), Way(area.Y, area.Top, view.Y, view.Top)));
        content.AnchoredPosition += way + Overhang(way);

        static float Way(float low, float high, float viewLow, float viewHigh) =>
            low < viewLow + Margin ? viewLow + Margin - low : Math.Min(0, viewHigh - Margin - high);
    }

    public void OnPotentialDrag(PointerEvent pointer)
    {
        Stop();
        if (HandsOver)
            PointerRouter.Send<IPointerPotentialDrag>(Object.Parent, pointer, static (handler, e) => handler.OnPotentialDrag(e));
    }

    public virtual void OnBeginDrag(PointerEvent pointer)
    {
        var way = pointer.Position - pointer.PressPosition;
        var isAcross = MathF.Abs(way.X) > MathF.Abs(way.Y) ? !Horizontal : !Vertical;
        if (HandsOver && isAcross && PointerRouter.FindHandler<IPointerDrag>(Object.Parent) is { } above)
        {
            if (pointer.Dragged == Object)
                pointer.Dragged = above;
            else
                // Somebody below hands the drag on and goes on doing so.
                handedTo = above;
            PointerRouter.Send<IPointerBeginDrag>(above, pointer, static (handler, e) => handler.OnBeginDrag(e));
            return;
        }
        if (content is null)
            return;
        isDragging = true;
        // The way to the threshold is not made up for: the content would jump.
        dragStart = Viewport.FromScreen(pointer.Position);
        contentStart = content.AnchoredPosition;
    }

    public virtual void OnDrag(PointerEvent pointer)
    {
        if (handedTo is not null)
            PointerRouter.Send<IPointerDrag>(handedTo, pointer, static (handler, e) => handler.OnDrag(e));
        if (!isDragging || content is null)
            return;
        var wanted = contentStart + Allowed(Viewport.FromScreen(pointer.Position) - dragStart);
        var back = Overhang(wanted - content.AnchoredPosition);
        wanted += back;
        if (Movement == ScrollMovement.Elastic)
            wanted -= new Vector2(Rubber(back.X, Viewport.Width), Rubber(back.Y, Viewport.Height));
        content.AnchoredPosition = wanted;
    }

    public virtual void OnEndDrag(PointerEvent pointer)
    {
        if (handedTo is not null)
            PointerRouter.Send<IPointerEndDrag>(handedTo, pointer, static (handler, e) => handler.OnEndDrag(e));
        handedTo = null;
        isDragging = isAtRest = false;
    }

    public virtual void OnScroll(PointerEvent pointer)
    {
        var isOver = content is null || (!Vertical && PointerRouter.FindHandler<IPointerScroll>(Object.Parent) is not null);
        if (isOver)
            PointerRouter.Send<IPointerScroll>(Object.Parent, pointer, static (handler, e) => handler.OnScroll(e));
        else
        {
            velocity = Vector2.Zero;
            isAtRest = false;
            var way = Allowed(new Vector2(pointer.Wheel * WheelStep, -pointer.Wheel * WheelStep));
            pointer.IsAtEnd = (way + Overhang(way)).LengthSquared() < 1;
            wheelWay += way;
        }
    }

    internal override bool StopsPointerAt(Vector2 local) => TakesPointer && Box.Area.Contains(local);

    protected internal override void OnDisable()
    {
        isDragging = false;
        Stop();
    }

    protected internal override void OnLateUpdate()
    {
        if (content is null)
            return;
        var seconds = Math.Min(Time.RealDelta, 0.1f);
        if (isDragging)
        {
            if (Inertia && seconds > 0)
                velocity = Vector2.Lerp(velocity, (content.AnchoredPosition - lastPosition) / seconds, Math.Min(1, seconds * 10));
        }
        else if (seconds > 0)
            Glide(seconds);
        lastPosition = content.AnchoredPosition;

        var now = (lastPosition, content.Size, Viewport.Size);
        if (now == seen)
            return;
        seen = now;
        Changed.Invoke(NormalizedPosition);
    }

    private void Glide(float seconds)
    {
        var position = content!.AnchoredPosition;
        if (isAtRest && seen == (position, content.Size, Viewport.Size))
            return;

        if (wheelWay != Vector2.Zero)
        {
            var part = wheelWay * (1 - MathF.Exp(-18 * seconds));
            if (wheelWay.LengthSquared() < 1)
                part = wheelWay;
            wheelWay -= part;
            position += part;
            position += Overhang(position - content.AnchoredPosition);
        }

        var back = Overhang(position - content.AnchoredPosition);
        for (var axis = 0; axis < 2; axis++)
            if (back[axis] != 0 && Movement == ScrollMovement.Elastic)
            {
                var speed = velocity[axis];
                position[axis] = Smoothing.Damp(position[axis], position[axis] + back[axis], ref speed, Elasticity, seconds);
                if (MathF.Abs(back[axis]) < 0.5f && MathF.Abs(speed) < 30)
                    (position[axis], speed) = (position[axis] + Overhang(position - content.AnchoredPosition)[axis], 0);
                velocity[axis] = speed;
            }
            else if (Inertia && velocity[axis] != 0)
            {
                velocity[axis] *= MathF.Pow(DecelerationRate, seconds);
                if (MathF.Abs(velocity[axis]) < 10)
                    velocity[axis] = 0;
                position[axis] += velocity[axis] * seconds;
            }
            else
                velocity[axis] = 0;
        if (Movement == ScrollMovement.Clamped)
        {
            var stop = Overhang(position - content.AnchoredPosition);
            position += stop;
            if (stop != Vector2.Zero)
                velocity = Vector2.Zero;
        }
        content.AnchoredPosition = position;
        isAtRest = velocity == Vector2.Zero && wheelWay == Vector2.Zero && Overhang(Vector2.Zero) == Vector2.Zero;
    }

    private Vector2 Allowed(Vector2 way) => new(Horizontal ? way.X : 0, Vertical ? way.Y : 0);

    /// <summary>The content in the viewport's space, filled up to the viewport's size on the side where it would grow.</summary>
    private Rect ContentArea()
    {
        var area = content!.AreaIn(Viewport);
        var view = Viewport.Area;
        if (area.Width < view.Width)
            area = area with { X = area.X - (view.Width - area.Width) * content.SteadyShare(0), Width = view.Width };
        if (area.Height < view.Height)
            area = area with { Y = area.Y - (view.Height - area.Height) * content.SteadyShare(1), Height = view.Height };
        return area;
    }

    /// <summary>The way back to where no gap shows, if the content moved by this much.</summary>
    private Vector2 Overhang(Vector2 way)
    {
        if (Movement == ScrollMovement.Unrestricted)
            return Vector2.Zero;
        var area = ContentArea();
        var view = Viewport.Area;
        return new Vector2(
            Horizontal ? Gap(area.X + way.X, area.Right + way.X, view.X, view.Right) : 0,
            Vertical ? Gap(area.Y + way.Y, area.Top + way.Y, view.Y, view.Top, topFirst: true) : 0);

        static float Gap(float low, float high, float viewLow, float viewHigh, bool topFirst = false)
        {
            var (atLow, atHigh) = (viewLow - low, viewHigh - high);
            if (topFirst && atHigh > 0.001f)
                return atHigh;
            if (atLow < -0.001f)
                return atLow;
            return atHigh > 0.001f ? atHigh : 0;
        }
    }

    private float Normalized(int axis)
    {
        if (content is null)
            return 0;
        var area = ContentArea();
        var view = Viewport.Area;
        var spare = area.Size[axis] - view.Size[axis];
        var before = view.Min[axis] - area.Min[axis];
        if (spare <= 0.01f)
            return before > 0 ? 1 : 0;
        // Far down a long list fractions of a pixel are lost: its ends are ends all the same.
        return MathF.Abs(before) < Fraction ? 0 : MathF.Abs(before - spare) < Fraction ? 1 : before / spare;
    }

    private void SetNormalized(int axis, float value)
    {
        if (content is null)
            return;
        var area = ContentArea();
        var view = Viewport.Area;
        var spare = area.Size[axis] - view.Size[axis];
        var position = content.AnchoredPosition;
        position[axis] += view.Min[axis] - area.Min[axis] - spare * value;
        velocity[axis] = wheelWay[axis] = 0;
        content.AnchoredPosition = position;
    }

    /// <summary>Pulled over the end it gives less and less.</summary>
    private static float Rubber(float beyond, float length) =>
        length <= 0 ? 0 : (1 - 1 / (MathF.Abs(beyond) * 0.55f / length + 1)) * length * MathF.Sign(beyond);
}
