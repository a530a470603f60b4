using System.Collections;

namespace Quorvel.Assets;

/// <summary>
/// Fetches a batch of content files, several at once: add a job for each, wait for <see cref="Prepare"/>, which tells how much there is
/// to fetch, then <see cref="Run"/>. A failure pauses the whole batch until <see cref="Resume"/> or <see cref="Stop"/>. Main thread, as are
/// all callbacks; the files arrive on others, also while the program is minimised.
/// </summary>
public sealed partial class AssetDownloader : ICardDownloader
{
    private const int ConnectTimeoutSeconds = 20, ReadWriteTimeoutSeconds = 10;

    /// <summary>
    /// How long the host may take for its answer and for each part of a file. Retry: how long to wait before another attempt, times the number
    /// of attempts.
    /// </summary>
    internal static (TimeSpan Answer, TimeSpan Read, TimeSpan Retry) Times { get; set; } =
        (TimeSpan.FromSeconds(ConnectTimeoutSeconds), TimeSpan.FromSeconds(ReadWriteTimeoutSeconds), TimeSpan.FromSeconds(1));

    private static long nextDownloaderId;

    private readonly Lock gate = new();
    private readonly int downloadingQueueSize;
    private readonly List<Job> downloadingJobs = [];
    private readonly List<Job> errorJobs = [];

    private List<Job> pendingJobs = [];

    /// <summary>Those of the last preparation.</summary>
    private List<Job> preparedJobs = [];

    private Task? preparation;
    private Action? onComplete;
    private Action<int, string>? onErrorPaused;
    private Job? failedFirst;
    private bool isRunning;

    private AssetDownloader(int downloadQueueSize, Action? onFinished, Action<int, string>? onError)
    {
        downloadingQueueSize = Math.Max(1, downloadQueueSize);
        onComplete = onFinished;
        onErrorPaused = onError;
    }

    public long DebugId { get; } = ++nextDownloaderId;

    /// <summary>Every file is there. Cleared by <see cref="Run"/>.</summary>
    public bool IsCompleted { get; private set; }

    /// <summary>Bytes that are missing, once prepared.</summary>
    public long TotalDownloadSize => preparedJobs.Sum(static job => job.RequiredBytes);

    /// <summary>Once prepared: every file was there already.</summary>
    public bool HasAll => preparedJobs.TrueForAll(static job => job.IsDownloaded);

    /// <summary>0 to 1.</summary>
    public float Progress => TotalDownloadSize is > 0 and var all ? preparedJobs.Sum(static job => job.DownloadedBytes) / (float)all : 1;

    /// <param name="capacity">How many jobs will come, roughly.</param>
    /// <param name="downloadQueueSize">How many files are fetched at once.</param>
    /// <param name="onFinished">Called once, when every file is there.</param>
    /// <param name="onError">Called when a failure has paused the batch: HTTP status or 0, and what happened.</param>
    public static AssetDownloader CreateDownloader(int capacity, int downloadQueueSize, Action? onFinished, Action<int, string>? onError)
    {
        var downloader = new AssetDownloader(downloadQueueSize, onFinished, onError) { pendingJobs = new List<Job>(capacity) };
        Log.Info($"[AssetDownloader][Diag] CreateDownloader downloader={downloader.DebugId} capacity={capacity} queue={downloadQueueSize}");
        return downloader;
    }

    /// <summary>Where a downloaded file lies on this device.</summary>
    public static string GetPersistentFullPath(string relativePath) => PersistentFileUtil.GetFullPath(relativePath);

    /// <param name="jobKey">The file's path on the host.</param>
    /// <returns>Somebody is fetching it, or has failed to and will try again.</returns>
    public static bool IsJobActive(string jobKey) => Job.IsActive(jobKey);

    /// <param name="onJobComplete">Called when the file is on the disk and proven right.</param>
    public void CreateBundleJob(BundleInfo bundle, Action? onJobComplete) => Add(BundleInfo.Folder,
        new Job(DebugId, static () => ResUrl, $"/{bundle.region}/{bundle.path}_{bundle.md5}", bundle.RelativePath, bundle.md5, bundle.eSize, isScrambled: true, onJobComplete));

    /// <param name="platform">The folder of the sounds on the host.</param>
    /// <param name="onJobComplete">Called when the file is on the disk and proven right.</param>
    public void CreateAudioJob(string platform, AurivoxSoundBankInfo bank, Action? onJobComplete) => Add(AurivoxAudioManager.BankFolder,
        new Job(DebugId, static () => AudioUrl, $"/{platform}/{bank.FileName}", bank.RelativePath, bank.md5 ?? "", bank.size, isScrambled: false, onJobComplete));

    /// <summary>Finds the files that are there already, and sums what is missing.</summary>
    public IEnumerator Prepare()
    {
        yield return preparation ??= PrepareJobs();
        // Who finds that there is nothing to fetch may stop the batch at once, and no callback would come any more.
        foreach (var job in preparedJobs.Where(static job => job.IsDownloaded))
            job.Finish();
    }

    public void Run()
    {
        IsCompleted = false;
        isRunning = true;
        _ = StartWhenPrepared();

        async Task StartWhenPrepared()
        {
            await (preparation ??= PrepareJobs()).ConfigureAwait(false);
            StartJobs();
        }
    }

    /// <summary>Goes on after a failure.</summary>
    public void Resume()
    {
        lock (gate)
        {
            // What the host refuses waits until the others are through.
            pendingJobs = [.. errorJobs.Where(static job => job.ResponseCode == 0), .. pendingJobs, .. errorJobs.Where(static job => job.ResponseCode != 0)];
            errorJobs.ForEach(static job => job.Unpause());
            errorJobs.Clear();
            failedFirst = null;
        }
        StartJobs();
    }

    /// <summary>For good. No callback comes any more; what has been fetched of a file stays for the next time.</summary>
    public void Stop()
    {
        lock (gate)
        {
            isRunning = false;
            foreach (var job in (Job[])[.. preparedJobs, .. pendingJobs, .. downloadingJobs, .. errorJobs])
                job.Stop();
            pendingJobs = [];
            downloadingJobs.Clear();
            errorJobs.Clear();
            failedFirst = null;
            preparation = null;
        }
    }

    public void Dispose()
    {
        Stop();
        onComplete = null;
        onErrorPaused = null;
    }

    private void Add(string folder, Job job)
    {
        if (!PersistentFileUtil.IsInside(folder, job.File))
        {
            LogUtil.Error($"[AssetDownloader] \"{job.File}\" lies outside of the content folder and isn't fetched.");
            return;
        }
        Log.Info(job.Diagnose("CreateJob", $"file={job.File} size={job.Size} finalSize={job.Size}"));
        lock (gate)
            pendingJobs.Add(job);
        preparation = null;
    }

    private async Task PrepareJobs()
    {
        List<Job> jobs;
        lock (gate)
        {
            jobs = preparedJobs = pendingJobs;
            pendingJobs = [];
        }
        var atOnce = new ParallelOptions { MaxDegreeOfParallelism = downloadingQueueSize };
        await Task.Run(() => Parallel.ForEach(jobs, atOnce, static job => job.Prepare())).ConfigureAwait(false);
        lock (gate)
        {
            // What another batch is fetching comes last: it may be there by then.
            pendingJobs.AddRange(jobs.Where(static job => !job.IsDownloaded && !job.IsStopped).OrderBy(static job => job.IsWaitingForExistingJob));
            foreach (var job in jobs)
                if (job.IsDownloaded)
                    MainThread.Post(job.Finish);
        }
    }

    private void StartJobs()
    {
        lock (gate)
        {
            if (!isRunning)
                return;
            while (failedFirst is null && downloadingJobs.Count < downloadingQueueSize && pendingJobs.Count > 0)
            {
                var job = pendingJobs[0];
                pendingJobs.RemoveAt(0);
                downloadingJobs.Add(job);
                _ = Task.Run(() => Work(job));
            }
            if (downloadingJobs.Count > 0)
                return;
            if (failedFirst is { } failed)
                MainThread.Post(() => TellError(failed));
            else
                MainThread.Post(Complete);
        }
    }

    private async Task Work(Job job)
    {
        await job.Download().ConfigureAwait(false);
        lock (gate)
        {
            // A stopped batch has forgotten the job.
            if (!downloadingJobs.Remove(job))
                return;
            if (job.IsDownloaded)
                MainThread.Post(job.Finish);
            else
            {
                errorJobs.Add(job);
                if (job.Fault is not OperationCanceledException)
                    MainThread.Post(job.TellFault);
                if (failedFirst is null)
                {
                    failedFirst = job;
                    downloadingJobs.ForEach(static other => other.Pause());
                }
            }
            StartJobs();
        }
    }

    private void Complete()
    {
        // Stopped in the meantime.
        if (!isRunning)
            return;
        isRunning = false;
        IsCompleted = true;
        onComplete?.Invoke();
    }

    private void TellError(Job job)
    {
        // Not if the batch was stopped or resumed in the meantime.
        if (failedFirst == job)
            onErrorPaused?.Invoke(job.ResponseCode, $"[File:{job.File}] {job.Fault?.Message}");
    }
}
