namespace Fablet.Engine;

/// <summary>Runs the hooks of components in their order: activation, deactivation and the two halves of destruction.</summary>
internal static class Lifecycle
{
    private static readonly List<Component> Starting = [];
    private static readonly List<EngineObject> Doomed = [];
    private static readonly Stack<List<Component>> Spare = new();

    static Lifecycle() => GameLoop.OnReset(Reset);

    /// <summary>Brings the subtree's active flags in line with its switches and runs the hooks of what changed, parents first.</summary>
    public static void Refresh(SceneObject root)
    {
        var shouldBeActive = root.ActiveSelf && !root.IsDormant && !root.IsDestroyed && (root.Parent?.ActiveInHierarchy ?? true);
        if (root.ActiveInHierarchy == shouldBeActive)
            return;

        var changed = Borrow();
        Flag(root, shouldBeActive, changed);
        if (shouldBeActive)
        {
            // All are created before the first is enabled, so that a view can use its parts when it is enabled.
            foreach (var component in changed)
                if (component.Object.ActiveInHierarchy)
                    Create(component);
            foreach (var component in changed)
                if (component.ActiveAndEnabled)
                    Enable(component);
        }
        else
            foreach (var component in changed)
            {
                // The hook of another component may have switched the object on again.
                if (component.Object.ActiveInHierarchy)
                    continue;
                Disable(component);
                component.StopAllRoutines();
            }
        Return(changed);
    }

    private static void Flag(SceneObject at, bool active, List<Component> changed)
    {
        at.ActiveInHierarchy = active;
        changed.AddRange(at.ComponentList);
        foreach (var child in at.ChildList)
            if (child.ActiveSelf && child.ActiveInHierarchy != active)
                Flag(child, active, changed);
    }

    public static void Activate(Component component)
    {
        Create(component);
        if (component.ActiveAndEnabled)
            Enable(component);
    }

    private static void Create(Component component)
    {
        if (component.IsCreated || component.IsDestroyed)
            return;
        component.IsCreated = true;
        try { component.OnCreate(); }
        catch (Exception exception) { Log.Exception(exception, component); }
    }

    public static void Enable(Component component)
    {
        if (component.IsRunning || component.IsDestroyed)
            return;
        Create(component);
        component.IsRunning = true;
        if (component.IsStarted)
            UpdateLists.Add(component);
        else
            Starting.Add(component);
        try { component.OnEnable(); }
        catch (Exception exception) { Log.Exception(exception, component); }
    }

    public static void Disable(Component component)
    {
        if (!component.IsRunning)
            return;
        component.IsRunning = false;
        UpdateLists.Remove(component);
        component.Undo();
        try { component.OnDisable(); }
        catch (Exception exception) { Log.Exception(exception, component); }
    }

    /// <summary>The frame's start phase: those enabled since the last one, and those that they make active in turn.</summary>
    public static void RunStarts()
    {
        if (Starting.Count == 0)
            return;
        for (var i = 0; i < Starting.Count; i++)
        {
            var component = Starting[i];
            if (component.IsStarted || !component.IsRunning || component.IsDestroyed)
                continue;
            component.IsStarted = true;
            try { component.OnStart(); }
            catch (Exception exception) { Log.Exception(exception, component); }
            if (component.IsRunning && !component.IsDestroyed)
                UpdateLists.Add(component);
        }
        Starting.Clear();
    }

    /// <summary>First half: gone for everybody else at once.</summary>
    public static void Doom(SceneObject root)
    {
        if (root.IsDestroyed)
            return;
        root.LeaveParentsList();
        Mark(root);
        Doomed.Add(root);
        Redraw.Request();

        static void Mark(SceneObject at)
        {
            at.IsDestroyed = true;
            foreach (var component in at.ComponentList)
            {
                component.IsDestroyed = true;
                UpdateLists.Remove(component);
            }
            foreach (var child in at.ChildList)
                Mark(child);
        }
    }

    public static void Doom(Component component)
    {
        if (component.IsDestroyed)
            return;
        component.IsDestroyed = true;
        UpdateLists.Remove(component);
        component.Object.Remove(component);
        Doomed.Add(component);
        Redraw.Request();
    }

    /// <summary>Second half, at the end of the frame. What these hooks destroy goes in the same phase.</summary>
    public static void Bury()
    {
        if (Doomed.Count == 0)
            return;
        for (var i = 0; i < Doomed.Count; i++)
            Bury(Doomed[i]);
        Doomed.Clear();
    }

    public static void BuryNow(EngineObject target)
    {
        if (Doomed.Remove(target))
            Bury(target);
    }

    private static void Bury(EngineObject target)
    {
        var components = Borrow();
        if (target is SceneObject root)
            Collect(root, components);
        else if (target is Component single)
            components.Add(single);

        foreach (var component in components)
        {
            Disable(component);
            component.StopAllRoutines();
        }
        foreach (var component in components)
            if (component.IsCreated)
                try { component.OnDestroy(); }
                catch (Exception exception) { Log.Exception(exception, component); }
        Return(components);
        // Whoever still holds one of the destroyed objects by mistake doesn't hold the others with all their pictures.
        if (target is SceneObject gone)
            Part(gone);

        static void Part(SceneObject at)
        {
            at.ChildList.ForEach(Part);
            at.ChildList.Clear();
        }

        static void Collect(SceneObject at, List<Component> into)
        {
            at.ActiveInHierarchy = false;
            // Objects may have come below this one since it was destroyed.
            at.IsDestroyed = at.IsBuried = true;
            foreach (var component in at.ComponentList)
            {
                component.IsDestroyed = true;
                into.Add(component);
            }
            foreach (var child in at.ChildList)
                Collect(child, into);
        }
    }

    public static void TellParentChanged(SceneObject at)
    {
        foreach (var component in at.ComponentList)
            if ((component.Hooks & HookFlags.ParentChanged) != 0)
                try { component.OnParentChanged(); }
                catch (Exception exception) { Log.Exception(exception, component); }
        foreach (var child in at.ChildList)
            TellParentChanged(child);
    }

    /// <summary>Pause, focus and quit reach every component that has been created and whose object is active.</summary>
    public static void Broadcast(Action<Component> hook)
    {
        var components = Borrow();
        foreach (var root in Scenes.AllRoots())
            components.AddRange(root.GetAllInChildren<Component>());
        foreach (var component in components)
            if (component.IsCreated && !component.IsDestroyed)
                try { hook(component); }
                catch (Exception exception) { Log.Exception(exception, component); }
        Return(components);
    }

    private static void Reset()
    {
        Starting.Clear();
        Doomed.Clear();
    }

    // Hooks make and destroy objects in turn, so one shared list would not do.
    private static List<Component> Borrow() => Spare.TryPop(out var list) ? list : new List<Component>(64);

    private static void Return(List<Component> list)
    {
        list.Clear();
        Spare.Push(list);
    }
}

public static class Destruction
{
    /// <summary>
    /// Gone for everybody else at once; the hooks for disabling and destruction run at the end of the frame. A destroyed asset is only marked.
    /// Nothing happens for null or for what is gone already.
    /// </summary>
    public static void Destroy(this EngineObject? target)
    {
        switch (target)
        {
            case SceneObject sceneObject: Lifecycle.Doom(sceneObject); break;
            case Component component: Lifecycle.Doom(component); break;
            case not null: target.IsDestroyed = true; break;
        }
    }

    /// <summary>Runs the hooks inside the call, for the few places that can't wait for the frame to end.</summary>
    public static void DestroyNow(this EngineObject? target)
    {
        if (!target.Alive())
            return;
        target.Destroy();
        Lifecycle.BuryNow(target);
    }
}
