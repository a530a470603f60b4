using System.Numerics;

namespace Quorvel;

/// <summary>
/// Takes all taps on what has just come, until it can have been read. Somebody who turns pages and taps on at the same place doesn't look: for
/// him it stays until he pauses.
/// </summary>
public sealed class UnreadShield : Graphic
{
    /// <summary>So soon nobody has read anything: a tap was meant for what was there before, or is the second half of a double tap, a slow one, too.</summary>
    public const float UnreadSeconds = 0.6f;

    private const float SizeFactor = 10;

    /// <summary>When there was something to read, in game time. Null: the shield stays.</summary>
    public double? CameAt { get; set; }

    /// <summary>Off for what comes in the lobby: there one tap after another is meant.</summary>
    public bool WaitsForPause { get; set; } = true;

    private bool IsDown => CameAt is { } moment && IsRead(moment, WaitsForPause);

    /// <param name="view">Lies below it, with all that stands in it by now.</param>
    public static UnreadShield Raise(SceneObject view, double? cameAt = null)
    {
        var shield = new SceneObject("TopMask", view).Add<UnreadShield>();
        shield.CameAt = cameAt;
        shield.Box.Size = new Vector2(Screen.Width, Screen.Height) * SizeFactor;
        // The view may be a row or a column.
        shield.Object.Add<LayoutElement>().IgnoreLayout = true;
        // Else a tap would go to the view itself, where one anywhere closes it.
        shield.Object.Add<Button>().Interactable = false;
        return shield;
    }

    /// <summary>A tap can be meant for what came at this moment of game time.</summary>
    public static bool IsRead(double cameAt, bool waitsForPause = true) => Time.Now - cameAt >= UnreadSeconds && !(waitsForPause && Input.TapsOnSince(cameAt));

    /// <summary>The very tap at another place, or after a pause, goes through.</summary>
    protected override bool Contains(Vector2 local) => !IsDown && base.Contains(local);

    protected override void OnUpdate()
    {
        if (IsDown)
            Object.Destroy();
    }
}
