using System.Collections;
using Quorvel.Assets;
using Quorvel.Loading;
using Quorvel.UI;

// Which game this is, for those who write to its makers.
public sealed partial class UILoadingScene
{
    [Field] private SceneObject? LongVersionPos, LongVersionRoot, ShortVersionRoot;
    [Field] private Label? LongVersionText, ShortVersionText;

    private bool versionRefreshed;

    private static string AppVersion => Build.VersionStr == Build.Version ? Build.VersionStr : $"{Build.VersionStr}{Build.PatchNumber:00}";

    /// <summary>With the device's number, which lies in the clipboard then.</summary>
    public void ShowLongVersion()
    {
        if (LongVersionPos is not null)
            LongVersionPos.LocalPosition = LongVersionPos.LocalPosition with { Y = 0 };
        LongVersionRoot?.SetActive(true);
        ShortVersionRoot?.SetActive(false);
        Platform.Current.Clipboard = DeviceUtil.FixedDeviceId;
    }

    public void InitVersionDisplay()
    {
        LongVersionRoot?.SetActive(false);
        if (UIChiefDirector.Instance is { } director)
            foreach (var part in (SceneObject?[])[LongVersionRoot?.Parent, FeedbackBtn])
                if (part is not null)
                    part.Box.AnchoredPosition -= new System.Numerics.Vector2(0, director.bottomCanvas.TopCutout.Height);
        WriteVersion("0", "0000");
    }

    public void RefreshVersionDisplay(string updateId, string versionFlag)
    {
        if (versionRefreshed)
            return;
        versionRefreshed = true;
        WriteVersion(updateId, versionFlag);
    }

    /// <summary>First the program's, then the content's too.</summary>
    private IEnumerator ShowVersion()
    {
        InitVersionDisplay();
        while (GameLoading.Instance.Status <= ELoadingStatus.FetchServerBaseInfo)
            yield return Wait.NextFrame;
        RefreshVersionDisplay($"{AssetBundleLoader.ResVersion}", $"{AssetBundleLoader.VersionFlag2:X6}");
        while (GameLoading.Instance.Status < ELoadingStatus.SyncUserData)
            yield return Wait.NextFrame;
        loadingNode?.SetActive(true);
    }

    private void WriteVersion(string updateId, string versionFlag)
    {
        if (LongVersionText is not null)
            LongVersionText.Text = $"v{AppVersion}.{Build.VersionCode}/r{Build.SVNRevision}/{updateId}/{versionFlag}";
        if (ShortVersionText is not null)
            ShortVersionText.Text = $"v{AppVersion}.{Build.VersionCode}/{updateId}";
    }
}
