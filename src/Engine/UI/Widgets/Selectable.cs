using System.Numerics;

namespace Fablet.Engine;

/// <summary>
/// Base of widgets that the player works with. Three switches are apart: a widget that is not interactable is dimmed, does nothing and
/// still stops taps; one whose component is disabled looks as ever and hands taps on to what is above it; an inactive object isn't there.
/// </summary>
public abstract class Selectable : UIPart, IPointerDown, IPointerUp
{
    private const float DisabledAlpha = 0.45f;
    private const float PressDepth = 4;
    private bool interactable = true;

    [Field("interactable")]
    public bool Interactable
    {
        get => interactable;
        set
        {
            if (interactable == value)
                return;
            interactable = value;
            IsPressed &= value;
            Redraw.Request();
        }
    }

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
    internal float Sunk => IsPressed && SinksWhenPressed ? PressDepth : 0;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!CanInteract)
            return;
        IsPressed = true;
        Focus.Set(this);
    }

    public virtual void OnPointerUp(PointerEvent pointer)
    {
        IsPressed = false;
        Redraw.Request();
    }

    protected internal override void OnDisable() => IsPressed = false;

    /// <summary>What a tap does, by key.</summary>
    internal virtual void Submit() { }

    /// <summary>The keyboard now works on this widget, or no longer.</summary>
    internal virtual void OnChosen(bool isChosen) { }

    internal virtual bool TakesKey(in InputEvent input) => false;

    internal virtual void TakesText(in InputEvent input) { }

    internal override int Enter(Painter painter)
    {
        var pushes = 0;
        if (!interactable)
        {
            painter.PushAlpha(DisabledAlpha);
            pushes++;
        }
        if (Sunk > 0)
        {
            painter.Push(Matrix3x2.CreateTranslation(0, -Sunk));
            pushes++;
        }
        return pushes;
    }
}
