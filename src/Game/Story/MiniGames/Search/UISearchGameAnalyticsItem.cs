/// <summary>A found thing that can be looked at closely.</summary>
public sealed class UISearchGameAnalyticsItem : Component
{
    [Field] public Button _Button = null!;
    [Field] private Image _ItemImage = null!;

    /// <summary>Lies over the card while it is picked.</summary>
    [Field] private Image _DarkImage = null!;

    /// <summary>Knows "Select".</summary>
    [Field] private Animator _Anim = null!;

    public void Init(Sprite? sprite) => _ItemImage.Sprite = sprite;

    public void HighLight(bool isHigh)
    {
        _DarkImage.Object.SetActive(isHigh);
        _Anim.SetBool("Select", isHigh);
    }

    public void UpdateView(bool bCanVisit) => _Button.Interactable = bCanVisit;
}
