using System.Numerics;

namespace Fablet.Engine;

public enum InputKind
{
    PointerDown,
    PointerMove,
    PointerUp,

    /// <summary>The system has taken the finger away: its press ends without a tap.</summary>
    PointerCancel,
    Wheel,
    KeyDown,
    KeyUp,
    Text,
    Composition,
}

/// <summary>The keys that the game and its text fields know.</summary>
public enum Key
{
    None,
    Escape,
    Enter,
    Tab,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    Space,
    A,
    C,
    V,
    X,
}

/// <summary>What a host reports and a test injects.</summary>
/// <param name="Position">Screen pixels, origin bottom left.</param>
/// <param name="Wheel">Notches, up is positive.</param>
/// <param name="Text">Typed text, or the composition in progress.</param>
/// <param name="Finger">Keeps its number from down to up. 0 is the mouse.</param>
public readonly record struct InputEvent(InputKind Kind, Vector2 Position = default, float Wheel = 0, Key Key = Key.None,
    bool Shift = false, bool Control = false, string Text = "", ulong Finger = 0, bool IsRepeat = false);
