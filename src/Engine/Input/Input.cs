using System.Numerics;

namespace Fablet.Engine;

/// <summary>
/// The pointer and keys as of this frame. The pointer is the mouse, or the finger that came down first; others don't count for it until all
/// have left. Views get their events from the interface's own routing.
/// </summary>
public static class Input
{
    private static readonly Queue<InputEvent> Waiting = new();
    private static readonly List<InputEvent> Current = [];
    private static readonly HashSet<Key> Pressed = [];

    /// <summary>Those that are down and may do something.</summary>
    private static readonly HashSet<ulong> Fingers = [];

    /// <summary>After so long nobody looks any more.</summary>
    private const double PatienceSeconds = 60;

    private static ulong pointer;
    private static double lastEvent;

    static Input() => GameLoop.OnReset(Reset);

    /// <summary>Each finger presses and drags for itself. Off: while one is down, others do nothing.</summary>
    public static bool IsMultiTouch { get; set; } = true;

    public static Vector2 PointerPosition { get; private set; }

    public static bool IsPointerDown { get; private set; }

    /// <summary>A mouse is always somewhere, a finger only until it is lifted.</summary>
    public static bool HasPointer => pointer == 0 || IsPointerDown;

    public static bool WasPointerPressed { get; private set; }

    public static bool WasPointerReleased { get; private set; }

    /// <summary>The player has done more than move the pointer.</summary>
    public static bool HasActed { get; private set; }

    /// <summary>For a minute there has been no input: what moves for its own sake rests until the next one.</summary>
    public static bool IsIdle => IsIdleIn(0);

    /// <summary>The events that this frame handles, in their order.</summary>
    public static IReadOnlyList<InputEvent> Events => Current;

    public static bool WasPressed(Key key) => Pressed.Contains(key);

    /// <summary>The press came from a key that is held, not from the player's finger.</summary>
    public static bool WasRepeated(Key key) => Current.Exists(input => input.Key == key && input.IsRepeat);

    /// <summary>A widget handled the key: nobody else sees it in this frame.</summary>
    internal static void Use(Key key) => Pressed.Remove(key);

    /// <summary>What the player sees goes on by itself, and is watched without any input.</summary>
    public static void KeepAwake()
    {
        // What was resting asks for its frames only while it is drawn.
        if (IsIdle)
            Redraw.Request();
        lastEvent = Time.RealNow;
    }

    /// <summary>Hosts and tests put events here; they count from the next frame on.</summary>
    public static void Add(InputEvent input) => Waiting.Enqueue(input);

    internal static void BeginFrame()
    {
        Current.Clear();
        Pressed.Clear();
        WasPointerPressed = WasPointerReleased = HasActed = false;
        if (!IsMultiTouch && Fingers.Count > 0)
            foreach (var finger in Fingers.Where(static finger => finger != pointer).ToList())
            {
                Fingers.Remove(finger);
                Current.Add(new InputEvent(InputKind.PointerCancel, Finger: finger));
            }
        if (Waiting.Count > 0)
            KeepAwake();
        while (Waiting.TryDequeue(out var input))
        {
            if (!Counts(input))
                continue;
            Current.Add(input);
            HasActed |= input.Kind != InputKind.PointerMove;
            switch (input.Kind)
            {
                case InputKind.PointerDown when input.Finger == pointer:
                    PointerPosition = input.Position;
                    IsPointerDown = WasPointerPressed = true;
                    TapRhythm.Note(input.Position);
                    break;
                case InputKind.PointerMove when input.Finger == pointer:
                    PointerPosition = input.Position;
                    break;
                case InputKind.PointerUp or InputKind.PointerCancel when input.Finger == pointer:
                    PointerPosition = input.Position;
                    IsPointerDown = false;
                    WasPointerReleased = true;
                    break;
                case InputKind.KeyDown:
                    Pressed.Add(input.Key);
                    TapRhythm.Note(input.Key);
                    break;
            }
        }
    }

    /// <summary>Whether it would be so then. Whoever can only rest at the end of a pass asks before it begins another one.</summary>
    internal static bool IsIdleIn(double seconds) => Time.RealNow + Math.Min(seconds, PatienceSeconds / 2) - lastEvent >= PatienceSeconds;

    private static bool Counts(in InputEvent input)
    {
        switch (input.Kind)
        {
            case InputKind.PointerDown when Fingers.Count > 0 && !IsMultiTouch && !Fingers.Contains(input.Finger):
                return false;
            case InputKind.PointerDown:
                if (Fingers.Count == 0)
                    pointer = input.Finger;
                Fingers.Add(input.Finger);
                return true;
            case InputKind.PointerMove when input.Finger == 0 && Fingers.Count == 0:
                // A mouse moves also while nothing is pressed.
                pointer = 0;
                return true;
            case InputKind.PointerMove:
                return Fingers.Contains(input.Finger);
            case InputKind.PointerUp or InputKind.PointerCancel:
                return Fingers.Remove(input.Finger);
            default:
                return true;
        }
    }

    private static void Reset()
    {
        Waiting.Clear();
        Fingers.Clear();
        BeginFrame();
        (IsPointerDown, IsMultiTouch, pointer) = (false, true, 0);
        lastEvent = 0;
    }
}
