using System.Numerics;
using Quorvel.UI;

namespace Quorvel.Activities;

/// <summary>Something was saved in the bank.</summary>
public sealed class PiggyBankExpUpEvent : TamberGameEvent;

// Reading fills a bank; the player can buy what is in it, once.
public sealed partial class ActivitiesManager
{
    /// <summary>How far the middle of a flight lies beside the straight way, in the world.</summary>
    private static readonly Vector2 Offset = new(-2, 2);

    private const string UsualBank = "PiggyBank";

    static ActivitiesManager() => SimpleSingletons.Add(static () => PiggyBankPurchaseId = UsualBank);

    /// <summary>The product that buys the player's bank.</summary>
    public static string PiggyBankPurchaseId { get; private set; } = UsualBank;

    /// <summary>The round of the player's bank, also when it is over.</summary>
    public EntityActivityPiggyBank.Data? PiggyBankConfig { get; private set; }

    /// <summary>The offer opened by itself in this run.</summary>
    public bool IsPopToday { get; private set; }

    public void RefreshPiggyBankConfig()
    {
        var id = Player.IsValid() ? Player.PiggyBankId : null;
        if (string.IsNullOrEmpty(id))
            PiggyBankConfig = null;
        else if (PiggyBankConfig?.ActivityID != id)
            PiggyBankConfig = Tables.GetActivityPiggyBank(id);
        PiggyBankPurchaseId = PiggyBankConfig?.ProductId ?? PiggyBankPurchaseId;
    }

    /// <param name="isPop">The offer may open by itself.</param>
    public void CheckPiggyBankState(bool isPop)
    {
        var running = FindRunning(Tables.ActivityPiggyBank, static row => row.Enabled, static row => row.StartTime, static row => row.EndTime);
        if (running is null)
            Player.TryClosePiggyBankActivity();
        else if (running.ActivityID != Player.PiggyBankId)
            Player.StartNewPiggyBankActivity(running);
        RefreshPiggyBankConfig();
        // An open offer closes on this event.
        TamberEventManager.Raise(new PiggyBankOpenOrCloseEvent());
        if (isPop)
            CheckAutoPop();
    }

    public bool IsPiggyBankActive()
    {
        RefreshPiggyBankConfig();
        return PiggyBankConfig is { } bank && !Player.IsPiggyBankExchanged && IsPiggyBankActive(bank);
    }

    public bool IsPiggyBankActive(EntityActivityPiggyBank.Data piggyBankConfig) =>
        Now is var now && Tables.TransTime(piggyBankConfig.StartTime) <= now && now < Tables.TransTime(piggyBankConfig.EndTime);

    public void CheckAutoPop()
    {
        if (IsPopToday || GameServerAddress.IsShared || !LoginTimeManager.IsTodayFirstLogin || !IsPiggyBankActive() || Player.VisitedStories.Count == 0)
            return;
        const string Offer = "UIPopPiggyBank";
        if (WindowManager.Instance is not { } popups || !ResourcesAsset.Has<SceneObject>(popups.GetDefaultPathPre(Offer) + Offer))
            return;
        popups.LoadPanel<UIBaseAnimationView>(Offer)?.Open();
        IsPopToday = true;
    }

    public int GetPiggyBankLeftTime() => LeftTime(PiggyBankConfig?.EndTime, () =>
    {
        Player.TryClosePiggyBankActivity();
        RefreshPiggyBankConfig();
    });

    public void BuyPiggyBank(PayOrigin origin)
    {
        // An empty bank is no bargain: nothing would come of the payment.
        if (ExchangeScoreToDiamond() <= 0)
            return;
        TamberEventManager.Raise(FullScreenLock.LockEventForIAP);
        OrvaneIAPUtility.Instance.ProcessShopPackPayment(Tables.GetStoreInfoData(PiggyBankPurchaseId), origin,
            new() { ["PiggyBankActivityID"] = Player.PiggyBankId ?? "", [PurchaseGoods.PiggyBankDiamonds] = ExchangeScoreToDiamond().ToString() });
    }

    public int ExchangeScoreToDiamond()
    {
        if (PiggyBankConfig is not { } bank)
        {
            LogUtil.Error("[PiggyBank] PiggyBankConfig is null! ID is " + Player.PiggyBankId);
            return 0;
        }
        return bank.ExchangeRatio == 0 ? 0 : Player.PiggyBankScore / bank.ExchangeRatio;
    }

    /// <summary>What was in the bank has come with the purchase. Another bank may be filling by now.</summary>
    public void PurchasePiggyBankSuccessCallBack(string piggyBankActivityID)
    {
        if (!Player.PurchasePiggyBankActivity(piggyBankActivityID))
        {
            LogUtil.Error($"[PiggyBank] PurchasePiggyBankSuccess id not correct! id is {piggyBankActivityID}, active ID is {Player.PiggyBankId}");
            return;
        }
        TamberEventManager.Raise(new PurchasePiggyBankSuccessEvent());
        TamberEventManager.Raise(new PiggyBankOpenOrCloseEvent());
    }

    public void CheckPiggyBankTask(EntityActivityTask.Data task, SceneObject? targetObject)
    {
        if (!IsPiggyBankActive() || PiggyBankConfig is not { } bank || !bank.TaskID.Contains(task.TaskID) || Player.PiggyBankScore >= bank.UpperLimit)
            return;
        Player.AddPiggyBankScore(Math.Min(task.Count, bank.UpperLimit - Player.PiggyBankScore));
        TamberEventManager.Raise(new PiggyBankExpUpEvent());
        ShowFlyAnim(targetObject);
    }

    public void ShowFlyAnim(SceneObject? start) =>
        Fly(start, Scenes.FindFirst<UIPiggyBankStoryBtn>()?.Object, "PiggyBankFlyObject", static () => { });

    /// <summary>Something small flies along a bow. Without a start or a goal nothing does.</summary>
    private static void Fly(SceneObject? start, SceneObject? end, string template, Action onEnd)
    {
        if (!start.Alive() || !end.Alive() || UIChiefDirector.Instance is not { } director || GlobalSettings.Instance is not { } settings)
            return;
        var folder = UIStyleManager.Instance.GetUIFolderName(template);
        if (ResourcesAssetHelper.LoadGameObject($"UI/{folder}/Prefab/{template}", director.overlay.SafeRoot) is not { } flying)
            return;
        var (from, to) = (start.Position, end.Position);
        flying.Position = from;
        var middle = new Vector3((from.X + to.X) / 2 + Offset.X, (from.Y + to.Y) / 2 + Offset.Y, to.Z);
        var way = CurveUtility.GetBezierPoints([from, middle, to], Math.Max(2, settings.piggyBankFlyBezierCount));
        var flight = flying.Follow(way, settings.piggyBankFlyTime);
        if (settings.piggyBankFlyCurve is { } curve)
            flight.Ease(curve);
        flight.OnComplete(() =>
        {
            onEnd();
            flying.Destroy();
        });
    }
}
