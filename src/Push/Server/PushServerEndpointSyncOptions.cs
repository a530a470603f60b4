using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.ServerClient;

public sealed class PushServerEndpointSyncOptions
{
    /// <param name="leaseDuration">For how long the worker claims an operation.</param>
    /// <param name="idlePollInterval">The pause after a failure, and while somebody else works on the outbox.</param>
    /// <param name="completionPollInterval">Between the first looks for an operation's end.</param>
    /// <param name="succeededRetention">How long finished operations are kept.</param>
    /// <param name="clientMetadata">What is known of the device before anything was queued.</param>
    public PushServerEndpointSyncOptions(
        TimeSpan? leaseDuration = null, TimeSpan? idlePollInterval = null, TimeSpan? completionPollInterval = null,
        TimeSpan? succeededRetention = null, PushClientMetadata? clientMetadata = null)
    {
        LeaseDuration = leaseDuration ?? TimeSpan.FromMinutes(10);
        IdlePollInterval = idlePollInterval ?? TimeSpan.FromSeconds(1);
        CompletionPollInterval = completionPollInterval ?? TimeSpan.FromMilliseconds(250);
        SucceededRetention = succeededRetention ?? TimeSpan.FromDays(7);
        ClientMetadata = clientMetadata;
        if (!IsWithin(LeaseDuration, AtomicFilePushOutboxStore.MinimumLeaseDuration, AtomicFilePushOutboxStore.MaximumLeaseDuration))
            throw new ArgumentOutOfRangeException(nameof(leaseDuration), "The worker lease must be between one second and one hour.");
        if (!IsWithin(IdlePollInterval, TimeSpan.FromMilliseconds(50), TimeSpan.FromMinutes(1)))
            throw new ArgumentOutOfRangeException(nameof(idlePollInterval));
        if (!IsWithin(CompletionPollInterval, TimeSpan.FromMilliseconds(25), TimeSpan.FromSeconds(10)))
            throw new ArgumentOutOfRangeException(nameof(completionPollInterval));
        if (!IsWithin(SucceededRetention, TimeSpan.FromHours(1), TimeSpan.FromDays(30)))
            throw new ArgumentOutOfRangeException(nameof(succeededRetention));
    }

    public TimeSpan LeaseDuration { get; }

    public TimeSpan IdlePollInterval { get; }

    public TimeSpan CompletionPollInterval { get; }

    public TimeSpan SucceededRetention { get; }

    public PushClientMetadata? ClientMetadata { get; }

    private static bool IsWithin(TimeSpan value, TimeSpan minimum, TimeSpan maximum) => value >= minimum && value <= maximum;

    /// <summary>One exchange with the server must end while the operation is still claimed.</summary>
    internal void ValidateFor(PushServerClientOptions clientOptions)
    {
        if (LeaseDuration <= clientOptions.RequestTimeout + TimeSpan.FromSeconds(5))
            throw new ArgumentException("The outbox lease must exceed the HTTP timeout by more than five seconds.", "leaseDuration");
    }
}
