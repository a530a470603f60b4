using System.Collections;

namespace Quorvel;

/// <summary>Runs step routines for code that has no component of its own. They end with the object given to <see cref="Init"/>.</summary>
public static class StepRoutineUtil
{
    private static StepRoutineHost? host;

    public static void Init(SceneObject root) => host = root.Add<StepRoutineHost>();

    /// <summary>Null before <see cref="Init"/> and after the host's end.</summary>
    public static Routine? StartRoutine(IEnumerator steps) => host.Alive() ? host.StartRoutine(steps) : null;

    public static void StopRoutine(Routine? routine) => routine?.Stop();

    private sealed class StepRoutineHost : Component;
}
