namespace Quorvel.Assets;

/// <summary>The files that came with the program, by relative path with slashes. Read only.</summary>
public static class StreamingAssetsUtil
{
    private static readonly Dictionary<string, ExtractTask> Tasks = [];

    public static bool Exists(string relativePath) => File.Exists(GetFullPath(relativePath));

    /// <summary>Null for what isn't there.</summary>
    public static string? ReadAllText(string relativePath) => ReadAllBytes(relativePath) is { } bytes ? System.Text.Encoding.UTF8.GetString(bytes) : null;

    /// <summary>Null for what isn't there.</summary>
    public static byte[]? ReadAllBytes(string relativePath)
    {
        try
        {
            return File.ReadAllBytes(GetFullPath(relativePath));
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    /// <exception cref="IOException">There is no such file.</exception>
    public static Stream OpenReadStream(string relativePath) => File.OpenRead(GetFullPath(relativePath));

    /// <param name="crc">0 is not compared.</param>
    /// <param name="offset">Where the bundle begins in the file.</param>
    /// <returns>Null with a log line when it can't be opened.</returns>
    public static Bundle? ReadAssetBundle(string relativePath, uint crc, long offset) => Bundle.Load(GetFullPath(relativePath), crc, offset);

    /// <summary>Null for what is missing or no picture.</summary>
    public static Texture? ReadTexture(string relativePath) => ReadAllBytes(relativePath) is { } file ? PictureFile.Decode(file) : null;

    /// <summary>Ogg Vorbis; null for what is missing.</summary>
    public static EncodedSound? ReadAudioClip(string relativePath) => ReadAllBytes(relativePath) is { } file ? new EncodedSound(file) : null;

    public static string GetUrl(string relativePath) => new Uri(GetFullPath(relativePath)).AbsoluteUri;

    public static string GetFullPath(string relativePath) => Storage.PackagedFolder + "/" + relativePath;

    /// <summary>Files and folders directly in the folder, each with the folder's path.</summary>
    public static string[] ListFiles(string relativePath) => new DirectoryInfo(GetFullPath(relativePath)) is { Exists: true } folder
        ? [.. folder.EnumerateFileSystemInfos().Select(entry => $"{relativePath}/{entry.Name}")]
        : [];

    // Extraction of the base pack, on a thread of its own

    /// <param name="relativePath">Of the pack.</param>
    /// <param name="md5s">Of the wanted bundles; the other lists tell where each goes.</param>
    /// <returns>The task's id.</returns>
    public static string StartExtractLocalBaseTask(string relativePath, string[] md5s, string[] finalFullPaths, string[] tempFullPaths)
    {
        var targets = new Dictionary<string, LocalBaseBinExtractor.BundleWriteTarget>();
        for (var i = 0; i < md5s.Length; i++)
            targets[md5s[i]] = new(finalFullPaths[i], tempFullPaths[i]);
        var id = Guid.NewGuid().ToString("N");
        Tasks[id] = new ExtractTask(GetFullPath(relativePath), targets);
        return id;
    }

    /// <summary>False for an unknown task, which counts as failed.</summary>
    public static bool TryGetExtractLocalBaseTaskState(string taskId, out bool completed, out bool success, out int processedBundleCount, out int expectedBundleCount,
        out long bytesRead, out string errorMessage)
    {
        if (!Tasks.TryGetValue(taskId, out var task))
        {
            (completed, success, processedBundleCount, expectedBundleCount, bytesRead, errorMessage) = (true, false, 0, 0, 0, "InvalidTaskState");
            return false;
        }
        (completed, success) = (task.Work.IsCompleted, task.Work.IsCompletedSuccessfully);
        (processedBundleCount, expectedBundleCount, bytesRead) = (task.Processed, task.Expected, task.BytesRead);
        errorMessage = task.Work.Exception?.InnerException?.Message ?? (task.Work.IsCanceled ? "Cancelled" : "");
        return true;
    }

    public static void CancelExtractLocalBaseTask(string taskId) => Tasks.GetValueOrDefault(taskId)?.Stop.Cancel();

    /// <summary>Forgets the task, and ends it if it still runs.</summary>
    public static void CleanupExtractLocalBaseTask(string taskId)
    {
        if (Tasks.Remove(taskId, out var task))
            task.Stop.Cancel();
    }

    private sealed class ExtractTask
    {
        private volatile int processed;
        private long bytesRead;

        public ExtractTask(string pack, Dictionary<string, LocalBaseBinExtractor.BundleWriteTarget> targets)
        {
            Expected = targets.Count;
            Work = Task.Run(() =>
            {
                using var stream = new FileStream(pack, FileMode.Open, FileAccess.Read, FileShare.Read, 1 << 16);
                LocalBaseBinExtractor.ExtractMissingBundles(stream, targets, Count, Stop.Token);
            });
        }

        public Task Work { get; }

        public CancellationTokenSource Stop { get; } = new();

        public int Expected { get; }

        public int Processed => processed;

        public long BytesRead => Interlocked.Read(ref bytesRead);

        private void Count(long bytes)
        {
            processed++;
            Interlocked.Exchange(ref bytesRead, bytes);
        }
    }
}
