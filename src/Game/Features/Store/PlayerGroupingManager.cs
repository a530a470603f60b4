using Quorvel;
using Quorvel.UserData;

/// <summary>A payment has been booked.</summary>
public sealed class OnPlayerGroupingChangeEvent : TamberGameEvent;

/// <summary>Sorts players by how much they have paid.</summary>
public sealed class PlayerGroupingManager : SimpleSingleton<PlayerGroupingManager>
{
    private const int CentsPerDollar = 100;

    /// <summary>Dollars.</summary>
    public static float AmountLimit => DataEntityManager.Instance.GetKVFloat("UserGroupingLimit");

    /// <param name="payAmount">Cents.</param>
    public static UserGrouping ParseGrouping(long payAmount) =>
        payAmount == 0 ? UserGrouping.Free
        : (long)Math.Round(AmountLimit * CentsPerDollar) < payAmount ? UserGrouping.HighValue
        : UserGrouping.LowValue;

    public override void Destroy()
    {
        TamberEventManager.RemoveListener<OnPlayerGroupingChangeEvent>(OnPlayerGroupingChange);
        base.Destroy();
    }

    protected override void Init() => TamberEventManager.AddListener<OnPlayerGroupingChangeEvent>(OnPlayerGroupingChange);

    private void OnPlayerGroupingChange(OnPlayerGroupingChangeEvent _) => PlayerDataManager.Instance.UpdateGrouping();
}
