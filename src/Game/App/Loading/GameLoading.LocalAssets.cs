using System.Collections;
using Quorvel.CoreUtil;
using Quorvel.Translate;
using Quorvel.UI;
using Quorvel.UserData;

namespace Quorvel.Loading;

/// <summary>What came with the program can be used.</summary>
public sealed class LoadLocalAssetFinishEvent : TamberGameEvent;

// The content that came with the program, before anything is asked of the network.
public sealed partial class GameLoading
{
    private const int RequiredMegabytes = 100;

    private IEnumerator LoadLocalAsset()
    {
        if (!ResourcesAsset.UsePackaged())
        {
            StartupNotice.Show("The game’s files are missing or damaged.", "Please install the game again, then try once more.", "Try again",
                () => loadingCoroutine = StartRoutine(LoadLocalAsset()));
            yield break;
        }
        AurivoxAudioManager.Instance.InstallPackaged();
        FinishLoadLocal();

        var available = DiskUtil.GetAvailableSpace();
        LogUtil.Information("[{0}] Available Space: {1}M", nameof(GameLoading), available);
        if (available >= RequiredMegabytes)
        {
            yield return Next(ELoadingStatus.LoadLocalAsset);
            yield break;
        }
        LogUtil.Warning($"[GameLoading] LoadLocalAsset blocked by insufficient disk space. availableMB={available:F1} requiredAvailableMB={RequiredMegabytes:F1}");
        // Due before the loading scene has made the interface.
        UIChiefDirector.Load();
        if (UIPopCommonWarningMin.CreateView("DISK_FULL_WARNING_CONTENT", "DISK_FULL_WARNING_TITLE", "BTN_RETRY", "", bSingleButton: true) is not { } view)
            yield break;
        view.RegisterButton(() => loadingCoroutine = StartRoutine(LoadLocalAsset()), null);
        view.Open();
    }

    private static void FinishLoadLocal()
    {
        UserDataManager.Instance.LoadUserData();
        TranslateManager.Instance.Touch();
        AurivoxAudioManager.Instance.Init();
        TamberEventManager.Raise(new LoadLocalAssetFinishEvent());
    }
}
