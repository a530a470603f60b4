/*
 * Stores pending push events, together with the ids of recent ones, as one encoded text in a
 * preference. A change runs through preference.Run: Read parses the text into an InboxState, the
 * state is altered, Encode turns it back into text, and Remember publishes the pending list to a
 * cache. GetPendingEvents looks only at that cache, under a lock, and doesn't touch the
 * preference. If a damaged text can't be moved to a file, the cache is marked corrupt and
 * GetPendingEvents throws until a later Read succeeds or ClearAsync starts afresh.
 */
using System.Text;
using Fablet.Engine;

namespace Tamberly.Beaconry.Core;

/// <summary>
/// Keeps events in the preferences, and of the last ones also that they were there, so that the same event is never taken twice. Every change
/// begins with what is stored. A damaged record is moved aside into a file, and an empty one started. To be made on the main thread.
/// </summary>
public sealed class PlayerPrefsPushEventInbox : IDurablePushEventInbox
{
    public const string DefaultStorageKey = "com.tamberly.beaconry.core.event-inbox.v1";

    private const string RecordVersion = "v1";
    /// <summary>
    /// The first number of the payload. Parse refuses any other value and the record then counts as
    /// damaged, so raising it sets existing events aside unless Parse learns to read the old
    /// layout.
    /// </summary>
    private const int SchemaVersion = 1;
    /// <summary>
    /// Must stay below the number of seen ids, since a pending event's id may not be evicted. With
    /// 4096 ids and at most 511 events pending when one is added, at least 3585 ids can still go.
    /// </summary>
    private const int MaximumPendingEvents = 512;
    private const int MaximumSeenEventIds = 4096;
    private const int MaximumDataItems = 1024;
    /// <summary>
    /// Counts characters of the finished text, 3 MiB of them, while the payload limit counts bytes,
    /// 2 MiB. The encoded form may thus be half as long again as the largest payload.
    /// </summary>
    private const int MaximumEncodedLength = 3_145_728;
    private const int MaximumPayloadLength = 2_097_152;
    private const int MaximumEventIdLength = 512;
    private const int MaximumProviderIdLength = 128;
    private const int MaximumShortTextLength = 4096;
    private const int MaximumMessageTextLength = 65_536;

    /// <summary>
    /// Guards cachedPending and isCorrupt, which have to change together; it doesn't guard the
    /// preference.
    /// </summary>
    private readonly Lock cacheGate = new();
    private readonly PushPreference preference;
    private IReadOnlyList<PushPendingEvent> cachedPending = [];
    private bool isCorrupt;

    public PlayerPrefsPushEventInbox(string storageKey = DefaultStorageKey)
    {
        preference = new PushPreference(storageKey, nameof(PlayerPrefsPushEventInbox), "durable inbox");
        try
        {
            // Fills the cache at once, so events left by an earlier run can be fetched before
            // anything is enqueued. On damage Read has already set isCorrupt, which is why the
            // exception can be dropped here.
            Remember(Read());
        }
        catch (PushEventInboxCorruptionException)
        {
            // Whoever asks for events hears of it.
        }
    }

    /// <summary>What the record holds.</summary>
    internal sealed class InboxState
    {
        /// <summary>Oldest first.</summary>
        public List<PushPendingEvent> Pending { get; } = [];

        /// <summary>Oldest first; those of pending events are among them.</summary>
        public List<string> SeenOrder { get; } = [];

        public HashSet<string> Seen { get; } = new(StringComparer.Ordinal);
    }

    public Task<bool> EnqueueAsync(PushPendingEvent pendingEvent, CancellationToken cancellationToken)
    {
        ArgumentNullException.ThrowIfNull(pendingEvent);
        // Checked before Run, so a bad event throws straight from the call, not through the task,
        // and the store isn't touched.
        Validate(pendingEvent);
        return preference.Run(
            () =>
            {
                var state = Read();
                var isNew = !state.Seen.Contains(pendingEvent.EventId);
                if (isNew)
                {
                    Add(state, pendingEvent);
                    // Encode throws if the record would be too large. That happens before the
                    // assignment and before Remember, so the stored text and the cache both stay
                    // as they were.
                    preference.Text = Encode(state);
                }
                // Done for a duplicate as well: the cache then matches what was just read, and an
                // earlier corrupt mark is lifted.
                Remember(state);
                return isNew;
            },
            cancellationToken);
    }

    /// <summary>
    /// Expects an id that isn't in Seen yet. Both limits are tested before anything is added, and a
    /// full pending list refuses the new event instead of dropping an old one.
    /// </summary>
    private static void Add(InboxState state, PushPendingEvent value)
    {
        if (state.Pending.Count >= MaximumPendingEvents)
            throw new InvalidOperationException("The durable push event inbox reached its pending-event limit.");
        if (state.SeenOrder.Count >= MaximumSeenEventIds)
        {
            // Pending ids are passed over, because Parse rejects a record in which a pending
            // event's id isn't among the seen ones. The oldest other id goes, and its event would
            // count as new if it were delivered again.
            var pendingIds = state.Pending.Select(one => one.EventId).ToHashSet(StringComparer.Ordinal);
            var oldest = state.SeenOrder.FindIndex(id => !pendingIds.Contains(id));
            if (oldest < 0)
                throw new InvalidOperationException("The durable push event inbox cannot evict a pending event identity.");
            state.Seen.Remove(state.SeenOrder[oldest]);
            state.SeenOrder.RemoveAt(oldest);
        }
        state.Seen.Add(value.EventId);
        state.SeenOrder.Add(value.EventId);
        state.Pending.Add(value);
    }

    /// <summary>
    /// Remember replaces the list as a whole and the list is read-only, so it can be handed out
    /// without another copy.
    /// </summary>
    public IReadOnlyList<PushPendingEvent> GetPendingEvents()
    {
        lock (cacheGate)
            return isCorrupt ? throw new PushEventInboxCorruptionException() : cachedPending;
    }

    public Task AcknowledgeAsync(string eventId, CancellationToken cancellationToken)
    {
        if (string.IsNullOrWhiteSpace(eventId))
            throw new ArgumentException("Pending event ID cannot be empty.", nameof(eventId));
        // Ids are stored trimmed, so the argument has to be trimmed to match.
        eventId = eventId.Trim();
        return preference.Run(
            () =>
            {
                var state = Read();
                var index = state.Pending.FindIndex(one => one.EventId == eventId);
                if (index >= 0)
                {
                    // Only the event goes. Its id stays in SeenOrder, so a repeated delivery is
                    // still recognised.
                    state.Pending.RemoveAt(index);
                    preference.Text = Encode(state);
                }
                Remember(state);
            },
            cancellationToken);
    }

    /// <summary>
    /// Doesn't read first, so it also works when the stored text is damaged and can't be moved
    /// aside; that text is then gone. The seen ids are dropped along with the events.
    /// </summary>
    public Task ClearAsync(CancellationToken cancellationToken) => preference.Run(
        () =>
        {
            preference.Text = null;
            Remember(new InboxState());
        },
        cancellationToken);

    /// <summary>
    /// Copies the list, so that later changes to the state can't reach a caller who holds the
    /// published one. Reaching this point also means the store was readable or was cleared, hence
    /// the false.
    /// </summary>
    private void Remember(InboxState state)
    {
        lock (cacheGate)
            (cachedPending, isCorrupt) = (state.Pending.ToList().AsReadOnly(), false);
    }

    /// <summary>
    /// Gives an empty state when nothing is stored or when damage was moved aside. It throws only
    /// if moving failed, so a caller that gets a state may overwrite the preference.
    /// </summary>
    private InboxState Read()
    {
        if (preference.Text is not { } text)
            return new InboxState();
        if (TryParse(text) is { } state)
            return state;
        try
        {
            var aside = Path.Combine(Storage.PersistentFolder, $"push-events.damaged-{DateTime.UtcNow:yyyyMMdd-HHmmss-fff}");
            // The file comes first and the preference is emptied after it. In the other order a
            // failed write would lose the only copy of the events.
            SafeFile.Replace(aside, Encoding.UTF8.GetBytes(text), isPrivate: true);
            preference.Text = null;
            Log.Error($"[PlayerPrefsPushEventInbox] The stored push events are damaged and were moved to {aside}.");
            return new InboxState();
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // The text is still in the preference, so the next Read tries again to move it.
            lock (cacheGate)
                (cachedPending, isCorrupt) = ([], true);
            throw new PushEventInboxCorruptionException();
        }
    }

    /// <summary>
    /// Applies the same limits that ReadEvent uses, so that an accepted event can be read back.
    /// Without it one oversized text could make the whole record count as damaged at the next
    /// start.
    /// </summary>
    private static void Validate(PushPendingEvent value)
    {
        Required(value.EventId, MaximumEventIdLength, "eventId");
        if (!Enum.IsDefined(value.Kind) || value.ProviderId.IsEmpty)
            throw new ArgumentException("The pending push event identity is invalid.", nameof(value));
        Required(value.ProviderId.Value, MaximumProviderIdLength, "providerId");
        Optional(value.ActionId, MaximumShortTextLength, "actionId");
        var message = value.Message;
        Optional(message.DeliveryId, MaximumShortTextLength, "deliveryId");
        Optional(message.CampaignId, MaximumShortTextLength, "campaignId");
        Optional(message.Title, MaximumMessageTextLength, "title");
        Optional(message.Body, MaximumMessageTextLength, "body");
        Optional(message.DeepLink, MaximumMessageTextLength, "deepLink");
        if (message.Data.Count > MaximumDataItems)
            throw new ArgumentException("The push message contains too many data items.", nameof(value));
        foreach (var (key, text) in message.Data)
        {
            Required(key, MaximumShortTextLength, "data");
            if (text is null)
                throw new ArgumentException("Push message data values cannot be null.", nameof(value));
            // A data value may be empty but not null: it is written as plain text, with no mark
            // for a missing value, while a key needs at least one character.
            Optional(text, MaximumMessageTextLength, "data");
        }
    }

    private static void Required(string? text, int maximumLength, string parameterName)
    {
        if (text is null)
            throw new ArgumentException("A required push event value is missing.", parameterName);
        if (text.Length == 0)
            throw new ArgumentException("A push event value is empty or too long.", parameterName);
        Optional(text, maximumLength, parameterName);
    }

    /// <summary>
    /// Null and empty both pass. The length is counted in UTF-16 units, so an emoji outside the
    /// basic plane counts as two.
    /// </summary>
    private static void Optional(string? text, int maximumLength, string parameterName)
    {
        if (string.IsNullOrEmpty(text))
            return;
        if (text.Length > maximumLength)
            throw new ArgumentException("A push event value is empty or too long.", parameterName);
        try
        {
            // The count is thrown away; the call is made for its exception. Half of a surrogate
            // pair, such as a title cut in the middle of an emoji, can't be written as UTF-8.
            PushClientDesiredState.StrictUtf8.GetByteCount(text);
        }
        catch (EncoderFallbackException exception)
        {
            throw new ArgumentException("Push event text must contain well-formed UTF-16.", parameterName, exception);
        }
    }

    private static string Encode(InboxState state)
    {
        var payload = EncodePayload(state);
        var record = payload.Length <= MaximumPayloadLength ? PushRecordText.Encode(RecordVersion, payload) : null;
        // A null record, from a payload that was too long, makes this comparison false and so ends
        // in the same exception as a text that is too long.
        return record?.Length <= MaximumEncodedLength
            ? record
            : throw new InvalidOperationException("The durable push event inbox is too large to persist.");
    }

    /// <summary>
    /// Order: schema version, count of seen ids, the ids, count of pending events, the events.
    /// Parse reads by position, so a change here needs the same change there and a new schema
    /// version.
    /// </summary>
    internal static byte[] EncodePayload(InboxState state)
    {
        using var writer = new PushRecordWriter();
        writer.Write(SchemaVersion);
        writer.Write(state.SeenOrder.Count);
        foreach (var id in state.SeenOrder)
            writer.Write(id);
        writer.Write(state.Pending.Count);
        foreach (var value in state.Pending)
            Write(writer, value);
        return writer.ToArray();
    }

    /// <summary>
    /// ReadEvent takes the fields in exactly this order. The provider id can't be null by now, as
    /// Validate has refused an empty one.
    /// </summary>
    private static void Write(PushRecordWriter writer, PushPendingEvent value)
    {
        writer.Write(value.EventId);
        writer.Write((int)value.Kind);
        writer.Write(value.ProviderId.Value!);
        writer.Write(value.IsForeground);
        writer.Write(value.IsColdStart);
        writer.WriteOptional(value.ActionId);
        writer.Write(value.OccurredAt);
        var message = value.Message;
        writer.WriteOptional(message.DeliveryId);
        writer.WriteOptional(message.CampaignId);
        writer.WriteOptional(message.Title);
        writer.WriteOptional(message.Body);
        writer.WriteOptional(message.DeepLink);
        writer.Write(message.Data.Count);
        // Sorted by key, so the same data gives the same bytes whatever order the dictionary
        // yields.
        foreach (var (key, text) in message.Data.OrderBy(item => item.Key, StringComparer.Ordinal))
        {
            writer.Write(key);
            writer.Write(text);
        }
    }

    /// <summary>Null: it is damaged.</summary>
    internal static InboxState? TryParse(string text)
    {
        // Text that can't be decoded, an empty payload and one over the limit are all damage.
        if (PushRecordText.Decode(RecordVersion, text, MaximumEncodedLength) is not { Length: > 0 and <= MaximumPayloadLength } payload)
            return null;
        try
        {
            // Only exceptions that IsDamage recognises turn into null. Others go up to the caller,
            // so a programming error doesn't get the events moved aside.
            return Parse(payload);
        }
        catch (Exception exception) when (PushRecordReader.IsDamage(exception))
        {
            return null;
        }
    }

    internal static InboxState Parse(byte[] payload)
    {
        using var reader = new PushRecordReader(payload);
        if (reader.ReadInt() != SchemaVersion)
            throw new FormatException("Another version.");
        var state = new InboxState();
        // The stored order is the order of age on which eviction in Add relies.
        for (var left = reader.ReadCount(MaximumSeenEventIds); left > 0; left--)
        {
            var id = reader.ReadText(MaximumEventIdLength, mayBeEmpty: false);
            if (!state.Seen.Add(id))
                throw new FormatException("An id is there twice.");
            state.SeenOrder.Add(id);
        }
        var pendingIds = new HashSet<string>(StringComparer.Ordinal);
        for (var left = reader.ReadCount(MaximumPendingEvents); left > 0; left--)
        {
            var value = ReadEvent(reader);
            // Keeps the rule that each pending id is among the seen ones, and that no id is
            // pending twice. One breach rejects the record as a whole, not just that event.
            if (!state.Seen.Contains(value.EventId) || !pendingIds.Add(value.EventId))
                throw new FormatException("An event is unknown or there twice.");
            state.Pending.Add(value);
        }
        reader.RequireEnd();
        return state;
    }

    private static PushPendingEvent ReadEvent(PushRecordReader reader)
    {
        var id = reader.ReadText(MaximumEventIdLength, mayBeEmpty: false);
        var kind = (PushPendingEventKind)reader.ReadInt();
        // A cast accepts any number, so a stored 5 would pass as a kind without this test.
        if (!Enum.IsDefined(kind))
            throw new FormatException("Unknown kind of event.");
        var providerId = new PushProviderId(reader.ReadText(MaximumProviderIdLength, mayBeEmpty: false));
        var isForeground = reader.ReadBool();
        var isColdStart = reader.ReadBool();
        var actionId = reader.ReadOptionalText(MaximumShortTextLength);
        var occurredAt = reader.ReadTime();
        var deliveryId = reader.ReadOptionalText(MaximumShortTextLength);
        var campaignId = reader.ReadOptionalText(MaximumShortTextLength);
        var title = reader.ReadOptionalText(MaximumMessageTextLength);
        var body = reader.ReadOptionalText(MaximumMessageTextLength);
        var deepLink = reader.ReadOptionalText(MaximumMessageTextLength);
        var data = new Dictionary<string, string>(StringComparer.Ordinal);
        // Arguments are evaluated from left to right, so the key is read before its value, as
        // Write put them. A repeated key makes Add throw.
        for (var left = reader.ReadCount(MaximumDataItems); left > 0; left--)
            data.Add(reader.ReadText(MaximumShortTextLength, mayBeEmpty: false), reader.ReadText(MaximumMessageTextLength));
        var message = new PushMessage(deliveryId, campaignId, title, body, deepLink, data);
        return new PushPendingEvent(id, kind, providerId, message, isForeground, isColdStart, actionId, occurredAt);
    }
}

/// <summary>The stored events are damaged and could not be moved aside either: they stand as they are.</summary>
public sealed class PushEventInboxCorruptionException() : IOException(
    "The durable push event inbox is corrupt. It was not overwritten; explicitly clear or recover the store before acknowledging native events.");
