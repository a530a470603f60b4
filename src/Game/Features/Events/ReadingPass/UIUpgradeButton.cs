namespace Quorvel.UI;

/// <summary>A button that sells something, and later shows that one has it.</summary>
public sealed class UIUpgradeButton : Component
{
    [Field] public Button Button = null!;
    [Field] private SceneObject Buy = null!, Active = null!;

    public void SetBuy() => Show(isActive: false);

    public void SetActive() => Show(isActive: true);

    private void Show(bool isActive)
    {
        Buy.SetActive(!isActive);
        Active.SetActive(isActive);
    }
}
