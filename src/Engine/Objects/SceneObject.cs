namespace Fablet.Engine;

/// <summary>
/// A named node of the scene with a place, ordered children and components. The last child draws on top.
/// A new object without a parent stands in the current scene and is active at once.
/// </summary>
public sealed partial class SceneObject : EngineObject
{
    private readonly List<SceneObject> children = [];
    private readonly List<Component> components = [];
    private int layer;
    private bool isDormantRoot;

    public SceneObject(string name, SceneObject? parent = null) : this(name, parent, active: true) { }

    public SceneObject(string name, SceneObject? parent, bool active)
    {
        Name = name;
        ActiveSelf = active;
        if (parent is not null)
            Attach(parent);
        else
            Scenes.AddRoot(this);
        ActiveInHierarchy = active && (parent?.ActiveInHierarchy ?? true);
    }

    /// <summary>A dormant object: outside every scene, no hook runs on it or below it. Templates and copies in the making are such.</summary>
    private SceneObject(string name)
    {
        Name = name;
        ActiveSelf = true;
        isDormantRoot = true;
    }

    public SceneObject? Parent { get; private set; }

    /// <summary>The live list: take a copy (<c>ToArray</c>) to walk it while objects come and go.</summary>
    public IReadOnlyList<SceneObject> Children => children;

    public IReadOnlyList<Component> Components => components;

    /// <summary>The same lists for the engine's own walks: going through an interface costs memory each time.</summary>
    internal List<SceneObject> ChildList => children;

    internal List<Component> ComponentList => components;

    /// <summary>The object's own switch; it may still be inactive through an ancestor.</summary>
    public bool ActiveSelf { get; private set; }

    public bool ActiveInHierarchy { get; internal set; }

    /// <summary>The destruction hooks have run: what comes below it now is gone as well.</summary>
    internal bool IsBuried { get; set; }

    /// <summary>Part of a template, or of a copy that is still being put together.</summary>
    public bool IsDormant => Root.isDormantRoot;

    /// <summary>Survives scene loads. Only roots carry the mark.</summary>
    public bool IsPersistent { get; private set; }

    public SceneObject Root
    {
        get
        {
            var root = this;
            while (root.Parent is not null)
                root = root.Parent;
            return root;
        }
    }

    /// <summary>Index into <see cref="Layers"/>: cameras choose by it what they draw.</summary>
    public int Layer
    {
        get => layer;
        set
        {
            layer = value;
            Redraw.Request();
        }
    }

    public int SiblingIndex
    {
        get => Parent?.children.IndexOf(this) ?? 0;
        set
        {
            if (Parent is null || !Parent.children.Remove(this))
                return;
            Parent.children.Insert(Math.Clamp(value, 0, Parent.children.Count), this);
            Parent.MarkChanged();
        }
    }

    public static SceneObject NewTemplate(string name) => new(name);

    public void SetActive(bool active)
    {
        if (ActiveSelf == active)
            return;
        ActiveSelf = active;
        if (!IsDestroyed)
            Lifecycle.Refresh(this);
        Parent?.MarkForLayout();
        Redraw.Request(this);
    }

    /// <summary>Objects whose component <see cref="Component.KeepsLayer"/> stay where their template put them.</summary>
    public void SetLayerRecursively(int value)
    {
        if (!components.Exists(static component => component.KeepsLayer))
            Layer = value;
        foreach (var child in children)
            child.SetLayerRecursively(value);
    }

    public void SetParent(SceneObject? parent, bool keepWorldPlace = true)
    {
        // A destroyed object would come back into the scene; a persistent one would lose its mark for nothing.
        if (IsDestroyed || (parent == Parent && !isDormantRoot))
            return;
        for (var ancestor = parent; ancestor is not null; ancestor = ancestor.Parent)
            if (ancestor == this)
                throw new InvalidOperationException($"{this} can't become a child of {parent}, which stands below it.");

        var place = keepWorldPlace && !IsDormant ? WorldPlace : default;
        Detach();
        isDormantRoot = false;
        if (parent is not null)
            Attach(parent);
        else
            Scenes.AddRoot(this);
        if (keepWorldPlace && place.IsSet)
            WorldPlace = place;
        MarkResized();
        Lifecycle.Refresh(this);
        Lifecycle.TellParentChanged(this);
        Redraw.Request();
    }

    public void SetAsLastSibling() => SiblingIndex = int.MaxValue;

    public void SetAsFirstSibling() => SiblingIndex = 0;

    public void KeepAcrossScenes()
    {
        if (Parent is not null)
            SetParent(null);
        IsPersistent = true;
    }

    public T Add<T>() where T : Component, new() => (T)Add(new T());

    public Component Add(Type type) => Add((Component)Activator.CreateInstance(type, nonPublic: true)!);

    private Component Add(Component component)
    {
        AddSilently(component);
        if (ActiveInHierarchy)
            Lifecycle.Activate(component);
        MarkChanged();
        return component;
    }

    /// <summary>Without running hooks: for trees in the making.</summary>
    internal void AddSilently(Component component)
    {
        if (component is UIPart && rect is null)
            AddSilently(new UIRect());
        component.Object = this;
        component.IsDestroyed = IsBuried;
        components.Add(component);
        if (component is UIRect newRect)
            TakeRect(newRect);
    }

    internal void Remove(Component component)
    {
        components.Remove(component);
        MarkChanged();
    }

    /// <summary>The first component of that class, base class or interface.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in components)
            if (component is T found)
                return found;
        return null;
    }

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    public IEnumerable<T> GetAll<T>() where T : class => components.OfType<T>();

    /// <summary>Looks at this object first, then below, parents before children.</summary>
    public T? GetInChildren<T>(bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy && !IsDormant)
            return null;
        if (Get<T>() is { } own)
            return own;
        foreach (var child in children)
            if ((includeInactive || child.ActiveSelf) && child.GetInChildren<T>(includeInactive) is { } found)
                return found;
        return null;
    }

    /// <summary>A list of its own: the tree may change while it is walked.</summary>
    public List<T> GetAllInChildren<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        if (includeInactive || ActiveInHierarchy || IsDormant)
            Collect(this);
        return found;

        void Collect(SceneObject at)
        {
            foreach (var component in at.components)
                if (component is T match)
                    found.Add(match);
            foreach (var child in at.children)
                if (includeInactive || child.ActiveSelf)
                    Collect(child);
        }
    }

    /// <summary>Looks at this object first, then upwards.</summary>
    public T? GetInParents<T>() where T : class
    {
        for (var at = this; at is not null; at = at.Parent)
            if (at.Get<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>A direct child by name, or a deeper one by a path of names ("Panel/Title").</summary>
    public SceneObject? Find(string path)
    {
        var at = this;
        foreach (var name in path.Split('/'))
        {
            at = at.children.Find(child => child.Name == name);
            if (at is null)
                return null;
        }
        return at;
    }

    /// <summary>The first object of that name at any depth below this one.</summary>
    public SceneObject? FindDeep(string name)
    {
        foreach (var child in children)
        {
            if (child.Name == name)
                return child;
            if (child.FindDeep(name) is { } found)
                return found;
        }
        return null;
    }

    /// <summary>
    /// A copy of a template or of a live tree, active as the original was. References inside the tree point into the copy,
    /// others stay; only <see cref="FieldAttribute"/> members are taken over.
    /// </summary>
    public SceneObject Instantiate(SceneObject? parent = null, bool keepWorldPlace = false)
    {
        var copy = new ObjectCopier().Copy(this);
        copy.SetParent(parent, keepWorldPlace: false);
        if (keepWorldPlace)
            copy.WorldPlace = WorldPlace;
        return copy;
    }

    internal static SceneObject NewDormant(string name, bool active) => new(name) { ActiveSelf = active };

    /// <summary>Adds below without activating anything: for dormant trees.</summary>
    internal void Attach(SceneObject parent)
    {
        Parent = parent;
        isDormantRoot = false;
        parent.children.Add(this);
        if (parent.rect is not null && rect is null)
            AddSilently(new UIRect());
        MarkRectsStale();
        parent.MarkChanged();
        if (parent.IsBuried)
            this.Destroy();
    }

    internal void Detach()
    {
        if (Parent is not null)
        {
            Parent.children.Remove(this);
            Parent.MarkChanged();
        }
        else
            Scenes.RemoveRoot(this);
        Parent = null;
        IsPersistent = false;
    }

    /// <summary>Out of the parent's list, while the object itself still knows where it stood until the frame ends.</summary>
    internal void LeaveParentsList()
    {
        if (Parent is null)
            Scenes.RemoveRoot(this);
        else if (Parent.children.Remove(this))
            Parent.MarkChanged();
    }
}

/// <summary>Making copies reads the same for objects and for components on them.</summary>
public static class Instantiation
{
    /// <summary>Copies the component's whole object and answers the same component on the copy.</summary>
    public static T Instantiate<T>(this T original, SceneObject? parent = null, bool keepWorldPlace = false) where T : Component
    {
        var index = original.Object.Components.ToList().IndexOf(original);
        return (T)original.Object.Instantiate(parent, keepWorldPlace).Components[index];
    }
}
