using System.Collections;
using Quorvel.Assets;
using Quorvel.UserData;
using Server.Models.Request;
using Server.Models.Response;

namespace Server;

// Calls that change balances. Each answer brings all balances.
public sealed partial class RequestManager
{
    private static int TicketRecoveryMax => PlayerDataManager.Instance.TicketGrowth.Most;

    /// <summary>Changes nothing, and is answered like the calls that do. The player doesn't wait for the answer.</summary>
    public void GetBalances(Action<RpUpdateCoinModel>? onSuccess, Action? onFailed) =>
        Call(new RqUpdateCoinModel { IsDelta = true }, onSuccess, Quiet(onFailed), inTurn: true, keepsSession: true);

    /// <param name="tempLatestTicketRecoveryTime">Unix seconds up to which tickets have recovered; 0 for tickets that come from elsewhere.</param>
    /// <param name="silent">The player didn't ask for the tickets: a failure shows nothing and leaves the screen as it is.</param>
    /// <param name="occasion">
    /// What the tickets are for, where the same number may be due again. Without it the next ones would be taken for those whose answer was lost.
    /// </param>
    public void UpdateTicket(int delta, bool isDelta, long tempLatestTicketRecoveryTime,
        Action<RpUpdateTicketModel>? onSuccess, Action? onFailed, bool silent = false, string occasion = "") =>
        Call(new RqUpdateTicketModel
        {
            Amount = delta,
            IsDelta = isDelta,
            TempLatestTicketRecoveryTime = tempLatestTicketRecoveryTime,
            TicketRecoveryMax = TicketRecoveryMax,
        }, onSuccess, silent ? Quiet(onFailed) : Warned(onFailed), UPDATE_ITEM_TIMEOUT, UPDATE_ITEM_TIMES, inTurn: true,
            change: $"{delta} {tempLatestTicketRecoveryTime} {occasion}".TrimEnd());

    /// <param name="occasion">As for tickets.</param>
    public void UpdateDiamond(int delta, bool isDelta, Action<RpUpdateDiamondModel>? onSuccess, Action? onFailed, string occasion = "") =>
        CallForBalances(new RqUpdateDiamondModel { Amount = delta, IsDelta = isDelta }, onSuccess, onFailed,
            UPDATE_ITEM_TIMEOUT, UPDATE_ITEM_TIMES, change: $"{delta} {occasion}".TrimEnd());

    public void UpdateCoin(int delta, bool isDelta, Action<RpUpdateCoinModel>? onSuccess, Action? onFailed) =>
        CallForBalances(new RqUpdateCoinModel { Amount = delta, IsDelta = isDelta }, onSuccess, onFailed,
            UPDATE_ITEM_TIMEOUT, UPDATE_ITEM_TIMES, change: $"{delta}");

    /// <param name="coins">The player's whole balance.</param>
    public void ExchangeCoin(int coins, int diamondToGet, int exchangeRate, Action<RpCoinExchangeModel>? onSuccess, Action? onFailed) =>
        CallForBalances(new RqCoinExchangeModel { Coin = coins, DiamondToGet = diamondToGet, ExchangeRate = exchangeRate }, onSuccess, onFailed,
            UPDATE_ITEM_TIMEOUT, UPDATE_ITEM_TIMES,
            // As long as no coins have been spent since, the next exchange can only be this one again.
            change: $"{coins} {PlayerDataManager.Instance.TotalCostCoins} {diamondToGet}");

    /// <param name="delta">The price, not negative.</param>
    /// <param name="choiceTag">The choice's place in its chapter. The server takes the price of an option once.</param>
    public void CostDiamondInStory(int delta, string storyCode, int chapterIndex, string choiceTag, string option,
        Action<RpStoryDiamondCostModel>? onSuccess, Action? onFailed) =>
        CallForBalances(PriceOf(delta, storyCode, chapterIndex, $"{choiceTag}#{option}"), onSuccess, onFailed,
            STORY_COST_DIAMOND_TIMEOUT, change: $"{storyCode} {chapterIndex} {delta} {choiceTag}#{option}");

    /// <summary>
    /// Asks about the options of a story whose payment was never answered, because the game ended or the line broke. Pays nothing: the reader
    /// may not want these options any more.
    /// </summary>
    /// <param name="onPaid">Called for each option that the server has taken the price of: price, chapter, the choice's tag, option.</param>
    public IEnumerator RecallOptions(string storyCode, Action<int, int, string, string> onPaid)
    {
        foreach (var (id, payment) in FindUnanswered(CallPaths.Of(new RqStoryDiamondCostModel()), storyCode))
        {
            if (payment.Split(' ', 3) is not [var chapter, var price, var extra] || extra.LastIndexOf('#') is not (> 0 and var end))
                continue;
            yield return Call<RpStoryDiamondCostModel>(PriceOf(0, storyCode, int.Parse(chapter), extra), answer =>
            {
                UserDataManager.Instance.CloseChange(id);
                if (answer.Extra == extra)
                    onPaid(int.Parse(price), int.Parse(chapter), extra[..end], extra[(end + 1)..]);
            }, Quiet(null), inTurn: true, keepsSession: true);
        }
    }

    private static RqStoryDiamondCostModel PriceOf(int price, string storyCode, int chapterIndex, string extra) => new()
    {
        Amount = (uint)Math.Max(0, price),
        StoryCode = storyCode,
        ChapterIndex = chapterIndex,
        Extra = extra,
        ScriptVersion = (uint)Math.Max(0, AssetBundleLoader.AssetManifestId),
    };

    /// <param name="extra">Names the grant, which is then given once.</param>
    /// <param name="lastDiamondExpireTime">When the diamond card would run out without this purchase; -1 for everything but diamond cards.</param>
    /// <param name="isAwaited">False: it comes by itself, and without a connection it comes later.</param>
    public void AddItems(int deltaDiamonds, int deltaTickets, int deltaCoins, string? extra, long lastDiamondExpireTime,
        Action<RpAddItemsModel>? onSuccess, Action? onFailed, bool isAwaited = true) =>
        CallForGift(new RqAddItemsModel
        {
            DiamondAmount = deltaDiamonds,
            TicketAmount = deltaTickets,
            CoinAmount = deltaCoins,
            TicketRecoveryMax = TicketRecoveryMax,
            Extra = extra,
            IsDiamondCard = lastDiamondExpireTime >= 0,
            LastDiamondCardExpireTime = lastDiamondExpireTime,
        }, onSuccess, onFailed, UPDATE_ITEM_TIMEOUT, UPDATE_ITEM_TIMES, isAwaited: isAwaited);

    /// <summary>Without a connection the player is asked to try again, until the server has answered.</summary>
    public void PurchaseVerify(string productId, string receipt, string signature, string purchaseToken, string orderID, int price,
        Action<RpPurchaseVerifyModel>? onSuccess, Action<ECode, string?>? onFailed) =>
        Call(new RqPurchaseVerifyModel
        {
            ProductId = productId,
            Receipt = OfVariant(receipt),
            Signature = signature,
            PurchaseToken = purchaseToken,
            OrderID = orderID,
            Price = price,
        }, onSuccess, WarnedWithCode(onFailed), PURCHASE_TIMEOUT, PURCHASE_RETRY_TIMES, endless: true);

    /// <summary>As for purchases.</summary>
    public void PurchaseVerifySubscription(string productId, string receipt, Action<RpPurchaseSubscriptionModel>? onSuccess, Action<ECode, string?>? onFailed) =>
        Call(new RqPurchaseSubscriptionModel { ProductId = productId, Receipt = OfVariant(receipt) },
            onSuccess, WarnedWithCode(onFailed), PURCHASE_TIMEOUT, PURCHASE_RETRY_TIMES, endless: true);

    /// <param name="onFailed">Gets None when there was no answer.</param>
    public void CodeRedeem(string redemptionCode, Action<RpRedeemModel>? onSuccess, Action<EErrorType, ECode, string?>? onFailed) =>
        Call(new RqRedeemModel { Code = redemptionCode }, onSuccess, (kind, answer, text) =>
        {
            NetworkErrorWarning(kind);
            onFailed?.Invoke(kind, CodeOf(answer), text);
        }, inTurn: true, change: redemptionCode);

    /// <param name="rewards">By day.</param>
    public void Claim1st7DaysRewards(int startDay, int endDay, Dictionary<int, RewardsTuple> rewards, Action<Rp1st7DaysRewardsModel>? onSuccess, Action? onFailed) =>
        CallForGift(new Rq1st7DaysRewardsModel { StartDay = startDay, EndDay = endDay, Rewards = rewards }, onSuccess, onFailed);

    /// <summary>For the running event.</summary>
    public void ClaimSpecial7DaysRewards(int startDay, int endDay, Dictionary<int, RewardsTuple> rewards,
        Action<RpSpecial7DaysRewardsModel>? onSuccess, Action? onFailed) =>
        CallForGift(new RqSpecial7DaysRewardsModel
        {
            StartDay = startDay,
            EndDay = endDay,
            Rewards = rewards,
            EventId = PlayerDataManager.Instance.SignInSevenDaysEventId,
        }, onSuccess, onFailed);

    public void ClaimReturn7DaysRewards(int startDay, int endDay, Dictionary<int, RewardsTuple> rewards,
        Action<RpReturn7DaysRewardsModel>? onSuccess, Action? onFailed) =>
        CallForGift(new RqReturn7DaysRewardsModel
        {
            StartDay = startDay,
            EndDay = endDay,
            Rewards = rewards,
            TriggerTime = PlayerDataManager.Instance.ReturnRewardTriggerTime,
        }, onSuccess, onFailed);

    public void UpgradeReadingLicense(int id, int currentLevel, int targetLevel, int maxLevel, int diamondCostUnit,
        Action<RpReadingLicenseUpgrade>? onSuccess, Action? onFailed) =>
        CallForBalances(new RqReadingLicenseUpgrade
        {
            Id = id,
            CurrentLevel = currentLevel,
            TargetLevel = targetLevel,
            MaxLevel = maxLevel,
            DiamondCostUnit = diamondCostUnit,
        }, onSuccess, onFailed, change: $"{id} {currentLevel} {targetLevel} {diamondCostUnit}");

    /// <param name="freeRewards">By level; null when only the other track is claimed.</param>
    public void ClaimReadingLicenseRewards(int id, int currentLevel, int maxLevel, bool isAdvanced, Dictionary<int, RewardsTuple>? freeRewards,
        Dictionary<int, RewardsTuple>? advancedRewards, Action<RpReadingLicenseReward>? onSuccess, Action? onFailed) =>
        CallForGift(new RqReadingLicenseReward
        {
            Id = id,
            CurrentLevel = currentLevel,
            MaxLevel = maxLevel,
            IsAdvanced = isAdvanced,
            FreeRewards = freeRewards,
            AdvancedRewards = advancedRewards,
        }, onSuccess, onFailed);

    /// <summary>Null for what is not in the cart.</summary>
    public void PurchasePlayerImageComponents(string modelId, (string, int)? face, (string, int)? hair, (string, int)? outfit,
        Dictionary<string, (string, int)?> accessories, (string, int)? background,
        Action<RpPurchasePlayerImageComponents>? onSuccess, Action? onFailed) =>
        CallForBalances(new RqPurchasePlayerImageComponents
        {
            ModelId = modelId,
            Face = face,
            Hair = hair,
            Outfit = outfit,
            Accessories = accessories,
            Background = background,
        }, onSuccess, onFailed, change: $"{modelId} {face} {hair} {outfit} {string.Join(' ', accessories)} {background}");

    /// <summary>Builds of another variant write its number before the store's receipt.</summary>
    private static string OfVariant(string receipt) => Build.Variant == 0 ? receipt : $"#{Build.Variant}#{receipt}";
}
