namespace Quorvel.UI;

/// <summary>The look of a button that shines only while it leads to something. Else it rests, and what it says stays readable.</summary>
public sealed class GoldButton : Component
{
    private static readonly Color Mist = Color.Parse("#D9D3E8");

    [Field] private SceneObject Gold = null!, Resting = null!;
    [Field] private UITextLocalization Words = null!;

    /// <summary>The template's colour for the words.</summary>
    private Color? lit;

    public bool IsGold
    {
        set
        {
            Gold.SetActive(value);
            Resting.SetActive(!value);
            lit ??= Words.TargetText?.Color;
            Words.ChangeTextColor(value && lit is { } color ? color : Mist);
        }
    }
}
