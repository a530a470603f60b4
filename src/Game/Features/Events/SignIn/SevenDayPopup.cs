using System.Collections;
using Quorvel.UserData;
using Server.Models.Request;

namespace Quorvel.UI;

/// <summary>Seven days with a gift each. One tap takes all that the player has reached; then the gifts show one after the other.</summary>
public abstract class SevenDayPopup : UIOrvaneAnimView
{
    protected const int LastDay = 7;

    [Field] protected float AnimInterval = 0.2f, PopRewardDelay = 0.5f, AutoCloseDelay = 0.5f;

    /// <summary>In the order of the days.</summary>
    [Field] protected List<SevenDayCell> RewardCellList = [];

    /// <summary>How long it still runs; none for what never ends.</summary>
    [Field] protected UITextLocalization? TimeText;

    [Field] private SceneObject? ClaimButton;

    /// <summary>What comes next, in the place of the button.</summary>
    [Field] private UITextLocalization? NextText;

    private bool isClosing;

    /// <summary>Not while the gifts are being paid, nor when they have been.</summary>
    public bool CouldClaim { get; private set; } = true;

    protected static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <summary>The last day whose gift was taken.</summary>
    protected abstract int Claimed { get; }

    /// <summary>The last day whose gift can be taken.</summary>
    protected abstract int Reachable { get; }

    /// <summary>There is a gift that wasn't taken yet.</summary>
    private bool HasNewDay => Reachable > Claimed;

    public override void Show()
    {
        base.Show();
        Init();
        if (TimeText.Alive())
            StartRoutine(CountOneSecond());
    }

    /// <summary>Closes the popup when the time is over.</summary>
    public void RefreshCountDown()
    {
        if (TimeText.Alive() && !ShowTimeLeft(TimeText))
            Close();
    }

    public IEnumerator CountOneSecond()
    {
        while (!isClosing)
        {
            RefreshCountDown();
            yield return Wait.Seconds(1);
        }
    }

    public void Init()
    {
        for (var i = 0; i < RewardCellList.Count; i++)
            if (ItemsOf(i + 1) is { } items)
            {
                var state = Claimed >= i + 1 ? SevenDayState.Claimed
                    : Reachable >= i + 1 ? SevenDayState.Active
                    : SevenDayState.Normal;
                RewardCellList[i].Init(items, state, NameOf(i + 1));
                RewardCellList[i].Object.Name = $"{i}";
            }
        ClaimButton?.SetActive(HasNewDay);
        if (Reachable >= LastDay && NextText.Alive())
            NextText.text = "SEVEN_DAYS_ALL_TAKEN";
    }

    public void OnClaimBtn()
    {
        if (!CouldClaim || isClosing)
            return;
        if (!HasNewDay)
        {
            TellNothingToClaim();
            return;
        }
        var (start, end) = (Claimed, Reachable);
        var days = Enumerable.Range(start + 1, end - start).Where(day => ItemsOf(day) is not null).ToList();
        CouldClaim = false;
        Request(start + 1, end, days.ToDictionary(static day => day, day => Sum(ItemsOf(day)!)), rewards =>
        {
            OnClaimed(days, rewards);
            if (this.Alive())
                PlayOut(start, end, rewards);
            else
                rewards.ForEach(static items => UIPopCommonReward.PopReward(items, null, null));
        }, () => CouldClaim = true);
    }

    public void OnCloseBtn() => Close();

    /// <summary>A moment later, so that the last gift is seen to fly.</summary>
    public override void Close()
    {
        if (isClosing || !this.Alive())
            return;
        isClosing = true;
        DisableAllButtons();
        Tweens.Call(AutoCloseDelay, base.Close).OwnedBy(this);
    }

    protected override void OnEnable() => this.Listen<NewDayEvent>(OnNewDay);

    /// <summary>Null for a day without a gift.</summary>
    protected abstract IReadOnlyList<ItemGroup>? ItemsOf(int day);

    protected virtual string NameOf(int day) => "";

    protected abstract void Request(int startDay, int endDay, Dictionary<int, RewardsTuple> rewards, Action<List<List<ItemGroup>>> onSuccess, Action onFailed);

    /// <param name="rewards">What will be shown, day by day.</param>
    protected virtual void OnClaimed(List<int> days, List<List<ItemGroup>> rewards) { }

    protected virtual void TellNothingToClaim() { }

    /// <summary>Writes the time that is left. False: it is over.</summary>
    protected virtual bool ShowTimeLeft(UITextLocalization label) => true;

    private static RewardsTuple Sum(IReadOnlyList<ItemGroup> items)
    {
        return new RewardsTuple(Total(Item.Diamond), Total(Item.Coin), Total(Item.Ticket));

        int Total(Item kind) => items.Where(item => item.ItemId == (int)kind).Sum(static item => item.ItemCount);
    }

    /// <summary>Another gift can be taken, unless those before it are just being paid.</summary>
    private void OnNewDay(NewDayEvent _)
    {
        if (CouldClaim)
            Init();
    }

    private void PlayOut(int start, int end, List<List<ItemGroup>> rewards)
    {
        ClaimButton?.SetActive(false);
        var play = new Sequence().For(Object);
        for (var i = start; i < end && i < RewardCellList.Count; i++)
            play.InsertCallback(AnimInterval * i, RewardCellList[i].PlayGetAnim);
        var length = AnimInterval * (end - 1) + RewardCellList[Math.Min(end, RewardCellList.Count) - 1].GetAnimTime;
        Tweens.Call(length + PopRewardDelay, () =>
        {
            if (!this.Alive() || isClosing)
            {
                // Whoever closed the popup at once sees other things by now.
                PlayerDataManager.UpdateItemCount();
                return;
            }
            rewards.RemoveAll(static items => items.Count == 0);
            // Not when something lands: gifts that fly nowhere would keep this popup open.
            for (var i = 0; i < rewards.Count; i++)
                UIPopCommonReward.PopReward(rewards[i], null, null, closeAction: i == rewards.Count - 1 ? Close : null);
            if (rewards.Count == 0)
                Close();
        });
    }
}
