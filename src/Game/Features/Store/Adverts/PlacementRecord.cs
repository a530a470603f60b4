using Quorvel.UserData;

namespace Quorvel;

/// <summary>When each kind of advert and each place had its last one, and how many that day had. One file for each player.</summary>
public sealed class PlacementRecord : BasicUserData<PlacementRecord>
{
    // Unix seconds by the device's clock.
    private readonly long[] AdUnitTriggerPointList = new long[(int)EAdUnit.Count];
    private readonly long[] PlacementTriggerPointList = new long[(int)EPlacement.Count];
    private readonly int[] AdUnitTriggerCountList = new int[(int)EAdUnit.Count];
    private readonly int[] PlacementTriggerCountList = new int[(int)EPlacement.Count];

    /// <summary>The file is named after the player alone.</summary>
    protected override string ClassName => "";

    public static PlacementRecord Create(string userId) => Create(userId, timeSensitive: true);

    public void GetTimePointAndCount(EAdUnit adUnitId, out long point, out int count) =>
        (point, count) = (AdUnitTriggerPointList[(int)adUnitId], AdUnitTriggerCountList[(int)adUnitId]);

    public void GetTimePointAndCount(EPlacement placementId, out long point, out int count) =>
        (point, count) = (PlacementTriggerPointList[(int)placementId], PlacementTriggerCountList[(int)placementId]);

    public void SetTimePoint(EAdUnit adUnitId, long point) => AdUnitTriggerPointList[(int)adUnitId] = point;

    public void SetTimePoint(EPlacement placementId, long point) => PlacementTriggerPointList[(int)placementId] = point;

    public void SetCount(EAdUnit adUnitId, int count) => AdUnitTriggerCountList[(int)adUnitId] = count;

    public void SetCount(EPlacement placementId, int count) => PlacementTriggerCountList[(int)placementId] = count;

    protected override void Write(SaveDocument document)
    {
        base.Write(document);
        document.Put("AdUnitTriggerPoints", AdUnitTriggerPointList);
        document.Put("AdUnitTriggerCounts", AdUnitTriggerCountList);
        document.Put("PlacementTriggerPoints", PlacementTriggerPointList);
        document.Put("PlacementTriggerCounts", PlacementTriggerCountList);
    }

    protected override void Read(SaveDocument document)
    {
        base.Read(document);
        Fill(AdUnitTriggerPointList, "AdUnitTriggerPoints");
        Fill(AdUnitTriggerCountList, "AdUnitTriggerCounts");
        Fill(PlacementTriggerPointList, "PlacementTriggerPoints");
        Fill(PlacementTriggerCountList, "PlacementTriggerCounts");

        // A file of another version may have more places or fewer.
        void Fill<T>(T[] values, string key)
        {
            var stored = document.Get<T[]>(key, []);
            Array.Copy(stored, values, Math.Min(stored.Length, values.Length));
        }
    }
}
