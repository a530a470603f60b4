using System.Collections;
using System.Runtime.CompilerServices;

namespace Quorvel;

/// <summary>Runs step routines for code that has no component of its own. They end with the object given to <see cref="Init"/>.</summary>
public static class StepRoutineUtil
{
    private static readonly ConditionalWeakTable<IEnumerator, Routine> Running = [];
    private static StepRoutineHost? host;

    public static void Init(SceneObject root) => host = root.Add<StepRoutineHost>();

    /// <summary>Null before <see cref="Init"/> and after the host's end.</summary>
    public static Routine? StartRoutine(IEnumerator steps)
    {
        var routine = host.Alive() ? host.StartRoutine(steps) : null;
        if (routine is not null)
            Running.AddOrUpdate(steps, routine);
        return routine;
    }

    public static void StopRoutine(Routine? routine) => routine?.Stop();

    /// <param name="steps">Those that were given to <see cref="StartRoutine"/>.</param>
    public static void StopRoutine(IEnumerator steps)
    {
        if (Running.TryGetValue(steps, out var routine))
            routine.Stop();
    }

    private sealed class StepRoutineHost : Component;
}
