namespace Server.Models.Data;

[WireRecord]
public sealed class JigsawEvent : IRoundRecord
{
    public string? EventId;

    /// <summary>By picture.</summary>
    public Dictionary<string, JigsawData> Jigsaws = [];

    /// <summary>Purchases of each item in the jigsaw shop.</summary>
    public List<int>? ShopBuyRecord;

    public int JigsawCoin;

    /// <summary>Progress points whose reward was claimed.</summary>
    public Dictionary<int, bool>? RewardClaimedState;

    /// <summary>Mails that the game itself made, for coins left at the end.</summary>
    public List<MailModel>? JigsawPuzzleFakeMail;

    /// <summary>The one of them that paid out this round's coins, and how many those were.</summary>
    public string? CoinMailId;

    public int CoinsInMail;

    string? IRoundRecord.Round => EventId;
}
