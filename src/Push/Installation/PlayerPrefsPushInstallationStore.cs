using System.Globalization;

namespace Tamberly.Beaconry.Core;

/// <summary>Keeps a random id and the last client sequence in the preferences. To be made on the main thread.</summary>
public sealed class PlayerPrefsPushInstallationStore : IPushInstallationStore
{
    public const string DefaultStorageKey = "com.tamberly.beaconry.core.installation-state.v1";

    private const string RecordVersion = "v1";

    private readonly PushPreference preference;

    public PlayerPrefsPushInstallationStore(string storageKey = DefaultStorageKey) =>
        preference = new PushPreference(storageKey, nameof(PlayerPrefsPushInstallationStore), nameof(IPushInstallationStore));

    public Task<string> GetOrCreateInstallationIdAsync(CancellationToken cancellationToken) =>
        preference.Run(() => Read()?.InstallationId ?? Renew(), cancellationToken);

    public Task<string> RotateInstallationIdAsync(CancellationToken cancellationToken) => preference.Run(Renew, cancellationToken);

    public Task<long> NextClientSequenceAsync(CancellationToken cancellationToken) => preference.Run(
        () =>
        {
            if (Read() is not { } state)
                throw InMemoryPushInstallationStore.NoInstallation();
            var next = checked(state.ClientSequence + 1);
            Write(state with { ClientSequence = next });
            return next;
        },
        cancellationToken);

    public Task ClearAsync(CancellationToken cancellationToken) => preference.Run(() => { preference.Text = null; }, cancellationToken);

    private string Renew()
    {
        var id = Guid.NewGuid().ToString("D");
        Write(new InstallationState(id, 0));
        return id;
    }

    private void Write(InstallationState state) =>
        preference.Text = string.Create(CultureInfo.InvariantCulture, $"{RecordVersion}|{state.InstallationId}|{state.ClientSequence}");

    private InstallationState? Read() =>
        preference.Text?.Split('|') is [RecordVersion, { Length: 36 } id, var digits] && Guid.TryParseExact(id, "D", out var parsed)
        && long.TryParse(digits, NumberStyles.None, CultureInfo.InvariantCulture, out var sequence)
            ? new InstallationState(parsed.ToString("D"), sequence)
            : null;

    private readonly record struct InstallationState(string InstallationId, long ClientSequence);
}

/// <summary>Forgets everything with the program. Any thread.</summary>
public sealed class InMemoryPushInstallationStore : IPushInstallationStore
{
    private readonly Lock gate = new();
    private string? installationId;
    private long clientSequence;

    internal static InvalidOperationException NoInstallation() =>
        new("An installation ID must be created before allocating a client sequence.");

    public Task<string> GetOrCreateInstallationIdAsync(CancellationToken cancellationToken) =>
        Run(() => installationId ??= Guid.NewGuid().ToString("D"), cancellationToken);

    public Task<string> RotateInstallationIdAsync(CancellationToken cancellationToken) => Run(
        () =>
        {
            clientSequence = 0;
            return installationId = Guid.NewGuid().ToString("D");
        },
        cancellationToken);

    public Task<long> NextClientSequenceAsync(CancellationToken cancellationToken) => Run(
        () => installationId is null ? throw NoInstallation() : clientSequence = checked(clientSequence + 1), cancellationToken);

    public Task ClearAsync(CancellationToken cancellationToken) => Run(
        () =>
        {
            (installationId, clientSequence) = (null, 0);
            return true;
        },
        cancellationToken);

    private Task<T> Run<T>(Func<T> work, CancellationToken cancellationToken)
    {
        cancellationToken.ThrowIfCancellationRequested();
        lock (gate)
            return Task.FromResult(work());
    }
}
