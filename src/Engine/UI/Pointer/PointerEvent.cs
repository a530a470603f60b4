using System.Numerics;

namespace Fablet.Engine;

/// <summary>
/// One press from down to up, or the wheel. The same object goes to all handlers of a press, so that a handler can pass a drag on
/// by calling another one with it. Positions are screen pixels, origin bottom left.
/// </summary>
public sealed class PointerEvent
{
    public Vector2 Position { get; internal set; }

    public Vector2 PressPosition { get; internal set; }

    /// <summary>Of real time.</summary>
    internal double PressedAt { get; init; }

    /// <summary>Since the last event.</summary>
    public Vector2 Delta { get; internal set; }

    /// <summary>Notches of the wheel, up is positive.</summary>
    public float Wheel { get; internal set; }

    /// <summary>Set by a handler of the wheel that can't go further that way.</summary>
    public bool IsAtEnd { get; set; }

    /// <summary>What lies topmost under the pointer; it need not handle anything itself.</summary>
    public SceneObject? Hit { get; internal set; }

    /// <summary>The object that got the press.</summary>
    public SceneObject? Pressed { get; internal set; }

    /// <summary>The object that gets the tap, if the pointer is still over it at the end.</summary>
    internal SceneObject? ClickTarget { get; set; }

    /// <summary>The object that gets the drag. A handler may put another one here when the drag begins: the rest goes there.</summary>
    public SceneObject? Dragged { get; set; }

    public bool IsDragging { get; internal set; }

    /// <summary>False once the press has become a drag. A handler may clear it to swallow the tap.</summary>
    public bool CanClick { get; set; }

    /// <summary>Set by a handler of the press that must not wait for the threshold, such as a slider's.</summary>
    public bool DragsAtOnce { get; set; }
}
