namespace Quorvel.UserData;

// Balances as the server last told them.
public sealed partial class PlayerDataManager
{
    /// <summary>Diamonds.</summary>
    public int DecentHat => playerModel?.AssetModule.Diamond ?? 0;

    /// <summary>What the player really pays. Nobody has a discount yet.</summary>
    public int GetTrueCost(int cost) => cost;

    public bool IsDecentHatOK(int cost, out int trueCost) => DecentHat >= (trueCost = GetTrueCost(cost));

    /// <summary>Subscribers pay less. Nobody is one yet.</summary>
    public bool HasSubscriptionRights => false;

    /// <summary>Pays for a choice. Until the server keeps the balance, this device does.</summary>
    /// <param name="isVIP">The price was a subscriber's.</param>
    /// <param name="onSuccess">Gets the new balance. One of the two is called, once, in a later frame.</param>
    public void SpendDecentHatInStory(int cost, string storyCode, int chapterIndex, string choiceTag, string option, bool isVIP,
        Action<int> onSuccess, Action onFailed) => MainThread.Post(() =>
    {
        if (playerModel is null || cost < 0 || DecentHat < cost)
        {
            onFailed();
            return;
        }
        playerModel.AssetModule.Diamond -= cost;
        playerModel.AssetModule.TotalCostDiamonds += cost;
        UpdateDirtyFlag();
        onSuccess(DecentHat);
    });

    /// <summary>Until the server keeps the balance, this device does. Nothing to add succeeds at once.</summary>
    /// <param name="onSuccess">Gets the new balance. One of the two is called, once.</param>
    public void AddDiamond(int count, Action<int>? onSuccess, Action? onFailed)
    {
        if (count <= 0)
        {
            onSuccess?.Invoke(DecentHat);
            return;
        }
        MainThread.Post(() =>
        {
            if (playerModel is null)
            {
                onFailed?.Invoke();
                return;
            }
            playerModel.AssetModule.Diamond += count;
            playerModel.AssetModule.TotalGainDiamonds += count;
            UpdateDirtyFlag();
            onSuccess?.Invoke(DecentHat);
        });
    }

    /// <summary>As for diamonds.</summary>
    public void CostTicket(int count, Action onSuccess, Action onFailed) => MainThread.Post(() =>
    {
        if (playerModel is null || playerModel.AssetModule.Ticket < count)
        {
            onFailed();
            return;
        }
        playerModel.AssetModule.Ticket -= count;
        playerModel.AssetModule.TotalCostTickets += count;
        UpdateDirtyFlag();
        onSuccess();
    });
}
