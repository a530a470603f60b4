namespace Quorvel.UserData;

/// <summary>The store orders that are not settled yet. They survive a restart, so that nothing that was paid for is forgotten.</summary>
internal sealed class PurchaseJournal(PaymentModule payments, Action onChange)
{
    public Dictionary<string, IAPData> Orders => payments.UnhandledPayment;

    public void Set(IAPData order)
    {
        if (order.OrderID is null)
        {
            LogUtil.Error($"[PurchaseJournal] An order of {order.ProductId} without an id can't be kept.");
            return;
        }
        Orders[order.OrderID] = order;
        onChange();
    }

    public IAPData? Get(string? orderID) => orderID is null ? null : Orders.GetValueOrDefault(orderID);

    /// <summary>The order if it is for that product, else the product's newest one.</summary>
    public IAPData? Get(string? orderID, string productId) =>
        Get(orderID) is { } order && order.ProductId == productId ? order
            : Orders.Values.Where(each => each.ProductId == productId).MaxBy(static each => each.UpdateTime);

    public void Remove(string? orderID)
    {
        if (orderID is not null && Orders.Remove(orderID))
            onChange();
    }

    public void SetState(string? orderID, IAPState state)
    {
        if (Get(orderID) is not { } order)
            return;
        order.Status = state;
        onChange();
    }

    public IAPState GetState(string? orderID) => Get(orderID)?.Status ?? IAPState.End;
}
