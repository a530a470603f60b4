/*
 * Reports the progress of starting the game, of downloads and of loading a story.
 * StartLoadingBegin and StartLoadingEnd frame the start, and StartLoadingEvent reports the steps
 * between them that LoadingDic knows. It also keeps a flag per step in Preferences to tell a first
 * passage from later ones. The chapter download events take story and chapter from Director,
 * whereas the story loading events get them from the caller.
 */
using Quorvel.Loading;
using static Quorvel.Analytics.EField;

namespace Quorvel.Analytics;

// The way to the lobby and into a story, and what is downloaded for it.
public static partial class AnalyticsUtility
{
    /// <summary>
    /// Reaching a status can mark the end of the work before it: SyncUserData reports
    /// StartLoadingSDKEnd. A status that isn't listed here sends nothing.
    /// </summary>
    private static readonly Dictionary<ELoadingStatus, EEvent> LoadingDic = new()
    {
        [ELoadingStatus.WaitForSDK] = EEvent.StartLoadingSDKBegin,
        [ELoadingStatus.SyncUserData] = EEvent.StartLoadingSDKEnd,
        [ELoadingStatus.CheckAurivoxAudioManifest] = EEvent.StartLoadingCheckManifestEnd,
        [ELoadingStatus.DownloadAssets] = EEvent.StartLoadingDownloadAssetsEnd,
    };

    public static void StartLoadingBegin()
    {
        Send(EEvent.StartLoadingBegin, new(Common)
        {
            { str1, DeviceUtil.FixedDeviceId },
        });
        // Runs after the event has been handed to Send, as it does in StartLoadingEnd.
        UpdateAppProperties();
    }

    /// <param name="error">Empty when all went well, here as below.</param>
    public static void StartLoadingEnd(string? error)
    {
        Send(EEvent.StartLoadingEnd, new(Common)
        {
            { str0, Or(error, NoError) },
            { str1, DeviceUtil.FixedDeviceId },
        });
        UpdateAppProperties();
    }

    /// <summary>Steps without an event of their own send nothing.</summary>
    public static void StartLoadingEvent(ELoadingStatus loadingStatus)
    {
        if (!LoadingDic.TryGetValue(loadingStatus, out var step))
            return;
        // The key is the event's name, such as "StartLoadingSDKBegin", so renaming that enum
        // member makes the step count as first again. An unset key reads as 0.
        var isFirst = Preferences.GetInt(step.ToString()) == 0;
        // Written once per step; isFirst keeps the value read before, so this passage still
        // reports true and the next one reads 1 and reports false.
        if (isFirst)
            Preferences.SetInt(step.ToString(), 1);
        Send(step, new(Common)
        {
            { int0, isFirst },
        });
    }

    public static void EnterScene() => Send(EEvent.EnterScene, new(Common)
    {
        { int1, LoginTimeManager.IsFirstLogin },
    });

    /// <param name="where">"GameLoading" or "StoryLoading".</param>
    /// <param name="size">Bytes.</param>
    /// <param name="duration">Milliseconds.</param>
    public static void DownloadAssets(string where, NetworkReachability network, long size, long duration, bool useCDN) => Send(EEvent.DownloadAssets, new(Common)
    {
        { str0, where },
        { str1, network },
        { double0, size / 1024.0 },
        { double1, duration / 1000.0 },
        { int1, useCDN },
    });

    /// <summary>Content comes from other hosts now.</summary>
    public static void SwitchCDN(string configUrl, string resUrl, string audioUrl) => Send(EEvent.SwitchCDN, new(Common)
    {
        { str0, configUrl },
        { str1, resUrl },
        { str2, audioUrl },
    });

    /// <param name="path">On the host, as <paramref name="encodedPath"/> asks for it.</param>
    /// <param name="start">Of the range that was asked for.</param>
    public static void AssetDownloadHttpError(string url, string path, string encodedPath, long httpCode, string ranges, string error, long start, long size) =>
        Send(EEvent.AssetDownloadHttpError, new(Common)
        {
            { str0, url },
            { str1, path },
            { str2, encodedPath },
            { str3, ranges },
            { str4, error },
            { int0, httpCode },
            { int1, start },
            { int2, size },
        });

    /// <summary>
    /// Without a step, "start" is reported. Director must already point to the story and chapter
    /// being loaded, because the language is looked up from them.
    /// </summary>
    public static void ChapterAssetDownloadBegin(string? step) => Send(EEvent.ChapterAssetDownloadBegin, new(Common)
    {
        { str0, Or(step, "start") },
        { str7, ReadingLanguage(Director.StoryCode, Director.ChapterIndex) },
    });

    public static void ChapterAssetDownloadEnd(string? error) => Send(EEvent.ChapterAssetDownloadEnd, new(Common)
    {
        { str0, Or(error, NoError) },
        { str7, ReadingLanguage(Director.StoryCode, Director.ChapterIndex) },
    });

    /// <summary>
    /// Start and end share one helper, so both events carry the same fields and can be compared.
    /// </summary>
    public static void StoryLoadingStart(string storyName, bool isEverLoaded, int chapterIndex) =>
        StoryLoading(EEvent.StoryLoadingStart, storyName, isEverLoaded, chapterIndex);

    public static void StoryLoadingEnd(string storyName, bool isEverLoaded, int chapterIndex) =>
        StoryLoading(EEvent.StoryLoadingEnd, storyName, isEverLoaded, chapterIndex);

    /// <summary>
    /// int0 holds the opposite of isEverLoaded: false becomes true, meaning a first load. An empty
    /// storyName is replaced only in str0; ReadingLanguage still gets it as it came.
    /// </summary>
    private static void StoryLoading(EEvent name, string storyName, bool isEverLoaded, int chapterIndex) => Send(name, new(Common)
    {
        { str0, EmptyIsDefault(storyName) },
        { int0, !isEverLoaded },
        { int3, chapterIndex },
        { str7, ReadingLanguage(storyName, chapterIndex) },
    });
}
