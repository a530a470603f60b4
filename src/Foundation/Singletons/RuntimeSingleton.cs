namespace Quorvel;

/// <summary>A manager that stands in a scene or a view template: it is only found, never made.</summary>
public abstract class RuntimeSingleton<T> : Component where T : RuntimeSingleton<T>
{
    private static T? instance;

    /// <summary>Null while no such object is loaded.</summary>
    public static T? Instance => instance.Alive() ? instance : instance = Scenes.FindFirst<T>();

    public static bool HasInstance() => instance.Alive();

    protected override void OnCreate()
    {
        if (instance.Alive() && instance != this)
        {
            this.Destroy();
            return;
        }
        instance = (T)this;
        Object.KeepAcrossScenes();
    }

    protected override void OnDestroy()
    {
        // A second one that goes leaves the first in office.
        if (instance == this)
            instance = null;
    }
}
