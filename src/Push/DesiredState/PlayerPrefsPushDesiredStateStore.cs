/*
 * Writes one desired state, together with its installation id, to a preference as a versioned text
 * record, and reads it back. Saving checks the estimated size, builds a binary payload and turns
 * it into text; loading goes the same way back through Read and Parse. EncodePayload and Parse
 * have to agree field by field, since the payload holds no names. Each storage key has room for
 * one record, so saving for another installation replaces the former one.
 */
namespace Tamberly.Beaconry.Core;

/// <summary>Keeps the desired state of one installation, the last one saved, in the preferences. To be made on the main thread.</summary>
public sealed class PlayerPrefsPushDesiredStateStore : IPushDesiredStateStore
{
    /// <summary>
    /// A changed key leaves the records under the old one behind, unread.
    /// </summary>
    public const string DefaultStorageKey = "com.tamberly.beaconry.core.desired-state.v1";

    /// <summary>
    /// Goes around the payload as text, while SchemaVersion is the first number inside it. A new
    /// field layout needs a new number, or Parse would read old bytes into the wrong fields.
    /// </summary>
    private const string RecordVersion = "v3";
    private const int SchemaVersion = 3;
    private const int MaximumEncodedLength = 1_048_576;
    /// <summary>
    /// Counts estimated bytes before encoding, whereas MaximumEncodedLength counts the characters
    /// of the finished text.
    /// </summary>
    private const int MaximumPayloadLength = 785_408;
    private const int MaximumInstallationIdLength = 256;

    private readonly PushPreference preference;

    public PlayerPrefsPushDesiredStateStore(string storageKey = DefaultStorageKey) =>
        preference = new PushPreference(storageKey, nameof(PlayerPrefsPushDesiredStateStore), "store");

    public Task<PushClientDesiredState?> LoadAsync(string installationId, CancellationToken cancellationToken)
    {
        RequireInstallation(installationId);
        // The id is compared with the one in the record, so a state saved for another installation
        // gives null.
        return preference.Run(() => Read() is { } record && record.InstallationId == installationId ? record.State : null, cancellationToken);
    }

    public Task SaveAsync(string installationId, PushClientDesiredState desiredState, CancellationToken cancellationToken)
    {
        RequireInstallation(installationId);
        ArgumentNullException.ThrowIfNull(desiredState);
        // Encode runs before the assignment: if it throws because the state is too large, the
        // former record stays.
        return preference.Run(() => { preference.Text = Encode(installationId, desiredState); }, cancellationToken);
    }

    public Task ClearAsync(string installationId, CancellationToken cancellationToken)
    {
        RequireInstallation(installationId);
        return preference.Run(
            () =>
            {
                // An unreadable record is removed as well, as nobody can tell whose it is. A
                // readable one of another installation stays.
                if (Read() is not { } record || record.InstallationId == installationId)
                    preference.Text = null;
            },
            cancellationToken);
    }

    private static void RequireInstallation(string installationId)
    {
        if (string.IsNullOrWhiteSpace(installationId))
            throw new ArgumentException("Installation ID cannot be empty.", nameof(installationId));
        if (installationId.Length > MaximumInstallationIdLength)
            throw new ArgumentException("Installation ID is too long.", nameof(installationId));
        try
        {
            // The count is thrown away. The call is there because the strict encoding throws on
            // half a surrogate pair, which couldn't be stored and read back unchanged.
            PushClientDesiredState.StrictUtf8.GetByteCount(installationId);
        }
        catch (System.Text.EncoderFallbackException exception)
        {
            throw new ArgumentException("Installation ID must contain well-formed UTF-16.", nameof(installationId), exception);
        }
    }

    private static string Encode(string installationId, PushClientDesiredState state)
    {
        // Comes first, so that a state far too large isn't encoded at all; the length of the text
        // is known only afterwards and is checked then.
        RequireSize(installationId, state);
        var record = PushRecordText.Encode(RecordVersion, EncodePayload(installationId, state));
        return record.Length <= MaximumEncodedLength ? record : throw TooLarge();
    }

    /// <summary>
    /// The order of the writes is the format. Each count stands before its entries, so that Parse
    /// knows how many to read.
    /// </summary>
    internal static byte[] EncodePayload(string installationId, PushClientDesiredState state)
    {
        using var writer = new PushRecordWriter();
        writer.Write(SchemaVersion);
        writer.Write(installationId);
        writer.Write(state.Revision);
        writer.Write(state.TagsSpecified);
        writer.Write(state.Tags.Count);
        // Sorted, so that equal tags give equal bytes in whatever order they were added.
        foreach (var (key, value) in state.Tags.OrderBy(tag => tag.Key, StringComparer.Ordinal))
        {
            writer.Write(key);
            writer.Write(value);
        }
        writer.Write(state.SubscriptionsSpecified);
        writer.Write(state.Subscriptions.Count);
        foreach (var (id, subscription) in state.Subscriptions.OrderBy(one => one.Key, StringComparer.Ordinal))
        {
            writer.Write(id);
            writer.Write((int)subscription);
        }
        writer.Write(state.PresentationAuthorizationSpecified);
        writer.Write((int)state.PresentationAuthorizationState);
        writer.Write((int)state.PresentationAuthorizationFeatures);
        writer.Write(state.PresentationAuthorizationObservedAt);
        return writer.ToArray();
    }

    private static InvalidOperationException TooLarge() => new("Desired push state is too large to persist.");

    /// <summary>Before anything is encoded.</summary>
    private static void RequireSize(string installationId, PushClientDesiredState state)
    {
        // An estimate in bytes. An id of 36 ASCII letters starts it at 128 + 36 = 164; the tag "a"
        // = "bc" adds 1 + 8 and 2 + 8, which makes 183; the subscription "news" adds 4 + 12, which
        // makes 199.
        var size = 128 + PushClientDesiredState.StrictUtf8.GetByteCount(installationId);
        foreach (var (key, value) in state.Tags)
        {
            Add(key, 8);
            Add(value, 8);
        }
        foreach (var id in state.Subscriptions.Keys)
            Add(id, 12);

        void Add(string text, int more)
        {
            // Compared after each text, so the loop ends at the first one that goes over and the
            // sum stays far from overflowing an int.
            size += PushClientDesiredState.StrictUtf8.GetByteCount(text) + more;
            if (size > MaximumPayloadLength)
                throw TooLarge();
        }
    }

    /// <summary>Null: nothing is there, or nothing that can be read. The next save replaces it.</summary>
    private (string InstallationId, PushClientDesiredState State)? Read()
    {
        if (preference.Text is not { } text || PushRecordText.Decode(RecordVersion, text, MaximumEncodedLength) is not { } payload)
            return null;
        try
        {
            // Exceptions that IsDamage recognizes turn into null; others go on to the caller.
            return Parse(payload);
        }
        catch (Exception exception) when (PushRecordReader.IsDamage(exception))
        {
            return null;
        }
    }

    internal static (string InstallationId, PushClientDesiredState State) Parse(byte[] payload)
    {
        using var reader = new PushRecordReader(payload);
        if (reader.ReadInt() != SchemaVersion)
            throw new FormatException("Another version.");
        var installationId = reader.ReadText(MaximumInstallationIdLength);
        var revision = reader.ReadLong();
        var tagsSpecified = reader.ReadBool();
        var tags = new Dictionary<string, string>(StringComparer.Ordinal);
        // Add throws on a key that occurs twice, where an indexer would let the last one win. The
        // key is read before the value because arguments are evaluated from left to right.
        for (var left = reader.ReadCount(PushClientDesiredState.MaximumCollectionCount); left > 0; left--)
            tags.Add(reader.ReadText(PushClientDesiredState.MaximumKeyLength), reader.ReadText(PushClientDesiredState.MaximumTagValueLength));
        var subscriptionsSpecified = reader.ReadBool();
        var subscriptions = new Dictionary<string, PushSubscriptionState>(StringComparer.Ordinal);
        for (var left = reader.ReadCount(PushClientDesiredState.MaximumCollectionCount); left > 0; left--)
            subscriptions.Add(reader.ReadText(PushClientDesiredState.MaximumKeyLength), ReadSubscription(reader));
        // The last four fields are read inside the argument list, from left to right, so these
        // arguments can't be reordered. The constructor then checks everything again, for example
        // that the revision isn't negative.
        var state = new PushClientDesiredState(
            revision, tagsSpecified, tags, subscriptionsSpecified, subscriptions, reader.ReadBool(),
            (PushPresentationAuthorizationState)reader.ReadInt(), (PushAuthorizationFeatures)reader.ReadInt(), reader.ReadTime());
        // Has to follow the constructor call, whose arguments read the last fields.
        reader.RequireEnd();
        return (installationId, state);
    }

    /// <summary>
    /// A cast to an enum accepts any int, so the number is checked here: 0 and 1 pass, 2 throws.
    /// </summary>
    private static PushSubscriptionState ReadSubscription(PushRecordReader reader) => (PushSubscriptionState)reader.ReadInt() is var state
        && Enum.IsDefined(state) ? state : throw new FormatException("Unknown subscription state.");
}
