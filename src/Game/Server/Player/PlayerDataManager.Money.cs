using System.Collections;
using Quorvel.CoreUtil;
using Server.Models.Request;

namespace Quorvel.UserData;

// The server keeps the balances: every change is asked for there first, and its answer has all of them.
public sealed partial class PlayerDataManager
{
    // Seconds between two looks at the tickets, and after a failure.
    private const float TicketRecoveryTickInterval = 1, TicketCheckForceDelay = 8;

    private DiamondOrigins? origins;
    private bool isInSyncTicket;

    /// <summary>The tickets that were last asked for, and since when they had grown.</summary>
    private (long Since, int Count) askedTickets;

    private float ticketRecoveryTick, ticketCheckForceDelay;

    private DiamondOrigins Origins => origins ?? throw NoPlayer();

    /// <summary>Bought diamonds that the last spending took; the report of the choice sets it back.</summary>
    public int _CostPayDiamond { get => origins?.CostPaid ?? 0; set => Origins.CostPaid = value; }

    /// <summary>The same for diamonds that were given.</summary>
    public int _CostFreeDiamond { get => origins?.CostFree ?? 0; set => Origins.CostFree = value; }

    public int Diamond => playerModel?.AssetModule.Diamond ?? 0;

    public int Coin => playerModel?.AssetModule.Coin ?? 0;

    public int Ticket => playerModel?.AssetModule.Ticket ?? 0;

    // The same under cover names, which don't tell what they count.
    public int DecentHat => Diamond;

    public int CozyPants => Coin;

    public int TailoredSuit => Ticket;

    // Since the player began.
    public long TotalCostDiamonds => playerModel?.AssetModule.TotalCostDiamonds ?? 0;

    public long TotalCostCoins => playerModel?.AssetModule.TotalCostCoins ?? 0;

    public long TotalCostTickets => playerModel?.AssetModule.TotalCostTickets ?? 0;

    public long TotalGetDiamonds => playerModel?.AssetModule.TotalGainDiamonds ?? 0;

    public long TotalGetCoins => playerModel?.AssetModule.TotalGainCoins ?? 0;

    /// <summary>The paid part of the diamonds.</summary>
    public int PayDiamond => playerModel?.PaymentModule.PayDiamond ?? 0;

    /// <summary>The part that was given.</summary>
    public int FreeDiamond => playerModel?.PaymentModule.FreeDiamond ?? 0;

    /// <summary>What the player really pays.</summary>
    public int GetTrueCost(int cost) => HasSubscriptionRights ? (int)MathF.Ceiling((1 - DataEntityManager.Instance.VIP_DIAMOND_DISCOUNT) * cost) : cost;

    public bool HasEnoughDiamond(int cost, out int trueCost) => Diamond >= (trueCost = GetTrueCost(cost));

    public bool IsDecentHatOK(int cost, out int trueCost) => HasEnoughDiamond(cost, out trueCost);

    /// <summary>Pays for a choice. The server takes the price of an option once, so a game that ended meanwhile can ask again.</summary>
    /// <param name="isVIP">The price was a subscriber's.</param>
    /// <param name="onSuccess">Gets the new balance.</param>
    public void SpendDecentHatInStory(int cost, string storyCode, int chapterIndex, string choiceTag, string option, bool isVIP,
        Action<int>? onSuccess, Action? onFailed, ItemUseSource source = ItemUseSource.use_choice)
    {
        if (cost < 0 || Diamond < cost)
        {
            onFailed?.Invoke();
            return;
        }
        AskForOption(cost, storyCode, chapterIndex, choiceTag, option, () => BookSpending(cost, source, true, HandOver), onFailed);

        void HandOver(int balance)
        {
            try
            {
                onSuccess?.Invoke(balance);
            }
            finally
            {
                // The story may have been left meanwhile, and then nobody has picked.
                OwnOption(storyCode, chapterIndex, choiceTag, option);
            }
        }
    }

    /// <summary>
    /// For a choice that the balance doesn't reach: a game that ended between paying and saving has paid already, and only the server knows.
    /// </summary>
    public void RecallPaidChoice(int cost, string storyCode, int chapterIndex, string choiceTag, string option, Action onPaid, Action onNotPaid) =>
        AskForOption(cost, storyCode, chapterIndex, choiceTag, option, () => BookSpending(cost, ItemUseSource.use_choice, true, _ => onPaid()), onNotPaid);

    /// <summary>
    /// Before a story opens again: an option that was being paid when the game ended, or whose answer was lost, belongs to the reader. He may
    /// take another one now all the same.
    /// </summary>
    public IEnumerator RecallPaidOptions(string storyCode) => RequestManager.Instance.RecallOptions(storyCode, (price, chapterIndex, choiceTag, option) =>
    {
        BookSpending(price, ItemUseSource.use_choice, true, null);
        OwnOption(storyCode, chapterIndex, choiceTag, option);
        SaveLocal();
    });

    /// <summary>Pays for anything outside of stories.</summary>
    public void SpendDecentHat(int cost, bool isChangeImmediately, Action<int>? onSuccess, Action? onFailed, ItemUseSource source)
    {
        if (cost < 0 || (Diamond < cost && !RequestManager.Instance.MayBeDone<RqUpdateDiamondModel>($"{-cost}")))
        {
            onFailed?.Invoke();
            return;
        }
        AskForDiamonds(-cost, true, () => BookSpending(cost, source, isChangeImmediately, onSuccess), onFailed);
    }

    /// <summary>Pays for things to wear. It is the caller who gives them to the player.</summary>
    /// <param name="names">What the things are called in reports.</param>
    /// <param name="send">Asks the server, and hands on the balances of its answer.</param>
    public void PayForImages(int price, string names, Action<Action<AssetModule?>, Action> send, Action onSuccess, Action? onFailed) =>
        Ask(true, send, _ => BookSpending(price, ItemUseSource.buy_customize, true, _ => onSuccess(), names), onFailed, [Item.Diamond]);

    /// <param name="isChangeImmediately">False: the counters wait for the icons that fly to them.</param>
    /// <param name="onSuccess">Gets the new balance. Nothing to add succeeds at once.</param>
    /// <param name="occasion">For rewards that come again in the same size. When an answer was lost, only the same occasion is the same reward.</param>
    public void AddDiamond(int count, bool isChangeImmediately, Action<int>? onSuccess, Action? onFailed, ItemSource source, bool IsLock = true, string occasion = "")
    {
        if (count <= 0)
        {
            onSuccess?.Invoke(count);
            return;
        }
        AskForDiamonds(count, IsLock, () =>
        {
            BookDiamonds(source, count);
            Show(Item.Diamond, isChangeImmediately);
            onSuccess?.Invoke(Diamond);
        }, onFailed, occasion);
    }

    public void AddCoin(int count, bool isChangeImmediately, Action<int>? onSuccess, Action? onFailed, bool IsLock = true)
    {
        if (count < 0)
            return;
        RequestUpdateCoin(count, balance =>
        {
            Book(Item.Coin, isChangeImmediately);
            onSuccess?.Invoke(balance);
        }, onFailed, IsLock);
    }

    /// <param name="exchangeRate">Coins for each diamond.</param>
    /// <param name="onSuccess">The change of coins, and that of diamonds.</param>
    public void ExchangeCoin(int diamondToGet, int exchangeRate, Action<int, int>? onSuccess, Action? onFailed)
    {
        var (coins, diamonds) = (0, 0);
        Ask(true, Send, _ =>
        {
            BookDiamonds(ItemSource.res_exchange, diamonds);
            AnalyticsUtility.ResUseItem((int)Item.Coin, Math.Abs(diamondToGet * exchangeRate), nameof(ItemUseSource.use_exchange));
            AnalyticsUtility.RewardGet("", nameof(ItemSource.res_exchange), (int)Item.Diamond, diamonds);
            Book(Item.Coin, true);
            onSuccess?.Invoke(coins, diamonds);
        }, onFailed);

        void Send(Action<AssetModule?> done, Action failed) => RequestManager.Instance.ExchangeCoin(Coin, diamondToGet, exchangeRate, reply =>
        {
            (coins, diamonds) = (reply.DeltaCoin, reply.DeltaDiamond);
            done(reply.AssetModule);
        }, failed);
    }

    /// <param name="tempLatestTicketRecoveryTime">Unix seconds up to which tickets have recovered; 0 for tickets that come from elsewhere.</param>
    /// <param name="occasion">As for diamonds.</param>
    public void AddTicket(int count, long tempLatestTicketRecoveryTime, bool isChangeImmediately,
        Action<int>? onSuccess, Action? onFailed, bool isLock = true, string occasion = "") =>
        AddTicket(count, tempLatestTicketRecoveryTime, isChangeImmediately, onSuccess, onFailed, isLock, silent: false, occasion);

    /// <summary>The player didn't ask for it: nothing is locked, and a failure shows nothing.</summary>
    public void AddTicketSilent(int count, long tempLatestTicketRecoveryTime, bool isChangeImmediately, Action<int>? onSuccess, Action? onFailed) =>
        AddTicket(count, tempLatestTicketRecoveryTime, isChangeImmediately, onSuccess, onFailed, isLock: false, silent: true);

    public void CostTicket(int cost, bool isChangeImmediately, Action<int>? onSuccess, Action? onFailed, ItemUseSource source)
    {
        if (cost < 0)
            LogUtil.Error("[CostTicket] Negative numbers are used!");
        else if (!HasTickets(cost))
            onFailed?.Invoke();
        else if (cost == 0)
            onSuccess?.Invoke(Ticket);
        else
            RequestUpdateTicket(-cost, 0, balance =>
            {
                AnalyticsUtility.ResUseItem((int)Item.Ticket, cost, source.ToString());
                Book(Item.Ticket, isChangeImmediately);
                onSuccess?.Invoke(balance);
            }, onFailed);
    }

    /// <summary>Also true when these tickets were paid already and the answer was lost: then <see cref="CostTicket"/> takes no others.</summary>
    public bool HasTickets(int cost) => Ticket >= cost || RequestManager.Instance.MayBeDone<RqUpdateTicketModel>($"{-cost}");

    /// <summary>What a new subscriber gets at once.</summary>
    public void SubscriptionRecoveryTicket(bool isChangeImmediately) =>
        AddTicket(DataEntityManager.Instance.VIP_TICKET_GROW_MAX, 0, isChangeImmediately, null, null);

    /// <summary>Asks for the tickets that have grown back.</summary>
    public void CheckTicket()
    {
        if (playerModel is null || isInSyncTicket)
            return;
        var (most, interval) = TicketGrowth;
        var since = _latestTicketRecoveryTime;
        var count = interval > 0 ? (int)Math.Min((TimeUtil.Timestamp - since) / interval, most - Ticket) : 0;
        // The last request got no answer, and its tickets may be there: it is repeated before those are asked for that have grown since.
        if (askedTickets.Since == since && askedTickets.Count > 0)
            count = Math.Min(count, askedTickets.Count);
        if (count < 1)
            return;
        isInSyncTicket = true;
        askedTickets = (since, count);
        AddTicketSilent(count, since + interval * count, true, _ => isInSyncTicket = false, () =>
        {
            isInSyncTicket = false;
            ticketCheckForceDelay = TicketCheckForceDelay;
        });
    }

    protected override void OnUpdate()
    {
        AskInDoubt();
        ticketCheckForceDelay = Math.Max(0, ticketCheckForceDelay - Time.RealDelta);
        ticketRecoveryTick += Time.RealDelta;
        if (ticketRecoveryTick <= TicketRecoveryTickInterval || ticketCheckForceDelay > 0)
            return;
        ticketRecoveryTick = 0;
        CheckTicket();
    }

    private void AddTicket(int count, long recoveredUntil, bool isChangeImmediately,
        Action<int>? onSuccess, Action? onFailed, bool isLock, bool silent, string occasion = "")
    {
        if (count < 0)
        {
            LogUtil.Error("[AddTicket] Negative numbers are used!");
            return;
        }
        AskForTickets(count, recoveredUntil, isLock, silent, balance =>
        {
            Book(Item.Ticket, isChangeImmediately);
            onSuccess?.Invoke(balance);
        }, onFailed, occasion);
    }
}
