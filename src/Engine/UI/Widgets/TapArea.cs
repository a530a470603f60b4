namespace Fablet.Engine;

/// <summary>
/// Takes taps on its rectangle without showing anything. Enabled, it swallows them even when nobody listens; disabled, they fall through.
/// </summary>
public sealed class TapArea : Graphic, IPointerClick
{
    [Field("click")]
    public UIEvent Clicked { get; private set; } = new();

    public void OnPointerClick(PointerEvent pointer) => Clicked.Invoke();
}
