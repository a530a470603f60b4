using System.Numerics;

namespace Quorvel;

/// <summary>
/// Takes all taps on what has just come, until it can have been read. Somebody who turns pages and taps on in the same rhythm doesn't look: for
/// him it stays until he pauses.
/// </summary>
public sealed class UnreadShield : Graphic
{
    private const float SizeFactor = 10;

    private Arrival arrival;

    /// <summary>When all that there is to read stood there, in game time. Null: the shield stays.</summary>
    public double? CameAt { get; set; }

    /// <summary>So long nobody has read it.</summary>
    public float UnreadSeconds { get; set; } = Arrival.UnreadSeconds;

    /// <summary>Off for what comes in the lobby: there one tap after another is meant.</summary>
    public bool WaitsForPause { get; set; } = true;

    /// <summary>The latest tap goes through, and so do all that follow.</summary>
    public bool IsDown => Time.Now - CameAt >= UnreadSeconds && !(WaitsForPause && arrival.IsOverlooked);

    /// <summary>When something begins to come. A view has one, and raises it again and again.</summary>
    /// <param name="view">Lies below it, with all that stands in it by now.</param>
    public static UnreadShield Raise(SceneObject view, double? cameAt = null)
    {
        var shield = view.Children.Select(static child => child.Get<UnreadShield>()).FirstOrDefault(static shield => shield.Alive()) ?? Make(view);
        shield.Object.SetAsLastSibling();
        (shield.arrival, shield.CameAt) = (Arrival.Now, cameAt);
        return shield;
    }

    private static UnreadShield Make(SceneObject view)
    {
        var shield = new SceneObject("TopMask", view).Add<UnreadShield>();
        shield.Box.Size = new Vector2(Screen.Width, Screen.Height) * SizeFactor;
        // The view may be a row or a column.
        shield.Object.Add<LayoutElement>().IgnoreLayout = true;
        // Else a tap would go to the view itself, where one anywhere closes it.
        shield.Object.Add<Button>().Interactable = false;
        return shield;
    }

    /// <summary>The key that leads back turns no pages. Without a way back it would end the game.</summary>
    protected override bool Contains(Vector2 local) => !IsDown && !Input.WasPressed(Key.Escape) && base.Contains(local);

    protected override void OnUpdate()
    {
        if (IsDown)
            Object.Destroy();
    }
}
