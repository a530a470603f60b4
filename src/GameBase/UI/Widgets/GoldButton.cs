namespace Quorvel.UI;

/// <summary>The look of a button that shines only while it leads to something. Else it rests, and what it says stays readable.</summary>
public sealed class GoldButton : Component
{
    [Field] private SceneObject Gold = null!, Resting = null!;
    [Field] private UITextLocalization Words = null!;
    [Field] private Color restingTextColor;

    /// <summary>The template's colour for the words.</summary>
    private Color? lit;

    public bool IsGold
    {
        set
        {
            Gold.SetActive(value);
            Resting.SetActive(!value);
            lit ??= Words.TargetText?.Color;
            Words.ChangeTextColor(value && lit is { } color ? color : restingTextColor);
        }
    }
}
