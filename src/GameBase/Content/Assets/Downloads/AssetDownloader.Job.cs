using System.Net;
using System.Net.Http.Headers;
using System.Net.Sockets;
using System.Security.Cryptography;
using Quorvel.CoreUtil;

namespace Quorvel.Assets;

public sealed partial class AssetDownloader
{
    /// <summary>How far a file is.</summary>
    private enum EStatus
    {
        Pending,
        Downloading,
        Downloaded,

        /// <summary>Waits for another try.</summary>
        Error,

        /// <summary>Nobody wants the file any more.</summary>
        End,
    }

    /// <summary>
    /// Brings one file to its place. What has arrived of it lies beside that place, in the form in which the device keeps it, so that the next
    /// attempt goes on from there, also in a later run. The file itself appears whole and proven, or not at all.
    /// </summary>
    /// <param name="downloaderId">For the log.</param>
    /// <param name="host">The address that the path belongs to; asked anew for each attempt.</param>
    /// <param name="digest">MD5 of the file as the device keeps it, which proves the scrambled form too.</param>
    private sealed class Job(long downloaderId, Func<string> host, string path, string file, string digest, long size, bool isScrambled, Action? onDownloaded)
    {
        private const string TEMP_FILE_SUFFIX = ".downloading";
        private const int BufferSize = 262144;
        private const int ExistingJobWaitTimeoutSeconds = 120;

        /// <summary>In a row, without anything gained.</summary>
        private const int MaxRetries = 3;

        /// <summary>Files that somebody is fetching, or has failed to fetch and will try again.</summary>
        private static readonly HashSet<string> ActiveJobKeys = [];

        private static readonly HttpClient Client = new(new SocketsHttpHandler { UseProxy = false, PooledConnectionLifetime = TimeSpan.FromMinutes(5) })
        {
            Timeout = Timeout.InfiniteTimeSpan,
        };

        private static long nextJobId;

        private readonly long jobId = ++nextJobId;
        private Action? onDownloaded = onDownloaded;
        private CancellationTokenSource abortion = new();
        private bool ownsKey;
        private volatile EStatus status;

        /// <summary>How much of the file is here.</summary>
        private long position;

        public string File => file;

        public long Size => size;

        public bool IsDownloaded => status == EStatus.Downloaded;

        public bool IsStopped => status == EStatus.End;

        /// <summary>Another batch is fetching the same file.</summary>
        public bool IsWaitingForExistingJob { get; private set; }

        /// <summary>What was missing when the batch was prepared.</summary>
        public long RequiredBytes { get; private set; }

        /// <summary>What has come of the required bytes.</summary>
        public long DownloadedBytes => Math.Clamp(RequiredBytes - size + Interlocked.Read(ref position), 0, RequiredBytes);

        /// <summary>What ended the last try.</summary>
        public Exception? Fault { get; private set; }

        /// <summary>The status with which the host refused; 0 when something else went wrong.</summary>
        public int ResponseCode => (int?)(Fault as HttpRequestException)?.StatusCode ?? 0;

        private string FinalPath => GetPersistentFullPath(file);

        private string TempPath => FinalPath + TEMP_FILE_SUFFIX;

        private string EncodedPath => path[..(path.LastIndexOf('/') + 1)] + Uri.EscapeDataString(path[(path.LastIndexOf('/') + 1)..]);

        private string Url => host() + EncodedPath;

        public static bool IsActive(string key)
        {
            lock (ActiveJobKeys)
                return ActiveJobKeys.Contains(key);
        }

        /// <summary>A line for the log about a step of this job.</summary>
        public string Diagnose(string step, string details) => $"[AssetDownloader][Diag] {step} downloader={downloaderId} job={jobId} key={path} {details}";

        /// <summary>Finds out what is missing. Any thread.</summary>
        public void Prepare()
        {
            IsWaitingForExistingJob = !ownsKey && IsActive(path);
            LogUtil.InformationThreadSafe(Diagnose("PrepareStart", $"owns={ownsKey} wait={IsWaitingForExistingJob}"));
            if (IsWaitingForExistingJob)
                return;
            try
            {
                if (TryCompleteFromLocalFinalFile(abortion.Token))
                {
                    (status, RequiredBytes) = (EStatus.Downloaded, 0);
                    return;
                }
                position = new FileInfo(TempPath) is { Exists: true, Length: var length } && length <= size ? length : 0;
                RequiredBytes = size - position;
            }
            catch (OperationCanceledException) { }
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
            {
                // The download will meet the same fault and tell of it.
                RequiredBytes = size;
            }
        }

        /// <summary>One try, with as many attempts as make sense. Never fails: it ends with the file or with a <see cref="Fault"/>.</summary>
        public async Task Download()
        {
            lock (ActiveJobKeys)
            {
                if (IsStopped)
                    return;
                status = EStatus.Downloading;
            }
            Fault = null;
            var (abort, isThere) = (abortion.Token, false);
            for (var retries = 0; !isThere && Fault is null; retries++)
            {
                var start = position;
                LogUtil.InformationThreadSafe(Diagnose("DownloadStart", $"owns={ownsKey} wait={IsWaitingForExistingJob} url={Url}"));
                try
                {
                    await Task.Delay(Times.Retry * retries, abort).ConfigureAwait(false);
                    await WaitForExistingDownloadIfNeeded(abort).ConfigureAwait(false);
                    if (!TryCompleteFromLocalFinalFile(abort))
                        await Fetch(abort).ConfigureAwait(false);
                    position = size;
                    isThere = true;
                    LogUtil.InformationThreadSafe($"[AssetDownloader] End Download: {Url}");
                }
                catch (TimeoutException fault) when (retries < MaxRetries)
                {
                    MainThread.Post(static () => RetryTimes++);
                    LogUtil.WarningThreadSafe($"[AssetDownloader] Download timed out; retrying. file={file} url={Url} receivedBytes={position}/{size} error={fault.Message} retryTimes={RetryTimes + 1}");
                    // A slow line that gets on may go on.
                    if (position > start)
                        retries = 0;
                }
                catch (InvalidDataException) when (retries < MaxRetries)
                {
                    // The download begins anew.
                }
                catch (Exception fault)
                {
                    Fault = fault;
                }
            }
            lock (ActiveJobKeys)
            {
                if (!IsStopped)
                    status = isThere ? EStatus.Downloaded : EStatus.Error;
                // After a failure the file stays ours: the player may try again.
                if (status != EStatus.Error)
                    ReleaseActiveJobKey();
            }
        }

        /// <summary>Tells whoever asked for the file. Main thread.</summary>
        public void Finish()
        {
            var told = onDownloaded;
            onDownloaded = null;
            told?.Invoke();
        }

        /// <summary>Counts and reports the failure. Main thread.</summary>
        public void TellFault()
        {
            RetryTimes++;
            var error = Fault?.Message ?? "";
            var kind = ResponseCode > 0 ? $"HttpError[{ResponseCode}]" : Fault is HttpRequestException or SocketException ? "NetworkError" : "OtherError";
            LogUtil.Error($"[AssetDownloader] {kind} - {error}");
            if (ResponseCode > 0)
                Upstairs.Game.ReportHttpError(Url, path, EncodedPath, ResponseCode, $"bytes={position}-{size - 1}", error, position, size);
            if (DiskUtil.IsDiskFull(Fault))
                PersistentFileUtil.OnDiskFull();
        }

        public void Pause() => abortion.Cancel();

        public void Unpause() => abortion = new CancellationTokenSource();

        /// <summary>For good, without another word.</summary>
        public void Stop()
        {
            onDownloaded = null;
            abortion.Cancel();
            lock (ActiveJobKeys)
            {
                if (status != EStatus.Downloading)
                    ReleaseActiveJobKey();
                if (!IsDownloaded)
                    status = EStatus.End;
            }
        }

        private async Task WaitForExistingDownloadIfNeeded(CancellationToken abort)
        {
            if (EnsureOwnsJobKey())
                return;
            LogUtil.WarningThreadSafe(Diagnose("KeyBusy", $"activeCount={ActiveJobKeys.Count}"));
            var (start, nextReport) = (Environment.TickCount64, 1000);
            for (; !EnsureOwnsJobKey(); await Task.Delay(50, abort).ConfigureAwait(false))
            {
                var elapsed = Environment.TickCount64 - start;
                if (elapsed >= ExistingJobWaitTimeoutSeconds * 1000)
                {
                    LogUtil.ErrorThreadSafe(Diagnose("WaitingActiveKeyTimeout", $"elapsedMs={elapsed} file={file}"));
                    throw new IOException($"Timed out after {ExistingJobWaitTimeoutSeconds}s waiting for another download to release key '{path}'.");
                }
                if (elapsed < nextReport)
                    continue;
                LogUtil.WarningThreadSafe(Diagnose("WaitingActiveKey", $"elapsedMs={elapsed} file={file} status={status} abort={abort.IsCancellationRequested}"));
                nextReport += 2000;
            }
        }

        private bool EnsureOwnsJobKey()
        {
            lock (ActiveJobKeys)
                return ownsKey || (ownsKey = ActiveJobKeys.Add(path));
        }

        private void ReleaseActiveJobKey()
        {
            if (ownsKey)
                ActiveJobKeys.Remove(path);
            ownsKey = false;
        }

        private bool TryCompleteFromLocalFinalFile(CancellationToken abort)
        {
            if (new FileInfo(FinalPath) is not { Exists: true, Length: var length } || length != size)
                return false;
            using var digester = IncrementalHash.CreateHash(HashAlgorithmName.MD5);
            using var stream = new FileStream(FinalPath, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete, 0);
            AddTo(digester, stream, abort);
            if (!IsRight(digester))
                return false;
            // A download had been begun, and the file then came another way, such as with the program.
            System.IO.File.Delete(TempPath);
            return true;
        }

        private bool IsRight(IncrementalHash digester) => Convert.ToHexStringLower(digester.GetHashAndReset()).Equals(digest, StringComparison.OrdinalIgnoreCase);

        private static void AddTo(IncrementalHash digester, Stream stream, CancellationToken abort)
        {
            var block = new byte[BufferSize];
            for (int count; (count = stream.Read(block)) > 0; abort.ThrowIfCancellationRequested())
                digester.AppendData(block, 0, count);
        }

        private async Task Fetch(CancellationToken abort)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(TempPath)!);
            // A file that is there is damaged: nobody should open it meanwhile.
            System.IO.File.Delete(FinalPath);
            try
            {
                using var digester = IncrementalHash.CreateHash(HashAlgorithmName.MD5);
                await using (var output = new FileStream(TempPath, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.Read, 0))
                {
                    if (output.Length > size)
                        output.SetLength(0);
                    if (output.Length > 0)
                        AddTo(digester, output, abort);
                    position = output.Position;
                    // More than was thought: a damaged beginning was thrown away, or another batch has given the file up.
                    RequiredBytes = Math.Max(RequiredBytes, size - position);
                    if (position < size)
                        await Receive(output, digester, abort).ConfigureAwait(false);
                    output.Flush(flushToDisk: true);
                }
                if (position != size)
                    throw new InvalidDataException("downloaded file size mismatch");
                if (!IsRight(digester))
                    throw new InvalidDataException("downloaded file digest mismatch");
            }
            catch (InvalidDataException fault)
            {
                LogUtil.WarningThreadSafe($"[AssetDownloader] Download validation failed; restarting. reason={fault.Message} file={file} url={Url} downloadedBytes={position} expectedBytes={size} expectedFinalBytes={size}");
                System.IO.File.Delete(TempPath);
                position = 0;
                throw;
            }
            System.IO.File.Move(TempPath, FinalPath, overwrite: true);
        }

        private async Task Receive(FileStream output, IncrementalHash digester, CancellationToken abort)
        {
            using var patience = CancellationTokenSource.CreateLinkedTokenSource(abort);
            patience.CancelAfter(Times.Answer);
            try
            {
                using var request = new HttpRequestMessage(HttpMethod.Get, Url);
                request.Headers.Range = new RangeHeaderValue(position, size - 1);
                LogUtil.InformationThreadSafe($"[AssetDownloader] Start Download(Thread): {request.RequestUri} / bytes={position}-{size - 1} / {size - position} / RawPath: {path}");
                using var response = await Client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, patience.Token).ConfigureAwait(false);
                if (response.StatusCode == HttpStatusCode.RequestedRangeNotSatisfiable)
                    throw new InvalidDataException("the host's file is shorter than what is here");
                response.EnsureSuccessStatusCode();
                if (response.StatusCode != HttpStatusCode.PartialContent)
                {
                    // The host knows no ranges: here comes the whole file.
                    output.SetLength(position = 0);
                    digester.GetHashAndReset();
                }
                else if (response.Content.Headers.ContentRange?.From is { } first && first != position)
                    throw new InvalidDataException("the host sent another part of the file");

                await using var body = await response.Content.ReadAsStreamAsync(patience.Token).ConfigureAwait(false);
                // While one block is summed up and written, the next one comes in.
                var (block, spare) = (new byte[BufferSize], new byte[BufferSize]);
                var keeping = Task.CompletedTask;
                try
                {
                    while (true)
                    {
                        patience.CancelAfter(Times.Read);
                        var count = await body.ReadAsync(block, patience.Token).ConfigureAwait(false);
                        await keeping.ConfigureAwait(false);
                        if (count == 0)
                            return;
                        if (count > size - position)
                            throw new InvalidDataException("downloaded file size mismatch");
                        var filled = block;
                        keeping = Task.Run(() => Keep(filled.AsSpan(0, count)), CancellationToken.None);
                        (block, spare) = (spare, block);
                    }
                }
                finally
                {
                    // The file must not be closed while a block is being written. A fault of the writing comes out above or with the next try.
                    await keeping.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
                }
            }
            catch (OperationCanceledException) when (!abort.IsCancellationRequested)
            {
                throw new TimeoutException("The host doesn't answer.");
            }

            void Keep(Span<byte> received)
            {
                if (isScrambled)
                    SimpleEncryptUtil.Xor(received);
                output.Write(received);
                digester.AppendData(received);
                Interlocked.Add(ref position, received.Length);
            }
        }
    }
}
