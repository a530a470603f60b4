namespace Quorvel.UI;

/// <summary>Offers diamonds to a reader who has too few. Closed without a purchase it raises <see cref="StoryPaymentCloseEvent"/>.</summary>
public abstract class UIPopPackage : UIOrvaneAnimView
{
    public virtual void SetNeededDiamond(int count) { }
}
