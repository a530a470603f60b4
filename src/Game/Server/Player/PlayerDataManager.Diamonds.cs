namespace Quorvel.UserData;

// Balances as the server last told them.
public sealed partial class PlayerDataManager
{
    /// <summary>Diamonds.</summary>
    public int DecentHat => playerModel?.AssetModule.Diamond ?? 0;

    /// <summary>What the player really pays. Nobody has a discount yet.</summary>
    public int GetTrueCost(int cost) => cost;

    public bool IsDecentHatOK(int cost, out int trueCost) => DecentHat >= (trueCost = GetTrueCost(cost));
}
