namespace Quorvel.UI;

// What lies open over the lobby: the top bar's buttons act accordingly.

public sealed class ChangeStoreStateEvent(bool isOpeningStore) : TamberGameEvent
{
    public readonly bool IsOpeningStore = isOpeningStore;
}

public sealed class ChangeCoinExchangeStateEvent(bool isOpeningCoinExchange) : TamberGameEvent
{
    public readonly bool IsOpeningCoinExchange = isOpeningCoinExchange;
}

public sealed class ChangeTaskStateEvent(bool isOpeningTask) : TamberGameEvent
{
    public readonly bool IsOpeningTask = isOpeningTask;
}

/// <summary>The store turns to the page with these goods.</summary>
public sealed class UpdateStoreViewEvent(Item pageItem) : TamberGameEvent
{
    public readonly Item PageItem = pageItem;
}
