namespace Tamberly.Beaconry.ServerClient;

/// <summary>What the outbox asks of the disk. Tests put a failing one in its place.</summary>
internal interface IPushOutboxFiles
{
    bool DirectoryExists(string path);

    void CreateDirectory(string path);

    bool Exists(string path);

    /// <summary>The whole file.</summary>
    /// <exception cref="PushOutboxCorruptionException">It is empty, or larger than allowed.</exception>
    byte[] Read(string path, int maximumBytes);

    /// <summary>On the disk when it returns, if not yet under its name for good.</summary>
    void WriteNew(string path, byte[] content);

    /// <summary>Replaces what is there in one step.</summary>
    void Move(string from, string to);

    void Delete(string path);

    string[] Find(string directory, string pattern);

    void FlushHierarchy(string directory, string inclusiveAncestor);

    /// <exception cref="IOException">Somebody else holds it.</exception>
    IDisposable Lock(string path);
}

internal sealed class PushOutboxDisk : IPushOutboxFiles
{
    public static PushOutboxDisk Instance { get; } = new();

    public bool DirectoryExists(string path) => Directory.Exists(path);

    public void CreateDirectory(string path) => Directory.CreateDirectory(path);

    public bool Exists(string path) => File.Exists(path);

    public byte[] Read(string path, int maximumBytes)
    {
        using var stream = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read, 1, FileOptions.SequentialScan);
        if (stream.Length < 1 || stream.Length > maximumBytes)
            throw new PushOutboxCorruptionException("An outbox journal file has an invalid size.");
        var content = new byte[stream.Length];
        if (stream.ReadAtLeast(content, content.Length, throwOnEndOfStream: false) < content.Length)
            throw new PushOutboxCorruptionException("An outbox journal file ended unexpectedly.");
        return content;
    }

    public void WriteNew(string path, byte[] content)
    {
        using var stream = new FileStream(path, FileMode.CreateNew, FileAccess.Write, FileShare.None, 4096, FileOptions.WriteThrough);
        stream.Write(content);
        stream.Flush(flushToDisk: true);
    }

    public void Move(string from, string to) => File.Move(from, to, overwrite: true);

    public void Delete(string path) => File.Delete(path);

    public string[] Find(string directory, string pattern) => Directory.GetFiles(directory, pattern);

    public void FlushHierarchy(string directory, string inclusiveAncestor) =>
        PushFileDurability.FlushHierarchy(directory, inclusiveAncestor);

    public IDisposable Lock(string path) => PushFileLock.Open(path);
}
