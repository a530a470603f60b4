using System.Numerics;

namespace Fablet.Engine;

/// <summary>
/// Base of widgets that the player works with. Three switches are apart: a widget that is not interactable does nothing and still stops
/// taps; one whose component is disabled hands them on to what it stands in; an inactive object isn't there.
/// </summary>
public abstract class Selectable : UIPart, IPointerDown, IPointerUp
{
    private const float DisabledAlpha = 0.45f;
    internal const float PressDepth = 4;
    private const float PressSeconds = 0.09f;

    /// <summary>Of those that ask for second halves, the one that was tapped last, and when, in real time.</summary>
    private static (Selectable Widget, double Moment)? latestTap;

    private bool interactable = true;
    private float pressedFrom;
    private double pressChangedAt = double.NegativeInfinity;

    static Selectable() => GameLoop.OnReset(static () => latestTap = null);

    [Field("interactable")]
    public bool Interactable
    {
        get => interactable;
        set
        {
            if (interactable == value)
                return;
            interactable = value;
            SetPressed(IsPressed && value);
            if (Dims)
                Redraw.Request(Object);
        }
    }

    /// <summary>Shows at 45 % while not interactable. Off by default: most widgets are only closed for the moment of a movement.</summary>
    [Field("dims")]
    public bool Dims { get; set; }

    /// <summary>Enter and Space work on it as long as Tab has chosen nothing.</summary>
    [Field("isDefault")]
    public bool IsDefault { get; set; }

    /// <summary>The key that leads back works on it, where no popup is open.</summary>
    [Field("isWayBack")]
    public bool IsWayBack { get; set; }

    /// <summary>Arrow keys lead to it, and from it to its neighbours.</summary>
    [Field("isAnswer")]
    public bool IsAnswer { get; set; }

    public bool IsPressed { get; private set; }

    /// <summary>Neither the widget itself nor a group above is switched off.</summary>
    public bool CanInteract
    {
        get
        {
            if (!interactable || !ActiveAndEnabled)
                return false;
            for (var at = Object; at is not null; at = at.Parent)
                if (at.Get<CanvasGroup>() is { Enabled: true } group)
                {
                    if (!group.Interactable)
                        return false;
                    if (group.IgnoreParentGroups)
                        return true;
                }
            return true;
        }
    }

    /// <summary>Whether the whole widget moves down under the finger.</summary>
    protected virtual bool SinksWhenPressed => false;

    /// <summary>How far down the press has moved it.</summary>
    internal float Sunk => SinksWhenPressed ? PressDepth * PressShare : 0;

    private float PressShare => float.Lerp(pressedFrom, IsPressed ? 1 : 0, (float)Math.Min(1, (Time.RealNow - pressChangedAt) / PressSeconds));

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!CanInteract)
            return;
        SetPressed(true);
        Focus.Set(this);
    }

    public virtual void OnPointerUp(PointerEvent pointer) => SetPressed(false);

    /// <summary>For widgets where the second tap would spoil the first: who taps everything twice means one tap. Ask once for each tap.</summary>
    protected bool IsSecondHalf()
    {
        // Nothing has happened yet.
        if (!CanInteract)
            return false;
        if (latestTap is { } tap && tap.Widget == this && TapRhythm.IsDouble(tap.Moment, Time.RealNow))
            return true;
        latestTap = (this, Time.RealNow);
        return false;
    }

    protected internal override void OnDisable() => SetPressed(false);

    /// <summary>What a tap does, by key.</summary>
    internal virtual void Submit() { }

    /// <summary>What Tab goes through before it leaves the widget.</summary>
    internal virtual int PlaceCount => 1;

    /// <summary>What shows one of these places, in the widget's space.</summary>
    internal virtual IEnumerable<Rect> AreasOf(int place) => [Box.Area];

    /// <summary>The keyboard now works on this widget, or no longer.</summary>
    internal virtual void OnChosen(bool isChosen) { }

    internal virtual bool TakesKey(in InputEvent input) => false;

    internal virtual void TakesText(in InputEvent input) { }

    internal virtual Rect? TextPlace => null;

    internal override bool LeavesWhole => false;

    internal override int Enter(Painter painter)
    {
        var pushes = 0;
        if (Dims && !interactable)
        {
            CanvasPainter.PushFade(Object, painter, DisabledAlpha);
            pushes++;
        }
        if (Time.RealNow - pressChangedAt < PressSeconds)
            Redraw.Request(Object);
        if (Sunk > 0)
        {
            painter.Push(Matrix3x2.CreateTranslation(0, -Sunk));
            pushes++;
        }
        return pushes;
    }

    private void SetPressed(bool isPressed)
    {
        if (IsPressed == isPressed)
            return;
        pressedFrom = PressShare;
        pressChangedAt = Time.RealNow;
        IsPressed = isPressed;
        Redraw.Request(Object);
    }
}
