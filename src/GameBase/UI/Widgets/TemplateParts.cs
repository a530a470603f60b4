namespace Quorvel.UI;

/// <summary>A button that takes something won.</summary>
public sealed class UIClaimButton : Component
{
    [Field] public Button Button = null!;
}

/// <summary>What something costs.</summary>
public sealed class UICostItem : Component
{
    [Field] public Label countText = null!;
    [Field] public Item itemType;
}
