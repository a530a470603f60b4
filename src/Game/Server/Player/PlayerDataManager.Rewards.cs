using Quorvel.UI;
using Server.Models.Request;

namespace Quorvel.UserData;

// Money that the player wins. Until the server keeps the balances, this device does. Callbacks come in a later frame.
public sealed partial class PlayerDataManager
{
    public void AddItemCount(Item typeId, int count, bool isChangeImmediately, Action<int>? onSuccess, Action? onFailed, ItemSource source, bool IsLock = true)
    {
        if (typeId is Item.Ticket or Item.Diamond or Item.Coin)
            AddItems(typeId == Item.Diamond ? count : 0, typeId == Item.Ticket ? count : 0, typeId == Item.Coin ? count : 0, isChangeImmediately, "", -1,
                (diamonds, tickets, coins) => onSuccess?.Invoke(typeId == Item.Diamond ? diamonds : typeId == Item.Ticket ? tickets : coins), onFailed, source);
        else
            LogUtil.Error("Item({0}) out of range!", typeId);
    }

    public void AddItemCountWithoutLock(Item typeId, int count, bool isChangeImmediately, Action<int>? onSuccess, Action? onFailed, ItemSource source) =>
        AddItemCount(typeId, count, isChangeImmediately, onSuccess, onFailed, source, IsLock: false);

    public void AddItems(int deltaDiamonds, int deltaTickets, int deltaCoins, bool isChangeImmediately, string extra, long lastDiamondExpireTime,
        Action<int, int, int>? onSuccess, Action? onFailed, ItemSource source)
    {
        if (deltaDiamonds < 0 || deltaTickets < 0 || deltaCoins < 0)
            return;
        MainThread.Post(() =>
        {
            if (playerModel?.AssetModule is not { } assets)
            {
                onFailed?.Invoke();
                return;
            }
            assets.Diamond += deltaDiamonds;
            assets.Ticket += deltaTickets;
            assets.Coin += deltaCoins;
            UpdateDirtyFlag();
            if (isChangeImmediately)
                UpdateItemCount();
            onSuccess?.Invoke(assets.Diamond, assets.Ticket, assets.Coin);
        });
    }

    public void RequestClaim1st7DaysRewards(int startDay, int endDay, Dictionary<int, RewardsTuple> rewards, Action<List<List<ItemGroup>>>? onSuccess, Action? onFailed) =>
        Claim(rewards, ItemSource.res_7dayslogin, () => FirstSevenDaysRewardClaimedDay = endDay, onSuccess, onFailed);

    public void RequestClaimSpecial7DaysRewards(int startDay, int endDay, Dictionary<int, RewardsTuple> rewards, Action<List<List<ItemGroup>>>? onSuccess, Action? onFailed) =>
        Claim(rewards, ItemSource.res_LimitActivity_Login, () => Change(() =>
        {
            var days = SpecialLoginDaysRewardEvent;
            if (days.ClaimedDays == 0)
                days.StartLoginDay = TotalLoginDays;
            days.ClaimedDays = endDay;
        }), onSuccess, onFailed);

    public void RequestClaimReturn7DaysRewards(int startDay, int endDay, Dictionary<int, RewardsTuple> rewards, Action<List<List<ItemGroup>>>? onSuccess, Action? onFailed) =>
        Claim(rewards, ItemSource.res_welcomeback, () =>
        {
            if (ReturnRewardClaimedDayCount == 0)
                ReturnRewardStartedDay = TotalLoginDays;
            ReturnRewardClaimedDayCount = endDay;
        }, onSuccess, onFailed);

    /// <param name="record">Marks the days as taken, once they are paid.</param>
    private void Claim(Dictionary<int, RewardsTuple> rewards, ItemSource source, Action record, Action<List<List<ItemGroup>>>? onSuccess, Action? onFailed) =>
        AddItems(rewards.Values.Sum(day => day.Diamond), rewards.Values.Sum(day => day.Ticket), rewards.Values.Sum(day => day.Coin), false, "", -1,
            (_, _, _) =>
            {
                record();
                onSuccess?.Invoke([.. rewards.Values.Select(static day => ((ItemGroup[])
                    [new ItemGroup(Item.Coin, day.Coin), new ItemGroup(Item.Diamond, day.Diamond), new ItemGroup(Item.Ticket, day.Ticket)])
                    .Where(item => item.ItemCount != 0).ToList())]);
            },
            onFailed, source);

    /// <summary>Levels of the season for diamonds.</summary>
    public void RequestUpgradeReadingLicense(int currentLevel, int targetLevel, int maxLevel, int diamondCostUnit, Action onSuccess, Action? onFailed) =>
        SpendDecentHatInStory(diamondCostUnit * (targetLevel - currentLevel), "", 0, "", "", false, _ =>
        {
            UpdateItemCount();
            onSuccess();
        }, () =>
        {
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            onFailed?.Invoke();
        });

    /// <param name="onSuccess">What was gained: diamonds, tickets, coins.</param>
    public void RequestClaimReadingLicenseRewards(int currentLevel, int maxLevel, Dictionary<int, RewardsTuple>? freeRewards, Dictionary<int, RewardsTuple>? advancedRewards,
        Action<int, int, int> onSuccess, Action? onFailed)
    {
        var rewards = (freeRewards ?? []).Values.Concat((advancedRewards ?? []).Values).ToList();
        var (diamonds, tickets, coins) = (rewards.Sum(level => level.Diamond), rewards.Sum(level => level.Ticket), rewards.Sum(level => level.Coin));
        AddItems(diamonds, tickets, coins, false, "", -1, (_, _, _) => onSuccess(diamonds, tickets, coins), () =>
        {
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            onFailed?.Invoke();
        }, freeRewards is { Count: > 0 } ? ItemSource.res_lisence_normal : ItemSource.res_lisence_upgrade);
    }

    /// <param name="onSuccess">What came: coins, diamonds, tickets, and the mails that brought it.</param>
    public void CollectMailRewards(List<string> MailIds, EMailSource source, Action<int, int, int, List<string>>? onSuccess, Action? onFailed)
    {
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        RequestManager.Instance.CollectMailRewards(MailIds, reply =>
        {
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            if (reply.AssetModule is { } assets)
                Document.AssetModule = assets;
            var reason = source == EMailSource.DiamondCard ? ItemSource.res_diamondcard_mail_daily : ItemSource.res_mail;
            AnalyticsUtility.RewardGet("", reason.ToString(), (int)Item.Diamond, reply.DeltaDiamond);
            AnalyticsUtility.RewardGet("", reason.ToString(), (int)Item.Coin, reply.DeltaCoin);
            AnalyticsUtility.RewardGet("", reason.ToString(), (int)Item.Ticket, reply.DeltaTicket);
            UpdateDirtyFlag();
            onSuccess?.Invoke(reply.DeltaCoin, reply.DeltaDiamond, reply.DeltaTicket, reply.MailIds ?? []);
        }, () =>
        {
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            onFailed?.Invoke();
        });
    }
}
