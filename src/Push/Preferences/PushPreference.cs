using Fablet.Engine;

namespace Tamberly.Beaconry.Core;

/// <summary>
/// One entry of the preferences, which belong to the main thread: work from other threads waits for it. What was written is on the disk, or
/// the entry is as it was.
/// </summary>
internal sealed class PushPreference
{
    private static readonly Lock PersistenceGate = new();

    private readonly string key;
    private readonly SynchronizationContext mainThread;
    private readonly int mainThreadId = Environment.CurrentManagedThreadId;

    /// <param name="alternative">What would do on other threads.</param>
    public PushPreference(string storageKey, string owner, string alternative)
    {
        if (string.IsNullOrWhiteSpace(storageKey))
            throw new ArgumentException("Storage key cannot be empty.", nameof(storageKey));
        key = storageKey.Trim();
        mainThread = SynchronizationContext.Current ?? throw new InvalidOperationException(
            $"{owner} must be constructed on the Orvane main thread while its SynchronizationContext is installed. "
            + $"Construct PushClient on the Orvane main thread or inject a background-thread-safe {alternative}.");
    }

    /// <summary>Null: there is none. Writing null deletes it.</summary>
    /// <exception cref="IOException">It could not be written.</exception>
    public string? Text
    {
        get => Preferences.Has(key) ? Preferences.GetText(key) : null;
        set
        {
            var before = Text;
            Set(value);
            if (Preferences.Save())
                return;
            Set(before);
            throw new IOException("The preferences could not be saved.");
        }
    }

    private void Set(string? value)
    {
        if (value is null)
            Preferences.Delete(key);
        else
            Preferences.SetText(key, value);
    }

    /// <summary>At once on the main thread. Elsewhere it ends when the main thread has done it.</summary>
    public Task<T> Run<T>(Func<T> work, CancellationToken cancellationToken)
    {
        var completion = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        if (Environment.CurrentManagedThreadId == mainThreadId)
        {
            cancellationToken.ThrowIfCancellationRequested();
            Complete();
        }
        else
        {
            mainThread.Post(
                _ =>
                {
                    if (cancellationToken.IsCancellationRequested)
                        completion.TrySetCanceled(cancellationToken);
                    else
                        Complete();
                },
                null);
        }
        return completion.Task;

        void Complete()
        {
            try
            {
                lock (PersistenceGate)
                    completion.TrySetResult(work());
            }
            catch (Exception exception)
            {
                completion.TrySetException(exception);
            }
        }
    }

    public Task Run(Action work, CancellationToken cancellationToken) => Run(
        () =>
        {
            work();
            return true;
        },
        cancellationToken);
}
