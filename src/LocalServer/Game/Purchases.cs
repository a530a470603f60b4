using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Fablet.LocalServer;

/// <summary>Proves that the store of this machine has sold something. The goods are added afterwards, by the game's next call.</summary>
internal sealed class Purchases(Database database, string folder, TimeProvider clock)
{
    private const string Sandbox = "Sandbox";

    private static readonly TimeSpan SubscriptionLasts = TimeSpan.FromDays(30);

    private readonly Lazy<byte[]> key = new(() => PrivateFile.ReadKey(Path.Combine(folder, "store.key"), static () => RandomNumberGenerator.GetBytes(32)));

    /// <summary>As if the store's own servers didn't answer.</summary>
    public bool IsStoreAway { get; set; }

    public string Sign(string purchase) => Convert.ToBase64String(HMACSHA256.HashData(key.Value, Encoding.UTF8.GetBytes(purchase)));

    public RpPurchaseVerifyModel Verify(Caller caller, RqPurchaseVerifyModel request)
    {
        var purchase = Check(request.Receipt, request.ProductId);
        if (string.IsNullOrEmpty(request.OrderID) || (request.PurchaseToken ?? purchase.PurchaseToken) != purchase.PurchaseToken)
            throw new Refusal(ECode.PurchaseVerifyError);
        var known = Find(purchase);
        if (known is { } order)
        {
            if (order.Player != caller.Player)
                throw new Refusal(ECode.HistoryReceipt);
            // The game may have lost its journal: what was paid and never added is still owed, under the new order.
            if (order.Id != request.OrderID && WasGiven(caller.Player, order.Id))
                throw new Refusal(ECode.HistoryReceipt);
        }
        if (database.Find<int>("SELECT count(*) FROM orders WHERE id = $1 AND token <> $2", request.OrderID, purchase.PurchaseToken) > 0)
            throw new Refusal(ECode.HistoryReceipt);
        Store(caller, purchase, request.OrderID, known?.Time ?? clock.GetUtcNow());
        return new()
        {
            ProductId = request.ProductId,
            Receipt = request.Receipt,
            Signature = request.Signature,
            PurchaseToken = request.PurchaseToken,
            Environment = Sandbox,
        };
    }

    public RpPurchaseSubscriptionModel Verify(Caller caller, RqPurchaseSubscriptionModel request)
    {
        var purchase = Check(request.Receipt, request.ProductId);
        var known = Find(purchase);
        if (known is { } order && order.Player != caller.Player)
            throw new Refusal(ECode.HistoryReceipt);
        // A subscription that is asked about again is still in the same period.
        var start = purchase.PurchaseTime > 0 ? DateTimeOffset.FromUnixTimeMilliseconds(purchase.PurchaseTime) : known?.Time ?? clock.GetUtcNow();
        Store(caller, purchase, known?.Id ?? "", start);
        return new()
        {
            ProductId = request.ProductId,
            StartTimeMillis = start.ToUnixTimeMilliseconds(),
            ExpiryTimeMillis = purchase.ExpiryTime > 0 ? purchase.ExpiryTime : (start + SubscriptionLasts).ToUnixTimeMilliseconds(),
            AutoRenewing = purchase.AutoRenewing,
            Environment = Sandbox,
        };
    }

    /// <summary>The game names the goods by its own product name, which the receipt doesn't have.</summary>
    private bool WasGiven(int player, string order) =>
        database.Find<int>("SELECT count(*) FROM grants WHERE player = $1 AND substr(key, -length($2)) = $2", player, $"#{order}") > 0;

    private SignedPurchase Check(string? receipt, string? product)
    {
        if (IsStoreAway)
            throw new Refusal(ECode.ThirdPartyServerUnavailable);
        try
        {
            // Builds of another variant put "#2#" before the receipt.
            var text = receipt is ['#', .. var rest] && rest.IndexOf('#') is >= 0 and var end ? rest[(end + 1)..] : receipt ?? "";
            var signed = JsonSerializer.Deserialize(text, ReceiptJson.Default.ReceiptPayload);
            if (signed is { Json: { } json, Signature: { } signature }
                && CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(signature), Encoding.UTF8.GetBytes(Sign(json)))
                && JsonSerializer.Deserialize(json, ReceiptJson.Default.SignedPurchase) is { PurchaseToken.Length: > 0 } purchase && purchase.ProductId == product)
                return purchase;
        }
        catch (JsonException)
        {
            // No receipt of ours.
        }
        throw new Refusal(ECode.PurchaseVerifyError);
    }

    private (string Id, int Player, DateTimeOffset Time)? Find(SignedPurchase purchase) =>
        database.List(static row => (row.GetString(0), row.GetInt32(1), DateTimeOffset.FromUnixTimeMilliseconds(row.GetInt64(2))),
            "SELECT id, player, time FROM orders WHERE token = $1", purchase.PurchaseToken) is [var order] ? order : null;

    private void Store(Caller caller, SignedPurchase purchase, string order, DateTimeOffset time) =>
        database.Run("INSERT OR REPLACE INTO orders VALUES ($1, $2, $3, $4)", purchase.PurchaseToken, order, caller.Player, time.ToUnixTimeMilliseconds());
}
