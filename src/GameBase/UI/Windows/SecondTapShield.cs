using System.Numerics;

namespace Quorvel;

/// <summary>
/// Stays for a moment where a window was tapped away: the second half of a double tap isn't meant for what lies there now. Everything beside that
/// place can be tapped at once.
/// </summary>
public sealed class SecondTapShield : Graphic
{
    /// <summary>Nobody taps twice farther apart.</summary>
    private const float Width = 120;

    /// <summary>Above all that the lobby lifts over its windows.</summary>
    private const int Order = 200;

    private readonly double raisedAt = Time.Now;

    private bool IsOver => Time.Now - raisedAt >= Arrival.UnreadSeconds;

    /// <param name="layer">Of the window that was closed.</param>
    public static void Raise(SceneObject layer)
    {
        var shield = new SceneObject(nameof(SecondTapShield), layer);
        shield.Box.Size = new Vector2(Width);
        shield.Box.AnchoredPosition = layer.ToLocal(Canvas.ScreenToWorld(layer, Input.PointerPosition));
        var canvas = shield.Add<Canvas>();
        (canvas.OverrideSorting, canvas.SortingLayer, canvas.Order) = (true, "Top Layer", Order);
        shield.Add<SecondTapShield>();
    }

    protected override bool Contains(Vector2 local) => !IsOver && base.Contains(local);

    protected override void OnUpdate()
    {
        if (IsOver)
            Object.Destroy();
    }
}
