namespace Quorvel.UserData;

/// <summary>The player's jigsaw: its pictures, its coins, and the mails that pay out what is left of them at the end.</summary>
/// <param name="change">Makes a change and saves it.</param>
internal sealed class JigsawRound(EventModule events, Action<Action> change)
{
    private const int ShopSlots = 4;

    public JigsawEvent Record => events.JigsawEvent;

    /// <summary>By picture.</summary>
    public Dictionary<string, JigsawData> Pictures => Record.Jigsaws;

    /// <summary>Purchases in each place of the shop.</summary>
    public List<int> Purchases => Record.ShopBuyRecord ??= [.. new int[ShopSlots]];

    public List<MailModel>? Mails => Record.JigsawPuzzleFakeMail;

    public void Start(EntityActivityPuzzle.Data round) => change(() =>
    {
        // What was not collected stays the player's.
        (var mails, Record.JigsawPuzzleFakeMail) = (Mails, null);
        events.JigsawEvent = Rounds.TurnTo(round.ActivityID, Record, events.Earlier.Jigsaws, () => new()
        {
            EventId = round.ActivityID,
            ShopBuyRecord = [.. new int[ShopSlots]],
            RewardClaimedState = [],
        });
        Record.JigsawPuzzleFakeMail = mails;
    });

    /// <summary>The round is over, and a mail brings diamonds for the coins that are left.</summary>
    public void PayOut(MailModel mail) => change(() =>
    {
        events.Earlier.PuzzleCoins[mail.MailId!] = new() { Round = Record.EventId, Count = Record.JigsawCoin };
        Record.JigsawCoin = 0;
        (Record.JigsawPuzzleFakeMail ??= []).Add(mail);
    });

    /// <summary>The player asks for the diamonds of these mails, and may have them though no answer comes: their coins are gone for good.</summary>
    public void GiveUpCoins(List<MailModel> mails) => change(() => mails.ForEach(mail => events.Earlier.PuzzleCoins.Remove(mail.MailId!)));

    /// <summary>The round wasn't over: the clock was wrong. Who has not asked for the diamonds has the coins again.</summary>
    /// <returns>Whether there were any.</returns>
    public bool TakeBack()
    {
        var paidOut = events.Earlier.PuzzleCoins.Where(coins => coins.Value.Round == Record.EventId).ToList();
        if (paidOut.Count == 0)
            return false;
        change(() =>
        {
            foreach (var (mail, coins) in paidOut)
            {
                events.Earlier.PuzzleCoins.Remove(mail);
                if (Mails?.RemoveAll(known => known.MailId == mail) > 0)
                    Record.JigsawCoin += coins.Count;
            }
        });
        return true;
    }

    public void Begin(string picture) => change(() => Pictures[picture] = new JigsawData { JigsawName = picture, CompletePartId = [], UnlockedPartId = [] });

    public void Unlock(string picture, List<int> pieces)
    {
        if (Pictures.TryGetValue(picture, out var data))
            change(() => data.UnlockedPartId = pieces);
    }

    /// <summary>True when no piece is missing.</summary>
    public bool Place(string picture, List<int> pieces)
    {
        var isComplete = pieces.Count >= DataEntityManager.Instance.GetPuzzlePieces(picture).Count;
        var data = Pictures[picture];
        change(() =>
        {
            data.IsCompleted |= isComplete;
            data.CompletePartId = pieces;
        });
        return isComplete;
    }

    /// <param name="index">Of the reward, counted from 0.</param>
    public void TakeReward(int index) => change(() => (Record.RewardClaimedState ??= [])[index] = true);

    /// <param name="place">In the shop, counted from 0.</param>
    public void CountPurchase(int place) => change(() => Purchases[place]++);

    public void AddCoins(int count) => change(() => Record.JigsawCoin += count);

    public void Add(MailModel mail) => change(() => (Record.JigsawPuzzleFakeMail ??= []).Add(mail));

    public List<MailModel> FindMails(IEnumerable<string> ids) => [.. ids.Select(id => Mails?.Find(mail => mail.MailId == id)).OfType<MailModel>()];

    public void SetMails(IEnumerable<string> ids, MailState state) => change(() => FindMails(ids).ForEach(mail => mail.State = state));

    public void SetPaid(List<MailModel> mails) => change(() => mails.ForEach(static mail => (mail.State, mail.IsRewardCollected) = (MailState.Read, true)));

    /// <summary>What was not collected stays: it is the player's, whoever plays on this device next.</summary>
    public void RemovePaidMails()
    {
        if (Mails?.Exists(IsDone) == true)
            change(() => Mails.RemoveAll(IsDone));

        static bool IsDone(MailModel mail) => mail.IsRewardCollected || mail.Diamond == 0;
    }
}
