namespace Quorvel.Assets;

/// <summary>Fetches lobby pictures when they are first seen: a few at once, in the order in which they were asked for.</summary>
public sealed class CardDownloadHelper : IDisposable
{
    private const int MostAtOnce = 3;
    private const float LongestPause = 30;

    private readonly Dictionary<string, Download> downloads = [];
    private readonly Queue<Download> waiting = [];
    private readonly List<Download> working = [];
    private readonly List<Download> postponed = [];

    /// <param name="token">The picture's path.</param>
    public delegate void OnDownloadComplete(string token);

    /// <summary>Takes over the downloader. A picture that is on its way already is fetched once and told to everybody.</summary>
    /// <param name="owner">Once it is gone, it isn't called.</param>
    /// <returns>False: something is missing, and nothing was taken over.</returns>
    public bool AddDownloader(ICardDownloader? downloader, string? token, EngineObject? owner, OnDownloadComplete? completeCallback)
    {
        if (downloader is null || string.IsNullOrEmpty(token) || !owner.Alive() || completeCallback is null)
            return false;
        if (!downloads.TryGetValue(token, out var download))
        {
            downloads[token] = download = new Download(token, downloader);
            waiting.Enqueue(download);
            Trace("Enqueue", download);
        }
        else
        {
            Log.Warning($"[CardDownload][Diag] Duplicate token={token} newDownloader={downloader.DebugId} pending={waiting.Contains(download)} "
                + $"working={working.Contains(download)} callbacksBefore={download.Listeners.Count} pendingCount={waiting.Count} workingCount={working.Count}");
            if (download.Downloader != downloader)
            {
                Log.Info($"[CardDownload][Diag] DisposeDuplicate token={token} downloader={downloader.DebugId}");
                downloader.Dispose();
            }
        }
        download.Listeners.Add((owner, completeCallback));
        return true;
    }

    /// <summary>After a fault other pictures go first. This one is tried again as long as somebody wants it, each time a little later.</summary>
    public void Postpone(string token)
    {
        if (!downloads.TryGetValue(token, out var download) || !working.Remove(download))
            return;
        download.Faults++;
        download.NextTry = Time.RealNow + Math.Min(LongestPause, 1 << Math.Min(download.Faults, 5));
        postponed.Add(download);
        Trace("Postpone", download);
    }

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        for (var i = 0; i < working.Count; i++)
            if (working[i].Downloader.IsCompleted)
                Finish(working[i--]);
        for (var i = 0; i < postponed.Count; i++)
            if (Time.RealNow >= postponed[i].NextTry)
            {
                var due = postponed[i];
                postponed.RemoveAt(i--);
                if (due.Listeners.Exists(static listener => listener.Owner.Alive()))
                    waiting.Enqueue(due);
                else
                    Finish(due);
            }
        while (working.Count < MostAtOnce && waiting.TryDequeue(out var next))
        {
            working.Add(next);
            Trace("Start", next);
            if (next.Faults == 0)
                next.Downloader.Run();
            else
                next.Downloader.Resume();
        }
    }

    /// <summary>Ends all downloads without telling anybody.</summary>
    public void Dispose()
    {
        foreach (var download in downloads.Values)
            download.Downloader.Dispose();
        downloads.Clear();
        waiting.Clear();
        working.Clear();
        postponed.Clear();
    }

    private void Finish(Download download)
    {
        // First, so that a listener can ask for the same picture again.
        working.Remove(download);
        downloads.Remove(download.Token);
        Trace("Complete", download);
        download.Downloader.Dispose();
        foreach (var (owner, callback) in download.Listeners)
            if (owner.Alive())
                callback(download.Token);
    }

    private void Trace(string step, Download download) =>
        Log.Info($"[CardDownload][Diag] {step} token={download.Token} downloader={download.Downloader.DebugId} pendingCount={waiting.Count} workingCount={working.Count}");

    private sealed record Download(string Token, ICardDownloader Downloader)
    {
        public List<(EngineObject Owner, OnDownloadComplete Callback)> Listeners { get; } = [];

        public int Faults { get; set; }

        public double NextTry { get; set; }
    }
}

/// <summary>Fetches a picture's files. Disposing it ends the download.</summary>
public interface ICardDownloader : IDisposable
{
    /// <summary>Names the downloader in the log.</summary>
    long DebugId { get; }

    bool IsCompleted { get; }

    void Run();

    /// <summary>Goes on after a fault.</summary>
    void Resume();
}
