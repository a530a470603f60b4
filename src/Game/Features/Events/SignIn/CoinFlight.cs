using System.Numerics;

namespace Quorvel.UI;

/// <summary>How a coin flies from a gift to its counter: set by the templates of the views that pay coins themselves.</summary>
public sealed class CoinFlight
{
    [Field] public SceneObject ControlPoint = null!;
    [Field] public SceneObject CoinPoint = null!;
    [Field] public float FlyDuration = 0.75f;
    [Field] public Curve? FlyCurve;
    [Field] public float FadeDelay = 0.55f;
    [Field] public float FadeTarget;
    [Field] public int pointCount = 50;

    /// <summary>A copy, which outlives the view.</summary>
    /// <param name="onLanded">Called once, also when nothing can fly.</param>
    public void Fly(Image icon, Action onLanded)
    {
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_RewardFly");
        if (UIChiefDirector.Instance is not { } director || !icon.Alive())
        {
            Land(null, onLanded);
            return;
        }
        var copy = icon.Instantiate(director.overlay.SafeRoot, keepWorldPlace: true);
        var flying = copy.Object;
        var canvas = flying.GetOrAdd<Canvas>();
        (canvas.OverrideSorting, canvas.SortingLayer, canvas.Order) = (true, "Top Layer", 101);
        var path = CurveUtility.GetBezierPoints([flying.Position, ControlPoint.Position, CoinPoint.Position], pointCount);
        var curve = FlyCurve ?? Curve.Of(Ease.InOutSine);
        new Sequence().For(flying)
            .Append(flying.Follow(path, FlyDuration).Ease(curve))
            .Join(flying.ScaleTo(new Vector2(0.6f), FlyDuration).Ease(curve))
            .Insert(FadeDelay, copy.FadeTo(FadeTarget, Math.Max(0, FlyDuration - FadeDelay)).Ease(curve))
            .OnComplete(() => Land(flying, onLanded));
    }

    private static void Land(SceneObject? flying, Action onLanded)
    {
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_RewardHit");
        TamberEventManager.Raise(new ShowStatusFxEvent(Item.Coin));
        flying?.Destroy();
        TamberEventManager.Raise(new UpdateStatusCount(Item.Coin));
        onLanded();
    }
}
