namespace Quorvel.UserData;

/// <summary>
/// Which record counts for a round. The clock says which round runs, and it may be wrong for a while: so a record isn't replaced but laid aside,
/// and it is the player's again when its round is back.
/// </summary>
internal static class Rounds
{
    /// <summary>Records of each activity, beside the present one.</summary>
    private const int Kept = 6;

    /// <param name="begin">Makes the record of a round that the player has never seen.</param>
    /// <returns>The record that counts from now on.</returns>
    public static T TurnTo<T>(string round, T present, List<T> earlier, Func<T> begin) where T : class, IRoundRecord
    {
        var next = earlier.Find(record => record.Round == round);
        if (next is null)
            next = begin();
        else
            earlier.Remove(next);
        if (!string.IsNullOrEmpty(present.Round))
            earlier.Add(present);
        if (earlier.Count > Kept)
            earlier.RemoveAt(0);
        return next;
    }

    /// <summary>Null when nothing is known of that round.</summary>
    public static T? Find<T>(string? round, T present, List<T> earlier) where T : class, IRoundRecord =>
        string.IsNullOrEmpty(round) ? null : earlier.Append(present).FirstOrDefault(record => record.Round == round);

    /// <summary>Another device has played since. What was bought on this one stays bought.</summary>
    public static void KeepBought(EventModule events, EventModule mine)
    {
        var (all, own) = (events.Earlier, mine.Earlier);
        Keep(events.ReadingLicenseEvent, all.ReadingLicenses, own.ReadingLicenses.Append(mine.ReadingLicenseEvent),
            static pass => pass.IsAdvanced, static (pass, _) => pass.IsAdvanced = true);
        Keep(events.PiggyBankEvent, all.PiggyBanks, own.PiggyBanks.Append(mine.PiggyBankEvent),
            static bank => bank.IsExchanged, static (bank, _) => bank.IsExchanged = true);
        Keep(events.LimitPackEvent, all.LimitPacks, own.LimitPacks.Append(mine.LimitPackEvent),
            static pack => pack.Purchased, static (pack, _) => pack.Purchased = true);
        Keep(events.SecretBoxEvent, all.SecretBoxes, own.SecretBoxes.Append(mine.SecretBoxEvent),
            static boxes => boxes.OpenBoxCount > 0, static (boxes, here) => boxes.OpenBoxCount = Math.Max(boxes.OpenBoxCount, here.OpenBoxCount));
    }

    private static void Keep<T>(T present, List<T> earlier, IEnumerable<T> mine, Predicate<T> isBought, Action<T, T> buy) where T : class, IRoundRecord
    {
        foreach (var record in mine.Where(record => isBought(record)))
            if (Find(record.Round, present, earlier) is { } known)
                buy(known, record);
            else
                earlier.Add(record);
    }
}
