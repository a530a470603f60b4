/*
 * Keeps files in memory to test the outbox store against a disk that fails at a chosen call. Each
 * change is made to names, which the running store sees, and queued in unflushed; FlushHierarchy
 * copies names to lasting and empties the queue. So lasting with the queued changes applied in
 * order gives names. A test sets Fault and CallsUntilFault first, and after a power cut must call
 * Restart before the counted calls work again.
 */
using Tamberly.Beaconry.ServerClient;

namespace Fablet.PushTests.Outbox;

internal sealed class PowerCutException : Exception;

internal enum DiskFault
{
    PowerCut,
    Full,
    /// <summary>
    /// A write with this fault reports success. When the fault lands on another call, that call
    /// throws an IOException, as with Full.
    /// </summary>
    FlippedBit,
}

/// <summary>
/// A disk in memory that knows what it has written for good. At the chosen call it fails; after a power cut only that is left, and as many
/// of the later renames as chance wills.
/// </summary>
internal sealed class FailingDisk(Random random) : IPushOutboxFiles
{
    private Dictionary<string, byte[]> names = [];
    private Dictionary<string, byte[]> lasting = [];
    private readonly List<Action<Dictionary<string, byte[]>>> unflushed = [];
    private bool isOff;

    /// <summary>Counted down with each call.</summary>
    public int CallsUntilFault { get; set; } = int.MaxValue;

    public DiskFault Fault { get; set; }

    public bool HasFailed { get; private set; }

    public IReadOnlyDictionary<string, byte[]> Files => names;

    public void Restart()
    {
        // Next excludes its upper bound, so from none to all of the queued changes survive. They
        // are taken from the oldest on, because a move needs the write before it.
        foreach (var change in unflushed.Take(random.Next(unflushed.Count + 1)))
            change(lasting);
        names = new Dictionary<string, byte[]>(lasting);
        unflushed.Clear();
        isOff = HasFailed = false;
        CallsUntilFault = int.MaxValue;
    }

    private bool FailsNow()
    {
        if (isOff)
            throw new PowerCutException();
        // A count of 1 fails the very next call. After the fault the count drops below zero, so a
        // disk that is not off works again.
        if (--CallsUntilFault != 0)
            return false;
        HasFailed = true;
        isOff = Fault == DiskFault.PowerCut;
        return true;
    }

    private void Call()
    {
        if (!FailsNow())
            return;
        throw Fault == DiskFault.PowerCut ? new PowerCutException() : new IOException("No space left on device");
    }

    private void Change(Action<Dictionary<string, byte[]>> change)
    {
        // The same delegate may run a second time on lasting in Restart, so it must depend on
        // nothing but the files it is given.
        change(names);
        unflushed.Add(change);
    }

    public bool DirectoryExists(string path) => true;

    public void CreateDirectory(string path) => Call();

    public bool Exists(string path) => names.ContainsKey(path);

    public byte[] Read(string path, int maximumBytes)
    {
        Call();
        return names[path].Length > 0 ? (byte[])names[path].Clone() : throw new PushOutboxCorruptionException("empty");
    }

    public void WriteNew(string path, byte[] content)
    {
        // The flip below changes this copy and leaves the caller's buffer whole.
        var written = (byte[])content.Clone();
        if (!FailsNow())
        {
            Change(files => files.Add(path, written));
            return;
        }
        if (Fault == DiskFault.FlippedBit)
        {
            written[random.Next(written.Length)] ^= (byte)(1 << random.Next(8));
            Change(files => files.Add(path, written));
            return;
        }
        // Next stays below the length, so at least the last byte is missing.
        var torn = written[..random.Next(written.Length)];
        Change(files => files.Add(path, torn));
        throw isOff ? new PowerCutException() : new IOException("No space left on device");
    }

    public void Move(string from, string to)
    {
        Call();
        Change(files =>
        {
            if (files.Remove(from, out var content))
                files[to] = content;
        });
    }

    public void Delete(string path)
    {
        Call();
        Change(files => files.Remove(path));
    }

    public string[] Find(string directory, string pattern)
    {
        Call();
        // The result is an array of its own, so the caller can delete the files it found while
        // looping over them.
        return [.. names.Keys.Where(path => Path.GetDirectoryName(path) == directory && path.EndsWith(".tmp"))];
    }

    public void FlushHierarchy(string directory, string inclusiveAncestor)
    {
        // A fault strikes before anything has been made lasting.
        Call();
        unflushed.Clear();
        lasting = new Dictionary<string, byte[]>(names);
    }

    public IDisposable Lock(string path) => new MemoryStream();
}
