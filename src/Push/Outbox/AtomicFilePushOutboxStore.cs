using System.Collections.Concurrent;
using System.Globalization;
using System.Security.Cryptography;
using Fablet.Engine;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// Keeps the whole queue in one sealed journal, written in turn into two files, so that the state before a write stays readable until the
/// new one is complete. Every operation reads the journal afresh under a lock between processes; several stores may serve one folder.
/// </summary>
public sealed partial class AtomicFilePushOutboxStore : IPushOutboxStore
{
    internal const string JournalSlotAFileName = "endpoint-outbox.v1.a.journal";
    internal const string JournalSlotBFileName = "endpoint-outbox.v1.b.journal";
    internal const string CorruptionMarkerFileName = "endpoint-outbox.v1.blocked";
    internal const string LockFileName = "endpoint-outbox.v1.lock";
    internal const string TemporaryFilePrefix = "endpoint-outbox.v1.";
    internal const string TemporaryFileSuffix = ".tmp";
    internal const string QuarantineDirectoryName = "CorruptOutbox";

    private const int IdBytes = PushOutboxOperation.MaximumOperationIdUtf8Bytes;

    private static readonly ConcurrentDictionary<string, SemaphoreSlim> PathGates = new(StringComparer.OrdinalIgnoreCase);

    private readonly string rootDirectory;
    private readonly string slotAPath;
    private readonly string slotBPath;
    private readonly string blockedPath;
    private readonly string lockPath;
    private readonly string directoryDurabilityAnchor;
    private readonly IPushOutboxProtector protector;
    private readonly PushOutboxStoreOptions options;
    private readonly IPushOutboxFiles files;
    private readonly SemaphoreSlim gate;

    /// <summary>Writes nothing yet.</summary>
    public AtomicFilePushOutboxStore(string rootDirectory, IPushOutboxProtector protector, PushOutboxStoreOptions? options = null)
        : this(rootDirectory, protector, options, PushOutboxDisk.Instance) { }

    internal AtomicFilePushOutboxStore(
        string rootDirectory, IPushOutboxProtector protector, PushOutboxStoreOptions? options, IPushOutboxFiles files)
    {
        if (string.IsNullOrWhiteSpace(rootDirectory) || rootDirectory.Trim() != rootDirectory)
            throw new ArgumentException("An outbox root directory without surrounding whitespace is required.", nameof(rootDirectory));
        ArgumentNullException.ThrowIfNull(protector);
        PushOutboxValidation.RequireIdentifier(
            protector.ProtectorId, "protector.ProtectorId", PushOutboxJournalCodec.MaximumProtectorIdUtf8Bytes);
        this.protector = protector;
        this.options = options ?? new PushOutboxStoreOptions();
        this.files = files;
        this.rootDirectory = PushFileDurability.TrimTrailingSeparators(Path.GetFullPath(rootDirectory));
        slotAPath = Path.Combine(this.rootDirectory, JournalSlotAFileName);
        slotBPath = Path.Combine(this.rootDirectory, JournalSlotBFileName);
        blockedPath = Path.Combine(this.rootDirectory, CorruptionMarkerFileName);
        lockPath = Path.Combine(this.rootDirectory, LockFileName);
        directoryDurabilityAnchor = FindAnchor();
        gate = PathGates.GetOrAdd(this.rootDirectory, static _ => new SemaphoreSlim(1, 1));
    }

    private string FindAnchor()
    {
        var candidate = Path.GetDirectoryName(rootDirectory) ?? rootDirectory;
        for (var i = 0; i < 64 && candidate is not null; i++, candidate = Path.GetDirectoryName(candidate))
            if (files.DirectoryExists(candidate))
                return candidate;
        throw new DirectoryNotFoundException("No existing ancestor is available for durable outbox storage.");
    }

    public Task<PushOutboxRecord> EnqueueAsync(PushOutboxOperation operation, CancellationToken cancellationToken = default) =>
        Run(() => ArgumentNullException.ThrowIfNull(operation), state => Enqueue(state, operation, cancellationToken), cancellationToken);

    private PushOutboxRecord Enqueue(PushOutboxJournalState state, PushOutboxOperation operation, CancellationToken cancellationToken)
    {
        const string behindDeletion = "No operation can be queued after an installation delete barrier.";
        bool IsDeletionQueued() =>
            state.Records.Exists(record => record.Operation.IsDeleteBarrier && record.Operation.InstallationId == operation.InstallationId);

        if (!operation.IsDeleteBarrier && IsDeletionQueued())
            throw new InvalidOperationException(behindDeletion);
        if (state.Records.Find(record => record.Operation.OperationId == operation.OperationId) is { } known)
            return known.Operation.ContentEquals(operation)
                ? known.ToSnapshot()
                : throw new InvalidOperationException("An outbox operation ID was reused with different request content.");
        state.Records.RemoveAll(
            record => record.State == PushOutboxOperationState.Succeeded && PushOutboxOperation.IsEventKind(record.Operation.Kind));
        // What has failed for good is only remembered. A new message matters more.
        while (state.Records.Count >= options.MaximumOperations
            && state.Records.FindIndex(static record => record.State != PushOutboxOperationState.Pending && !record.Operation.IsDeleteBarrier) is >= 0 and var oldest)
            state.Records.RemoveAt(oldest);
        if (state.Records.Count >= options.MaximumOperations)
            throw new InvalidOperationException("The outbox operation-count limit has been reached.");
        if (IsDeletionQueued())
            throw new InvalidOperationException(behindDeletion);
        if (state.NextQueueOrdinal == long.MaxValue)
            throw new InvalidOperationException("The outbox queue ordinal is exhausted.");
        cancellationToken.ThrowIfCancellationRequested();
        var added = new PushOutboxJournalRecord(operation, state.NextQueueOrdinal++);
        added.Steps.AddRange(operation.Steps.Select(step => new PushOutboxJournalStep(step)));
        state.Records.Add(added);
        Save(state);
        return added.ToSnapshot();
    }

    public Task<PushOutboxRecord?> GetAsync(string operationId, CancellationToken cancellationToken = default) => Run(
        () => PushOutboxValidation.RequireIdentifier(operationId, nameof(operationId), IdBytes),
        state => state.Records.Find(record => record.Operation.OperationId == operationId)?.ToSnapshot(),
        cancellationToken);

    public Task<IReadOnlyList<PushOutboxRecord>> ListAsync(CancellationToken cancellationToken = default) => Run(
        null, state => (IReadOnlyList<PushOutboxRecord>)state.Records.ConvertAll(record => record.ToSnapshot()).AsReadOnly(), cancellationToken);

    public Task<int> PruneSucceededAsync(DateTimeOffset completedBefore, CancellationToken cancellationToken = default) => Run(
        () => PushOutboxValidation.ValidateTimestamp(completedBefore, nameof(completedBefore)),
        state =>
        {
            cancellationToken.ThrowIfCancellationRequested();
            var count = state.Records.RemoveAll(record => !record.Operation.IsDeleteBarrier
                && record.State == PushOutboxOperationState.Succeeded
                && record.TerminalAt < completedBefore);
            if (count > 0)
                Save(state);
            return count;
        },
        cancellationToken);

    /// <summary>Checks, waits for both locks, reads the journal and runs the body on it. Never on the main thread.</summary>
    private async Task<T> Run<T>(Action? check, Func<PushOutboxJournalState, T> body, CancellationToken cancellationToken)
    {
        check?.Invoke();
        await gate.WaitAsync(cancellationToken).ConfigureAwait(false);
        try
        {
            if (SynchronizationContext.Current is not null)
                await Task.CompletedTask.ConfigureAwait(ConfigureAwaitOptions.ForceYielding);
            files.CreateDirectory(rootDirectory);
            using (await AcquireLock(cancellationToken).ConfigureAwait(false))
                return body(Load());
        }
        finally
        {
            gate.Release();
        }
    }

    private async Task<IDisposable> AcquireLock(CancellationToken cancellationToken)
    {
        try
        {
            return await PushFileLock.WaitAsync(() => files.Lock(lockPath), cancellationToken).ConfigureAwait(false);
        }
        catch (IOException exception)
        {
            throw new IOException("The outbox journal lock could not be acquired within ten seconds.", exception);
        }
    }

    private PushOutboxJournalState Load()
    {
        // A journal that is readable now may still lie under its name in memory only.
        files.FlushHierarchy(rootDirectory, directoryDurabilityAnchor);
        PushOutboxJournalState? newest = null;
        var damaged = new List<string>();
        foreach (var path in new[] { slotAPath, slotBPath })
        {
            if (!files.Exists(path))
                continue;
            try
            {
                var state = ReadSlot(path);
                if (newest is null || state.Generation > newest.Generation)
                    newest = state;
            }
            catch (PushOutboxCorruptionException exception)
            {
                Log.Error($"[AtomicFilePushOutboxStore] {path} is damaged and goes to {QuarantineDirectoryName}: {exception.Message}");
                damaged.Add(path);
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                throw new IOException("The outbox journal could not be read.", exception);
            }
        }
        damaged.ForEach(Quarantine);
        // Left by versions that stopped for good when both files were damaged.
        Quarantine(blockedPath);
        QuarantineTemporaryFiles();
        if (newest is null && damaged.Exists(files.Exists))
            throw new IOException("The damaged outbox journal could not be moved aside.");
        return newest ?? new PushOutboxJournalState();
    }

    private PushOutboxJournalState ReadSlot(string path)
    {
        var content = files.Read(path, options.MaximumJournalBytes);
        try
        {
            var state = PushOutboxJournalCodec.Decode(content, protector, options);
            return SlotOf(state.Generation) == path
                ? state
                : throw new PushOutboxCorruptionException("An outbox journal generation is in the wrong atomic slot.");
        }
        finally
        {
            CryptographicOperations.ZeroMemory(content);
        }
    }

    private string SlotOf(long generation) => generation % 2 == 0 ? slotAPath : slotBPath;

    private void Quarantine(string path)
    {
        if (!files.Exists(path))
            return;
        var folder = Path.Combine(rootDirectory, QuarantineDirectoryName);
        var time = DateTime.UtcNow.ToString("yyyyMMddHHmmssfff", CultureInfo.InvariantCulture);
        try
        {
            files.CreateDirectory(folder);
            files.Move(path, Path.Combine(folder, $"{Path.GetFileName(path)}.{time}.{Guid.NewGuid():N}.corrupt"));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // The file stays where it is and is refused again next time.
        }
    }

    private void QuarantineTemporaryFiles()
    {
        try
        {
            foreach (var path in files.Find(rootDirectory, TemporaryFilePrefix + "*" + TemporaryFileSuffix))
                Quarantine(path);
        }
        catch (IOException)
        {
            // Temporary files do no harm.
        }
    }

    private void Save(PushOutboxJournalState state)
    {
        if (state.Generation == long.MaxValue)
            throw new InvalidOperationException("The outbox journal generation is exhausted.");
        state.Generation++;
        var content = PushOutboxJournalCodec.Encode(state, protector, options);
        var temporaryPath = Path.Combine(rootDirectory, $"{TemporaryFilePrefix}{Guid.NewGuid():N}{TemporaryFileSuffix}");
        try
        {
            files.WriteNew(temporaryPath, content);
            RequireWritten(temporaryPath, content);
            files.Move(temporaryPath, SlotOf(state.Generation));
            files.FlushHierarchy(rootDirectory, directoryDurabilityAnchor);
        }
        catch
        {
            TryDelete(temporaryPath);
            throw;
        }
        finally
        {
            CryptographicOperations.ZeroMemory(content);
        }
    }

    /// <summary>An operation is answered only when the disk gives back what it was given.</summary>
    private void RequireWritten(string path, byte[] content)
    {
        byte[]? written = null;
        try
        {
            written = files.Read(path, options.MaximumJournalBytes);
        }
        catch (PushOutboxCorruptionException)
        {
            // Fewer bytes than were written.
        }
        if (!content.AsSpan().SequenceEqual(written))
            throw new IOException("The outbox journal was not written as it should be.");
        CryptographicOperations.ZeroMemory(written);
    }

    private void TryDelete(string path)
    {
        try
        {
            if (files.Exists(path))
                files.Delete(path);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // The next load moves the file aside.
        }
    }
}
