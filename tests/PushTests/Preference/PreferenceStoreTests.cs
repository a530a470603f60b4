/*
 * Checks the three stores that keep push data in the preferences: the event inbox, the desired
 * state and the installation's id with its report counter. The tests write through a store, then
 * read through it or a second instance, or change the raw text under the key to see how damage is
 * met. They use the same key, so a test must clear or overwrite what it finds there, and they must
 * not run side by side. HandMainThread.Await drives the calls, some of which start on a pool
 * thread.
 */
using Fablet.Engine;
using Fablet.PushTests.Client;
using Fablet.PushTests.Outbox;
using Tamberly.Beaconry.Core;

namespace Fablet.PushTests.Preference;

/// <summary>They share the program's one set of preferences.</summary>
[Collection(nameof(Runtime.RuntimeTests))]
public class PreferenceStoreTests
{
    private const string Key = "store-test";

    /// <summary>
    /// The empty data value and the time at an offset of one hour are there on purpose: both are
    /// easily lost or changed on the way through a text record.
    /// </summary>
    private static PushPendingEvent Event(string id, string? title = "t") => new(
        id, PushPendingEventKind.Opened, ClientWorld.Provider, new PushMessage("d", null, title, "b", null, new Dictionary<string, string> { ["k"] = "" }),
        false, true, "act", new DateTimeOffset(2026, 1, 1, 1, 0, 0, TimeSpan.FromHours(1)));

    [Fact]
    public void EventsAreKeptUntilTheyAreDone()
    {
        using var main = new HandMainThread();
        Preferences.Delete(Key);
        var inbox = new PlayerPrefsPushEventInbox(Key);
        Assert.True(main.Await(inbox.EnqueueAsync(Event("e1", ""), default)));
        // The id alone decides: this second "e1" has another title and comes from another thread,
        // and is still refused.
        Assert.False(main.Await(Task.Run(() => inbox.EnqueueAsync(Event("e1"), default))));
        Assert.True(main.Await(inbox.EnqueueAsync(Event("e2"), default)));
        // The blanks around the id are ignored, otherwise "e1" would still be pending below.
        main.Await(inbox.AcknowledgeAsync(" e1 ", default));

        var next = new PlayerPrefsPushEventInbox(Key);
        var kept = Assert.Single(next.GetPendingEvents());
        // The time was given at +01:00 and comes back with offset zero, while the empty data value
        // is still there.
        Assert.Equal(("e2", "act", "t", "", DateTimeOffset.UnixEpoch.Offset), (kept.EventId, kept.ActionId, kept.Message.Title, kept.Message.Data["k"], kept.OccurredAt.Offset));
        // An acknowledged event leaves the pending ones, but its id is remembered, so a late
        // repetition isn't taken again.
        Assert.False(main.Await(next.EnqueueAsync(Event("e1"), default)));

        // The oldest that is done makes room, the pending one stays.
        for (var i = 0; i < 511; i++)
            main.Await(next.EnqueueAsync(Event("p" + i), default));
        // "e2" and the 511 events of the loop make 512 pending ones. None of them may be dropped,
        // so one more is refused.
        var full = Assert.Throws<InvalidOperationException>(() => main.Await(next.EnqueueAsync(Event("x"), default)));
        Assert.Equal("The durable push event inbox reached its pending-event limit.", full.Message);
    }

    [Fact]
    public void ADamagedInboxIsMovedAside()
    {
        using var main = new HandMainThread();
        using var folder = new TemporaryFolder();
        var before = Storage.PersistentFolder;
        Storage.PersistentFolder = folder.Path;
        try
        {
            main.Await(new PlayerPrefsPushEventInbox(Key).ClearAsync(default));
            main.Await(new PlayerPrefsPushEventInbox(Key).EnqueueAsync(Event("e1"), default));
            var whole = Preferences.GetText(Key);
            // The version mark stays intact and one letter is put in behind it, so the damage lies
            // in the content, not in the version.
            Preferences.SetText(Key, whole.Replace("v1|", "v1|A"));
            var inbox = new PlayerPrefsPushEventInbox(Key);
            Assert.Empty(inbox.GetPendingEvents());
            Assert.Single(Directory.GetFiles(folder.Path, "push-events.damaged-*"));
            // With the damaged record out of the way the inbox starts empty, so even "e1" counts
            // as new.
            Assert.True(main.Await(inbox.EnqueueAsync(Event("e1"), default)));

            // Nothing can be written: the record stands, and nobody is told that his event is safe.
            Preferences.SetText(Key, whole.Replace("v1|", "v1|A"));
            Storage.PersistentFolder = "/proc/nowhere";
            // The damaged text can't be copied to a file here, so reading throws instead of
            // treating the inbox as empty.
            Assert.Throws<PushEventInboxCorruptionException>(() => new PlayerPrefsPushEventInbox(Key).GetPendingEvents());
            Preferences.SetText(Key, whole);
            Assert.Throws<IOException>(() => main.Await(inbox.EnqueueAsync(Event("e2"), default)));
            Assert.Equal(whole, Preferences.GetText(Key));
        }
        finally
        {
            Storage.PersistentFolder = before;
            Preferences.Delete(Key);
        }
    }

    [Fact]
    public void ADesiredStateComesBackForItsInstallationOnly()
    {
        using var main = new HandMainThread();
        var store = new PlayerPrefsPushDesiredStateStore(Key);
        var state = new PushClientDesiredState(
            7, true, new Dictionary<string, string> { ["b"] = "é", ["a"] = "" }, false, null, true, PushPresentationAuthorizationState.Denied,
            PushAuthorizationFeatures.Alert, new DateTimeOffset(2026, 1, 1, 1, 0, 0, TimeSpan.FromHours(1)));
        // Saving starts on a pool thread, while Await keeps the main thread at work for it.
        main.Await(Task.Run(() => store.SaveAsync("i1", state, default)));
        var record = Preferences.GetText(Key);
        var read = main.Await(store.LoadAsync("i1", default))!;
        Assert.Equal((7, "é", false, PushPresentationAuthorizationState.Denied), (read.Revision, read.Tags["b"], read.SubscriptionsSpecified, read.PresentationAuthorizationState));
        Assert.Equal(state.PresentationAuthorizationObservedAt, read.PresentationAuthorizationObservedAt);
        Assert.Null(main.Await(store.LoadAsync("i2", default)));
        // Clearing for another installation must leave the record as it is, which the comparison
        // of the raw text shows.
        main.Await(store.ClearAsync("i2", default));
        Assert.Equal(record, Preferences.GetText(Key));
        // Changed case, a character too many, one too few, another version, nothing and plain
        // nonsense: each reads as no state and doesn't throw.
        foreach (var damaged in (string[])[record.ToUpperInvariant(), record + "0", record[..^1], "v2" + record[2..], "", "x"])
        {
            Preferences.SetText(Key, damaged);
            Assert.Null(main.Await(store.LoadAsync("i1", default)));
        }
        main.Await(store.ClearAsync("i1", default));
        Assert.False(Preferences.Has(Key));
    }

    [Fact]
    public void AnInstallationCountsItsReports()
    {
        using var main = new HandMainThread();
        var store = new PlayerPrefsPushInstallationStore(Key);
        Preferences.SetText(Key, "v1|not an id|3");
        // A counter without a valid id belongs to nobody, so counting fails until an id has been
        // created. The 3 of the bad record is dropped, and counting starts at 1.
        Assert.Throws<InvalidOperationException>(() => main.Await(store.NextClientSequenceAsync(default)));
        var id = main.Await(store.GetOrCreateInstallationIdAsync(default));
        Assert.Equal((1, 2), (main.Await(store.NextClientSequenceAsync(default)), main.Await(store.NextClientSequenceAsync(default))));
        // An id in capitals is accepted and returned in its usual form, and the counter goes on
        // from the stored 5 to 6.
        Preferences.SetText(Key, $"v1|{id.ToUpperInvariant()}|5");
        Assert.Equal((id, 6), (main.Await(store.GetOrCreateInstallationIdAsync(default)), main.Await(store.NextClientSequenceAsync(default))));
        Assert.NotEqual(id, main.Await(store.RotateInstallationIdAsync(default)));
        // A new id starts its own count, so the next number is 1 and not 7.
        Assert.Equal(1, main.Await(store.NextClientSequenceAsync(default)));
        Preferences.Delete(Key);
    }
}
