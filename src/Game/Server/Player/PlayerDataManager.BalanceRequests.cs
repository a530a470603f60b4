using Quorvel.UI;

namespace Quorvel.UserData;

// What every change of a balance has in common: the server first, then the books.
public sealed partial class PlayerDataManager
{
    /// <summary>Seconds from a lost answer until the balances are asked for. After each question that fails the pause is twice as long.</summary>
    private const float FirstDoubt = 8;

    /// <summary>The latest pause; 0 while the balances are certain.</summary>
    private float doubt;

    private float untilBalancesAreAsked;

    /// <summary>Changes the balance and books nothing else.</summary>
    /// <param name="onSuccess">Gets the new balance, as in the next requests.</param>
    public void RequestUpdateDiamond(int deltaDiamonds, Action<int>? onSuccess, Action? onFailed, bool IsLock = true) =>
        AskForDiamonds(deltaDiamonds, IsLock, () => onSuccess?.Invoke(Diamond), onFailed);

    public void RequestUpdateCoin(int deltaCoins, Action<int>? onSuccess, Action? onFailed, bool IsLock = true) =>
        Ask(IsLock, (done, failed) => RequestManager.Instance.UpdateCoin(deltaCoins, true, reply => done(reply.AssetModule), failed),
            _ => onSuccess?.Invoke(Coin), onFailed, [Item.Coin]);

    /// <param name="tempLatestTicketRecoveryTime">Unix seconds up to which tickets have recovered; 0 for tickets that come from elsewhere.</param>
    public void RequestUpdateTicket(int deltaTickets, long tempLatestTicketRecoveryTime, Action<int>? onSuccess, Action? onFailed, bool IsLock = true) =>
        AskForTickets(deltaTickets, tempLatestTicketRecoveryTime, IsLock, silent: false, onSuccess, onFailed);

    /// <summary>Locks nothing, and a failure shows nothing.</summary>
    public void RequestUpdateTicketSilent(int deltaTickets, long tempLatestTicketRecoveryTime, Action<int>? onSuccess, Action? onFailed) =>
        AskForTickets(deltaTickets, tempLatestTicketRecoveryTime, isLock: false, silent: true, onSuccess, onFailed);

    /// <param name="deltaDiamonds">The price, not negative.</param>
    /// <param name="isVIP">The price was a subscriber's.</param>
    public void CostDiamondInStory(int deltaDiamonds, string storyCode, int chapterIndex, string choiceTag, string option, bool isVIP,
        Action<int>? onSuccess, Action? onFailed) =>
        AskForOption(deltaDiamonds, storyCode, chapterIndex, choiceTag, option, () => onSuccess?.Invoke(Diamond), onFailed);

    /// <param name="extra">What is claimed: the server pays the same claim once.</param>
    /// <param name="lastDiamondExpireTime">Below 0 for all but the diamond card.</param>
    /// <param name="onSuccess">Gets the new balances: diamonds, tickets, coins.</param>
    public void RequestAddItems(int deltaDiamonds, int deltaTickets, int deltaCoins, string extra, long lastDiamondExpireTime,
        Action<int, int, int>? onSuccess, Action? onFailed) =>
        AskForItems(deltaDiamonds, deltaTickets, deltaCoins, extra, lastDiamondExpireTime, () => onSuccess?.Invoke(Diamond, Ticket, Coin), onFailed);

    /// <summary>Makes the bought and the given diamonds fit the balance before the change that is being booked.</summary>
    public void InitFreeDiamond(int tempDiamond) => Origins.Fit(tempDiamond);

    /// <summary>Bought diamonds go first.</summary>
    public void CostDiamondBySource(int count, ItemUseSource source)
    {
        Origins.Spend(count, source);
        AnalyticsUtility.UpdateUserItemProperties();
    }

    /// <param name="tempDiamond">The balance before.</param>
    public void AddDiamondBySource(ItemSource source, int count, int tempDiamond)
    {
        InitFreeDiamond(tempDiamond);
        if (source == ItemSource.res_purchase)
            AddPayDiamond(count);
        else
            AddFreeDiamond(count);
        AnalyticsUtility.UpdateUserItemProperties();
    }

    public void AddFreeDiamond(int count) => Origins.AddFree(count);

    public void AddPayDiamond(int count) => Origins.AddPaid(count);

    /// <summary>Reports the first diamonds that a player ever spends.</summary>
    public void AnalyticsAdjustDiamondEvent(int cost)
    {
        if (GetStatus(UserStatus.FirstDiamondCostEvent) != 0)
            return;
        AnalyticsUtility.AdjustFirstDiamondSpent(cost);
        SetStatus(UserStatus.FirstDiamondCostEvent, 1);
    }

    /// <summary>False after a lost answer, until the next one comes: that one may change the balances by more or less than was asked for.</summary>
    internal bool AreBalancesCertain => doubt == 0;

    /// <summary>A change was asked for and nobody answered: what shows may be wrong.</summary>
    internal void DoubtBalances()
    {
        if (doubt == 0)
            untilBalancesAreAsked = doubt = FirstDoubt;
    }

    private void AskInDoubt()
    {
        if (doubt == 0 || (untilBalancesAreAsked -= Time.RealDelta) > 0)
            return;
        if (RequestManager.InSessionFailedProcessing || !NetworkUtility.IsConnectInternet())
        {
            // Looking for a network takes too long for each frame.
            untilBalancesAreAsked = 1;
            return;
        }
        untilBalancesAreAsked = float.PositiveInfinity;
        Ask(false, (done, failed) => RequestManager.Instance.GetBalances(reply => done(reply.AssetModule), failed),
            static _ => { }, () => untilBalancesAreAsked = doubt *= 2, []);
    }

    private void AskForDiamonds(int delta, bool isLock, Action onSuccess, Action? onFailed, string occasion = "") =>
        Ask(isLock, (done, failed) => RequestManager.Instance.UpdateDiamond(delta, true, reply => done(reply.AssetModule), failed, occasion),
            _ => onSuccess(), onFailed, [Item.Diamond]);

    private void AskForOption(int cost, string storyCode, int chapterIndex, string choiceTag, string option, Action onSuccess, Action? onFailed) =>
        Ask(true, (done, failed) => RequestManager.Instance.CostDiamondInStory(cost, storyCode, chapterIndex, choiceTag, option,
                reply => done(reply.AssetModule), failed),
            _ => onSuccess(), onFailed, [Item.Diamond]);

    private void AskForTickets(int delta, long recoveredUntil, bool isLock, bool silent, Action<int>? onSuccess, Action? onFailed, string occasion = "") =>
        Ask(isLock, (done, failed) => RequestManager.Instance.UpdateTicket(delta, true, recoveredUntil,
                reply => done(reply.AssetModule), failed, silent, occasion),
            _ => onSuccess?.Invoke(Ticket), onFailed, [Item.Ticket]);

    private void AskForItems(int diamonds, int tickets, int coins, string extra, long lastDiamondExpireTime, Action onSuccess, Action? onFailed, bool isLock = true) =>
        Ask(isLock, (done, failed) => RequestManager.Instance.AddItems(diamonds, tickets, coins, extra, lastDiamondExpireTime,
                reply => done(reply.AssetModule), failed, isLock),
            _ => onSuccess(), onFailed, Gained(diamonds, tickets, coins));

    /// <summary>The way of every change: the screen waits, the answer's balances become the player's, and the counters hear of them.</summary>
    /// <param name="onSuccess">Gets the balances before.</param>
    /// <param name="changed">Whose counters the caller sees to; null: all.</param>
    private void Ask(bool isLock, Action<Action<AssetModule?>, Action> send, Action<AssetModule> onSuccess, Action? onFailed, Item[]? changed = null)
    {
        var owner = playerModel?.UserId;
        if (isLock)
            TamberEventManager.Raise(FullScreenLock.LockEvent);
        send(assets =>
        {
            Free();
            // Another player may have logged in meanwhile. The same one, in a game that began anew, gets what he asked for.
            if (owner is null || playerModel?.UserId != owner || assets is null)
            {
                onFailed?.Invoke();
                return;
            }
            var before = Take(assets);
            if (changed is not null)
                ShowOthers(before, changed);
            onSuccess(before);
        }, () =>
        {
            Free();
            onFailed?.Invoke();
        });

        void Free()
        {
            if (isLock)
                TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        }
    }

    /// <returns>The balances before.</returns>
    private AssetModule Take(AssetModule assets)
    {
        var before = Document.AssetModule;
        Document.AssetModule = assets;
        doubt = 0;
        UpdateDirtyFlag();
        return before;
    }

    private static Item[] Gained(int diamonds, int tickets, int coins)
    {
        (Item Kind, int Count)[] gains = [(Item.Diamond, diamonds), (Item.Ticket, tickets), (Item.Coin, coins)];
        return [.. gains.Where(static gain => gain.Count > 0).Select(static gain => gain.Kind)];
    }

    /// <summary>Counters that nobody sees to: the answer to an earlier change may have been lost, and the latest one brings that change, too.</summary>
    private void ShowOthers(AssetModule before, Item[] changed)
    {
        (Item, int)[] balances = [(Item.Diamond, before.Diamond), (Item.Ticket, before.Ticket), (Item.Coin, before.Coin)];
        foreach (var (item, count) in balances)
            if (!changed.Contains(item) && GetItemCount(item) != count)
                Show(item, true);
    }

    /// <summary>The balance has these diamonds by now, and may have had them for longer: the first answer may have been lost.</summary>
    private void BookDiamonds(ItemSource source, int count) => AddDiamondBySource(source, count, Math.Max(0, Diamond - count));

    /// <summary>What was spent may have left the balance earlier, when the first answer was lost.</summary>
    private void BookSpending(int cost, ItemUseSource source, bool isChangeImmediately, Action<int>? onSuccess, string names = "")
    {
        InitFreeDiamond(Diamond + cost);
        CostDiamondBySource(cost, source);
        AnalyticsAdjustDiamondEvent(cost);
        AnalyticsUtility.ResUseItem((int)Item.Diamond, cost, source.ToString(), names);
        Show(Item.Diamond, isChangeImmediately);
        onSuccess?.Invoke(Diamond);
    }

    private static void Book(Item item, bool isChangeImmediately)
    {
        AnalyticsUtility.UpdateUserItemProperties();
        Show(item, isChangeImmediately);
    }

    private static void Show(Item item, bool isChangeImmediately)
    {
        if (isChangeImmediately)
            TamberEventManager.Raise(new UpdateStatusCount(item));
    }
}
