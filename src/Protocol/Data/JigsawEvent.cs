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

    string? IRoundRecord.Round => EventId;
}
