namespace Quorvel.UI;

/// <summary>One entry of a <see cref="CircleScrollRect"/>.</summary>
public sealed class CircleScrollData
{
    public int Index;

    /// <summary>Whatever the item's class needs.</summary>
    public Dictionary<string, object> Extra = [];
}

/// <summary>A place on the wheel that shows one entry.</summary>
public abstract class CircleScrollRectItemBase : Component
{
    private float angle;

    /// <summary>The place on the wheel that the item stands at now.</summary>
    public int curPosIndex;

    /// <summary>The entry that it shows.</summary>
    public int contentListIndex;

    /// <summary>False when there are fewer entries than items.</summary>
    public bool isActive = true;

    public int itemListIndex;

    /// <summary>Degrees, always within -180 to 180.</summary>
    public float curAngle
    {
        get => angle;
        set => angle = NormalizeEuler(value % 360);
    }

    public CircleScrollData? CurData { get; private set; }

    /// <summary>Marks the item as the chosen one.</summary>
    public abstract void SetCheck(bool isCheck, int curDataIndex);

    /// <param name="targetAngle">Where the item's place is.</param>
    public abstract void ShowItem(bool isShow, float targetAngle);

    public virtual void UpdateContent(CircleScrollData data, int index)
    {
        CurData = data;
        contentListIndex = index;
    }

    public void SetItemConfig(int id) => itemListIndex = id;

    public static float NormalizeEuler(float degrees) => degrees < -180 ? degrees + 360 : degrees > 180 ? degrees - 360 : degrees;
}
