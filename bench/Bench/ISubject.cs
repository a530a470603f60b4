using System.Diagnostics;

namespace Fablet.Bench;

/// <summary>A part of the system whose speed matters. Every class that implements this is found and measured.</summary>
public interface ISubject
{
    /// <summary>The word that picks it on the command line.</summary>
    string Name { get; }

    /// <summary>Each figure is printed as soon as it is there, so measure while enumerating.</summary>
    IEnumerable<Figure> Measure();
}

/// <summary>Something measured, and the value that it must not exceed.</summary>
public readonly record struct Figure(string What, double Value, double Limit, string Unit = "ms")
{
    /// <summary>The milliseconds that the action takes: the median of the rounds.</summary>
    public static double Time(Action action, int rounds = 1)
    {
        var times = new double[rounds];
        for (var i = 0; i < rounds; i++)
        {
            var start = Stopwatch.GetTimestamp();
            action();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        Array.Sort(times);
        return times[rounds / 2];
    }

    /// <summary>The processor time of a round: what else the machine does doesn't count.</summary>
    public static double Work(Action action, int rounds)
    {
        var before = Environment.CpuUsage.TotalTime;
        for (var i = 0; i < rounds; i++)
            action();
        return (Environment.CpuUsage.TotalTime - before).TotalMilliseconds / rounds;
    }
}
