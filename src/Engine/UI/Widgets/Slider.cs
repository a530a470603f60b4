namespace Fablet.Engine;

/// <summary>A value on a bar. It moves its parts by their anchors, so their parents say how far they run.</summary>
public sealed class Slider : Selectable, IPointerDrag, IPointerPotentialDrag
{
    private float min, max = 1, value;
    private bool wholeNumbers;
    private UIRect? fill, handle;

    [Field("min")]
    public float Min
    {
        get => min;
        set
        {
            min = value;
            SetQuietly(this.value);
        }
    }

    [Field("max")]
    public float Max
    {
        get => max;
        set
        {
            max = value;
            SetQuietly(this.value);
        }
    }

    [Field("wholeNumbers")]
    public bool WholeNumbers
    {
        get => wholeNumbers;
        set
        {
            wholeNumbers = value;
            SetQuietly(this.value);
        }
    }

    /// <summary>Grows from the left with the value.</summary>
    [Field("fill")]
    public UIRect? FillPart
    {
        get => fill;
        set
        {
            fill = value;
            ShowValue();
        }
    }

    /// <summary>Stands at the value.</summary>
    [Field("handle")]
    public UIRect? Handle
    {
        get => handle;
        set
        {
            handle = value;
            ShowValue();
        }
    }

    [Field("value")]
    public float Value
    {
        get => value;
        set
        {
            var old = this.value;
            SetQuietly(value);
            if (this.value != old && Object is not null)
                Changed.Invoke(this.value);
        }
    }

    /// <summary>0…1.</summary>
    public float NormalizedValue
    {
        get => max == min ? 0 : (value - min) / (max - min);
        set => Value = float.Lerp(min, max, value);
    }

    [Field("change")]
    public UIEvent<float> Changed { get; private set; } = new();

    /// <summary>Without telling the listeners.</summary>
    public void SetQuietly(float newValue)
    {
        newValue = Math.Clamp(newValue, Math.Min(min, max), Math.Max(min, max));
        value = wholeNumbers ? MathF.Round(newValue) : newValue;
        ShowValue();
    }

    public void OnPotentialDrag(PointerEvent pointer) => pointer.DragsAtOnce = true;

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        Follow(pointer);
    }

    public void OnDrag(PointerEvent pointer) => Follow(pointer);

    protected internal override void OnCreate() => ShowValue();

    internal override bool TakesKey(in InputEvent input)
    {
        if (input.Key is not (Key.Left or Key.Right) || !CanInteract)
            return false;
        var step = wholeNumbers ? 1 : (max - min) / 20;
        Value += input.Key == Key.Right ? step : -step;
        return true;
    }

    private void Follow(PointerEvent pointer)
    {
        if (!CanInteract)
            return;
        var way = handle?.Parent ?? fill?.Parent ?? Box;
        var area = way.Area;
        if (area.Width > 0)
            NormalizedValue = Math.Clamp((way.FromScreen(pointer.Position).X - area.X) / area.Width, 0, 1);
    }

    private void ShowValue()
    {
        var share = NormalizedValue;
        if (fill is not null)
            fill.AnchorMax = fill.AnchorMax with { X = share };
        if (handle is null)
            return;
        handle.AnchorMin = handle.AnchorMin with { X = share };
        handle.AnchorMax = handle.AnchorMax with { X = share };
    }
}
