using Quorvel;
using Quorvel.Activities;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>A reader comes on most of ninety days and takes whatever waits, at both ends of the world.</summary>
public sealed class SeasonTests : IDisposable
{
    private const int Days = 90, RoundDays = 14;

    private readonly string? zone = Environment.GetEnvironmentVariable("TZ");
    private LobbyScreen? screen;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void Dispose()
    {
        screen?.Dispose();
        SetZone(zone);
    }

    [Theory]
    [InlineData("Pacific/Kiritimati")]
    [InlineData("Pacific/Pago_Pago")]
    public void EachGiftComesAtItsTimeAndOnce(string timeZone)
    {
        SetZone(timeZone);
        screen = new LobbyScreen();
        Player.Init(new PlayerModel
        {
            AssetModule = new AssetModule { LatestTicketRecoveryTime = TimeUtil.Timestamp + 10_000_000_000 },
            LifecycleModule = new LifecycleModule { FirstLoginTime = TimeUtil.MilliTimestamp - 86_400_000 },
            RegisterAppVersion = Server.Models.Data.Version.V2_1_0,
        });
        var rounds = DataEntityManager.Instance.ActivitySignInSevenDays;
        rounds.Clear();
        for (var day = 0; day < Days; day += RoundDays)
            rounds.Add(Round(day));

        var visits = 0;
        var (taken, earned) = (new Dictionary<string, int>(), new Dictionary<int, int>());
        TamberEventManager.AddListener<CalendarRewardCollectEvent>(_ => Count("calendar"));
        for (var day = 0; day < Days; day++)
        {
            // Away now and then, once for a week.
            if (day % 5 != 3 && day is not (> 40 and < 48))
            {
                visits++;
                Visit();
            }
            screen.World.Device.Elapsed += 86_400_000;
        }

        Assert.Equal(visits, taken["calendar"]);
        foreach (var item in (Item[])[Item.Coin, Item.Ticket, Item.Diamond])
            Assert.Equal((item, earned[(int)item]), (item, Player.GetItemCount(item)));
        Assert.Equal(7, Player.FirstSevenDaysRewardClaimedDay);
        Assert.Equal(visits, Player.TotalLoginDays);
        // Every round has more than seven visits but the one with the week away.
        Assert.All(taken.Where(entry => entry.Key.StartsWith("round")), round => Assert.InRange(round.Value, 4, 7));
        Assert.Equal((Days + RoundDays - 1) / RoundDays, taken.Count(entry => entry.Key.StartsWith("round")));

        void Count(string gift) => taken[gift] = taken.GetValueOrDefault(gift) + 1;

        void Earn(IEnumerable<ItemGroup> items)
        {
            foreach (var item in items)
                earned[item.ItemId] = earned.GetValueOrDefault(item.ItemId) + item.ItemCount;
        }

        void Visit()
        {
            if (Player.IsANewDay())
            {
                Player.UpdateCurrentDay();
                Player.UpdateStatusHistory();
            }
            Player.CheckIsNextDay();
            if (ActivitiesManager.Instance.HasNewSignInSevenDaysActivityReward())
            {
                var before = Player.SignInSevenDaysClaimedDays;
                Take<UIPopSignInSevenDays>();
                for (var i = before; i < Player.SignInSevenDaysClaimedDays; i++)
                {
                    Count($"round {Player.SignInSevenDaysEventId}");
                    Earn(ActivitiesManager.Instance.SignInSevenDaysReward[i + 1]);
                }
            }
            if (Player.FirstSevenDaysRewardClaimedDay < Math.Min(7, Player.TotalLoginDays))
            {
                Take<UIPopNewHandDayReward>();
                var first = DataEntityManager.Instance.GetNewHandDayRewardDic()[Player.TotalLoginDays];
                Earn(ActivitiesManager.GetItemGroup(first.ItemList, first.ItemCount));
            }
            var today = DataEntityManager.Instance.CalendarRewardDays[Player.GetCurrentDay() - 1];
            Earn(ActivitiesManager.GetItemGroup(today.ItemIDs, today.ItemCounts).Take(today.Day % 7 == 0 ? 2 : 1));
            var calendar = WindowManager.Instance!.LoadPanel<UIPopCalendarReward>(nameof(UIPopCalendarReward))!;
            calendar.InitView();
            calendar.Open();
            screen!.World.Host.Step();
            calendar.Object.GetInChildren<UICalendarScrollContent>()!.TryClaim();
            Finish();
        }
    }

    private static void SetZone(string? zone)
    {
        Environment.SetEnvironmentVariable("TZ", zone);
        TimeZoneInfo.ClearCachedData();
    }

    private static EntityActivitySignInSevenDays.Data Round(int day)
    {
        var start = TimeUtil.Now.Date.AddDays(day);
        return new()
        {
            ActivityID = $"{day}", Enabled = true, StartTime = start.ToString("yyyyMMddHHmmss"), EndTime = start.AddDays(RoundDays).ToString("yyyyMMddHHmmss"),
            ItemDay1 = [3], CountDay1 = [1], ItemDay2 = [3], CountDay2 = [1], ItemDay3 = [3], CountDay3 = [1], ItemDay4 = [3], CountDay4 = [1],
            ItemDay5 = [3], CountDay5 = [1], ItemDay6 = [3], CountDay6 = [1], ItemDay7 = [3, 2], CountDay7 = [1, 1],
        };
    }

    private void Take<T>() where T : SevenDayPopup
    {
        var view = WindowManager.Instance!.LoadPanel<T>(typeof(T).Name)!;
        view.Open();
        screen!.World.Host.Step();
        view.OnClaimBtn();
        Finish();
    }

    private void Finish()
    {
        screen!.World.WaitUntil(static () => RequestManager.Instance.PendingCount == 0);
        screen.World.Host.Step();
        WindowManager.Instance!.DestroyAllWindow();
        screen.World.Host.Step();
    }
}
