namespace Quorvel.UI;

/// <summary>Buys levels, as long as there are any.</summary>
public sealed class UIAddButton : Component
{
    [Field] private Button Button = null!;
    [Field] private SceneObject AddImage = null!, MaxText = null!;

    public void SetAdd() => Set(canAdd: true);

    public void SetMax() => Set(canAdd: false);

    private void Set(bool canAdd)
    {
        AddImage.SetActive(canAdd);
        MaxText.SetActive(!canAdd);
        Button.Interactable = canAdd;
    }
}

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
