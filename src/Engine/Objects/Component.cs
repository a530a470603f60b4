using System.Collections;

namespace Fablet.Engine;

/// <summary>
/// Behaviour of a scene object. Made by <see cref="SceneObject.Add{T}"/> or from a template, never by the caller's <c>new</c>.
/// Hooks run on the main thread; an exception in one is logged and the frame goes on.
/// </summary>
public abstract class Component : EngineObject
{
    internal readonly HookFlags Hooks;
    internal int UpdateSlot = -1, LateUpdateSlot = -1;
    internal bool IsCreated, IsStarted, IsRunning;
    internal List<Routine>? Routines;
    private List<Action>? undoings;
    private bool enabled = true;

    protected Component() => Hooks = HookTable.Of(GetType());

    /// <summary>The object that this component belongs to.</summary>
    public SceneObject Object { get; internal set; } = null!;

    public override string Name
    {
        get => Object?.Name ?? "";
        set => Object.Name = value;
    }

    /// <summary>The component's own switch; the object's is another.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value)
                return;
            enabled = value;
            Redraw.Request();
            if (!Object.ActiveInHierarchy || IsDestroyed)
                return;
            if (value)
                Lifecycle.Enable(this);
            else
                Lifecycle.Disable(this);
        }
    }

    public bool ActiveAndEnabled => enabled && !IsDestroyed && Object.ActiveInHierarchy;

    /// <summary>Once, inside the call that makes the object active for the first time: children are there, the caller's set-up is not yet.</summary>
    protected internal virtual void OnCreate() { }

    /// <summary>Each time component and object become active, inside the call that does it.</summary>
    protected internal virtual void OnEnable() { }

    /// <summary>Once, in a later phase than the call that made the object: the caller has set it up by now.</summary>
    protected internal virtual void OnStart() { }

    protected internal virtual void OnUpdate() { }

    /// <summary>After updates, routines, tweens and animators of the frame.</summary>
    protected internal virtual void OnLateUpdate() { }

    protected internal virtual void OnDisable() { }

    /// <summary>At the end of the frame in which the object or component was destroyed, after <see cref="OnDisable"/>.</summary>
    protected internal virtual void OnDestroy() { }

    /// <summary>The program was minimised (true) or came back.</summary>
    protected internal virtual void OnPause(bool paused) { }

    protected internal virtual void OnFocus(bool focused) { }

    protected internal virtual void OnQuit() { }

    /// <summary>The object or one of its ancestors got another parent.</summary>
    protected internal virtual void OnParentChanged() { }

    /// <summary>What the component does depends on its object's own layer, whatever tree the object stands in.</summary>
    protected internal virtual bool KeepsLayer => false;

    /// <summary>Calls the action once, right before the next <see cref="OnDisable"/>: it takes back what <see cref="OnEnable"/> has begun.</summary>
    public void UntilDisabled(Action undo) => (undoings ??= []).Add(undo);

    internal void Undo()
    {
        var begun = undoings;
        undoings = null;
        foreach (var undo in begun ?? [])
            try { undo(); }
            catch (Exception exception) { Log.Exception(exception, this); }
    }

    public T? Get<T>() where T : class => Object.Get<T>();

    public T? GetInChildren<T>(bool includeInactive = false) where T : class => Object.GetInChildren<T>(includeInactive);

    public T? GetInParents<T>() where T : class => Object.GetInParents<T>();

    /// <summary>
    /// Runs the routine at once up to its first wait. It ends with this component's object, also when that is deactivated;
    /// on an inactive object it does not start and null is answered.
    /// </summary>
    public Routine? StartRoutine(IEnumerator steps) => RoutineScheduler.Start(this, steps);

    /// <summary>Disposes the routine and all nested in it, innermost first. One that stops itself still finishes its running step.</summary>
    public void StopRoutine(Routine? routine) => routine?.Stop();

    public void StopAllRoutines()
    {
        if (Routines is null)
            return;
        foreach (var routine in Routines.ToArray())
            routine.Stop();
    }

    /// <summary>Calls the action on the main thread after so many seconds of game time, unless the object is gone or inactive by then.</summary>
    public Routine? CallLater(float seconds, Action action, float repeatEvery = 0)
    {
        return StartRoutine(Steps());

        IEnumerator Steps()
        {
            yield return Wait.Seconds(seconds);
            action();
            while (repeatEvery > 0)
            {
                yield return Wait.Seconds(repeatEvery);
                action();
            }
        }
    }
}
