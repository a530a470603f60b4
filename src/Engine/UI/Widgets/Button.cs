namespace Fablet.Engine;

public sealed class Button : Selectable, IPointerClick
{
    static Button() => GameLoop.OnReset(static () => Sound = null);

    /// <summary>Plays when a button or a toggle was tapped, but for the quiet ones.</summary>
    public static Action? Sound { get; set; }

    [Field("click")]
    public UIEvent Clicked { get; private set; } = new();

    /// <summary>A tap there only goes on, and many follow each other.</summary>
    [Field("isQuiet")]
    public bool IsQuiet { get; set; }

    /// <summary>A double tap there counts as one: the second tap would take back the first, or do once more what is done.</summary>
    [Field("isOnce")]
    public bool IsOnce { get; set; }

    protected override bool SinksWhenPressed => true;

    public void OnPointerClick(PointerEvent pointer) => Submit();

    /// <summary>As a tap does: nothing happens while the button can't be used.</summary>
    public void Click()
    {
        if (!CanInteract)
            return;
        Clicked.Invoke();
        if (!IsQuiet)
            Sound?.Invoke();
    }

    internal override void Submit()
    {
        if (CanInteract && !(IsOnce && IsSecondHalf()))
            Click();
    }
}
