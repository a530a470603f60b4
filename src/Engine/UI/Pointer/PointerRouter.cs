using System.Numerics;

namespace Fablet.Engine;

/// <summary>Turns what the mouse and each finger do into events of the objects that they meet.</summary>
public static class PointerRouter
{
    private static readonly List<Component> Handlers = [];
    private static readonly Dictionary<ulong, PointerEvent> Presses = [];

    /// <summary>Reference pixels between the two halves of a double tap.</summary>
    private const float DoubleTapWidth = 40;

    /// <summary>The latest press that was a tap and did something.</summary>
    private static PointerEvent? latestTap;

    static PointerRouter() => GameLoop.OnReset(Reset);

    /// <summary>Reference pixels that the pointer moves before a press becomes a drag and no longer taps.</summary>
    public static float DragThreshold { get; set; } = 16;

    /// <summary>What taps meet where no canvas takes them, such as figures of the scene. Asked with screen pixels.</summary>
    public static Func<Vector2, SceneObject?>? WorldHitTest { get; set; }

    /// <summary>The topmost object that would get a tap here.</summary>
    public static SceneObject? HitTest(Vector2 screen) => CanvasPainter.HitTest(screen) ?? WorldHitTest?.Invoke(screen);

    /// <summary>
    /// Calls all handlers of that kind on the object or, if it has none, on the nearest one above. Answers the object that had some.
    /// </summary>
    public static SceneObject? Send<T>(SceneObject? from, PointerEvent pointer, Action<T, PointerEvent> call) where T : class
    {
        var target = FindHandler<T>(from);
        if (target is not null)
            SendTo(target, pointer, call);
        return target;
    }

    /// <summary>The object itself or the nearest one above with an enabled handler of that kind.</summary>
    public static SceneObject? FindHandler<T>(SceneObject? from) where T : class
    {
        for (var at = from; at is not null; at = at.Parent)
            foreach (var component in at.ComponentList)
                if (component is T && component.ActiveAndEnabled)
                    return at;
        return null;
    }

    internal static void Run()
    {
        foreach (var input in Input.Events)
            switch (input.Kind)
            {
                case InputKind.PointerDown:
                    Release(input, isCancelled: true);
                    Press(input);
                    break;
                case InputKind.PointerMove:
                    Move(input);
                    break;
                case InputKind.PointerUp:
                    Move(input);
                    Release(input, isCancelled: false);
                    break;
                case InputKind.PointerCancel:
                    Release(input, isCancelled: true);
                    break;
                case InputKind.Wheel:
                    Scroll(input.Position, input.Wheel);
                    break;
            }
    }

    /// <param name="notches">Of a wheel, up is positive.</param>
    /// <returns>False where nothing scrolls, or no further.</returns>
    internal static bool Scroll(Vector2 position, float notches)
    {
        var wheel = new PointerEvent { Position = position, Wheel = notches, Hit = HitTest(position) };
        return Send<IPointerScroll>(wheel.Hit, wheel, static (handler, pointer) => handler.OnScroll(pointer)) is not null && !wheel.IsAtEnd;
    }

    private static void Reset()
    {
        Presses.Clear();
        latestTap = null;
        WorldHitTest = null;
        DragThreshold = 16;
    }

    private static void Press(in InputEvent input)
    {
        var hit = HitTest(input.Position);
        var press = Presses[input.Finger] = new PointerEvent { Position = input.Position, PressPosition = input.Position, PressedAt = Time.RealNow, Hit = hit };
        press.Dragged = FindHandler<IPointerDrag>(hit);
        press.ClickTarget = FindHandler<IPointerClick>(hit);
        press.CanClick = !IsMeantForWhatWasThere(press);
        latestTap = null;
        if (press.CanClick)
        {
            // Another widget that is meant takes the focus below.
            if (FindHandler<Selectable>(hit) != Focus.Current?.Object)
                Focus.Set(null);
            press.Pressed = Send<IPointerDown>(hit, press, static (handler, pointer) => handler.OnPointerDown(pointer)) ?? press.ClickTarget;
        }
        if (press.Dragged is not null)
            SendTo<IPointerPotentialDrag>(press.Dragged, press, static (handler, pointer) => handler.OnPotentialDrag(pointer));
    }

    /// <summary>
    /// Many people tap twice on everything. If the first half brought something else to that place, the second isn't meant for it. Where the first
    /// one's target still lies, the player goes on to what is beside it.
    /// </summary>
    private static bool IsMeantForWhatWasThere(PointerEvent press) =>
        latestTap is { } tap && press.ClickTarget is { } target && target != tap.ClickTarget
        && TapRhythm.IsDouble(tap.PressedAt, press.PressedAt)
        && Vector2.Distance(press.Position, tap.PressPosition) <= DoubleTapWidth * Screen.Width / 1080
        && FindHandler<IPointerClick>(HitTest(tap.PressPosition)) != tap.ClickTarget
        && !(OnlyGoesOn(target) && OnlyGoesOn(tap.ClickTarget));

    /// <summary>Who turns pages quickly turns the next one, too, when that is a message or a letter.</summary>
    internal static bool OnlyGoesOn(SceneObject? target) => target?.Get<Button>() is { IsQuiet: true };

    /// <summary>Not where only a cover takes the tap, or what can't be used: there the player taps again.</summary>
    private static bool DoesSomething(SceneObject target) => target.ComponentList.Any(static component => component.ActiveAndEnabled && component switch
    {
        Button button => button.CanInteract && button.Clicked.IsHeard,
        Selectable widget => widget.CanInteract,
        TapArea area => area.Clicked.IsHeard,
        _ => component is IPointerClick,
    });

    private static void Move(in InputEvent input)
    {
        if (!Presses.TryGetValue(input.Finger, out var press) || press.Position == input.Position)
            return;
        press.Delta = input.Position - press.Position;
        press.Position = input.Position;
        if (!press.IsDragging && !BeginDrag(press))
            return;
        if (press.Dragged.Alive())
            SendTo<IPointerDrag>(press.Dragged, press, static (handler, pointer) => handler.OnDrag(pointer));
    }

    private static bool BeginDrag(PointerEvent pointer)
    {
        if (!pointer.Dragged.Alive())
            return false;
        var way = Vector2.Distance(pointer.Position, pointer.PressPosition);
        if (!pointer.DragsAtOnce && way < DragThreshold * Screen.Width / 1080)
            return false;
        pointer.CanClick = false;
        // The object can't follow two fingers.
        if (Presses.Values.Any(other => other.IsDragging && other.Dragged == pointer.Dragged))
            return false;
        pointer.IsDragging = true;
        if (pointer.Pressed.Alive() && pointer.Pressed != pointer.Dragged)
        {
            SendTo<IPointerUp>(pointer.Pressed, pointer, static (handler, e) => handler.OnPointerUp(e));
            pointer.Pressed = null;
        }
        SendTo<IPointerBeginDrag>(pointer.Dragged, pointer, static (handler, e) => handler.OnBeginDrag(e));
        return true;
    }

    private static void Release(in InputEvent input, bool isCancelled)
    {
        if (!Presses.Remove(input.Finger, out var pointer))
            return;
        pointer.Delta = default;
        pointer.Hit = isCancelled ? null : HitTest(input.Position);
        if (pointer.Pressed.Alive())
            SendTo<IPointerUp>(pointer.Pressed, pointer, static (handler, e) => handler.OnPointerUp(e));
        if (pointer.CanClick && pointer.ClickTarget.Alive() && pointer.ClickTarget == FindHandler<IPointerClick>(pointer.Hit))
        {
            if (DoesSomething(pointer.ClickTarget))
                latestTap = pointer;
            SendTo<IPointerClick>(pointer.ClickTarget, pointer, static (handler, e) => handler.OnPointerClick(e));
        }
        if (pointer.IsDragging && pointer.Dragged.Alive())
            SendTo<IPointerEndDrag>(pointer.Dragged, pointer, static (handler, e) => handler.OnEndDrag(e));
        pointer.IsDragging = false;
    }

    private static void SendTo<T>(SceneObject target, PointerEvent pointer, Action<T, PointerEvent> call) where T : class
    {
        // Handlers may change the object's components, and send events in turn.
        var first = Handlers.Count;
        foreach (var component in target.ComponentList)
            if (component is T && component.ActiveAndEnabled)
                Handlers.Add(component);
        var end = Handlers.Count;
        for (var i = first; i < end; i++)
            try { call((T)(object)Handlers[i], pointer); }
            catch (Exception exception) { Log.Exception(exception, Handlers[i]); }
        Handlers.RemoveRange(first, end - first);
    }
}
