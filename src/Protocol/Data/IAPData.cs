namespace Server.Models.Data;

/// <summary>One order in the purchase journal, kept until its goods are granted.</summary>
[WireRecord]
public sealed class IAPData
{
    public string? ProductId;
    public string? OrderID;
    public IAPState Status;

    /// <summary>When the order was made, in ticks of the device's local time.</summary>
    public long UpdateTime;

    /// <summary>What the order is for, and the parts of the store's receipt.</summary>
    public Dictionary<string, string> Tokens = [];
}

public enum IAPState
{
    BeginPurchase = 0,

    /// <summary>Paid; the server has not seen the receipt yet.</summary>
    FinishPurchase = 1,

    BeginVerify = 2,
    VerifiedEndReward = 3,
    Failed = 4,

    /// <summary>The server accepts the receipt; the goods are not granted yet.</summary>
    Verified = 5,

    DelayPurchase = 8,
    CancelPurchase = 9,

    /// <summary>What the journal answers for an order that it doesn't hold.</summary>
    End = 10,
}
