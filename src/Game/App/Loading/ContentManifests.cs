using System.Collections;
using System.Globalization;
using System.Text.Json;
using Quorvel.Assets;
using Quorvel.CoreUtil;

namespace Quorvel.Loading;

/// <summary>Asks the content host what it has, for the start-up and for the way into a story.</summary>
/// <param name="caller">As the log names it.</param>
internal sealed class ContentManifests(string caller)
{
    private const int ManifestDownloadRetryTimes = 3;

    /// <summary>Seconds for each attempt.</summary>
    private const int ManifestDownloadTimeout = 10;

    /// <param name="getUrl">Asked before each attempt: failures may have led to other hosts.</param>
    /// <param name="onDone">Called once: the bytes, or null and what happened last.</param>
    public IEnumerator DownloadManifestBytesWithRetry(Func<string> getUrl, string logName, Action<byte[]?, string> onDone)
    {
        for (var attempt = 1; ; attempt++)
        {
            using var request = OrvaneWebRequestWrapper.Get(getUrl());
            request.timeout = ManifestDownloadTimeout;
            LogUtil.Information("[{0}] {1}: {2} (Attempt {3}/{4})", caller, logName, request.url, attempt, ManifestDownloadRetryTimes);
            yield return request.SendWebRequest();
            if (request.error is null)
            {
                LogUtil.Information($"[{caller}] {logName} succeeded. url={request.url} responseCode={request.responseCode} bytes={request.downloadHandler.data.Length} attempt={attempt}/{ManifestDownloadRetryTimes}");
                onDone(request.downloadHandler.data, "");
                yield break;
            }
            AssetDownloader.RetryTimes++;
            LogUtil.Warning($"[{caller}] {logName} attempt failed. url={request.url} responseCode={request.responseCode} error={request.error} network={NetworkUtility.Reachability} attempt={attempt}/{ManifestDownloadRetryTimes}");
            if (attempt < ManifestDownloadRetryTimes)
                continue;
            onDone(null, request.error);
            yield break;
        }
    }

    /// <summary>Reads which regions the host has, in which state.</summary>
    /// <param name="onFailed">Called with the reason, which is in the log already. What was known before stays.</param>
    /// <param name="missing">A region that somebody waits for: a host that is still making some makes it next.</param>
    public IEnumerator LoadIndex(Action<string>? onFailed = null, string? missing = null)
    {
        const string name = "FetchResourceManifest";
        var (json, error) = ((byte[]?)null, "");
        var wish = missing is null ? "" : $"&waitsFor={missing}";
        yield return DownloadManifestBytesWithRetry(
            () => string.Create(CultureInfo.InvariantCulture,
                $"{AssetDownloader.ConfigUrl}/manifest.{AssetBundleLoader.AssetManifestId}.json?t={GameLoading.requestQuery}{wish}"),
            name, (bytes, fault) => (json, error) = (bytes, $"[{caller}] {name} Failed! {fault}"));
        if (json is not null)
            try
            {
                AssetBundleLoader.ManifestInfo = ManifestInfo.Read(json);
                yield break;
            }
            catch (InvalidDataException fault)
            {
                error = $"[{caller}] {name} failed to parse. exception={fault.GetType().Name} message={fault.Message}";
            }
        LogUtil.Error(error);
        onFailed?.Invoke(error);
    }

    /// <summary>From the disk where this build has been here before, else from the host.</summary>
    /// <param name="onDone">Called once: the manifest, or null and what happened, which is in the log already.</param>
    public IEnumerator Load<T>(AssetRegionInfo region, string logName, Func<ReadOnlyMemory<byte>, T> read, Action<T?, string> onDone) where T : class
    {
        var (manifest, fault) = ((T?)null, "");
        if (ReadStored(region.CachedManifest) is { } stored)
        {
            LogUtil.Information($"[{caller}] {logName}: {region.CachedManifest}[LOCAL]");
            if (!TryRead(stored))
                LogUtil.Warning(fault);
        }
        if (manifest is null)
        {
            yield return DownloadManifestBytesWithRetry(() => region.ManifestUrl, logName, (bytes, error) =>
            {
                if (bytes is null)
                    fault = $"[{caller}] {logName} Failed! {error}";
                else if (TryRead(bytes))
                    Store(region.CachedManifest, bytes);
            });
            if (manifest is null)
                LogUtil.Error(fault);
        }
        onDone(manifest, fault);

        bool TryRead(byte[] packed)
        {
            try
            {
                manifest = read(ZipUtil.GZipDecompress(packed));
                return true;
            }
            catch (Exception exception) when (exception is InvalidDataException or JsonException)
            {
                fault = $"[{caller}] {logName} failed to parse. exception={exception.GetType().Name} message={exception.Message}";
                return false;
            }
        }
    }

    private static byte[]? ReadStored(string file)
    {
        try
        {
            return PersistentFileUtil.ReadAllBytes(file);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    /// <summary>On a full disk the manifest is good for this run only.</summary>
    private void Store(string file, byte[] packed)
    {
        try
        {
            SafeFile.Replace(PersistentFileUtil.GetFullPath(file), packed);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            LogUtil.Warning($"[{caller}] {file} can't be kept: {fault.Message}");
        }
    }
}
