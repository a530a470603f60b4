using System.Numerics;

namespace Quorvel.UI;

/// <summary>Takes one picture of something won from where it was shown to its counter in the top bar.</summary>
public sealed class UIFlyReward : Component
{
    private const float FinishSeconds = 1;
    private const float SameSquared = 1e-10f;

    [Field] private SceneObject _Parent = null!;
    [Field] private SceneObject _CoinPoint = null!;
    [Field] private SceneObject _TickeyPoint = null!;
    [Field] private SceneObject _DiamondPoint = null!;

    /// <summary>Left where it lands.</summary>
    [Field] private SceneObject _FX_Finish = null!;

    /// <summary>Bends the way when the caller doesn't.</summary>
    [Field] private SceneObject _control = null!;

    private Item _itemID;
    private Action? _CallBack;

    /// <param name="FlyObject">Is gone afterwards.</param>
    /// <param name="controlPoint">Bends the way; zero leaves that to the view.</param>
    public static void FlyItem(SceneObject FlyObject, Item itemID, Action? CallBack, Vector3 controlPoint = default)
    {
        if (WindowManager.Instance?.LoadPanel<UIFlyReward>(nameof(UIFlyReward)) is not { } view)
        {
            // Nothing shows the way, but what was won has arrived.
            FlyObject.Destroy();
            TamberEventManager.Raise(new UpdateStatusCount(itemID));
            CallBack?.Invoke();
            return;
        }
        view.Object.SetActive(true);
        view.Init(itemID, CallBack);
        view.FlyItem(FlyObject, controlPoint);
    }

    public void Init(Item itemID, Action? CallBack) => (_itemID, _CallBack) = (itemID, CallBack);

    public void FlyItem(SceneObject FlyObject, Vector3 controlPoint)
    {
        FlyObject.SetParent(_Parent);
        var from = FlyObject.Position;
        var settings = GlobalSettings.Instance;
        var seconds = settings?.flyItemTime ?? 0;
        var path = CurveUtility.GetBezierPoints([from, GetControlPoints(controlPoint, from), GetTargetPos()], Math.Max(2, settings?.flyItemBezierCount ?? 0));
        var flight = new Sequence().For(FlyObject)
            .Append(FlyObject.Follow(path, seconds).Ease(Ease.Linear))
            .Join(FlyObject.ScaleTo(1, seconds).Ease(Ease.Linear))
            .Join(FlyObject.Get<Image>()?.FadeTo(0, seconds).Ease(Ease.Linear))
            .OnComplete(() => Arrive(FlyObject));
        if (settings?.flyItemCurve is { } curve)
            flight.Ease(curve);
    }

    public Vector3 GetControlPoints(Vector3 controlPoint, Vector3 sourcePos) => controlPoint.LengthSquared() < SameSquared
        ? new Vector3(sourcePos.X + _control.Position.X, _control.Position.Y, 0)
        : controlPoint;

    public Vector3 GetTargetPos() => (_itemID switch
    {
        Item.Ticket => _TickeyPoint,
        Item.Diamond => _DiamondPoint,
        _ => _CoinPoint,
    }).Position;

    private void Arrive(SceneObject flown)
    {
        TamberEventManager.Raise(new UpdateStatusCount(_itemID));
        _CallBack?.Invoke();
        var finish = _FX_Finish.Instantiate(flown);
        finish.LocalPosition = Vector3.Zero;
        finish.SetParent(_Parent);
        finish.SetActive(true);
        flown.Destroy();
        this.AttachTimer(FinishSeconds, Object.Destroy);
    }
}
