using Server.Models.Request;
using Server.Models.Response;

namespace Quorvel.UserData;

// What the player wins. The server pays, and only then the game records what was taken.
public sealed partial class PlayerDataManager
{
    public void AddItemCount(Item typeId, int count, bool isChangeImmediately, Action<int>? onSuccess, Action? onFailed, ItemSource source, bool IsLock = true)
    {
        switch (typeId)
        {
            case Item.Ticket:
                AddTicket(count, 0, isChangeImmediately, onSuccess, onFailed, IsLock);
                break;
            case Item.Diamond:
                AddDiamond(count, isChangeImmediately, onSuccess, onFailed, source, IsLock);
                break;
            case Item.Coin:
                AddCoin(count, isChangeImmediately, onSuccess, onFailed, IsLock);
                break;
            default:
                LogUtil.Error("Item({0}) out of range!", typeId);
                break;
        }
    }

    public void AddItemCount(int typeId, int count, bool isChangeImmediately, Action<int>? onSuccess, Action? onFailed, ItemSource source) =>
        AddItemCount((Item)typeId, count, isChangeImmediately, onSuccess, onFailed, source);

    public void AddItemCountWithoutLock(Item typeId, int count, bool isChangeImmediately, Action<int>? onSuccess, Action? onFailed, ItemSource source) =>
        AddItemCount(typeId, count, isChangeImmediately, onSuccess, onFailed, source, IsLock: false);

    /// <param name="extra">What is claimed: the server pays the same claim once.</param>
    /// <param name="onSuccess">The new balances: diamonds, tickets, coins.</param>
    public void AddItems(int deltaDiamonds, int deltaTickets, int deltaCoins, bool isChangeImmediately, string extra, long lastDiamondExpireTime,
        Action<int, int, int>? onSuccess, Action? onFailed, ItemSource source, bool isLock = true)
    {
        if (deltaDiamonds < 0 || deltaTickets < 0 || deltaCoins < 0)
            return;
        AskForItems(deltaDiamonds, deltaTickets, deltaCoins, extra, lastDiamondExpireTime, () =>
        {
            BookDiamonds(source, deltaDiamonds);
            if (isChangeImmediately)
                UpdateItemCount();
            onSuccess?.Invoke(Diamond, Ticket, Coin);
        }, onFailed, isLock);
    }

    public void RequestClaim1st7DaysRewards(int startDay, int endDay, Dictionary<int, RewardsTuple> rewards,
        Action<List<List<ItemGroup>>>? onSuccess, Action? onFailed) =>
        Claim(rewards,
            (done, failed) => RequestManager.Instance.Claim1st7DaysRewards(startDay, endDay, rewards, reply => done(reply.AssetModule), failed),
            ItemSource.res_7dayslogin, () => FirstSevenDaysRewardClaimedDay = endDay, onSuccess, onFailed);

    public void RequestClaimSpecial7DaysRewards(int startDay, int endDay, Dictionary<int, RewardsTuple> rewards,
        Action<List<List<ItemGroup>>>? onSuccess, Action? onFailed) =>
        Claim(rewards,
            (done, failed) => RequestManager.Instance.ClaimSpecial7DaysRewards(startDay, endDay, rewards, reply => done(reply.AssetModule), failed),
            ItemSource.res_LimitActivity_Login, () => Live.TakeDailyGifts(TotalLoginDays, endDay), onSuccess, onFailed);

    public void RequestClaimReturn7DaysRewards(int startDay, int endDay, Dictionary<int, RewardsTuple> rewards,
        Action<List<List<ItemGroup>>>? onSuccess, Action? onFailed) =>
        Claim(rewards,
            (done, failed) => RequestManager.Instance.ClaimReturn7DaysRewards(startDay, endDay, rewards, reply => done(reply.AssetModule), failed),
            ItemSource.res_welcomeback, () =>
            {
                if (ReturnRewardClaimedDayCount == 0)
                    ReturnRewardStartedDay = TotalLoginDays;
                ReturnRewardClaimedDayCount = endDay;
            }, onSuccess, onFailed);

    /// <summary>What inviting friends brings.</summary>
    /// <param name="send">Asks the server, and hands on the invitations and the balances of its answer.</param>
    /// <param name="onSuccess">What came: diamonds, tickets, coins.</param>
    public void RequestClaimFriendsGift(int diamonds, int tickets, int coins,
        Action<Action<InvitationModule?, AssetModule?>, Action> send, Action<int, int, int>? onSuccess, Action? onFailed)
    {
        InvitationModule? invitations = null;
        var isCertain = true;
        Ask(true, Send, before =>
        {
            Document.InvitationModule = invitations ?? Document.InvitationModule;
            var gains = GainsSince(before, isCertain, (diamonds, tickets, coins));
            onSuccess?.Invoke(gains.Diamonds, gains.Tickets, gains.Coins);
        }, onFailed, Gained(diamonds, tickets, coins));

        void Send(Action<AssetModule?> done, Action failed) => send((module, assets) =>
        {
            (invitations, isCertain) = (module, AreBalancesCertain);
            done(assets);
        }, failed);
    }

    /// <summary>Levels of the season for diamonds.</summary>
    public void RequestUpgradeReadingLicense(int currentLevel, int targetLevel, int maxLevel, int diamondCostUnit, Action onSuccess, Action? onFailed)
    {
        Ask(true, Send, _ =>
        {
            BookLevels((targetLevel - currentLevel) * diamondCostUnit);
            onSuccess();
        }, onFailed);

        void Send(Action<AssetModule?> done, Action failed) => RequestManager.Instance.UpgradeReadingLicense(
            ReadingRewardId, currentLevel, targetLevel, maxLevel, diamondCostUnit, reply => done(reply.AssetModule), failed);
    }

    /// <summary>For an answer that is at hand already.</summary>
    public void SetUpgradeReadingLicenseData(AssetModule assetModule) => BookLevels(Take(assetModule).Diamond - Diamond);

    /// <param name="onSuccess">What was gained: diamonds, tickets, coins.</param>
    public void RequestClaimReadingLicenseRewards(int currentLevel, int maxLevel,
        Dictionary<int, RewardsTuple>? freeRewards, Dictionary<int, RewardsTuple>? advancedRewards, Action<int, int, int> onSuccess, Action? onFailed)
    {
        var isCertain = true;
        Ask(true, Send, before =>
        {
            var gains = GainsSince(before, isCertain, SumOf([.. (freeRewards ?? []).Values, .. (advancedRewards ?? []).Values]));
            BookSeasonGifts(gains, isUpgradeReward: freeRewards is not { Count: > 0 });
            onSuccess(gains.Diamonds, gains.Tickets, gains.Coins);
        }, onFailed);

        void Send(Action<AssetModule?> done, Action failed) => RequestManager.Instance.ClaimReadingLicenseRewards(
            ReadingRewardId, currentLevel, maxLevel, ReadingRewardIsAdvanced, freeRewards, advancedRewards, reply =>
            {
                isCertain = AreBalancesCertain;
                done(reply.AssetModule);
            }, failed);
    }

    /// <summary>For an answer that is at hand already.</summary>
    /// <returns>What was gained.</returns>
    public (int Diamonds, int Tickets, int Coins) SetClaimReadingLicenseRewardsData(AssetModule assetModule, bool isUpgradeReward)
    {
        var gains = GainsSince(Take(assetModule));
        BookSeasonGifts(gains, isUpgradeReward);
        return gains;
    }

    /// <param name="onSuccess">What came: coins, diamonds, tickets, and the mails that brought it.</param>
    public void CollectMailRewards(List<string> MailIds, EMailSource source, Action<int, int, int, List<string>>? onSuccess, Action? onFailed)
    {
        RpCollectMailRewardsModel? collected = null;
        Ask(true, Send, before =>
        {
            ShowOthers(before, Gained(collected!.DeltaDiamond, collected.DeltaTicket, collected.DeltaCoin));
            BookGains((collected.DeltaDiamond, collected.DeltaTicket, collected.DeltaCoin),
                source == EMailSource.DiamondCard ? ItemSource.res_diamondcard_mail_daily : ItemSource.res_mail);
            onSuccess?.Invoke(collected.DeltaCoin, collected.DeltaDiamond, collected.DeltaTicket, collected.MailIds ?? []);
        }, onFailed);

        void Send(Action<AssetModule?> done, Action failed) => RequestManager.Instance.CollectMailRewards(MailIds, reply =>
        {
            collected = reply;
            done(reply.AssetModule);
        }, failed);
    }

    /// <param name="onSuccess">What came: diamonds, coins, tickets.</param>
    /// <param name="onFailed">True: there was no connection.</param>
    public void RequestCodeRedeem(string redemptionCode, Action<int, int, int, ERedemptionCodeSharingMode>? onSuccess,
        Action? onExpired, Action? onInvalid, Action? onRedeemed, Action<bool>? onFailed, Action? onTouchLimit)
    {
        RpRedeemModel? gift = null;
        Action? why = () => onFailed?.Invoke(false);
        Ask(true, Send, _ =>
        {
            if (gift!.DeltaDiamonds > 0)
                BookDiamonds(ItemSource.res_giftcode, gift.DeltaDiamonds);
            onSuccess?.Invoke(gift.DeltaDiamonds, gift.DeltaCoins, gift.DeltaTickets, gift.SharingMode);
        }, () => why?.Invoke());

        void Send(Action<AssetModule?> done, Action failed) => RequestManager.Instance.CodeRedeem(redemptionCode, reply =>
        {
            gift = reply;
            done(reply.AssetModule);
        }, (kind, code, _) =>
        {
            why = code switch
            {
                ECode.RedemptionCodeInvalid => onInvalid,
                ECode.RedemptionCodeExpired => onExpired,
                ECode.RedemptionCodeRedeemed => onRedeemed,
                ECode.RedemptionCodeLimited => onTouchLimit,
                _ => () => onFailed?.Invoke(kind == EErrorType.Network),
            };
            failed();
        });
    }

    /// <param name="record">Marks the days as taken, once they are paid.</param>
    private void Claim(Dictionary<int, RewardsTuple> rewards, Action<Action<AssetModule?>, Action> send, ItemSource source, Action record,
        Action<List<List<ItemGroup>>>? onSuccess, Action? onFailed)
    {
        var gains = SumOf(rewards.Values);
        Ask(true, send, _ =>
        {
            BookGains(gains, source);
            record();
            onSuccess?.Invoke([.. rewards.Values.Select(ItemsOf)]);
        }, onFailed, Gained(gains.Diamonds, gains.Tickets, gains.Coins));

        static List<ItemGroup> ItemsOf(RewardsTuple day)
        {
            ItemGroup[] items = [new(Item.Coin, day.Coin), new(Item.Diamond, day.Diamond), new(Item.Ticket, day.Ticket)];
            return [.. items.Where(static item => item.ItemCount != 0)];
        }
    }

    private static (int Diamonds, int Tickets, int Coins) SumOf(IReadOnlyCollection<RewardsTuple> rewards) =>
        (rewards.Sum(static reward => reward.Diamond), rewards.Sum(static reward => reward.Ticket), rewards.Sum(static reward => reward.Coin));

    private void BookLevels(int cost) => BookSpending(cost, ItemUseSource.use_license_levelup, true, null);

    private (int Diamonds, int Tickets, int Coins) GainsSince(AssetModule before) => (Diamond - before.Diamond, Ticket - before.Ticket, Coin - before.Coin);

    /// <param name="isCertain">The balances were certain when the answer came.</param>
    /// <param name="asked">What was asked for. This may have come into the balances earlier, when the first answer was lost.</param>
    private (int Diamonds, int Tickets, int Coins) GainsSince(AssetModule before, bool isCertain, (int Diamonds, int Tickets, int Coins) asked) =>
        isCertain && GainsSince(before) is var gains && gains != default ? gains : asked;

    private void BookSeasonGifts((int Diamonds, int Tickets, int Coins) gains, bool isUpgradeReward) =>
        BookGains(gains, isUpgradeReward ? ItemSource.res_lisence_upgrade : ItemSource.res_lisence_normal);

    /// <summary>The counters wait for the icons that fly to them.</summary>
    private void BookGains((int Diamonds, int Tickets, int Coins) gains, ItemSource source)
    {
        BookDiamonds(source, gains.Diamonds);
        AnalyticsUtility.RewardGet("", source.ToString(), (int)Item.Diamond, gains.Diamonds);
        AnalyticsUtility.RewardGet("", source.ToString(), (int)Item.Coin, gains.Coins);
        AnalyticsUtility.RewardGet("", source.ToString(), (int)Item.Ticket, gains.Tickets);
    }
}
