using Quorvel.CoreUtil;

namespace Quorvel.UserData;

// What the top bar shows.
public sealed partial class PlayerDataManager
{
    private const float SecondsPerHour = 3600;

    /// <summary>The story that was loaded for reading last; empty before the first.</summary>
    public string LastStory
    {
        get => playerModel?.SimpleStoryModule.LastStory ?? "";
        set => Document.SimpleStoryModule.LastStory = value;
    }

    public int GetItemCount(Item typeId)
    {
        switch (typeId)
        {
            case Item.Ticket:
                return playerModel?.AssetModule.Ticket ?? 0;
            case Item.Diamond:
                return DecentHat;
            case Item.Coin:
                return playerModel?.AssetModule.Coin ?? 0;
            case Item.JigsawCoin:
                return playerModel?.EventModule.JigsawEvent.JigsawCoin ?? 0;
            default:
                LogUtil.Error("Item({0}) out of range!", typeId);
                return 0;
        }
    }

    /// <summary>Seconds until a ticket comes by itself; -1 while there are as many as come by themselves.</summary>
    public long GetNextRecoveryLeftTime()
    {
        if (playerModel is null)
            return 0;
        var texts = DataEntityManager.Instance;
        var (most, hours) = HasSubscriptionRights ? ("VIPTicketGrowMax", "VIPTicketGrowTime") : ("NormalTicketGrowMax", "NormalTicketTime");
        var assets = playerModel.AssetModule;
        return assets.Ticket >= texts.GetKVInt(most) ? -1
            : Math.Max(0, (long)(texts.GetKVFloat(hours) * SecondsPerHour) + assets.LatestTicketRecoveryTime - TimeUtil.MilliTimestamp / 1000);
    }

    /// <summary>When the last ticket came by itself, in Unix seconds.</summary>
    public long _latestTicketRecoveryTime => playerModel?.AssetModule.LatestTicketRecoveryTime ?? 0;

    /// <summary>The same in UTC.</summary>
    public DateTime LatestTicketRecoveryTime => DateTimeOffset.FromUnixTimeSeconds(_latestTicketRecoveryTime).UtcDateTime;

    /// <summary>Until a ticket comes by itself; zero while there are as many as come by themselves.</summary>
    public TimeSpan NextTicketTime() => TimeSpan.FromSeconds(Math.Max(0, GetNextRecoveryLeftTime()));

    public int GetItemCount(int typeId)
    {
        if (Enum.IsDefined((Item)typeId))
            return GetItemCount((Item)typeId);
        LogUtil.Error("Item({0}) out of range!", typeId);
        return 0;
    }

    /// <summary>A balance as somebody else has learnt it.</summary>
    public void SetItemCount(Item typeId, int count, bool isChangeImmediately)
    {
        switch (typeId)
        {
            case Item.Ticket:
                Document.AssetModule.Ticket = count;
                break;
            case Item.Diamond:
                Document.AssetModule.Diamond = count;
                break;
            case Item.Coin:
                Document.AssetModule.Coin = count;
                break;
            default:
                LogUtil.Error("Item({0}) out of range!", typeId);
                return;
        }
        UpdateDirtyFlag();
        AnalyticsUtility.UpdateUserItemProperties();
        Show(typeId, isChangeImmediately);
    }

    public void SetItemCount(int typeId, int count, bool isChangeImmediately)
    {
        if (Enum.IsDefined((Item)typeId))
            SetItemCount((Item)typeId, count, isChangeImmediately);
        else
            LogUtil.Error("Item({0}) out of range!", typeId);
    }
}
