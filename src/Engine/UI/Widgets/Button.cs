namespace Fablet.Engine;

public sealed class Button : Selectable, IPointerClick
{
    [Field("click")]
    public UIEvent Clicked { get; private set; } = new();

    protected override bool SinksWhenPressed => true;

    public void OnPointerClick(PointerEvent pointer) => Click();

    /// <summary>As a tap does: nothing happens while the button can't be used.</summary>
    public void Click()
    {
        if (CanInteract)
            Clicked.Invoke();
    }

    internal override void Submit() => Click();
}
