namespace Server.Models.Data;

/// <summary>
/// The player's records of rounds that others have replaced, the latest last. Each comes back when its round does: the clock was only wrong for a while.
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
}

/// <summary>What a player has reached in one round of an activity.</summary>
public interface IRoundRecord
{
    /// <summary>Names the round; null or empty = none began.</summary>
    string? Round { get; }
}
