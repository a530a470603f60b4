namespace Quorvel;

/// <summary>
/// A manager with a place in the scene: found among the loaded objects or made on first access, and kept across all scenes.
/// Main thread only.
/// </summary>
public abstract class Singleton<T> : Component where T : Singleton<T>, new()
{
    private static readonly Lock Gate = new();
    private static T? instance;

    public static T Instance
    {
        get
        {
            if (instance.Alive())
                return instance;
            lock (Gate)
            {
                if (instance.Alive())
                    return instance;
                instance = Scenes.FindFirst<T>();
                if (instance is null)
                {
                    var home = new SceneObject($"(singleton) {typeof(T).FullName}");
                    home.KeepAcrossScenes();
                    instance = home.Add<T>();
                }
                else
                    instance.Object.KeepAcrossScenes();
                return instance;
            }
        }
    }

    /// <summary>The name that tools use.</summary>
    public static T EditorInstance => Instance;

    /// <summary>Finds without making one. False once the program is quitting, while <see cref="Instance"/> still works.</summary>
    public static bool IsInstanceExist
    {
        get
        {
            if (!instance.Alive())
                instance = Scenes.FindFirst<T>();
            return !GameLoop.IsQuitting && instance is not null;
        }
    }

    /// <summary>This one came second: its object has been destroyed.</summary>
    public bool IsDuplicate { get; private set; }

    public static void Log(string log) => LogUtil.Warning("[Singleton] : " + log);

    /// <summary>Forgets nobody: a manager stays until its object is destroyed.</summary>
    public static void ClearInstance() { }

    /// <summary>Makes the instance come into being at a chosen moment.</summary>
    public void Touch() { }

    protected override void OnCreate()
    {
        if (!instance.Alive())
            instance = (T)this;
        // A twin on the same object stays: with the object the manager itself would go.
        if (instance.Object != Object)
        {
            IsDuplicate = true;
            Object.Destroy();
            return;
        }
        Object.KeepAcrossScenes();
    }
}
