using System.Collections;
using Quorvel.Scene;
using Quorvel.Tutorial;
using Quorvel.UI;
using Quorvel.UserData;

namespace Quorvel.Loading;

// The services around the game, and what is made ready before the player sees it.
public sealed partial class GameLoading
{
    private IEnumerator WaitForSDK()
    {
        while (!BaseOrvaneScene.IsInitSDK)
            yield return Wait.NextFrame;
        AnalyticsUtility.StartLoadingEvent(ELoadingStatus.WaitForSDK);
        yield return IOSATTManager.TryOpenIOSATT();
        // Nobody waits for the adverts: they come when the player has been asked and all others have started.
        UmpManager.Instance?.InitSDK();
        FacebookInit.inst?.InitSDK();
        MaxSDKInit.Instance?.InitSDK();
        _ = AnalyticsUtility.UpdateAdvertisingIdentifierAsync();
        AnalyticsUtility.StartLoadingEvent(ELoadingStatus.SyncUserData);
        yield return Next(ELoadingStatus.WaitForSDK);
    }

    /// <summary>Lets everything read from content be what the downloads have brought.</summary>
    private IEnumerator LoadConfig()
    {
        GlobalSettings.Clear();
        AurivoxAudioManager.Instance.StopAll();
        AurivoxAudioManager.Instance.LoadBaseAssets();
        TranslateManager.Instance.Reload();
        DataEntityManager.Instance.Reload();
        TutorialManager.Instance.Touch();
        yield return Next(ELoadingStatus.LoadConfig);
    }

    /// <summary>Nobody waits for the store: it answers in its own time.</summary>
    private IEnumerator InitIAP()
    {
        // A store that has answered already looks up what the player of this login has subscribed to.
        OrvaneIAPUtility.Instance.CheckVIPProducts();
        yield return Next(ELoadingStatus.InitIAP);
    }

    private IEnumerator InitTaskSystem()
    {
        TaskManager.Instance.RefreshTask();
        LoginTimeManager.Instance.Touch();
        yield return Next(ELoadingStatus.InitTaskSystem);
    }

    private IEnumerator PreLoad()
    {
        // Whoever goes on in a story has no use for the lobby's views yet, and these take longer than any other step.
        if (UserDataManager.Instance.LastPosition is null or "" or "Lobby")
            yield return PoolManager.Instance.PreLoad();
        else
            PoolManager.Instance.Touch();
        yield return Next(ELoadingStatus.PreLoad);
    }

    /// <summary>Whoever is still reading or writing isn't hurried into the lobby.</summary>
    private IEnumerator WaitPopClose()
    {
        while (MonetizationPolicyControl.IsOpening || UIPopCommonFeedback.IsOpening)
            yield return Wait.NextFrame;
        yield return Next(ELoadingStatus.WaitPopClose);
    }
}
