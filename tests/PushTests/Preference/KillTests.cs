/*
 * Starts this program again as a child that takes push events and saves a desired state without
 * end, kills it after a random delay, and repeats this on one shared folder. KillOften is the
 * parent: it waits for "ready", kills, and at the end compares the ids reported as taken with
 * those reported as heard. TakeEvents is the child: it checks what the previous kill left behind,
 * then loops. Both speak through the child's standard output, so the wording of the lines must
 * match on both sides.
 */
using System.Diagnostics;
using System.Globalization;
using Fablet.Engine;
using Fablet.PushTests.Client;
using Fablet.PushTests.Outbox;
using Tamberly.Beaconry.Core;

namespace Fablet.PushTests.Preference;

/// <summary>A process that takes events and changes the desired state is killed again and again.</summary>
public class KillTests
{
    [Fact]
    public void NothingIsLostOrMixedWhenTheGameIsKilled() => KillOften(8);

    [Fact(Explicit = true)]
    public void NothingIsLostOrMixedInTwoHundredKills() => KillOften(200);

    private static void KillOften(int times)
    {
        using var folder = new TemporaryFolder();
        var random = new Random(times);
        var taken = new HashSet<string>();
        var heard = new List<string>();
        var kills = 0;
        // On a busy machine a game may have done nothing yet when it is killed.
        for (; kills < times || (taken.Count == 0 && kills < 10 * times); kills++)
        {
            using var game = Process.Start(new ProcessStartInfo(Environment.ProcessPath!)
            {
                ArgumentList = { "--take-events", folder.Path, kills.ToString(CultureInfo.InvariantCulture) }, RedirectStandardOutput = true,
            })!;
            // A complaint of the child about damaged or mixed records is printed before its
            // "ready", so it is read here and fails the test with its text.
            Assert.Equal("ready", game.StandardOutput.ReadLine());
            Thread.Sleep(random.Next(500));
            game.Kill();
            game.WaitForExit();
            foreach (var line in game.StandardOutput.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries))
                if (line.StartsWith("taken ", StringComparison.Ordinal))
                    taken.Add(line[6..]);
                else if (line.StartsWith("heard ", StringComparison.Ordinal))
                    heard.Add(line[6..]);
        }
        Assert.NotEmpty(taken);
        Assert.Equal(heard.Count, heard.Distinct().Count());
        // Each kill can hit the one moment between an event's end in the inbox and the game. What waits in the inbox now is one more.
        Assert.InRange(taken.Except(heard).Count(), 0, kills + 1);
    }

    /// <summary>Runs in a process of its own, until it is killed.</summary>
    public static int TakeEvents(string folder, string run)
    {
        Storage.PersistentFolder = folder;
        using var main = new HandMainThread();
        var inbox = new PlayerPrefsPushEventInbox("kill");
        var states = new PlayerPrefsPushDesiredStateStore("kill-state");
        // The loop below acknowledges what is pending before it enqueues the next event, so a kill
        // leaves at most one waiting.
        if (inbox.GetPendingEvents().Count > 1 || Directory.GetFiles(folder, "*damaged*").Length > 0)
            Console.WriteLine("The inbox is damaged.");
        var state = main.Await(states.LoadAsync("i1", default));
        var revision = state?.Revision ?? 0;
        if (state is not null && state.Tags.Values.Any(value => value != revision.ToString(CultureInfo.InvariantCulture)))
            Console.WriteLine("The desired state is mixed.");
        Console.WriteLine("ready");
        for (var i = 0; ; i++)
        {
            foreach (var value in inbox.GetPendingEvents())
            {
                // Acknowledged first, told second: in the other order a kill between the two would
                // let the next run tell of the same event again.
                main.Await(inbox.AcknowledgeAsync(value.EventId, default));
                Console.WriteLine("heard " + value.EventId);
            }
            // The run's number keeps ids apart across kills: the first events of runs 0 and 1 are
            // "0.0" and "1.0".
            var id = $"{run}.{i}";
            main.Await(inbox.EnqueueAsync(
                new PushPendingEvent(id, default, ClientWorld.Provider, ClientWorld.Message(id), false, false, null, DateTimeOffset.UtcNow), default));
            Console.WriteLine("taken " + id);
            // Both tags carry the revision they are saved with, so a record put together from two
            // saves shows as a mismatch at the next start.
            var text = (++revision).ToString(CultureInfo.InvariantCulture);
            main.Await(states.SaveAsync(
                "i1", new PushClientDesiredState(revision, true, new Dictionary<string, string> { ["a"] = text, ["b"] = text }, false, null), default));
        }
    }
}
