using System.Collections;

namespace Fablet.Engine;

internal static class RoutineScheduler
{
    private static readonly List<Routine> Running = [];

    static RoutineScheduler() => GameLoop.OnReset(Reset);

    /// <summary>Counts the walks over all routines, two a frame.</summary>
    public static int Pass { get; private set; }

    public static Routine? Start(Component host, IEnumerator steps)
    {
        if (!host.Alive() || !host.Object.ActiveInHierarchy)
            return null;
        var routine = new Routine(host, steps);
        (host.Routines ??= []).Add(routine);
        routine.Run();
        if (!routine.IsDone)
            Running.Add(routine);
        return routine;
    }

    public static void Run() => Advance(endOfFrame: false);

    public static void RunEndOfFrame() => Advance(endOfFrame: true);

    private static void Advance(bool endOfFrame)
    {
        Pass++;
        // Routines that start on the way have had their first step.
        var end = Running.Count;
        for (var i = 0; i < end; i++)
            if (Running[i].WaitsForEndOfFrame == endOfFrame)
                Running[i].Advance();
        if (!endOfFrame)
            Running.RemoveAll(static routine => routine.IsDone);
    }

    private static void Reset() => Running.Clear();
}
