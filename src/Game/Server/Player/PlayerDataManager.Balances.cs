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
        return HasAllTickets(out var hours) ? -1 : Math.Max(0, (long)(hours * SecondsPerHour) + _latestTicketRecoveryTime - TimeUtil.MilliTimestamp / 1000);
    }

    /// <summary>When the last ticket came by itself, in Unix seconds.</summary>
    public long _latestTicketRecoveryTime => playerModel?.AssetModule.LatestTicketRecoveryTime ?? 0;

    /// <summary>The same in UTC.</summary>
    public DateTime LatestTicketRecoveryTime => DateTimeOffset.FromUnixTimeSeconds(_latestTicketRecoveryTime).UtcDateTime;

    /// <summary>Until a ticket comes by itself, below zero when it is due; zero while there are as many as come by themselves.</summary>
    public TimeSpan NextTicketTime() => playerModel is null || HasAllTickets(out var hours) ? TimeSpan.Zero
        : LatestTicketRecoveryTime.AddSeconds((long)(hours * SecondsPerHour)) - TimeUtil.UtcNow;

    /// <param name="hours">That a ticket takes to come by itself.</param>
    private bool HasAllTickets(out float hours)
    {
        var texts = DataEntityManager.Instance;
        var (most, time) = HasSubscriptionRights ? ("VIPTicketGrowMax", "VIPTicketGrowTime") : ("NormalTicketGrowMax", "NormalTicketTime");
        hours = texts.GetKVFloat(time);
        return TailoredSuit >= texts.GetKVInt(most);
    }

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
