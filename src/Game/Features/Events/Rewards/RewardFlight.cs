namespace Quorvel.UI;

/// <summary>How something won flies to its counter. The templates of the views set it.</summary>
public sealed class RewardFlight
{
    /// <summary>Bends the way.</summary>
    [Field] private SceneObject ControlPoint = null!;

    /// <summary>Seconds.</summary>
    [Field] public float FlyDuration = 0.75f;

    [Field] private Curve FlyCurve = Curve.Of(Ease.InOutSine);
    [Field] private float FadeDelay = 0.55f;
    [Field] private float FadeTarget;
    [Field] private int pointCount = 50;

    /// <summary>A copy flies, which outlives the view.</summary>
    /// <param name="onLanded">Called once, also when nothing can fly.</param>
    public Sequence Fly(Image icon, SceneObject target, Action onLanded)
    {
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_RewardFly");
        if (UIChiefDirector.Instance is not { } director || !icon.Alive())
        {
            onLanded();
            return new Sequence();
        }
        var copy = icon.Instantiate(director.overlay.SafeRoot, keepWorldPlace: true);
        var flying = copy.Object;
        RewardPopup.Lift(flying, 1);
        var path = CurveUtility.GetBezierPoints([flying.Position, ControlPoint.Position, target.Position], pointCount);
        return new Sequence().For(flying)
            .Append(flying.Follow(path, FlyDuration).Ease(FlyCurve))
            .Join(Tween.Vector(() => flying.Box.Size, size => flying.Box.Size = size, target.Box.Size, FlyDuration).Ease(FlyCurve))
            .Insert(FadeDelay, copy.FadeTo(FadeTarget, Math.Max(0, FlyDuration - FadeDelay)).Ease(FlyCurve))
            .OnComplete(() =>
            {
                flying.Destroy();
                onLanded();
            });
    }

    /// <summary>A coin that was paid for already: the counter shows it when it lands.</summary>
    public void FlyCoin(Image icon, SceneObject counter, Action onLanded)
    {
        UIStatusItem.Align(counter, Item.Coin);
        Fly(icon, counter, () =>
        {
            AurivoxAudioManager.Instance.PostUISfxPlay("UI_RewardHit");
            TamberEventManager.Raise(new ShowStatusFxEvent(Item.Coin));
            TamberEventManager.Raise(new UpdateStatusCount(Item.Coin));
            onLanded();
        });
    }
}
