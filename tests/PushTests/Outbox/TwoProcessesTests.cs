/*
 * Lets two real processes empty one outbox folder and checks that each operation is done exactly
 * once. The test fills the folder and starts its own executable twice with --drain, which has to
 * lead to Drain. Each worker reports ready, waits for the end of its input, and then claims,
 * prints and acknowledges until nothing is pending.
 */
using System.Diagnostics;
using Tamberly.Beaconry.ServerClient;

namespace Fablet.PushTests.Outbox;

public class TwoProcessesTests
{
    private const int Count = 60;

    [Fact]
    public async Task TwoProcessesOnOneOutboxDoEachOperationOnce()
    {
        using var folder = new TemporaryFolder();
        using var protector = Sample.Protector();
        var store = new AtomicFilePushOutboxStore(folder.Path, protector);
        // Five installations with 12 operations each leave up to five free at once, so both
        // workers find something to do.
        for (var i = 0; i < Count; i++)
            await store.EnqueueAsync(Sample.Operation($"o{i}", installation: $"i{i % 5}"));
        var workers = Enumerable.Range(0, 2).Select(_ => Process.Start(new ProcessStartInfo(Environment.ProcessPath!)
        {
            ArgumentList = { "--drain", folder.Path },
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
        })!).ToArray();
        // Both must be ready before either may start, or the faster one could empty the queue
        // alone.
        foreach (var worker in workers)
            Assert.Equal("ready", await worker.StandardOutput.ReadLineAsync());
        foreach (var worker in workers)
            worker.StandardInput.Close();
        var done = await Task.WhenAll(workers.Select(worker => worker.StandardOutput.ReadToEndAsync()));
        Assert.All(done, output => Assert.Contains("o", output));
        // A sorted list, not a set, so an operation done twice shows as well as one left out.
        Assert.Equal(
            Enumerable.Range(0, Count).Select(i => $"o{i}").Order(),
            done.SelectMany(output => output.Split('\n', StringSplitOptions.RemoveEmptyEntries)).Order());
        Assert.All(await store.ListAsync(), record => Assert.Equal(PushOutboxOperationState.Succeeded, record.State));
    }

    /// <summary>Runs in a process of its own.</summary>
    public static async Task<int> Drain(string folder)
    {
        using var protector = Sample.Protector();
        var store = new AtomicFilePushOutboxStore(folder, protector);
        var owner = $"p{Environment.ProcessId}";
        await store.ListAsync();
        Console.WriteLine("ready");
        await Console.In.ReadToEndAsync();
        while ((await store.ListAsync()).Any(record => record.State == PushOutboxOperationState.Pending))
        {
            var now = DateTimeOffset.UtcNow;
            // The lease is far longer than the work takes. If it ran out, the other worker would
            // rightly claim and print the same operation again.
            if (await store.TryClaimDispatchableAsync(now, TimeSpan.FromMinutes(1), owner) is not { } claimed)
            {
                // Whoever only looks must leave the lock to the one that works.
                await Task.Delay(10);
                continue;
            }
            // Printed right after the claim, so a double claim shows even if its acknowledgement
            // is refused later.
            Console.WriteLine(claimed.Operation.OperationId);
            // The request, during which nobody holds the folder's lock.
            await Task.Delay(5);
            await store.AcknowledgeStepAsync(claimed.Operation.OperationId, "step1", owner, DateTimeOffset.UtcNow);
        }
        return 0;
    }
}
