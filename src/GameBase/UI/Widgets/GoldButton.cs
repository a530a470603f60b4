namespace Quorvel.UI;

/// <summary>The look of a button that is gold only while it leads to something. Else it rests, and what it says stays readable.</summary>
public sealed class GoldButton : Component
{
    private static readonly Color Ink = Color.Parse("#2A2438"), Mist = Color.Parse("#D9D3E8");

    [Field] private SceneObject Gold = null!, Resting = null!;
    [Field] private UITextLocalization Words = null!;

    public bool IsGold
    {
        set
        {
            Gold.SetActive(value);
            Resting.SetActive(!value);
            Words.ChangeTextColor(value ? Ink : Mist);
        }
    }
}
