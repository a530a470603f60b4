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
