using System.Collections;
using Quorvel.Assets;
using Quorvel.CoreUtil;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;

namespace Quorvel.Loading;

/// <summary>What came with the program can be used.</summary>
public sealed class LoadLocalAssetFinishEvent : TamberGameEvent;

// The content that came with the program, before anything is asked of the network.
public sealed partial class GameLoading
{
    private const int RequiredMegabytes = 100;
    private const float LocalBaseExtractTimeoutSeconds = 180, LocalBaseExtractCancelGraceSeconds = 5;

    /// <summary>Without these there is nothing to see, or no way on.</summary>
    private static readonly string[] Essentials =
    [
        "Scenes/LoadingScene", "Scenes/LobbyScene", "Scenes/StoryScene", "UIPreLoad/UIChiefDirector", "UIPreLoad/UILoadingScene", "UI/Styles", "UI/Pieces/LoadingBar",
        "UI/Basic/UIStoryScene", "UI/Widgets/Stories/Common/ScreenBtn",
    ];

    private bool isPackSound;

    private IEnumerator LoadLocalAsset()
    {
        if (!ResourcesAsset.UsePackaged() || Array.Exists(Essentials, static path => AssetBundleLoader.GetAssetInfo(path) is null))
        {
            TellOfDamage();
            yield break;
        }
        isPackSound = true;
        yield return LoadLocalAssetBundles();
        if (!isPackSound && Array.Exists(Essentials, static path => !ResourcesAsset.Has<SceneObject>(path) && !ResourcesAsset.Has<TextAsset>(path)))
        {
            TellOfDamage();
            yield break;
        }
        FinishLoadLocal();

        var available = DiskUtil.GetAvailableSpace();
        LogUtil.Information("[{0}] Available Space: {1}M", nameof(GameLoading), available);
        if (available >= RequiredMegabytes)
        {
            yield return Next(ELoadingStatus.LoadLocalAsset);
            yield break;
        }
        LogUtil.Warning($"[GameLoading] LoadLocalAsset blocked by insufficient disk space. availableMB={available:F1} requiredAvailableMB={RequiredMegabytes:F1}");
        // The loading scene puts an end to all that is open when it is entered.
        yield return Wait.Until(static () => BaseOrvaneScene.CurrentScene.Alive());
        AskForDiskSpace(RestartLocalAsset);
    }

    private void TellOfDamage() =>
        StartupNotice.Show(
            ("The game’s files are missing or damaged.", "Les fichiers du jeu manquent ou sont endommagés."),
            ("Please install the game again, then try once more.", "Installez le jeu de nouveau, puis réessayez."), RestartLocalAsset);

    private void RestartLocalAsset() => Start(LoadLocalAsset());

    private static void AskForDiskSpace(Action onRetry)
    {
        // May be due before the loading scene has made the interface.
        UIChiefDirector.Load();
        if (UIPopCommonWarningMin.CreateView("DISK_FULL_WARNING_CONTENT", "DISK_FULL_WARNING_TITLE", "BTN_RETRY", "", bSingleButton: true) is { } view)
        {
            view.RegisterButton(onRetry, null);
            view.Open();
        }
        else
            StartupNotice.Show(
                ("The disk is full.", "Le disque est plein."),
                ($"The game needs {RequiredMegabytes} MB of free space.", $"Le jeu a besoin de {RequiredMegabytes} Mo d’espace libre."), onRetry);
    }

    /// <summary>Puts bundles that are missing on the disk into their places. One that can't be taken out is read from the pack itself.</summary>
    private IEnumerator LoadLocalAssetBundles()
    {
        LogUtil.Information("[GameLoading] LoadLocalAssetBundles begin");
        var targets = LocalBaseBinExtractor.FindMissingBundles(AssetBundleLoader.LocalAssetManifest!);
        LogUtil.Information("[{0}] Local asset manifest loaded. bundleCount={1} missingBundleCount={2}",
            nameof(GameLoading), AssetBundleLoader.LocalAssetManifest!.Bundles.Count, targets.Count);
        if (targets.Count == 0)
        {
            LogUtil.Information("[GameLoading] Local bundles already complete. Skip `ResourcesAsset/LocalBase.bin` extraction.");
            yield break;
        }

        var taskId = StreamingAssetsUtil.StartExtractLocalBaseTask(BasePack.PackPath, [.. targets.Keys],
            [.. targets.Values.Select(static target => target.FinalFullPath)], [.. targets.Values.Select(static target => target.TempFullPath)]);
        var limit = Time.RealNow + LocalBaseExtractTimeoutSeconds;
        var isCancelled = false;
        try
        {
            while (true)
            {
                StreamingAssetsUtil.TryGetExtractLocalBaseTaskState(taskId, out var completed, out var success, out _, out var count, out var bytes, out var fault);
                if (success)
                {
                    LogUtil.Information("[{0}] LoadLocalAssetBundles complete. extractedBundleCount={1} bytesRead={2}", nameof(GameLoading), count, bytes);
                    yield break;
                }
                if (completed || (isCancelled && Time.RealNow > limit))
                {
                    isPackSound = false;
                    LogUtil.Error($"[GameLoading] LocalBase extraction {(isCancelled ? "timed out" : "failed")}: the pack is read where it lies. {fault}");
                    yield break;
                }
                if (Time.RealNow > limit)
                {
                    isCancelled = true;
                    limit = Time.RealNow + LocalBaseExtractCancelGraceSeconds;
                    LogUtil.Error("[{0}] LocalBase extraction timed out. taskId={1} timeoutSeconds={2}", nameof(GameLoading), taskId, LocalBaseExtractTimeoutSeconds);
                    StreamingAssetsUtil.CancelExtractLocalBaseTask(taskId);
                }
                yield return Wait.NextFrame;
            }
        }
        finally
        {
            StreamingAssetsUtil.CleanupExtractLocalBaseTask(taskId);
        }
    }

    private static void FinishLoadLocal()
    {
        LoadLocalSoundBanks();
        UserDataManager.Instance.LoadUserData();
        TranslateManager.Instance.Touch();
        AurivoxAudioManager.Instance.Init();
        TamberEventManager.Raise(new LoadLocalAssetFinishEvent());
    }

    private static void LoadLocalSoundBanks() => AurivoxAudioManager.Instance.InstallPackaged();
}
