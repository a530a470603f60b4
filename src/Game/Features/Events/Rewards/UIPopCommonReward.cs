using System.Numerics;
using Quorvel.Scene;

namespace Quorvel.UI;

/// <summary>
/// Shows what the player has just got. When it closes, money flies to its counters, which only then show the new balance.
/// </summary>
public sealed class UIPopCommonReward : RewardPopup
{
    private const int InFirstRow = 2;
    private const float SecondsToFirst = 0.15f, SecondsBetween = 0.08f, SecondsToGrow = 0.3f;

    [Field] private UITextLocalization TitleText = null!;
    [Field] private SceneObject CoinPoint = null!;
    [Field] private SceneObject TicketPoint = null!;
    [Field] private SceneObject DiamondPoint = null!;
    [Field] private List<ItemSpriteList> Icons = [];
    [Field] private SceneObject RewardGroup1 = null!;
    [Field] private SceneObject RewardGroup2 = null!;
    [Field] private UIRewardCell RewardCell = null!;
    [Field] private string TitleLocalizeID = "REWARDS_TITLE";

    /// <summary>Holds both groups. Many rewards shrink it until they fit.</summary>
    [Field] private SceneObject? Content;

    private readonly List<UIRewardCell> RewardList = [];
    private List<ItemGroup> Items = [];
    private string _titleLocalizeID = "";
    private Action? BeginFlyAction;
    private Action? EndFlyAction;
    private Action? CloseAction;

    /// <summary>Waits until the reward popup on screen has closed.</summary>
    /// <param name="beginFlyAction">In a story only.</param>
    /// <param name="endFlyAction">With the first thing that lands: never, when nothing of it flies.</param>
    /// <param name="titleId">Another one than usual.</param>
    /// <param name="closeAction">When the player has taken it, whatever flies.</param>
    public static void PopReward(List<ItemGroup> items, Action? beginFlyAction, Action? endFlyAction, string titleId = "", Action? closeAction = null) =>
        UIPopCache.Instance.AddPopsDict(PopViewType.CommonReward, () =>
        {
            if (items.Count == 0)
            {
                // A gift code, for one, can bring nothing.
                closeAction?.Invoke();
                return;
            }
            if (WindowManager.Instance?.LoadPanel<UIPopCommonReward>(nameof(UIPopCommonReward)) is not { } view)
                return;
            view.SetRewards(items);
            view.SetCallBack(beginFlyAction, endFlyAction);
            view.SetTitle(titleId);
            view.SetCloseAction(closeAction);
            view.Open();
        });

    public void SetRewards(List<ItemGroup> items)
    {
        Items = items;
        foreach (var item in items)
        {
            var cell = RewardList.Count == 0 ? RewardCell : RewardCell.Instantiate(RewardGroup1);
            if (RewardList.Count >= InFirstRow)
                cell.Cell.SetParent(RewardGroup2, keepWorldPlace: false);
            RewardList.Add(cell);
            cell.Show(item, Icons);
        }
        RewardGroup2.SetActive(items.Count > InFirstRow);
    }

    public void SetCallBack(Action? beginFlyAction, Action? endFlyAction) => (BeginFlyAction, EndFlyAction) = (beginFlyAction, endFlyAction);

    public void SetCloseAction(Action? closeAction) => CloseAction = closeAction;

    /// <summary>For this showing.</summary>
    public void SetTitle(string localizeId) => _titleLocalizeID = localizeId;

    public override void Show()
    {
        base.Show();
        TitleText.text = _titleLocalizeID.Length > 0 ? _titleLocalizeID : TitleLocalizeID;
        _titleLocalizeID = "";
        Fit();
        for (var i = 0; i < RewardList.Count; i++)
            ComeIn(RewardList[i].Cell, SecondsToFirst + SecondsBetween * i);
    }

    public override void Close()
    {
        if (btnClose.Alive())
            btnClose.Interactable = false;
        ShowAnim();
        base.Close();
        UIPopCache.Instance.ClosePop();
        Take(ref CloseAction)?.Invoke();
    }

    public override void PostClose()
    {
        base.PostClose();
        TamberEventManager.Raise(new StoryPaymentSuccessEvent());
    }

    private static Action? Take(ref Action? once)
    {
        var action = once;
        once = null;
        return action;
    }

    private void ComeIn(SceneObject prize, float delay)
    {
        prize.LocalScale = Vector2.Zero;
        RecordTween(prize.ScaleTo(1, SecondsToGrow).Delay(delay).Ease(Ease.OutBack).OwnedBy(this));
    }

    private void Fit()
    {
        if (!Content.Alive() || Content.Parent is not { } room)
            return;
        Layout.RebuildNow(Content);
        Content.LocalScale = new Vector2(Math.Min(1, room.Box.Height / Math.Max(1, Content.Box.Height)));
    }

    private void ShowAnim()
    {
        switch (OrvaneSceneDirector.Instance.CurSceneType)
        {
            case ESceneType.Lobby:
                Fly(type => TargetInLobby(type) is { } target ? UIStatusItem.Align(target, type) : null);
                break;
            case ESceneType.Story:
                TamberEventManager.Raise(new RewardFlyBeginEvent());
                Take(ref BeginFlyAction)?.Invoke();
                Fly(type => type == Item.Diamond ? Scenes.FindFirst<UIStoryTopBar>()?.DiamondPlace ?? DiamondPoint : null);
                break;
        }
    }

    private SceneObject? TargetInLobby(Item type) => type switch
    {
        Item.Ticket => TicketPoint,
        // A story's page shows nothing else, but the store above it does.
        _ when UITopBar.IsInStoryLauncher && UIStatusItem.CounterOf(type) is not { IsShown: true } => null,
        Item.Diamond or Item.JigsawCoin => DiamondPoint,
        Item.Coin => CoinPoint,
        _ => null,
    };

    /// <param name="targetOf">Null: the item stays.</param>
    private void Fly(Func<Item, SceneObject?> targetOf)
    {
        var flights = new Sequence();
        for (var i = 0; i < Items.Count; i++)
        {
            var type = (Item)Items[i].ItemId;
            if (targetOf(type) is not { } target)
                continue;
            // First, since a counter that has to come takes its place then.
            TamberEventManager.Raise(new AwaitRewardEvent(type, Flight.FlyDuration));
            flights.Join(ShowFlyAnim(RewardList[i].Icon, target, () => Land(type)));
        }
        var items = Items;
        flights.OnComplete(() =>
        {
            foreach (var item in items)
                TamberEventManager.Raise(new UpdateStatusCount((Item)item.ItemId));
        });
    }

    private void Land(Item type)
    {
        Take(ref EndFlyAction)?.Invoke();
        TamberEventManager.Raise(new ShowStatusFxEvent(type));
    }
}
