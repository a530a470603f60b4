/*
 * Holds the tags, subscriptions and notification permission that are wanted at the push server, as
 * a value that can't be changed. The constructor checks the revision and the authorization, then
 * copies both collections under limits on count, length and text. Each of the three parts has a
 * flag that tells whether it is specified. If it isn't, the part is empty or Unavailable whatever
 * was passed, so look at the flag first: an empty collection that is specified means that the
 * server should hold none.
 */
using System.Collections.ObjectModel;
using System.Text;

namespace Tamberly.Beaconry.Core;

/// <summary>What the push server should hold for this device. Whatever isn't specified stays there as it is.</summary>
public sealed class PushClientDesiredState
{
    /// <summary>
    /// The reader of stored records uses these limits as well, so lowering one makes records that
    /// go beyond it unreadable.
    /// </summary>
    public const int MaximumCollectionCount = 4096;
    /// <summary>
    /// Counted in UTF-16 units, as string.Length does, and not in bytes.
    /// </summary>
    public const int MaximumKeyLength = 4096;
    public const int MaximumTagValueLength = 65_536;

    /// <summary>
    /// Alert, Sound, Badge and Provisional together: 1 + 2 + 4 + 8 = 15.
    /// </summary>
    private const PushAuthorizationFeatures AllAuthorizationFeatures = (PushAuthorizationFeatures)15;

    /// <summary>
    /// Throws on half a surrogate pair. A lenient encoding would put a replacement character there,
    /// and the text would come back changed.
    /// </summary>
    internal static readonly Encoding StrictUtf8 = new UTF8Encoding(encoderShouldEmitUTF8Identifier: false, throwOnInvalidBytes: true);

    /// <param name="revision">Grows with every change that is stored.</param>
    public PushClientDesiredState(
        long revision,
        bool tagsSpecified,
        IReadOnlyDictionary<string, string>? tags,
        bool subscriptionsSpecified,
        IReadOnlyDictionary<string, PushSubscriptionState>? subscriptions,
        bool presentationAuthorizationSpecified = false,
        PushPresentationAuthorizationState presentationAuthorizationState = PushPresentationAuthorizationState.Unavailable,
        PushAuthorizationFeatures presentationAuthorizationFeatures = PushAuthorizationFeatures.None,
        DateTimeOffset presentationAuthorizationObservedAt = default)
    {
        // Zero is allowed; Unspecified has it.
        ArgumentOutOfRangeException.ThrowIfNegative(revision);
        // Runs even if the authorization isn't specified, so an undefined enum value is refused
        // although it would be dropped.
        RequireAuthorization(
            presentationAuthorizationSpecified, presentationAuthorizationState, presentationAuthorizationFeatures,
            presentationAuthorizationObservedAt);
        Revision = revision;
        TagsSpecified = tagsSpecified;
        // Null skips the checks along with the copying: tags that are passed but not specified are
        // dropped unseen, even if they break a rule.
        Tags = CopyTags(tagsSpecified ? tags : null);
        SubscriptionsSpecified = subscriptionsSpecified;
        Subscriptions = CopySubscriptions(subscriptionsSpecified ? subscriptions : null);
        PresentationAuthorizationSpecified = presentationAuthorizationSpecified;
        // Needed before the early return, because the enum's default is NotDetermined, which would
        // look like an answer from the device.
        PresentationAuthorizationState = PushPresentationAuthorizationState.Unavailable;
        if (!presentationAuthorizationSpecified)
            return;
        PresentationAuthorizationState = presentationAuthorizationState;
        PresentationAuthorizationFeatures = presentationAuthorizationFeatures;
        PresentationAuthorizationObservedAt = presentationAuthorizationObservedAt;
    }

    /// <summary>
    /// One shared object, which is fine because nothing in it can change.
    /// </summary>
    public static PushClientDesiredState Unspecified { get; } = new(0, false, null, false, null);

    public long Revision { get; }

    public bool TagsSpecified { get; }

    public IReadOnlyDictionary<string, string> Tags { get; }

    public bool SubscriptionsSpecified { get; }

    public IReadOnlyDictionary<string, PushSubscriptionState> Subscriptions { get; }

    public bool PresentationAuthorizationSpecified { get; }

    public PushPresentationAuthorizationState PresentationAuthorizationState { get; }

    public PushAuthorizationFeatures PresentationAuthorizationFeatures { get; }

    public DateTimeOffset PresentationAuthorizationObservedAt { get; }

    internal bool IsAnythingSpecified => TagsSpecified || SubscriptionsSpecified || PresentationAuthorizationSpecified;

    internal static void RequireAuthorization(
        bool presentationAuthorizationSpecified,
        PushPresentationAuthorizationState presentationAuthorizationState,
        PushAuthorizationFeatures presentationAuthorizationFeatures,
        DateTimeOffset presentationAuthorizationObservedAt)
    {
        if (!Enum.IsDefined(presentationAuthorizationState))
            throw new ArgumentOutOfRangeException(nameof(presentationAuthorizationState));
        // Enum.IsDefined would refuse combinations such as 7, so the bits are checked against the
        // mask: 7 leaves 0 and passes, 16 leaves 16 and throws.
        if ((presentationAuthorizationFeatures & ~AllAuthorizationFeatures) != 0)
            throw new ArgumentOutOfRangeException(nameof(presentationAuthorizationFeatures));
        // Denied and NotDetermined may be specified, as they are answers from a device, but they
        // need the time at which they were observed.
        if (presentationAuthorizationSpecified
            && (presentationAuthorizationState == PushPresentationAuthorizationState.Unavailable
                || presentationAuthorizationObservedAt == default))
            throw new ArgumentException(
                "A specified presentation authorization must be an observed device state.", nameof(presentationAuthorizationSpecified));
    }

    private static ReadOnlyDictionary<string, string> CopyTags(IReadOnlyDictionary<string, string>? source)
    {
        var copy = new Dictionary<string, string>(StringComparer.Ordinal);
        // For a null source the comparison is false, and the loop then runs over an empty map. The
        // count is checked before anything is copied.
        if (source?.Count > MaximumCollectionCount)
            throw new ArgumentException("Too many tags were supplied.", nameof(source));
        foreach (var (key, value) in source ?? ReadOnlyDictionary<string, string>.Empty)
        {
            if (string.IsNullOrWhiteSpace(key))
                throw new ArgumentException("Tag keys cannot be empty.", nameof(source));
            if (value is null)
                throw new ArgumentException("Tag values cannot be null.", nameof(source));
            // Has to come after the null check, since it reads value.Length.
            if (key.Length > MaximumKeyLength || value.Length > MaximumTagValueLength)
                throw new ArgumentException("A tag key or value is too long.", nameof(source));
            RequireWellFormed(key, nameof(source));
            RequireWellFormed(value, nameof(source));
            // A source that lists a key twice isn't refused here; the later value wins.
            copy[key] = value;
        }
        return new ReadOnlyDictionary<string, string>(copy);
    }

    private static ReadOnlyDictionary<string, PushSubscriptionState> CopySubscriptions(
        IReadOnlyDictionary<string, PushSubscriptionState>? source)
    {
        var copy = new Dictionary<string, PushSubscriptionState>(StringComparer.Ordinal);
        if (source?.Count > MaximumCollectionCount)
            throw new ArgumentException("Too many subscriptions were supplied.", nameof(source));
        foreach (var (id, state) in source ?? ReadOnlyDictionary<string, PushSubscriptionState>.Empty)
        {
            if (string.IsNullOrWhiteSpace(id))
                throw new ArgumentException("Subscription IDs cannot be empty.", nameof(source));
            // An undefined state would be written as a bare number, and the store would refuse the
            // whole record when reading it back.
            if (!Enum.IsDefined(state))
                throw new ArgumentException("Subscription state is invalid.", nameof(source));
            if (id.Length > MaximumKeyLength)
                throw new ArgumentException("A subscription ID is too long.", nameof(source));
            RequireWellFormed(id, nameof(source));
            copy[id] = state;
        }
        return new ReadOnlyDictionary<string, PushSubscriptionState>(copy);
    }

    private static void RequireWellFormed(string text, string parameterName)
    {
        try
        {
            // The exception is what counts, not the number. A complete surrogate pair passes, half
            // of one throws.
            StrictUtf8.GetByteCount(text);
        }
        catch (EncoderFallbackException exception)
        {
            throw new ArgumentException("Push desired-state text must contain well-formed UTF-16.", parameterName, exception);
        }
    }
}
