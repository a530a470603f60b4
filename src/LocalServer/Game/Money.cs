namespace Fablet.LocalServer;

/// <summary>The one place that changes balances.</summary>
internal sealed class Money(Database database, Accounts accounts, TimeProvider clock)
{
    /// <param name="ticketCap">Tickets recover by themselves up to this balance; 0 when the call doesn't tell.</param>
    /// <param name="recoveredUntil">Unix seconds up to which tickets have recovered with this change; 0 when they come from elsewhere.</param>
    /// <returns>All balances.</returns>
    public AssetModule Change(int player, long diamonds = 0, long coins = 0, long tickets = 0, int ticketCap = 0, long recoveredUntil = 0)
    {
        var account = accounts.Read(player);
        var assets = account.AssetModule;
        if ((diamonds | coins | tickets | recoveredUntil) == 0)
            return assets;
        var hadFullTickets = assets.Ticket >= ticketCap;
        assets.Diamond = Balance(assets.Diamond + diamonds, ECode.NotEnoughDiamonds);
        assets.Coin = Balance(assets.Coin + coins, ECode.NotEnoughCoins);
        assets.Ticket = Balance(assets.Ticket + tickets, ECode.NotEnoughTickets);
        Count(diamonds, ref assets.TotalGainDiamonds, ref assets.TotalCostDiamonds);
        Count(coins, ref assets.TotalGainCoins, ref assets.TotalCostCoins);
        Count(tickets, ref assets.TotalGainTickets, ref assets.TotalCostTickets);
        if (recoveredUntil > 0)
            assets.LatestTicketRecoveryTime = recoveredUntil;
        else if (hadFullTickets && assets.Ticket < ticketCap)
            // The time in which nothing could recover doesn't count.
            assets.LatestTicketRecoveryTime = clock.GetUtcNow().ToUnixTimeSeconds();
        accounts.Write(player, account);
        return assets;
    }

    /// <summary>Adds what a player may have once. A second request for the same gets the balances and nothing else.</summary>
    /// <param name="key">Empty: the game has no name for it, and each request counts.</param>
    public AssetModule GrantOnce(int player, string key, long diamonds, long coins, long tickets, int ticketCap = 0)
    {
        RefuseNegative(diamonds, coins, tickets);
        return key.Length == 0 || IsFirst(player, key) ? Change(player, diamonds, coins, tickets, ticketCap) : Change(player);
    }

    /// <summary>True once for each player and key.</summary>
    public bool IsFirst(int player, string key) => database.Run("INSERT OR IGNORE INTO grants VALUES ($1, $2)", player, key) > 0;

    /// <summary>Whether items were given under this name.</summary>
    public bool HasItems(int player, string? claim) =>
        !string.IsNullOrEmpty(claim) && database.Find<int>("SELECT count(*) FROM grants WHERE player = $1 AND key = $2", player, ItemsKey(claim)) > 0;

    /// <param name="claim">As the game names it: a day, a questionnaire, a product with its order.</param>
    public static string ItemsKey(string claim) => $"items {claim}";

    private static void RefuseNegative(params ReadOnlySpan<long> amounts)
    {
        foreach (var amount in amounts)
            if (amount < 0)
                throw new Refusal(ECode.ItemAmountBeyondThreshold);
    }

    public RpUpdateDiamondModel Update(Caller caller, RqUpdateDiamondModel request) =>
        new() { AssetModule = Change(caller.Player, diamonds: request.Amount) };

    public RpUpdateCoinModel Update(Caller caller, RqUpdateCoinModel request) =>
        new() { AssetModule = Change(caller.Player, coins: request.Amount) };

    public RpUpdateTicketModel Update(Caller caller, RqUpdateTicketModel request)
    {
        // A game that died after a recovery asks for the same one again.
        var isKnown = request.TempLatestTicketRecoveryTime > 0
            && request.TempLatestTicketRecoveryTime <= accounts.Read(caller.Player).AssetModule.LatestTicketRecoveryTime;
        return new()
        {
            AssetModule = isKnown ? Change(caller.Player)
                : Change(caller.Player, tickets: request.Amount, ticketCap: request.TicketRecoveryMax, recoveredUntil: request.TempLatestTicketRecoveryTime),
        };
    }

    public RpAddItemsModel Add(Caller caller, RqAddItemsModel request) => new()
    {
        AssetModule = GrantOnce(caller.Player, string.IsNullOrEmpty(request.Extra) ? "" : ItemsKey(request.Extra),
            request.DiamondAmount, request.CoinAmount, request.TicketAmount, request.TicketRecoveryMax),
        Extra = request.Extra,
    };

    /// <summary>
    /// The game never asks twice for a choice that it remembers. A second request means that it ended between paying and saving, so the
    /// choice is already paid. Without a price it only asks: the answer names the option if it is.
    /// </summary>
    public RpStoryDiamondCostModel PayChoice(Caller caller, RqStoryDiamondCostModel request)
    {
        var key = $"choice {request.StoryCode} {request.ChapterIndex} {request.Extra}";
        return new()
        {
            AssetModule = string.IsNullOrEmpty(request.Extra) || (request.Amount > 0 && IsFirst(caller.Player, key))
                ? Change(caller.Player, diamonds: -(long)request.Amount) : Change(caller.Player),
            StoryCode = request.StoryCode,
            ChapterIndex = request.ChapterIndex,
            Extra = request.Amount > 0 || database.Find<int>("SELECT count(*) FROM grants WHERE player = $1 AND key = $2", caller.Player, key) > 0 ? request.Extra : null,
            ScriptVersion = request.ScriptVersion,
        };
    }

    public RpCoinExchangeModel Exchange(Caller caller, RqCoinExchangeModel request)
    {
        if (request.DiamondToGet <= 0 || request.ExchangeRate <= 0)
            throw new Refusal(ECode.InvalidCoinExchange);
        var coins = (long)request.DiamondToGet * request.ExchangeRate;
        return new()
        {
            AssetModule = Change(caller.Player, diamonds: request.DiamondToGet, coins: -coins),
            DeltaDiamond = request.DiamondToGet,
            // Whoever has so many coins has an int of them.
            DeltaCoin = (int)-coins,
        };
    }

    private static int Balance(long sum, ECode tooFew) =>
        sum < 0 ? throw new Refusal(tooFew) : sum > int.MaxValue ? throw new Refusal(ECode.ItemAmountBeyondThreshold) : (int)sum;

    private static void Count(long change, ref long gained, ref long spent)
    {
        if (change > 0)
            gained += change;
        else
            spent -= change;
    }
}
