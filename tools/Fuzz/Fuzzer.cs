using System.Diagnostics;

namespace Fablet.Fuzz;

/// <summary>Something that reads bytes from outside.</summary>
/// <param name="Read">True: it could be read. False: it was refused, in the way that is meant for it. Throws for a finding.</param>
public sealed record Target(string Name, byte[] Sample, Func<byte[], bool> Read)
{
    /// <summary>For readers that refuse by an exception of their own.</summary>
    public static bool Reads<T>(Func<object?> read) where T : Exception
    {
        try
        {
            read();
            return true;
        }
        catch (T)
        {
            return false;
        }
    }
}

public sealed class FindingException(string message) : Exception(message);

/// <summary>Damages the samples of all targets in turn.</summary>
public static class Fuzzer
{
    private const long MemoryPerByte = 400;
    private const long SpareMemory = 1 << 20;
    private const int LongestMilliseconds = 500;

    /// <returns>The program's exit code.</returns>
    public static int Run(IReadOnlyList<Target> targets, int seconds, int seed)
    {
        var damage = new Damage(new Random(seed));
        // The first read compiles the reader, which is neither quick nor small.
        foreach (var target in targets)
            if (!target.Read(target.Sample))
                throw new InvalidOperationException($"{target.Name} refuses its own sample.");

        long read = 0, refused = 0;
        for (var run = Stopwatch.StartNew(); run.Elapsed.TotalSeconds < seconds;)
        {
            var target = targets[(int)((read + refused) % targets.Count)];
            var input = damage.Apply(target.Sample);
            var memory = GC.GetAllocatedBytesForCurrentThread();
            var start = Stopwatch.GetTimestamp();
            string? finding = null;
            try
            {
                if (target.Read(input))
                    read++;
                else
                    refused++;
                finding = Excess(input.Length, memory, start);
            }
            catch (Exception error)
            {
                finding = error is FindingException ? error.Message : $"fails with {error.GetType().Name}: {error.Message}";
            }

            if (finding is not null)
            {
                Console.WriteLine($"{target.Name} {finding} (seed {seed})\n{Convert.ToHexString(input)}");
                return 1;
            }
        }

        Console.WriteLine($"Nothing found: {read} damaged records read, {refused} refused (seed {seed}).");
        return 0;
    }

    private static string? Excess(int length, long memory, long start)
    {
        var taken = GC.GetAllocatedBytesForCurrentThread() - memory;
        var time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        return taken > SpareMemory + length * MemoryPerByte ? $"takes {taken} bytes of memory"
            : time > LongestMilliseconds ? $"takes {time:0} ms"
            : null;
    }
}
