using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>
/// Decides which package is on offer: first each of the one-time packages in their order, then what suits the player's purse, a cheaper one each
/// time it isn't taken. Everything it knows is in the player's document.
/// </summary>
public sealed class PackageManager : SimpleSingleton<PackageManager>
{
    private const int HoursPerDay = 24;
    private const float CentsPerDollar = 100;

    private enum PackageType
    {
        Disposable,
        TimeLimited,
    }

    public static int DiamondWarningLine => Tables.GetKVInt("PackageDiamondWarningLine");

    public bool isShowedPackageInStory => UserDataManager.Instance.IsShowPackageBefore;

    public bool IsPackageBought { get => Player.IsPackageBought; set => Player.IsPackageBought = value; }

    /// <summary>Whether the one-time offers run or the time-limited ones.</summary>
    public int PackageProcess { get => Player.DisposableProcess; set => Player.DisposableProcess = value; }

    /// <summary>Of the latest offer; 0 before the first.</summary>
    public int LastPackageOrder { get => Player.LastPackageOrder; set => Player.LastPackageOrder = value; }

    /// <summary>When the latest offer began.</summary>
    public DateTime LastPackagePopTime => Past(Player.LastPackagePopTime);

    /// <summary>The time-limited offers have begun.</summary>
    public bool IsTimeLimited => PackageProcess == (int)PackageType.TimeLimited;

    private static DataEntityManager Tables => DataEntityManager.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static DateTime LatestPaidTime => Past(Player.LatestPaidTime);

    private static int CoolDownHours => Tables.GetKVInt("PackageCD");

    /// <summary>Dollars.</summary>
    private static float AveragePayment => Player.TotalPayTimes == 0 ? 0 : Player.TotalPayAmount / CentsPerDollar / Player.TotalPayTimes;

    /// <summary>Null before the first offer, and when the tables no longer have it.</summary>
    private EntityPackage.Data? Current => RowAt(LastPackageOrder);

    private DateTime? OfferEnd => Current is { } row ? LastPackagePopTime.AddHours(row.Time) : null;

    /// <summary>For a player who comes back from a story: each offer opens by itself once, when diamonds run low. May begin a new one.</summary>
    public bool CouldShowPackage()
    {
        // Nobody could take an offer here.
        if (GameServerAddress.IsShared)
            return false;
        var isLow = IsReachDiamondWarningLine();
        if (IsInPackageCountDown() && !IsPackageBought)
            return isLow && !isShowedPackageInStory;
        var hasNew = isLow && GetRecommendPackage(false) is not null;
        TamberEventManager.Raise(new RefreshRightBarEvent());
        return hasNew;
    }

    /// <summary>The running offer, or a new one if it is time. Null when there is nothing to offer.</summary>
    public EntityPackage.Data? GetRecommendPackage(bool isShowed)
    {
        var row = Current;
        if (!IsInPackageCountDown() || IsPackageBought)
        {
            row = GeNextRecommendPackage();
            if (row is not null)
                IsPackageBought = false;
        }
        if (row is not null)
            UserDataManager.Instance.SetIsShowPackageBefore(isShowed);
        return row;
    }

    /// <summary>The running offer. Never begins one.</summary>
    public EntityPackage.Data? GetLobbyPackage() => IsInPackageCountDown() && !IsPackageBought ? Current : null;

    /// <summary>Seconds until the offer ends.</summary>
    public long GetCloseTime() => OfferEnd is { } end ? Math.Max(0, (long)(end - TimeUtil.UtcNow).TotalSeconds) : 0;

    public bool IsInPackageCountDown() => OfferEnd >= TimeUtil.UtcNow;

    public bool IsReachDiamondWarningLine() => Player.Diamond <= DiamondWarningLine;

    /// <summary>A package was bought: from now on offers follow the player's purse.</summary>
    public void CheckProcess()
    {
        if (!IsTimeLimited)
            PackageProcess = (int)PackageType.TimeLimited;
    }

    /// <summary>What the store sells anyway, for when nothing is on offer.</summary>
    public EntityStoreInfo.Data? GeStoreInfoByHistoryPayment() => Tables.GeStoreInfoByHistoryPayment(AveragePayment);

    /// <summary>Neither the last payment nor the last offer is too recent.</summary>
    public bool CouldShowNewPackage() =>
        Player.TotalLoginDays >= Player.LatestPaidLoginDays + CoolDownHours / HoursPerDay
        && LatestPaidTime.AddHours(CoolDownHours) <= TimeUtil.UtcNow
        && (OfferEnd?.AddHours(CoolDownHours) ?? LastPackagePopTime) <= TimeUtil.UtcNow;

    public EntityPackage.Data? GeNextRecommendPackage()
    {
        EntityPackage.Data? row;
        if (!IsTimeLimited && LastPackageOrder == 0)
            row = NextDisposable();
        else if (!CouldShowNewPackage())
            return null;
        else
            row = IsTimeLimited ? GetNextRecommendTimeLimitedPackage() : GetNextRecommendDisposablePackage();
        Player.SetLastPackagePopTime();
        return row;
    }

    public EntityPackage.Data? GetNextRecommendDisposablePackage()
    {
        if (NextDisposable() is { } row)
            return row;
        PackageProcess = (int)PackageType.TimeLimited;
        LastPackageOrder = 0;
        return GetPackageByHistoryPayment();
    }

    public EntityPackage.Data? GetNextRecommendTimeLimitedPackage()
    {
        if (LatestPaidTime <= LastPackagePopTime)
            while (LastPackageOrder > 1)
            {
                LastPackageOrder--;
                if (Current is { } cheaper)
                    return cheaper;
            }
        return GetPackageByHistoryPayment();
    }

    public EntityPackage.Data? GetPackageByHistoryPayment()
    {
        var row = Tables.GeTimeLimitedPackageDataByHistoryPayment(AveragePayment);
        if (row is not null)
            LastPackageOrder = row.Order;
        return row;
    }

    /// <summary>What a clock has noted that was days ahead is over, and holds up no offer.</summary>
    private static DateTime Past(DateTime time) => time < TimeUtil.UtcNow.AddDays(1) ? time : DateTime.UnixEpoch;

    private EntityPackage.Data? NextDisposable()
    {
        while (LastPackageOrder <= Tables.disposablePackageMaxOrder)
        {
            LastPackageOrder++;
            if (Tables.GetDisposablePackageDataByOrder(LastPackageOrder) is { } row)
                return row;
        }
        return null;
    }

    private EntityPackage.Data? RowAt(int order)
    {
        if (order == 0)
            return null;
        return IsTimeLimited ? Tables.GeTimeLimitedPackageDataByOrder(order) : Tables.GetDisposablePackageDataByOrder(order);
    }
}
