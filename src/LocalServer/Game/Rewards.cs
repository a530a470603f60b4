namespace Fablet.LocalServer;

/// <summary>Series of rewards, levels of the reading pass, gift codes, and what is bought for the wardrobe.</summary>
internal sealed class Rewards(Database database, Money money, Catalogue catalogue, PlayerSettings settings, TimeProvider clock)
{
    private const int DaysOfASeries = 7;

    /// <summary>No pass has so many levels; each is a row of its own.</summary>
    private const int MostLevels = 1000;

    public Rp1st7DaysRewardsModel Claim(Caller caller, Rq1st7DaysRewardsModel request) => new()
    {
        AssetModule = ClaimDays(caller.Player, "first week", request.StartDay, request.EndDay, request.Rewards,
            ECode.RangeError1st7DaysRewards, ECode.WrongRewards1st7Days),
    };

    public RpSpecial7DaysRewardsModel Claim(Caller caller, RqSpecial7DaysRewardsModel request) => new()
    {
        AssetModule = ClaimDays(caller.Player, $"seven days {request.EventId}", request.StartDay, request.EndDay, request.Rewards,
            ECode.RangeErrorSpecial7DaysRewards, ECode.WrongRewardsSpecial7Days),
    };

    public RpReturn7DaysRewardsModel Claim(Caller caller, RqReturn7DaysRewardsModel request) => new()
    {
        AssetModule = ClaimDays(caller.Player, $"return {request.TriggerTime}", request.StartDay, request.EndDay, request.Rewards,
            ECode.RangeErrorReturn7DaysRewards, ECode.WrongRewardsReturn7Days),
    };

    public RpReadingLicenseReward Claim(Caller caller, RqReadingLicenseReward request)
    {
        CheckSeason(request.Id);
        if (request.AdvancedRewards is { Count: > 0 } && !request.IsAdvanced)
            throw new Refusal(ECode.NotAdvancedReadingLicense);
        var last = Math.Min(request.CurrentLevel, request.MaxLevel);
        foreach (var (track, rewards) in new[] { ("free", request.FreeRewards), ("advanced", request.AdvancedRewards) })
            ClaimSteps(caller.Player, $"pass {request.Id} {track}", 1, last, rewards, ECode.ClaimingRewardBeyondLevel, ECode.WrongLicenseLevel);
        return new() { AssetModule = money.Change(caller.Player) };
    }

    /// <summary>A level costs once: a game that died after paying asks for it again.</summary>
    public RpReadingLicenseUpgrade Upgrade(Caller caller, RqReadingLicenseUpgrade request)
    {
        CheckSeason(request.Id);
        if (request.CurrentLevel < 0 || request.TargetLevel <= request.CurrentLevel || request.TargetLevel > Math.Min(request.MaxLevel, MostLevels)
            || request.DiamondCostUnit < 0)
            throw new Refusal(ECode.WrongLicenseLevel);
        var levels = 0L;
        for (var level = request.CurrentLevel + 1; level <= request.TargetLevel; level++)
            if (money.IsFirst(caller.Player, $"pass {request.Id} level {level}"))
                levels++;
        return new() { AssetModule = money.Change(caller.Player, diamonds: -levels * request.DiamondCostUnit) };
    }

    /// <summary>A part costs once, too.</summary>
    public RpPurchasePlayerImageComponents Buy(Caller caller, RqPurchasePlayerImageComponents request)
    {
        var parts = new List<(string Slot, (string Id, int Price)? Part)>
        {
            ("Face", request.Face), ("Hair", request.Hair), ("Outfit", request.Outfit), ("Background", request.Background),
        };
        parts.AddRange((request.Accessories ?? []).Select(static slot => (slot.Key, slot.Value)));
        var price = 0L;
        foreach (var (slot, part) in parts)
            if (part is not var (id, cost))
                continue;
            else if (string.IsNullOrEmpty(id) || cost < 0)
                throw new Refusal(ECode.PlayerImageArgumentError);
            else if (money.IsFirst(caller.Player, $"wardrobe {request.ModelId} {slot} {id}"))
                price += cost;
        return new() { AssetModule = money.Change(caller.Player, diamonds: -price) };
    }

    public RpRedeemModel Redeem(Caller caller, RqRedeemModel request)
    {
        var code = settings.GiftCodes.Find(code => code.Code.Equals(request.Code?.Trim(), StringComparison.OrdinalIgnoreCase))
            ?? throw new Refusal(ECode.RedemptionCodeInvalid);
        if (code.Sharing == ERedemptionCodeSharingMode.SpecifiedUsers && !code.Players.Contains(caller.Player))
            throw new Refusal(ECode.RedemptionCodeInvalid);
        if (code.Until < DateOnly.FromDateTime(clock.GetUtcNow().UtcDateTime))
            throw new Refusal(ECode.RedemptionCodeExpired);
        var key = $"code {code.Code}";
        var uses = database.Find<int>("SELECT count(*) FROM grants WHERE key = $1", key);
        var isForOne = code.Sharing is ERedemptionCodeSharingMode.AnySingleUser or ERedemptionCodeSharingMode.AnySingleDeviceOrUser;
        if (!money.IsFirst(caller.Player, key) || (uses > 0 && isForOne))
            throw new Refusal(ECode.RedemptionCodeRedeemed);
        if (code.Sharing == ERedemptionCodeSharingMode.SharedWithTimes && uses >= code.Uses)
            throw new Refusal(ECode.RedemptionCodeLimited);
        return new()
        {
            DeltaDiamonds = code.Diamonds,
            DeltaCoins = code.Coins,
            DeltaTickets = code.Tickets,
            AssetModule = money.Change(caller.Player, code.Diamonds, code.Coins, code.Tickets),
            SharingMode = code.Sharing,
        };
    }

    private AssetModule ClaimDays(int player, string series, int first, int last, Dictionary<int, RewardsTuple>? rewards, ECode wrongDay, ECode wrongReward)
    {
        if (first < 1 || last > DaysOfASeries || last < first)
            throw new Refusal(wrongDay);
        ClaimSteps(player, series, first, last, rewards, wrongDay, wrongReward);
        return money.Change(player);
    }

    private void ClaimSteps(int player, string series, int first, int last, Dictionary<int, RewardsTuple>? rewards, ECode wrongStep, ECode wrongReward)
    {
        foreach (var (step, reward) in rewards ?? [])
        {
            if (step < first || step > last)
                throw new Refusal(wrongStep);
            if (reward is null)
                continue;
            if (reward.Diamond < 0 || reward.Coin < 0 || reward.Ticket < 0)
                throw new Refusal(wrongReward);
            money.GrantOnce(player, $"{series} {step}", reward.Diamond, reward.Coin, reward.Ticket);
        }
    }

    private void CheckSeason(int season)
    {
        if (season != catalogue.Season().Id)
            throw new Refusal(ECode.OutOfLicenseDuration);
    }
}
