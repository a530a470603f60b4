/*
 * Runs one player's jigsaw round on behalf of the rest of the game. Nearly all state sits in the
 * private round object; the methods here pass calls on to it and then raise the events, red dots
 * and analytics that go with the change. When a round closes, its leftover coins are turned into
 * diamonds and put into a mail. Collecting that mail asks for the diamonds through AddItems, and
 * the mail is set as paid in the success callback. A round has to exist first, because access
 * through Jigsaw throws without one.
 */
using Quorvel.RedpointSystem;
using Quorvel.UI;

namespace Quorvel.UserData;

// The jigsaw, and the diamonds that its last coins become.
public sealed partial class PlayerDataManager
{
    private JigsawRound? jigsaw;

    public JigsawEvent PuzzleEvent => Jigsaw.Record;

    public string? PuzzleEventId => PuzzleEvent.EventId;

    /// <summary>By picture.</summary>
    public Dictionary<string, JigsawData> PuzzleDatas => Jigsaw.Pictures;

    /// <summary>Purchases in each place of the shop.</summary>
    public List<int> PuzzleEventShopBuyRecord => Jigsaw.Purchases;

    public int PuzzleCoin => PuzzleEvent.JigsawCoin;

    /// <summary>
    /// Null while there is no round, so the mail list can be asked for before a player is there;
    /// going through Jigsaw would throw.
    /// </summary>
    public List<MailModel>? JigsawPuzzleFakeMail => jigsaw?.Mails;

    private JigsawRound Jigsaw => jigsaw ?? throw NoPlayer();

    public void StartNewPuzzleActivity(EntityActivityPuzzle.Data config) => Jigsaw.Start(config);

    /// <summary>Coins that are left become diamonds in a mail.</summary>
    public void TryClosePuzzleActivity()
    {
        // Told whether or not coins are left, since the payout below returns early at zero.
        LiveEvents.TellEnd<PuzzleOpenOrCloseEvent>(PuzzleEventId);
        PayOutPuzzleCoins();
    }

    public void PayOutPuzzleCoins()
    {
        if (PuzzleCoin <= 0)
            return;
        // At the first round's rate, whichever has ended. Rounded up; a table without a rate still pays one.
        var rate = DataEntityManager.Instance.ActivityPuzzle.FirstOrDefault()?.ToDiamondRate ?? 0;
        // Adding rate - 1 before the integer division rounds up: at a rate of 10, 25 coins give 34
        // / 10 = 3 diamonds, 20 give 2 and a single coin still gives 1. An empty table also
        // arrives here as rate 0.
        CreatJigsawPuzzleFakeMail("JIGSAW_END_EMAIL_TITLE", "JIGSAW_END_EMAIL_DESC", rate <= 0 ? 1 : (PuzzleCoin + rate - 1) / rate);
    }

    /// <param name="title">A text id, as is the description.</param>
    public void CreatJigsawPuzzleFakeMail(string title, string description, int diamondCount)
    {
        // Jigsaw is evaluated before the arguments, so without a round this throws before any mail
        // is written.
        Jigsaw.PayOut(UserDataManager.Instance.WriteMail("JigsawPuzzleFakeMail", JigsawPuzzleFakeMail, title, description, diamondCount));
        TamberEventManager.Raise(new RefreshMailListEvent());
    }

    /// <summary>The round runs, though it was paid out.</summary>
    public void TakeBackPuzzleCoins()
    {
        // False means nothing was taken back, so no listener is told.
        if (!Jigsaw.TakeBack())
            return;
        TamberEventManager.Raise(new RefreshMailListEvent());
        TamberEventManager.Raise(new UpdateStatusCount(Item.JigsawCoin));
    }

    public void AddJigsawPuzzleFakeMail(MailModel mail) => Jigsaw.Add(mail);

    /// <summary>
    /// Does nothing without a round, unlike its neighbours, which throw.
    /// </summary>
    public void ClearJigsawPuzzleFakeMail() => jigsaw?.RemovePaidMails();

    public void ReadJigsawPuzzleFakeMail(IEnumerable<string> mailIds) => Jigsaw.SetMails(mailIds, MailState.Read);

    public void DeleteJigsawPuzzleFakeMail(IEnumerable<string> mailIds) => Jigsaw.SetMails(mailIds, MailState.Deleted);

    /// <summary>A mail counts as paid when the server has paid it.</summary>
    public void CollectJigsawPuzzleFakeMail(IEnumerable<string> mailIds, Action? onSuccess = null, Action? onFailed = null)
    {
        // Mails already collected drop out here, so asking twice for the same ids requests no
        // second payment.
        var waiting = Jigsaw.FindMails(mailIds).FindAll(static mail => !mail.IsRewardCollected);
        if (waiting.Count == 0)
        {
            // Nothing left to pay counts as success, so the caller's flow goes on without a
            // request.
            onSuccess?.Invoke();
            return;
        }
        // Done before the request goes out, so it doesn't depend on the answer.
        Jigsaw.GiveUpCoins(waiting);
        // Several mails become one request: mails of 3 and 2 diamonds ask for 5, and the report
        // and the popup use the same sum.
        var diamonds = waiting.Sum(static mail => mail.Diamond);
        AddItems([new ItemGroup(Item.Diamond, diamonds)], false, string.Join(' ', waiting.Select(static mail => mail.MailId)),
            (_, _, _) =>
            {
                // Comes first in the callback, so the red dot check and the caller's onSuccess run
                // with the mails already set as paid. After a failure this is never reached.
                Jigsaw.SetPaid(waiting);
                RedpointManager.Instance.TriggerRedpoint(RedpointEventType.CollectMail);
                AnalyticsUtility.RewardGet("", nameof(ItemSource.res_jigsaw_end), (int)Item.Diamond, diamonds);
                UIPopCommonReward.PopReward([new ItemGroup(Item.Diamond, diamonds)], null, static () => TamberEventManager.Raise(new UpdateStatusCount(Item.Diamond)));
                onSuccess?.Invoke();
            },
            onFailed, ItemSource.res_jigsaw_end, -1);
    }

    public JigsawData? GetPuzzleActivityDataByName(string name) => PuzzleDatas.GetValueOrDefault(name);

    public void SaveNewPuzzleData(string name) => Jigsaw.Begin(name);

    public int GetCompletePuzzlePictureCount() => PuzzleDatas.Values.Count(static picture => picture.IsCompleted);

    /// <param name="index">Of the reward, counted from 0.</param>
    public void SetPuzzleRewardData(int index)
    {
        Jigsaw.TakeReward(index);
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.JigsawPuzzle);
    }

    /// <param name="puzzlePartId">The piece that was just placed.</param>
    public void SetPuzzleCompleteData(string name, List<int> completeList, int puzzlePartId, int pictureId, int puzzlePieceId, bool isJigsawAllDone)
    {
        // A picture that was never begun is neither changed nor reported.
        if (!PuzzleDatas.ContainsKey(name))
            return;
        if (Jigsaw.Place(name, completeList))
            RedpointManager.Instance.TriggerRedpoint(RedpointEventType.JigsawPuzzle);
        AnalyticsUtility.JigsawProgress(pictureId, puzzlePartId, pictureId, isJigsawAllDone);
    }

    public void SetPuzzleUnlockedData(string name, List<int> unlockedList) => Jigsaw.Unlock(name, unlockedList);

    public void SetPuzzleEventShopBuyRecordData(int shopItemId) => Jigsaw.CountPurchase(shopItemId);

    /// <param name="isShopBuy">Reported as a purchase, not as a gain.</param>
    public void SetPuzzleCoinData(int puzzleCoinCount, bool isAdd, string itemSource, bool isShopBuy)
    {
        // Callers pass a positive count and give the direction in isAdd: 5 with isAdd false books
        // -5. For spending, itemSource and isShopBuy are ignored.
        Jigsaw.AddCoins(isAdd ? puzzleCoinCount : -puzzleCoinCount);
        if (!isAdd)
            AnalyticsUtility.ResUseItem((int)Item.JigsawCoin, Math.Abs(puzzleCoinCount), nameof(ItemUseSource.use_unlock_jigsaw_piece));
        else if (!isShopBuy)
            AnalyticsUtility.RewardGet("", itemSource, (int)Item.JigsawCoin, puzzleCoinCount);
    }
}
