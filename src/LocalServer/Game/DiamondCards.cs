namespace Fablet.LocalServer;

/// <summary>
/// A diamond card pays a share on each of the thirty days after it was bought, by mail. Whoever stays away, or leaves his mails, finds the shares
/// of all those days in one mail. A further card makes the term longer.
/// </summary>
internal sealed class DiamondCards(Database database, Accounts accounts, Money money, Mails mails, PlayerSettings settings, TimeProvider clock)
{
    private const int DaysOfACard = 30, SecondsOfADay = 24 * 60 * 60;

    /// <summary>More than anybody buys. The number may come from a game.</summary>
    private const int MostCards = 1000;

    /// <summary>Counted from 1970, in UTC.</summary>
    private int Today => (int)(clock.GetUtcNow().ToUnixTimeSeconds() / SecondsOfADay);

    public RpAddItemsModel Buy(Caller caller, RqAddItemsModel request)
    {
        if (!money.HasItems(caller.Player, request.Extra))
        {
            // Else the days before would be paid out of the new card.
            Pay(caller.Player);
            var next = Find(caller.Player) is { } term && term.Paid != term.Days
                ? term with { Days = term.Days + DaysOfACard } : new(Today + 1, DaysOfACard, 0, 0);
            Store(caller.Player, next);
        }
        return money.Add(caller, request);
    }

    /// <summary>Sends what has fallen due.</summary>
    public void Pay(int player)
    {
        if (settings.DiamondCard is not { } mail || Find(player) is not { } term || term.Paid == term.Days)
            return;
        var now = Follow(term);
        var days = Math.Clamp(Today - now.Start + 1, now.Paid, now.Days) - now.Paid;
        if (days > 0)
        {
            mails.SendTogether(player, mail, days, EMailSource.DiamondCard);
            now = now with { Paid = now.Paid + days, PutOff = 0 };
        }
        if (now != term)
            Store(player, now);
    }

    /// <summary>
    /// No term begins later than tomorrow: the machine's clock was ahead when the card was bought, or is behind now. So it begins tomorrow, unless
    /// the day on which it was to begin comes sooner than the first share: then the clock was only behind.
    /// </summary>
    private Term Follow(Term term) =>
        term.Start > Today + 1 ? term with { Start = Today + 1, PutOff = Math.Max(term.PutOff, term.Start) }
        : term.PutOff > 0 && term.PutOff <= Today + 1 ? term with { Start = term.PutOff, PutOff = 0 }
        : term;

    private Term? Find(int player)
    {
        var terms = database.List(static row => new Term(row.GetInt32(0), row.GetInt32(1), row.GetInt32(2), row.GetInt32(3)),
            "SELECT start, days, paid, put_off FROM cards WHERE player = $1", player);
        return terms is [var term] ? term : FindOld(player);
    }

    /// <summary>There were cards before the server knew of them. The game tells how many, and when the last one ends.</summary>
    private Term? FindOld(int player)
    {
        var payments = accounts.ReadModule<PaymentModule>(player, static document => document.PaymentModule);
        if (payments is not { TotalDiamondCardTimes: > 0 and var cards, DiamondCardExpireTimeV2: > 0 and var end })
            return null;
        var days = Math.Min(cards, MostCards) * DaysOfACard;
        return new((int)Math.Min(end / SecondsOfADay, int.MaxValue) - days, days, 0, 0);
    }

    private void Store(int player, Term term) =>
        database.Run("INSERT OR REPLACE INTO cards VALUES ($1, $2, $3, $4, $5)", player, term.Start, term.Days, term.Paid, term.PutOff);

    /// <param name="Start">The first day with a share.</param>
    /// <param name="Days">Of all cards that follow each other.</param>
    /// <param name="Paid">How many of them have been paid.</param>
    /// <param name="PutOff">The first day as it was before a clock made it doubtful; 0 for none.</param>
    private sealed record Term(int Start, int Days, int Paid, int PutOff);
}
