using System.Numerics;

/// <summary>One of the things that are hidden in a room.</summary>
public sealed class SearchItemBlack : Component, IPointerClick
{
    private Action<int>? clicked;
    private int point;

    /// <summary>Its silhouette. A thing without one is not looked for.</summary>
    [Field("_BlackImage")]
    public Sprite? BlackImage { get; private set; }

    public bool IsFindable => Object.ActiveSelf && BlackImage is not null;

    /// <summary>What shows in the room.</summary>
    public Sprite? Sprite => Get<SpriteRenderer>()?.Sprite;

    public void Init(int point, Action<int> clickCall)
    {
        this.point = point;
        clicked += clickCall;
    }

    /// <summary>How far a finger in the world is from it; null when it missed.</summary>
    /// <param name="reach">Half the side of the smallest thing that a finger can meet.</param>
    public float? DistanceTo(Vector2 finger, float reach)
    {
        if (!Object.ActiveInHierarchy || Get<SpriteRenderer>() is not { } shown)
            return null;
        var area = shown.Bounds.Transform(Object.WorldMatrix);
        var away = Vector2.Abs(finger - area.Center);
        return away.X <= Math.Max(reach, area.Width / 2) && away.Y <= Math.Max(reach, area.Height / 2) ? away.Length() : null;
    }

    void IPointerClick.OnPointerClick(PointerEvent pointer) => clicked?.Invoke(point);
}
