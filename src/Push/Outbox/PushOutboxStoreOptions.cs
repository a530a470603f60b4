/*
 * Holds the two limits of an outbox, a count of operations and a size in bytes; the constructor
 * checks both once and nothing can change them afterwards, so an instance in hand is within its
 * ranges.
 */
namespace Tamberly.Beaconry.ServerClient;

/// <summary>How large an outbox may grow.</summary>
public sealed class PushOutboxStoreOptions
{
    public const int DefaultMaximumOperations = 1024;
    public const int AbsoluteMaximumOperations = 16_384;
    public const int DefaultMaximumJournalBytes = 8_388_608;
    public const int AbsoluteMaximumJournalBytes = 67_108_864;

    public PushOutboxStoreOptions(int maximumOperations = DefaultMaximumOperations, int maximumJournalBytes = DefaultMaximumJournalBytes)
    {
        if (maximumOperations is < 1 or > AbsoluteMaximumOperations)
            throw new ArgumentOutOfRangeException(nameof(maximumOperations));
        // Both bounds are allowed values: 4096 passes and 4095 throws.
        if (maximumJournalBytes is < 4096 or > AbsoluteMaximumJournalBytes)
            throw new ArgumentOutOfRangeException(nameof(maximumJournalBytes));
        MaximumOperations = maximumOperations;
        MaximumJournalBytes = maximumJournalBytes;
    }

    public int MaximumOperations { get; }

    /// <summary>Of the file, sealed.</summary>
    public int MaximumJournalBytes { get; }
}
