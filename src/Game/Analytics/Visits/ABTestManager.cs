using Quorvel.UserData;

namespace Quorvel.Analytics;

/// <summary>Which trials run, and what this player got in them.</summary>
public sealed class ABTestManager : SimpleSingleton<ABTestManager>
{
    public List<string>? ActiveABTestGroupID { get; private set; }

    public ABTestModule? ABTestRecord => PlayerDataManager.Instance.ABTest;

    /// <summary>0…99.</summary>
    public int GetRandomInt() => new Random().Next(100);

    protected override void Init() => ActiveABTestGroupID = DataEntityManager.Instance.GetKVStringArray("ABTestGroupID");
}
