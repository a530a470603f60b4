using System.Numerics;

namespace Fablet.Engine;

/// <summary>The pointer and keys as of this frame. Views get their events from the interface's own routing.</summary>
public static class Input
{
    private static readonly Queue<InputEvent> Waiting = new();
    private static readonly List<InputEvent> Current = [];
    private static readonly HashSet<Key> Pressed = [];

    static Input() => GameLoop.OnReset(Reset);

    public static Vector2 PointerPosition { get; private set; }

    public static bool IsPointerDown { get; private set; }

    public static bool WasPointerPressed { get; private set; }

    public static bool WasPointerReleased { get; private set; }

    /// <summary>The player has done more than move the pointer.</summary>
    public static bool HasActed { get; private set; }

    /// <summary>The events that this frame handles, in their order.</summary>
    public static IReadOnlyList<InputEvent> Events => Current;

    public static bool WasPressed(Key key) => Pressed.Contains(key);

    /// <summary>A widget handled the key: nobody else sees it in this frame.</summary>
    internal static void Use(Key key) => Pressed.Remove(key);

    /// <summary>Hosts and tests put events here; they count from the next frame on.</summary>
    public static void Add(InputEvent input) => Waiting.Enqueue(input);

    internal static void BeginFrame()
    {
        Current.Clear();
        Pressed.Clear();
        WasPointerPressed = WasPointerReleased = HasActed = false;
        while (Waiting.TryDequeue(out var input))
        {
            Current.Add(input);
            HasActed |= input.Kind != InputKind.PointerMove;
            switch (input.Kind)
            {
                case InputKind.PointerDown:
                    PointerPosition = input.Position;
                    IsPointerDown = WasPointerPressed = true;
                    break;
                case InputKind.PointerMove:
                    PointerPosition = input.Position;
                    break;
                case InputKind.PointerUp:
                    PointerPosition = input.Position;
                    IsPointerDown = false;
                    WasPointerReleased = true;
                    break;
                case InputKind.KeyDown:
                    Pressed.Add(input.Key);
                    break;
            }
        }
    }

    private static void Reset()
    {
        Waiting.Clear();
        BeginFrame();
        IsPointerDown = false;
    }
}
