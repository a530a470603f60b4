namespace Fablet.Engine;

/// <summary>The roots of the current scene and the persistent ones, and the way from one scene to the next.</summary>
public static class Scenes
{
    private const int MostRounds = 10;
    private static readonly List<SceneObject> Roots = [];
    private static readonly Dictionary<string, Action> Builders = [];

    /// <summary>Asked for scenes that nobody registered: answers the scene's template, or null.</summary>
    public static Func<string, SceneObject?>? TemplateSource { get; set; }

    public static string Current { get; private set; } = "";

    /// <summary>The builder makes the scene's objects without a parent.</summary>
    public static void Register(string name, Action build) => Builders[name] = build;

    /// <summary>Destroys all roots that are not persistent and makes the new scene; its creation hooks have run on return.</summary>
    public static bool Load(string name)
    {
        var template = Builders.ContainsKey(name) ? null : TemplateSource?.Invoke(name);
        if (template is null && !Builders.ContainsKey(name))
        {
            Log.Error($"[Scenes] There is no scene \"{name}\"; \"{Current}\" stays.");
            return false;
        }

        foreach (var root in Roots.ToArray())
            if (!root.IsPersistent)
                root.Destroy();
        PictureMemory.LeaveScene();
        Current = name;
        try
        {
            if (template is not null)
                template.Instantiate();
            else
                Builders[name]();
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
        }
        return true;
    }

    /// <summary>Loads in the next frame. The callback follows in that frame; a routine can wait with <c>yield return</c> on the task.</summary>
    public static Task<bool> LoadNextFrame(string name, Action? onLoaded = null)
    {
        var done = new TaskCompletionSource<bool>();
        MainThread.Post(() =>
        {
            var loaded = Load(name);
            done.SetResult(loaded);
            onLoaded?.Invoke();
        });
        return done.Task;
    }

    /// <summary>The first active component of that class or interface in any scene object.</summary>
    public static T? FindFirst<T>() where T : class
    {
        foreach (var root in Roots)
            if (root.ActiveSelf && root.GetInChildren<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>All active ones, in the order of the scene.</summary>
    public static List<T> FindAll<T>() where T : class
    {
        var found = new List<T>();
        foreach (var root in Roots)
            if (root.ActiveSelf)
                found.AddRange(root.GetAllInChildren<T>());
        return found;
    }

    /// <summary>An active or inactive root by name.</summary>
    public static SceneObject? FindRoot(string name) => Roots.Find(root => root.Name == name);

    public static IReadOnlyList<SceneObject> AllRoots() => Roots;

    internal static void AddRoot(SceneObject root)
    {
        Roots.Add(root);
        Redraw.Request();
    }

    internal static void RemoveRoot(SceneObject root) => Roots.Remove(root);

    internal static void Reset()
    {
        // Last words may make new objects, such as a manager that is asked for once more: these must not live on unseen.
        for (var round = 0; Roots.Count > 0 && round < MostRounds; round++)
        {
            foreach (var root in Roots.ToArray())
                root.Destroy();
            Lifecycle.Bury();
        }
        Roots.Clear();
        Builders.Clear();
        TemplateSource = null;
        Current = "";
    }
}
