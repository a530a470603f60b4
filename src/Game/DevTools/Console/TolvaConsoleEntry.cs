using System.Numerics;

namespace Quorvel.Console;

/// <summary>A button to move about, which opens the log. On devices that have another way to it only the log is made.</summary>
public sealed class TolvaConsoleEntry : Component, IPointerClick, IPointerDrag
{
    [Field] private UIRect button = null!;

    /// <summary>The template of the log.</summary>
    [Field] private TolvaConsole console = null!;

    private static TolvaConsole? consoleInstance;

    static TolvaConsoleEntry() => SimpleSingletons.Add(static () => consoleInstance = null);

    public void OnPointClick(PointerEvent pointer) => consoleInstance?.Show();

    void IPointerClick.OnPointerClick(PointerEvent pointer) => OnPointClick(pointer);

    public void OnDrag(PointerEvent pointer)
    {
        var place = button.Object.Parent!.Box.FromScreen(pointer.Position);
        button.Object.LocalPosition = new Vector3(place, 0);
    }

    protected override void OnCreate()
    {
        if (consoleInstance.Alive())
        {
            Object.Destroy();
            return;
        }
        consoleInstance = console.Object.Instantiate().Get<TolvaConsole>();
        // The template sleeps, so that it writes no log of its own.
        consoleInstance!.Object.SetActive(true);
        consoleInstance.Object.KeepAcrossScenes();
        Object.KeepAcrossScenes();
    }
}
