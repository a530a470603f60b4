using System.Collections;
using Quorvel.Assets;
using Quorvel.CoreUtil;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Which downloaded stories may go.</summary>
public enum CleanCacheType
{
    None,

    /// <summary>All but the last ones.</summary>
    Order,

    /// <summary>Those not read for some days.</summary>
    Time,
}

/// <summary>
/// Frees the space of downloaded stories. It first learns what the kept stories need, then closes, and <see cref="UIPopCleanCacheTips"/>
/// asks before anything goes.
/// </summary>
public sealed class UIPopCleanCache : UIOrvaneAnimView
{
    private const string RESERVED_ORDER_NUMBER = "CleanCache_Book_Reserved_Order_Number";
    private const string RESERVED_TIME = "CleanCache_Book_Reserved_Time";
    private const long DaySeconds = 86400;

    [Field] private SceneObject PopObj = null!;
    [Field] private SceneObject PopMaskObj = null!;
    [Field] private SceneObject LoadingObj = null!;
    [Field] private SceneObject OrderCheckObj = null!;
    [Field] private SceneObject TimeCheckObj = null!;

    private CleanCacheType CurCleanCacheType;
    private bool IsCleaning;
    private List<string> reservedStoryCodes = [];

    /// <summary>The codes of the stories that stay.</summary>
    public static List<string> GetReservedStoryCodes(CleanCacheType type)
    {
        var visited = PlayerDataManager.Instance.VisitedStories;
        if (type == CleanCacheType.Order)
            return [.. visited.Take(DataEntityManager.Instance.GetKVInt(RESERVED_ORDER_NUMBER))];
        if (type != CleanCacheType.Time)
            return [];
        var since = TimeUtil.Timestamp - DataEntityManager.Instance.GetKVInt(RESERVED_TIME) * DaySeconds;
        var records = UserDataManager.Instance.StoryLastReadTimeRecords;
        return [.. visited.Where(code => records?.TryGetValue(code, out var lastRead) == true && lastRead > since)];
    }

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true);

    public override void Show()
    {
        base.Show();
        PopObj.SetActive(true);
        foreach (var hidden in (SceneObject[])[PopMaskObj, LoadingObj, OrderCheckObj, TimeCheckObj])
            hidden.SetActive(false);
        CurCleanCacheType = CleanCacheType.None;
        IsCleaning = false;
    }

    public void OnOrderBtn() => Clean(CleanCacheType.Order);

    public void OnTimeBtn() => Clean(CleanCacheType.Time);

    /// <summary>Nothing goes.</summary>
    public void OnCancelBtn()
    {
        IsCleaning = false;
        StopAllRoutines();
        Close();
    }

    public override void PostClose()
    {
        if (!me.Alive())
            return;
        base.PostClose();
        if (!IsCleaning)
            return;
        var manifests = AssetCacheCleaner.GetAssetManifestSet(reservedStoryCodes);
        var bundles = AssetCacheCleaner.GetResourcesAssetSet(reservedStoryCodes);
        var banks = AssetCacheCleaner.GetSoundBankSet(reservedStoryCodes);
        var size = AssetCacheCleaner.GetTotalSizeExcept(manifests, bundles, banks);
        if (size < 1)
            UIPopCleanCacheTips.Load()?.ShowCleanSizeZeroView(null);
        else
            UIPopCleanCacheTips.Load()?.ShowDeleteConfirmView(CurCleanCacheType, size, () =>
            {
                AssetCacheCleaner.DeleteAllExcept(manifests, bundles, banks);
                UIPopCleanCacheTips.Load()?.ShowCleanFinishView(null);
            });
    }

    private void Clean(CleanCacheType type)
    {
        if (IsCleaning)
            return;
        IsCleaning = true;
        CurCleanCacheType = type;
        OrderCheckObj.SetActive(type == CleanCacheType.Order);
        TimeCheckObj.SetActive(type == CleanCacheType.Time);
        PopMaskObj.SetActive(true);
        LoadingObj.SetActive(true);
        reservedStoryCodes = GetReservedStoryCodes(type);
        StartRoutine(CleanSteps());
    }

    private IEnumerator CleanSteps()
    {
        yield return AssetCacheCleaner.DownloadAssetManifests(reservedStoryCodes, null, null, AskToTryAgain);
        PopMaskObj.SetActive(false);
        LoadingObj.SetActive(false);
        Close();
    }

    private IEnumerator AskToTryAgain()
    {
        var triesAgain = false;
        var question = UIPopCommonWarningMin.AboutNetwork("BTN_RETRY", "BTN_CANCLE");
        // Without knowing what the kept stories need, their content could go with the rest: the way back ends it all.
        question?.RegisterButton(() => triesAgain = true, OnCancelBtn);
        question?.Open();
        while (!triesAgain)
            yield return null;
    }
}
