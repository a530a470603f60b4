namespace Server.Models.Data;

/// <summary>
/// The player's records of rounds and days that others have replaced, the latest last. Each record comes back when its time does: then the
/// clock was only wrong for a while.
/// </summary>
[WireRecord]
public sealed class EarlierRounds
{
    public List<ReadingLicenseEvent> ReadingLicenses = [];
    public List<PiggyBankEvent> PiggyBanks = [];
    public List<SpecialLoginDaysRewardEvent> SpecialLoginDays = [];
    public List<LimitPackEvent> LimitPacks = [];
    public List<JigsawEvent> Jigsaws = [];
    public List<LimitedProgressPackEvent> LimitedProgressPacks = [];
    public List<SecretBoxEvent> SecretBoxes = [];
    public List<EarlierTasks> Days = [];

    /// <summary>By the mail that brings diamonds for them.</summary>
    public Dictionary<string, PaidOutCoins> PuzzleCoins = [];
}

/// <summary>What was left of a puzzle's coins at the end of its round.</summary>
[WireRecord]
public sealed class PaidOutCoins
{
    public string? Round;
    public int Count;
}

/// <summary>What a player has reached in one round of an activity.</summary>
public interface IRoundRecord
{
    /// <summary>Names the round; null or empty = none began.</summary>
    string? Round { get; }
}
