namespace Fablet.Engine;

/// <summary>
/// Takes taps on its rectangle without showing anything. Enabled, it swallows them even when nobody listens; disabled, they fall through.
/// </summary>
public sealed class TapArea : Graphic, IPointerDown, IPointerClick
{
    [Field("click")]
    public UIEvent Clicked { get; private set; } = new();

    internal override int Layers => 0;

    /// <summary>The press belongs to the area: what it stands in doesn't look pressed.</summary>
    public void OnPointerDown(PointerEvent pointer) { }

    public void OnPointerClick(PointerEvent pointer) => Clicked.Invoke();
}
