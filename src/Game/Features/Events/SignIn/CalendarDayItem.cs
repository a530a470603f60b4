using Quorvel.RedpointSystem;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>A day of the month with its gift.</summary>
public interface ICalendarDayItem
{
    bool TryClaim();

    bool TryRecover();

    /// <param name="action">For a tap.</param>
    void Register(Action action);

    void InitRecover();
}

/// <summary>What short and long days share. Both grant all that the day lists once the server has paid, and are marked then.</summary>
public abstract class CalendarDayItem : Component, ICalendarDayItem
{
    private static readonly Color MissedInk = Color.Parse("#9C3327");

    [Field] private Button Button = null!;
    [Field] private Animator? Anim;
    [Field] private UITextLocalization DayText = null!;
    [Field] private SceneObject ClaimedMark = null!, TodayMark = null!, MissMark = null!, RecoverMark = null!;
    [Field] private SceneObject? RecoverVip, RecoverAdvert;

    /// <summary>Of the things that the day shows.</summary>
    [Field] private List<Image> Icons = [];

    [Field] private List<UITextLocalization> Counts = [];
    [Field] private float GetFXDelay = 0.1f, GetFXDuration = 0.4f, GetAnimDelay = 0.1f, GetAnimDuration = 0.45f;

    private EntityEventCalendarReward.Data row = null!;
    private int month;
    private Color dayInk, countInk;

    protected abstract string Kind { get; }

    /// <summary>What the day shows and brings.</summary>
    protected abstract int MostItems { get; }

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <summary>Nobody can miss a day before the first one here.</summary>
    private bool IsBeforePlayer => new DateTime(Player.GetCurrentYear(), Player.GetCurrentMonth(), row.Day) < Player.FirstLoginTime.Date;

    private List<ItemGroup> Items => [.. ActivitiesManager.GetItemGroup(row.ItemIDs, row.ItemCounts).Take(MostItems)];

    public void InitView(bool bToday, bool bAfter, bool hasClaimed, bool bCanRecover, EntityEventCalendarReward.Data curReward)
    {
        (row, month) = (curReward, Player.CheckNew());
        (dayInk, countInk) = (DayText.TargetText!.Color, Counts[0].TargetText!.Color);
        ShowItems(Items);
        var (isWaiting, isMissed) = (bToday && !hasClaimed, !bAfter && !hasClaimed && !bToday);
        ClaimedMark.SetActive(hasClaimed);
        TodayMark.SetActive(isWaiting);
        MissMark.SetActive(isMissed);
        RecoverMark.SetActive(false);
        if (isWaiting)
            SetHead("CALENDAR_NOW", countInk);
        else if (isMissed && !IsBeforePlayer)
            SetHead("CALENDAR_MISSED", MissedInk);
        else
            SetHead(null, dayInk);
        Button.Interactable = isWaiting;
        if (bCanRecover)
            InitRecover();
    }

    public void Register(Action action) => Button.Clicked.AddListener(action);

    public void InitRecover()
    {
        RecoverMark.SetActive(true);
        MissMark.SetActive(false);
        RecoverVip?.SetActive(Player.HasSubscriptionRights);
        RecoverAdvert?.SetActive(!Player.HasSubscriptionRights);
        SetHead("CALENDAR_RECOVER", Color.White);
        SetCountInk(Color.White);
        Button.Interactable = true;
    }

    /// <summary>False while the gift is being paid.</summary>
    public bool TryClaim() => Ask("Claim");

    public bool TryRecover() => Ask("Recover");

    private void ShowItems(List<ItemGroup> items)
    {
        for (var i = 0; i < Math.Min(items.Count, Counts.Count); i++)
        {
            if (DataEntityManager.Instance.GetItemSprite((Item)items[i].ItemId) is { } sprite)
                Icons[i].Sprite = sprite;
            Counts[i].text = CountText.Times(items[i].ItemCount);
        }
    }

    /// <param name="word">Stands in the place of the day's number.</param>
    private void SetHead(string? word, Color ink)
    {
        DayText.AsItIs = word is null;
        DayText.text = word ?? $"{row.Day}";
        DayText.ChangeTextColor(ink);
    }

    private void SetCountInk(Color ink) => Counts.ForEach(count => count.ChangeTextColor(ink));

    private bool Ask(string what)
    {
        if (!Button.Interactable)
            return false;
        Button.Interactable = false;
        var (items, day) = (Items, row.Day);
        Player.AddItems(items, false, $"Calendar{what}{Kind}_{month}_{day}", (_, _, _) =>
        {
            // The day is the player's now, whatever became of the view. A month that has ended meanwhile keeps no record.
            if (Player.CheckNew() == month)
            {
                if (what == "Recover")
                    Player.SetCalendarRecoverd();
                Player.ClaimDayReward(day);
            }
            TamberEventManager.Raise(new CalendarRewardCollectEvent());
            RedpointManager.Instance.TriggerRedpoint(RedpointEventType.GetCalenardReward);
            if (this.Alive())
                AddItem(items);
            else
                UIPopCommonReward.PopReward(items, null, null);
        }, () =>
        {
            if (this.Alive())
                Button.Interactable = true;
        }, ItemSource.res_dailylogin, -1);
        return true;
    }

    /// <summary>The gift was paid: the day shows it, then a popup.</summary>
    public void AddItem(List<ItemGroup> items)
    {
        foreach (var item in items)
            AnalyticsUtility.RewardGet("", nameof(ItemSource.res_dailylogin), item.ItemId, item.ItemCount);
        MissMark.SetActive(false);
        new Sequence().For(Object)
            .InsertCallback(GetFXDelay, () => AurivoxAudioManager.Instance.PostUISfxPlay("UI_CalendarRewardClaim"))
            .InsertCallback(GetAnimDelay, () =>
            {
                if (Anim.Alive())
                    Anim.Play("get");
            })
            .InsertCallback(GetAnimDelay + GetAnimDuration, () =>
            {
                ClaimedMark.SetActive(true);
                TodayMark.SetActive(false);
                RecoverMark.SetActive(false);
                SetHead(null, dayInk);
                SetCountInk(countInk);
            });
        Tweens.Call(Math.Max(GetAnimDelay + GetAnimDuration, GetFXDelay + GetFXDuration), () =>
        {
            if (!this.Alive())
            {
                // Whoever left at once sees other things by now.
                PlayerDataManager.UpdateItemCount();
                return;
            }
            TamberEventManager.Raise(new RefreshRecoverViewEvent());
            UIPopCommonReward.PopReward(items, null, null);
        });
    }
}

public sealed class UICalendarShortDayItem : CalendarDayItem
{
    protected override string Kind => "Short";

    protected override int MostItems => 1;
}

/// <summary>The end of a week, as wide as two days.</summary>
public sealed class UICalendarLongDayItem : CalendarDayItem
{
    protected override string Kind => "Long";

    protected override int MostItems => int.MaxValue;
}
