namespace Quorvel.UI;

/// <summary>Shows above everything what the player has just got. When it closes, things fly from it to their counters.</summary>
public abstract class RewardPopup : UIOrvaneAnimView
{
    private const string TopLayer = "Top Layer";
    private const int TopOrder = 100;

    /// <summary>Bends the flights.</summary>
    [Field] protected SceneObject ControlPoint = null!;

    [Field] protected float FlyDuration = 0.7f;
    [Field] protected Curve? FlyCurve;
    [Field] protected float FadeDelay = 0.5f;
    [Field] protected float FadeTarget;
    [Field] protected int pointCount = 50;

    public override void Open()
    {
        OpenWith(WindowManager.Instance, overlap: true, pauses: false);
        Lift(Object, TopOrder);
    }

    public override void Show()
    {
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_RewardTitle");
        base.Show();
    }

    protected Sequence ShowFlyAnim(Image icon, SceneObject target, Action? onLanded = null)
    {
        if (UIChiefDirector.Instance is not { } director)
            return new Sequence();
        // The copy outlives the popup.
        var copy = icon.Instantiate(director.overlay.SafeRoot, keepWorldPlace: true);
        var flying = copy.Object;
        Lift(flying, TopOrder + 1);
        var path = CurveUtility.GetBezierPoints([flying.Position, ControlPoint.Position, target.Position], pointCount);
        var curve = FlyCurve ?? Curve.Of(Ease.InOutSine);
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_RewardFly");
        return new Sequence().For(flying)
            .Append(flying.Follow(path, FlyDuration).Ease(curve))
            .Join(Tween.Vector(() => flying.Box.Size, size => flying.Box.Size = size, target.Box.Size, FlyDuration).Ease(curve))
            .Insert(FadeDelay, copy.FadeTo(FadeTarget, Math.Max(0, FlyDuration - FadeDelay)).Ease(curve))
            .OnComplete(() =>
            {
                TamberEventManager.Raise(new RewardFlyEndEvent());
                onLanded?.Invoke();
                flying.Destroy();
            });
    }

    private static void Lift(SceneObject item, int order)
    {
        var canvas = item.GetOrAdd<Canvas>();
        canvas.OverrideSorting = true;
        canvas.SortingLayer = TopLayer;
        canvas.Order = order;
    }
}
