using System.Numerics;

/// <summary>How far the chapter is.</summary>
public sealed class UIStoryInGameProgressBar : Component
{
    [Field] private Image fill = null!;

    /// <summary>Marks the end of the fill.</summary>
    [Field] private UIRect end = null!;

    private float value;
    private int maxValue;

    public float Value
    {
        get => value;
        set
        {
            this.value = value;
            Show();
        }
    }

    public int MaxValue
    {
        get => maxValue;
        set
        {
            maxValue = value;
            Show();
        }
    }

    protected override void OnCreate() => Show();

    private void Show()
    {
        var part = maxValue > 0 ? Math.Clamp(value / maxValue, 0, 1) : 0;
        fill.FillAmount = part;
        end.AnchorMin = end.AnchorMax = new Vector2(part, 0.5f);
    }
}
