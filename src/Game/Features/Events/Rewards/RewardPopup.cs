namespace Quorvel.UI;

/// <summary>
/// Shows above everything what the player has just got. A tap anywhere closes it, and after a while it goes by itself: nobody takes a gift
/// twice. When it closes, things fly from it to their counters.
/// </summary>
public abstract class RewardPopup : UIOrvaneAnimView
{
    private const int TopOrder = 100;
    private const float RestSeconds = 3;

    [Field] protected RewardFlight Flight = new();

    private Tween? rest;

    public override void Open()
    {
        OpenWith(WindowManager.Instance, overlap: true, pauses: false);
        Lift(Object, 0);
    }

    public override void Show()
    {
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_RewardTitle");
        base.Show();
    }

    public override void PostShow()
    {
        base.PostShow();
        rest = Tweens.Call(RestSeconds, Close).OwnedBy(this);
    }

    public override void Close()
    {
        // The popup's time may run out while it leaves already.
        rest?.Kill();
        base.Close();
    }

    /// <summary>Above everything.</summary>
    /// <param name="rank">Among what was lifted.</param>
    internal static void Lift(SceneObject item, int rank)
    {
        var canvas = item.GetOrAdd<Canvas>();
        (canvas.OverrideSorting, canvas.SortingLayer, canvas.Order) = (true, "Top Layer", TopOrder + rank);
    }

    protected Sequence ShowFlyAnim(Image icon, SceneObject target, Action? onLanded = null) => Flight.Fly(icon, target, () =>
    {
        TamberEventManager.Raise(new RewardFlyEndEvent());
        onLanded?.Invoke();
    });
}
