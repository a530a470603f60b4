using System.Text;
using Fablet.PushTests.Enrollment;
using Tamberly.Beaconry.Core;
using Tamberly.Beaconry.FirebaseOrvane;
using Tamberly.Beaconry.ServerClient;
using static Fablet.Fuzz.Target;

namespace Fablet.Fuzz;

/// <summary>What push reads from its server, from its provider and from the disk.</summary>
internal static class PushTargets
{
    private const string Json = """{"a":[1,-2.5e3,true,null,"\u00e9\n"],"data":{"k":"v","deep":{"x":[{}]}},"deliveryId":"d1","title":"T"}""";

    private static readonly byte[] Key = [.. Enumerable.Range(0, 32).Select(static i => (byte)i)];
    private static readonly PushOutboxStoreOptions Options = new();

    public static IEnumerable<Target> All =>
    [
        new("Server's answer", Encoding.UTF8.GetBytes(Json), static input => Reads<FormatException>(() => PushJson.Parse(Encoding.UTF8.GetString(input)))),
        new("Provider's message", Encoding.UTF8.GetBytes(Json.Replace("\"k\":\"v\",\"deep\":{\"x\":[{}]}", "\"k\":\"v\"")), static input =>
            FirebaseOrvanePayload.TryNormalize(
                new FirebaseOrvaneMessage("m", null, null, new Dictionary<string, string> { ["bcn_payload"] = Encoding.UTF8.GetString(input) }, false, false), out _)),
        new("Outbox journal", PushOutboxJournalCodec.Encode(Journal(), Protector(), Options), WholeJournal),
        new("Outbox journal's content", PushOutboxJournalCodec.EncodePayload(Journal(), Options), static input =>
            Reads<PushOutboxCorruptionException>(() => PushOutboxJournalCodec.DecodePayload(input, Options))),
        new("Vault", PushSecureVault.Seal(Json, Key), static input => PushSecureVault.Open(input, Key) switch
        {
            null => false,
            Json => true,
            _ => throw new FindingException("takes damaged content for whole"),
        }),
        Enrollment(),
        new("Event inbox", Inbox(), static input => Read(() => PlayerPrefsPushEventInbox.Parse(input))),
        new("Desired state", PlayerPrefsPushDesiredStateStore.EncodePayload("i1", State()), static input => Read(() => PlayerPrefsPushDesiredStateStore.Parse(input))),
    ];

    private static bool Read(Func<object> read)
    {
        try
        {
            read();
            return true;
        }
        catch (Exception exception) when (PushRecordReader.IsDamage(exception))
        {
            return false;
        }
    }

    private static AesCbcHmacPushOutboxProtector Protector() => new("k1", Key, [.. Key.Reverse()]);

    private static PushOutboxJournalState Journal()
    {
        var state = new PushOutboxJournalState { Generation = 5, NextQueueOrdinal = 3 };
        for (var i = 1; i <= 2; i++)
        {
            var operation = new PushOutboxOperation(
                "o" + i, "i1", "https://push.example/", PushOutboxOperationKind.UpsertEndpoint, i, DateTimeOffset.UnixEpoch, DateTimeOffset.UnixEpoch,
                [new PushOutboxStep("step", PushHttpMethod.Put, ["v1", "x"], "{\"a\":1}", $"o{i}.step")], false);
            var record = new PushOutboxJournalRecord(operation, i);
            record.Steps.Add(new PushOutboxJournalStep(operation.Steps[0]));
            state.Records.Add(record);
        }
        return state;
    }

    private static bool WholeJournal(byte[] input)
    {
        using var protector = Protector();
        return Reads<PushOutboxCorruptionException>(() => PushOutboxJournalCodec.Decode(input, protector, Options));
    }

    /// <summary>An enrollment's text in the vault, with damage inside: a damaged frame around it would only be refused.</summary>
    private static Target Enrollment()
    {
        var vault = new MemoryVault();
        var store = new SecurePushInstallationEnrollmentStore(vault, new PushServerClientOptions("https://push.example/"), "fablet");
        store.GetOutboxProtectorAsync().GetAwaiter().GetResult().Dispose();
        return new Target("Enrollment", Convert.FromBase64String(vault.Text!), input =>
        {
            vault.Text = Convert.ToBase64String(input);
            return Reads<PushInstallationEnrollmentException>(() => store.LoadAsync(store.StorageKey).GetAwaiter().GetResult());
        });
    }

    private static byte[] Inbox()
    {
        var state = new PlayerPrefsPushEventInbox.InboxState();
        foreach (var id in (string[])["e1", "e2"])
        {
            state.Seen.Add(id);
            state.SeenOrder.Add(id);
            state.Pending.Add(new PushPendingEvent(
                id, PushPendingEventKind.Opened, new PushProviderId("fcm"),
                new PushMessage("d", null, "T", "B", null, new Dictionary<string, string> { ["k"] = "v" }), false, true, "a", DateTimeOffset.UnixEpoch));
        }
        return PlayerPrefsPushEventInbox.EncodePayload(state);
    }

    private static PushClientDesiredState State() => new(
        7, true, new Dictionary<string, string> { ["a"] = "1", ["b"] = "" }, true,
        new Dictionary<string, PushSubscriptionState> { ["news"] = PushSubscriptionState.OptedOut }, true,
        PushPresentationAuthorizationState.Denied, PushAuthorizationFeatures.Alert, DateTimeOffset.UnixEpoch);
}
