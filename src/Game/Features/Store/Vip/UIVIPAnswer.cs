using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>On a button that leads to the VIP card, and gives something to those who have it: for them it is gold.</summary>
public sealed class UIVIPAnswer : Component
{
    [Field] private SceneObject Gold = null!;
    [Field] private List<Label> Words = [];
    [Field] private Color goldTextColor, costTextColor;

    protected override void OnEnable()
    {
        this.Listen<PurchaseSubscriptionEvent>(_ => Refresh());
        Refresh();
    }

    private void Refresh()
    {
        var isHolder = PlayerDataManager.Instance.HasSubscriptionRights;
        Gold.SetActive(isHolder);
        Get<Button>()!.IsDefault = isHolder;
        foreach (var label in Words)
            label.Color = isHolder ? goldTextColor : costTextColor;
    }
}
