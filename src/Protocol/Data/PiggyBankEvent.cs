namespace Server.Models.Data;

[WireRecord]
public sealed class PiggyBankEvent : IRoundRecord
{
    /// <summary>Of the activity; empty = none began.</summary>
    public string? Id;

    /// <summary>Points saved, which buying the bank turns into diamonds.</summary>
    public int Score;

    /// <summary>The bank has been bought.</summary>
    public bool IsExchanged;

    string? IRoundRecord.Round => Id;
}
